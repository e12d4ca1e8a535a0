/*
 * Runs the screen of one area: it lays tap points over the places, scrolls the camera and leads on
 * to the quests of a tapped place. On the way in it takes the focused area from the world
 * controller, and once the screen has started it makes the tap points and updates them late in
 * each frame. The places belong to the area while their state belongs to the selected level, so a
 * change of level keeps the tap points and refreshes only their names. Other parts of the scene,
 * such as the airship, are told by events.
 */
#include "game/screens/worldmap/screens/AreaScreenPresenter.h"

#include "engine/ui/Screen.h"
#include "game/data/account/Users.h"
#include "game/screens/worldmap/QuestSceneArguments.h"
#include "game/screens/worldmap/WorldController.h"
#include "game/ui/SharedUiCamera.h"
#include "game/ui/icons/SpritePackages.h"
#include "game/ui/menu/GlobalMenuUI.h"

namespace Radez::QV::UI {

REGISTER(AreaScreenPresenter)

using World::LocationInfoPtr;
using World::WorldController;

// --- Coming and going ---

Routine AreaScreenPresenter::OnStartMoveIn(bool isBack) {
  const Ref<WorldController> world = WorldController::Instance();
  world->ChangeVisibleFilter(false);
  nowFocusAreaInfo = world->NowFocusAreaInfo().Value();
  // Read before the tap points are destroyed, as their presence shows that this screen has been
  // open before and that the camera has settled.
  const bool isSettled = isBack && !generatedTapPoints.empty();  // the map may have opened with a list
  DestroyGeneratedTapPoints();
  // There are no tap points yet, so this sets only the level's button; `GenerateTapPoints` calls
  // it again for the names.
  RefreshSelectLevelUI();
  if (!isSettled) Settle();
  Events::ChangeLocationPointEvent::Get(true, false).PublishScene();
  miniBannerController.Initialize(world->MiniBanners());

  WhenClicked(levelSelectButton, [this] { OnClickLevelSelectButton().AddTo(Disposable()); });
  WhenClicked(areaSelectButton, [this] { OnClickedBackButton(); });
  WhenClicked(eventButton, [this] { ChangeScreen(QuestScreens::EventTop, true); });
  missionButton.Initialize();
  missionButton.RefreshMissionUI();
  Postman::GlobalBroker().Receive<Events::UserParamsReloaded>().Subscribe([this] { missionButton.RefreshMissionUI(); }).AddTo(Disposable());

  Events::GlobalMenu::RefreshFooterArenaIconEvent::Get().PublishGlobal();
  co_await GlobalMenuUI::Instance()->OpenAll(GlobalMenuUIFadeType::Tween);
}

void AreaScreenPresenter::OnStartScreen() {
  WorldController::Instance()->NotifyOpenedShrine();
  areaScroller->SetEnabled(true);
  areaScroller->Content()->SetLocalPosition(vec3(0));
  WorldController::Instance()->ArriveInFocusArea();
  GenerateTapPoints();
  Host()->EveryLateFrame().Subscribe([this] { UpdateScreen(); }).AddTo(Disposable());
}

Routine AreaScreenPresenter::OnStartMoveOut(bool /*isBack*/) {
  areaScroller->SetEnabled(false);
  Events::DisableGuideSymbolEvent::Get(this).PublishGlobal();
  co_return;
}

// The region's screen comes in when the camera is back.
Routine AreaScreenPresenter::OnEndMoveOut(bool /*isBack*/) {
  co_await Engine::Until{[] { return WorldController::Instance()->RegionCamera().Status() != World::RegionCamera::StatusType::Zooming; }};
}

void AreaScreenPresenter::OnClickedBackButton() {
  // During the tutorial the player cannot leave the area.
  if (!Models::Users::IsTutorialCompleted()) return;
  // The zoom sets the camera's status to Zooming at once. It has to start before the change of
  // screen, because `OnEndMoveOut` waits for that status to end.
  WorldController::Instance()->RegionCamera().PlayZoomOut(false);
  Events::AirshipTakeOffOrderEvent::Get().PublishScene();
  Events::DepartureAreaEvent::Get().PublishScene();
  Events::ChangeLocationPointEvent::Get(false, false).PublishScene();
  ChangeScreen(QuestScreens::Region, false);
}

// --- The places ---

namespace {

// A name stays whole at the edge of the screen for as long as its place is seen, and then leaves with it.
float ShiftIntoView(float x, float width) {
  constexpr float margin = 8;
  const float furthest = Engine::Screen::CanvasArea().max.x - margin - width / 2;
  // Gives a shift from the place, not a position. With the canvas ending at 400 and a name 100
  // wide, `furthest` is 342: a place at 380 shifts its name by -38, and one at 450 would need -108
  // but gets -50, so the name slides out after it.
  return std::clamp(std::clamp(x, -furthest, furthest) - x, -width / 2, width / 2);
}

// From a place's sign down to its name.
float TagHeight(vec2 sign, vec2 ground) { return (ground.y - sign.y) * 1.3f - 14; }

}  // namespace

void AreaScreenPresenter::GenerateTapPoints() {
  const LocationInfoPtr focus = WorldController::Instance()->NowFocusLocationInfo();
  // Goes through the area's places, not the level's, so that the same tap points serve each level.
  for (const auto& place : nowFocusAreaInfo->SettingData()->LocationSettings()) {
    const auto button = Engine::Instantiate(tapPointButton, locationTapPointsRoot);
    button->Host()->SetActive(true);
    // Only the number is kept; the location is looked up at the tap, in the level selected by
    // then.
    button->OnClick().Subscribe([this, placeNo = place.PlaceNo] { OnTapLocation(placeNo); }).AddTo(button);
    generatedTapPoints.push_back({button, button->GetComponentInChildren<Engine::Label>(), place});
    if (focus && focus->Location()->PlaceNo == place.PlaceNo)
      Events::EnableGuideSymbolEvent::Get(this, button->Transform()).PublishGlobal();
  }
  // Names and positions are set right away, so that no point stands where its template stood until
  // the next late frame.
  RefreshSelectLevelUI();
  UpdateScreen();
}

void AreaScreenPresenter::DestroyGeneratedTapPoints() {
  for (const LocationTapPoint& point : std::exchange(generatedTapPoints, {})) Engine::Destroy(Ref<SceneObject>(point.TapArea->Host()));
}

void AreaScreenPresenter::UpdateScreen() const {
  World::RegionCamera& camera = WorldController::Instance()->RegionCamera();
  // The camera moves first, so that the points are laid over the picture of this frame.
  camera.Move(areaScroller->Velocity(), nowFocusAreaInfo->SettingData()->CameraSettings());
  for (const LocationTapPoint& point : generatedTapPoints) {
    const auto sign = SeenAt(point.SettingData.LocationPoint->Position()), ground = SeenAt(point.SettingData.StandingPoint->Position());
    // A place that cannot be projected keeps its tap point where it was.
    if (!sign || !ground) continue;
    point.TapArea->Transform()->SetLocalPosition({*sign, 0});
    // Just below the place's ring, which is the smaller the further it is: lower down it would hide the sign of the next.
    Engine::RectTransform& tag = *Engine::RectTransform::Of(point.Name->Transform()->Parent());
    // Both values count from the sign. With the sign at y = 100 and the ground at 60, the name
    // lies at -40 * 1.3 - 14 = -66.
    tag.SetLocalPosition({ShiftIntoView(sign->x, tag.Size().x), TagHeight(*sign, *ground), 0});
  }
}

std::optional<vec2> AreaScreenPresenter::SeenAt(vec3 position) const {
  return UIUtility::ScreenPointToLocalPointInRectangle(*WorldController::Instance()->RegionCamera().UsingCamera(), *locationTapPointsRoot,
                                                       position);
}

// --- Coming to rest ---

// From the place in focus the camera goes on, as short a way as can be, until no open place lies behind a button.
void AreaScreenPresenter::Settle() const {
  constexpr int furthest = 50;
  vec3 way(0);
  // Searches along z first and then along x from the best z, which takes 101 trial steps per axis
  // instead of the 10201 of the whole square.
  for (const vec3& axis : {vec3(0, 0, 1), vec3(1, 0, 0)}) {
    // `way` changes during the search, so the steps count from this copy.
    const vec3 start = way;
    for (int step = -furthest; step <= furthest; ++step)
      if (const vec3 other = start + axis * static_cast<float>(step); HiddenFrom(other) < HiddenFrom(way)) way = other;
  }
  World::RegionCamera& camera = WorldController::Instance()->RegionCamera();
  // The area's range has the last word, so the camera may stop short of the way that was found.
  const vec3 rest = nowFocusAreaInfo->SettingData()->CameraSettings().CorrectCameraPosition(camera.Centre() + way);
  // When nothing is hidden the cost at zero is 0, which no step can beat, and the camera stays at
  // rest.
  if (way != vec3(0)) camera.TweenMoveToTarget(rest, settleDuration);
}

// How much of the open places, above all of the one in focus, the buttons would hide if the camera went there.
float AreaScreenPresenter::HiddenFrom(vec3 way) const {
  constexpr float sign = 44, tag = 24, focusWeight = 4, wayWeight = 0.1f;
  const vec2 middle(clearArea->LocalPosition());
  // This is compared with points in the space of `locationTapPointsRoot`, so `clearArea` has to be
  // laid out from the same origin.
  const Engine::Rect clear{middle + clearArea->Rect().min, middle + clearArea->Rect().max};
  const LocationInfoPtr focus = WorldController::Instance()->NowFocusLocationInfo();
  // The way itself costs a little: 10 units cost 1, so a longer way wins only if it uncovers more
  // than that.
  float hidden = glm::length(way) * wayWeight;
  for (const LocationInfoPtr& location : nowFocusAreaInfo->NowSelectLevelInfo()->LocationInfos()) {
    if (!location->IsRouteOpened()) continue;
    const auto& place = location->LocationSettingData();
    // The places are moved back by `way` instead of moving the camera forward, which gives the
    // same picture and leaves the camera untouched during the trials.
    const auto top = SeenAt(place.LocationPoint->Position() - way), ground = SeenAt(place.StandingPoint->Position() - way);
    if (!top || !ground) continue;
    const vec2 least = vec2(top->x - sign, top->y + TagHeight(*top, *ground) - tag), most = *top + sign;
    // If the clear area ends at x = 300 and a sign stands at 280, its right edge at 324 sticks out
    // by 24. That adds 24 to the cost, or 96 for the place in focus.
    const vec2 over = glm::max(clear.min - least, vec2(0)) + glm::max(most - clear.max, vec2(0));
    hidden += (over.x + over.y) * (location == focus ? focusWeight : 1);
  }
  return hidden;
}

void AreaScreenPresenter::OnTapLocation(int placeNo) {
  const Ref<WorldController> world = WorldController::Instance();
  const LocationInfoPtr tapped = nowFocusAreaInfo->NowSelectLevelInfo()->GetLocationInfo(placeNo);
  if (!tapped || !tapped->IsRouteOpened()) return;
  // A way leads there but the place is still closed: its condition is shown if it has one, and
  // otherwise the tap does nothing.
  if (!tapped->IsUnlock()) {
    if (const auto condition = tapped->Location()->ShrineCondition())
      Popup::Show<Popup::LockShrineConditionsPopup>({lockShrineConditionsPopup, tapped->Location(), condition}).Subscribe();
    return;
  }
  // Compared before the focus changes below; a tap on the place already in focus sends no order to
  // move.
  const bool isElsewhere = tapped != world->NowFocusLocationInfo();
  world->ChangeFocusLocation(tapped->Location());
  if (isElsewhere) Events::MoveIntoTargetLocationEvent::Get().PublishScene();
  if (world->IsEventWorld())
    ChangeScreen(QuestScreens::EventQuestSelect, true,
                 std::make_shared<Screens::EventQuestScreenArgument>(nowFocusAreaInfo->Area()->EventQuest()));
  else
    ChangeScreen(QuestScreens::QuestSelect, true);
}

// --- The levels ---

Routine AreaScreenPresenter::OnClickLevelSelectButton() {
  const Popup::LevelSelectPopupInitializeData levels(levelSelectPopup, nowFocusAreaInfo->AreaLevelInfos(),
                                                     nowFocusAreaInfo->NowSelectLevelInfo()->AreaLevel()->LevelType);
  // Without an answer the level stays as it is.
  if (const auto chosen = co_await Popup::Show<Popup::LevelSelectPopup>(levels)) ChangeSelectLevel(*chosen);
}

// The hero and the camera go to the last place that is open there.
void AreaScreenPresenter::ChangeSelectLevel(std::uint8_t levelType) {
  if (levelType == nowFocusAreaInfo->NowSelectLevelInfo()->AreaLevel()->LevelType || !nowFocusAreaInfo->IsUnlockLevel(levelType)) return;
  // The lines below read the selected level anew and rely on this event having changed it.
  Events::ChangeSelectAreaLevelEvent::Get(nowFocusAreaInfo->Area(), levelType).PublishScene();
  RefreshSelectLevelUI();
  Events::ChangeLocationPointEvent::Get(true, false).PublishScene();

  const auto& locations = nowFocusAreaInfo->NowSelectLevelInfo()->LocationInfos();
  // Searched from the end: if the first three of five places are open, the third is taken. With
  // none open, the level changes but the focus and the camera stay.
  const auto last = std::find_if(locations.rbegin(), locations.rend(), std::mem_fn(&World::LocationInfo::IsUnlock));
  if (last == locations.rend()) return;
  const Ref<WorldController> world = WorldController::Instance();
  // The move event names no target, so the focus has to be set before it is sent.
  world->ChangeFocusLocation((*last)->Location());
  Events::MoveIntoTargetLocationEvent::Get().PublishScene();
  const Engine::Tween glide = world->RegionCamera().TweenMoveToTarget((*last)->LocationSettingData().Focus(), focusTweenDuration);
  // Scrolling rests during the glide. `Settle` has to wait for its end as well, because it
  // measures from where the camera stands.
  areaScroller->SetEnabled(false);
  glide.Completed()
      .Subscribe([this] {
        areaScroller->SetEnabled(true);
        Settle();
      })
      .AddTo(Disposable());
}

void AreaScreenPresenter::RefreshSelectLevelUI() const {
  const World::AreaLevelInfo& level = *nowFocusAreaInfo->NowSelectLevelInfo();
  nowSelectLevel->SetText(level.AreaLevel()->LevelName());
  nowSelectLevelFrame->SetSprite(
      SpritePackageManager::Instance().FindSprite(SpritePackageHash::AreaLevelButtonFrames, level.AreaLevel()->LevelType));
  // A place has its name once a way leads there.
  for (const LocationTapPoint& point : generatedTapPoints) {
    // The selected level may lack this place; then the name is hidden and its text left alone.
    const LocationInfoPtr location = level.GetLocationInfo(point.SettingData.PlaceNo);
    point.Name->Transform()->Parent()->Host()->SetActive(location && location->IsRouteOpened());
    if (location) point.Name->SetText(location->Location()->Name);
  }
}

}  // namespace Radez::QV::UI
