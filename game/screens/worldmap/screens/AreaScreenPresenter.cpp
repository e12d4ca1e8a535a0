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

Routine AreaScreenPresenter::OnStartMoveIn(bool /*isBack*/) {
  const Ref<WorldController> world = WorldController::Instance();
  world->ChangeVisibleFilter(false);
  nowFocusAreaInfo = world->NowFocusAreaInfo().Value();
  DestroyGeneratedTapPoints();
  RefreshSelectLevelUI();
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
  if (!Models::Users::IsTutorialCompleted()) return;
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
  return std::clamp(std::clamp(x, -furthest, furthest) - x, -width / 2, width / 2);
}

}  // namespace

void AreaScreenPresenter::GenerateTapPoints() {
  const LocationInfoPtr focus = WorldController::Instance()->NowFocusLocationInfo();
  for (const auto& place : nowFocusAreaInfo->SettingData()->LocationSettings()) {
    const auto button = Engine::Instantiate(tapPointButton, locationTapPointsRoot);
    button->Host()->SetActive(true);
    button->OnClick().Subscribe([this, placeNo = place.PlaceNo] { OnTapLocation(placeNo); }).AddTo(button);
    generatedTapPoints.push_back({button, button->GetComponentInChildren<Engine::Label>(), place});
    if (focus && focus->Location()->PlaceNo == place.PlaceNo)
      Events::EnableGuideSymbolEvent::Get(this, button->Transform()).PublishGlobal();
  }
  RefreshSelectLevelUI();
  UpdateScreen();
}

void AreaScreenPresenter::DestroyGeneratedTapPoints() {
  for (const LocationTapPoint& point : std::exchange(generatedTapPoints, {})) Engine::Destroy(Ref<SceneObject>(point.TapArea->Host()));
}

void AreaScreenPresenter::UpdateScreen() const {
  World::RegionCamera& camera = WorldController::Instance()->RegionCamera();
  camera.Move(areaScroller->Velocity(), nowFocusAreaInfo->SettingData()->CameraSettings());
  const auto seenAt = [&](const Ref<Engine::Transform>& point) {
    return UIUtility::ScreenPointToLocalPointInRectangle(*camera.UsingCamera(), *locationTapPointsRoot, point->Position());
  };
  for (const LocationTapPoint& point : generatedTapPoints) {
    const auto sign = seenAt(point.SettingData.LocationPoint), ground = seenAt(point.SettingData.StandingPoint);
    if (!sign || !ground) continue;
    point.TapArea->Transform()->SetLocalPosition({*sign, 0});
    // Just below the place's ring, which is the smaller the further it is: lower down it would hide the sign of the next.
    Engine::RectTransform& tag = *Engine::RectTransform::Of(point.Name->Transform()->Parent());
    tag.SetLocalPosition({ShiftIntoView(sign->x, tag.Size().x), (ground->y - sign->y) * 1.3f - 14, 0});
  }
}

void AreaScreenPresenter::OnTapLocation(int placeNo) {
  const Ref<WorldController> world = WorldController::Instance();
  const LocationInfoPtr tapped = nowFocusAreaInfo->NowSelectLevelInfo()->GetLocationInfo(placeNo);
  if (!tapped || !tapped->IsRouteOpened()) return;
  if (!tapped->IsUnlock()) {
    if (const auto condition = tapped->Location()->ShrineCondition())
      Popup::Show<Popup::LockShrineConditionsPopup>({lockShrineConditionsPopup, tapped->Location(), condition}).Subscribe();
    return;
  }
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
  if (const auto chosen = co_await Popup::Show<Popup::LevelSelectPopup>(levels)) ChangeSelectLevel(*chosen);
}

// The hero and the camera go to the last place that is open there.
void AreaScreenPresenter::ChangeSelectLevel(std::uint8_t levelType) {
  if (levelType == nowFocusAreaInfo->NowSelectLevelInfo()->AreaLevel()->LevelType || !nowFocusAreaInfo->IsUnlockLevel(levelType)) return;
  Events::ChangeSelectAreaLevelEvent::Get(nowFocusAreaInfo->Area(), levelType).PublishScene();
  RefreshSelectLevelUI();
  Events::ChangeLocationPointEvent::Get(true, false).PublishScene();

  const auto& locations = nowFocusAreaInfo->NowSelectLevelInfo()->LocationInfos();
  const auto last = std::find_if(locations.rbegin(), locations.rend(), std::mem_fn(&World::LocationInfo::IsUnlock));
  if (last == locations.rend()) return;
  const Ref<WorldController> world = WorldController::Instance();
  world->ChangeFocusLocation((*last)->Location());
  Events::MoveIntoTargetLocationEvent::Get().PublishScene();
  const Engine::Tween glide = world->RegionCamera().TweenMoveToTarget((*last)->LocationSettingData().Focus(), focusTweenDuration);
  areaScroller->SetEnabled(false);
  glide.Completed().Subscribe([this] { areaScroller->SetEnabled(true); }).AddTo(Disposable());
}

void AreaScreenPresenter::RefreshSelectLevelUI() const {
  const World::AreaLevelInfo& level = *nowFocusAreaInfo->NowSelectLevelInfo();
  nowSelectLevel->SetText(level.AreaLevel()->LevelName());
  nowSelectLevelFrame->SetSprite(
      SpritePackageManager::Instance().FindSprite(SpritePackageHash::AreaLevelButtonFrames, level.AreaLevel()->LevelType));
  // A place has its name once a way leads there.
  for (const LocationTapPoint& point : generatedTapPoints) {
    const LocationInfoPtr location = level.GetLocationInfo(point.SettingData.PlaceNo);
    point.Name->Transform()->Parent()->Host()->SetActive(location && location->IsRouteOpened());
    if (location) point.Name->SetText(location->Location()->Name);
  }
}

}  // namespace Radez::QV::UI
