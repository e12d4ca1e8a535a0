/*
 * Shows a region as a row of islands with one in focus, and leads the player into an area, a
 * neighbouring region or home. WorldController holds the shared state: the order of its generated
 * areas places the rail's dots, the mark and the arrows' steps, and its focused area drives what
 * they show through subscriptions. Dots and arrows only ask it to move; texts and mark follow when
 * the focus changes. A tap on the map arrives as a SelectAreaEvent, which sets the place that the
 * camera zooms to on the way out.
 */
#include "game/screens/worldmap/screens/RegionScreenPresenter.h"

#include "game/data/account/Users.h"
#include "game/data/quests/UserWorlds.h"
#include "game/net/Trackings.h"
#include "game/screens/worldmap/QuestSceneArguments.h"
#include "game/screens/worldmap/WorldController.h"
#include "game/ui/icons/SpritePackages.h"
#include "game/ui/menu/GlobalMenuUI.h"

namespace Radez::QV::UI {

REGISTER(RegionNavigationDot)
REGISTER(AreaProgress)
REGISTER(RegionScreenPresenter)

using World::AreaInfoPtr;
using World::WorldController;

namespace {

constexpr float dotSpacing = 100;

// The position among the generated areas, and so also on the rail. An area that is not among them
// gives the size of the list, one past the last.
int IndexOf(const Models::Area& area) {
  const auto& areas = WorldController::Instance()->GeneratedAreaInfos();
  return static_cast<int>(std::ranges::find(areas, area.Id, [](const AreaInfoPtr& info) { return info->Area()->Id; }) - areas.begin());
}

// So many steps from there, if the player may go to it.
AreaInfoPtr OpenNeighbour(const Models::Area& area, int step) {
  const auto& areas = WorldController::Instance()->GeneratedAreaInfos();
  // A step below the first area gives -1, which wraps to a huge unsigned number, so one bounds
  // check covers both ends: with three areas, -1 and 3 both yield none.
  const auto index = static_cast<std::size_t>(IndexOf(area) + step);
  return index < areas.size() && areas[index]->IsUnlock() ? areas[index] : nullptr;
}

// Before the first region of the events' world lies the main road, as far as the player has come on it.
Models::RowPtr<Models::Region> RegionBeyond(const Models::Region& here, bool isOnwards) {
  // Counts on regions being listed by rising Id, so that the nearest is the first of the higher
  // ones or the last of the lower ones. From region 2 of 1, 2 and 3, that gives 3 or 1.
  const auto beyond =
      here.World()->Regions().Where([&](const Models::Region& each) { return isOnwards ? each.Id > here.Id : each.Id < here.Id; });
  if (isOnwards) return beyond.First();
  if (!beyond.empty() || !here.World()->IsMatchWorldType(Protocol::WorldType::Event)) return beyond.Last();
  const auto isOnHisRoad = [](const Models::Region& each) {
    return each.World()->IsMatchWorldType(Protocol::WorldType::Normal) && each.Areas().First(Models::UserAreaLevels::IsMatch);
  };
  return Models::Regions::All().Where(isOnHisRoad).Last();
}

// By a quest the scene is told which area to show. None when the player has not come there.
Models::RowPtr<Models::Quest> QuestAtBorder(const Models::Region& region, bool isNearSide) {
  // Going onwards the player enters at the first area that he has reached, going back at the last
  // one: the side that borders on the region he leaves.
  const auto reached = region.Areas().Where(Models::UserAreaLevels::IsMatch);
  const auto area = isNearSide ? reached.First() : reached.Last();
  if (!area) return nullptr;
  const auto location = AreaCellData(area).Locations.First([](const Models::Location& each) { return !each.Quests().empty(); });
  return location ? location->Quests().First() : nullptr;
}

}  // namespace

// --- Its parts ---

void RegionNavigationDot::Initialize(const World::AreaInfo& info) {
  // Lock, colour and touch are set once from the state at this moment; afterwards only the sprite
  // follows the focus.
  const auto area = info.Area();
  lockIcon->Host()->SetActive(!info.IsUnlock());
  dotIcon->SetColor(info.IsUnlock() ? Colour::White : Colour{0.5f, 0.5f, 0.5f});
  button->SetInteractable(info.IsUnlock());
  button->OnClick().Subscribe([area] { WorldController::Instance()->MoveToArea(*area); }).AddTo(this);
  WorldController::Instance()
      ->NowFocusAreaInfo()
      .Subscribe([this, area](const AreaInfoPtr& focus) {
        const bool isFocused = focus && focus->Area()->Id == area->Id;
        dotIcon->SetSprite(SpritePackageManager::Instance().FindSprite(SpritePackageHash::RegionNavigationDotIcons, isFocused));
      })
      .AddTo(this);
}

void AreaProgress::SetData(const World::AreaLevelInfo& info) const {
  frame->SetSprite(SpritePackageManager::Instance().FindSprite(SpritePackageHash::AreaLevelInfoFrames, info.AreaLevel()->LevelType));
  level->SetText(info.AreaLevel()->LevelName());
  progress->SetText(Engine::Format(Engine::Localize("Words/Percentage"), info.ProgressPercent()));
}

// Runs on each move in, so the tap is bound to the visit. Bound to the button's life, the
// subscriptions would pile up and one tap would load the scene several times.
void RegionCrossing::Initialize(const Models::Region& here, bool isOnwards, Subscriptions& visit) const {
  const auto region = RegionBeyond(here, isOnwards);
  const auto quest = region ? QuestAtBorder(*region, isOnwards) : nullptr;
  button->Host()->SetActive(static_cast<bool>(quest));
  if (!quest) return;
  caption->SetText(region->Name);
  button->OnClick()
      .Subscribe([quest] {
        using namespace SceneManagements;
        SceneRootManager::Instance().LoadNextScene(SceneNames::Quest,
                                                   std::make_shared<QuestSceneArgument>(quest, QuestSceneArgument::OpenType::Region));
      })
      .AddTo(visit);
}

// --- Coming and going ---

Routine RegionScreenPresenter::OnStartMoveIn(bool /*isBack*/) {
  const Ref<WorldController> world = WorldController::Instance();
  world->ChangeVisibleFilter(false);
  // Drops the place of an earlier visit, so that OnEndMoveOut does not aim the camera at it.
  world->ChangeFocusLocation(nullptr);
  if (!std::exchange(isGeneratedNavigationDots, true)) GenerateNavigationDots();
  // Puts the mark in place without a tween. This reads the focused area unchecked, so one must be
  // set before the screen moves in.
  RefreshFocusMarkPosition(true);
  regionName->SetText(world->NowFocusRegion()->Name);

  world->NowFocusAreaInfo()
      .Subscribe([this](const AreaInfoPtr& area) {
        if (area) SetFocusArea(*area);
      })
      .AddTo(Disposable());
  Broker& broker = WorldController::EventBroker();
  broker.Receive<Events::RegionBeginScrollEvent>()
      .Subscribe([this] { Engine::FadeTo(focusAreaCanvasGroup, 0, 100ms); })
      .AddTo(Disposable());
  broker.Receive<Events::RegionEndScrollEvent>().Subscribe([this] { Engine::FadeTo(focusAreaCanvasGroup, 1, 100ms); }).AddTo(Disposable());
  // Leaving in the middle of a scroll can miss the event that fades the group back in, so each
  // visit starts with it fully visible.
  focusAreaCanvasGroup->SetAlpha(1);
  WhenClicked(UpArrow.Button, [this] { ChangeFocusArea(+1); });
  WhenClicked(DownArrow.Button, [this] { ChangeFocusArea(-1); });
  nextRegion.Initialize(*world->NowFocusRegion(), true, Disposable());
  previousRegion.Initialize(*world->NowFocusRegion(), false, Disposable());

  Events::GlobalMenu::RefreshFooterArenaIconEvent::Get().PublishGlobal();
  co_await GlobalMenuUI::Instance()->OpenAll(GlobalMenuUIFadeType::Tween);
}

Routine RegionScreenPresenter::OnEndMoveIn(bool /*isBack*/) {
  WorldController::Instance()->ChangeScrollerStatus(true);
  Events::EnableGuideSymbolEvent::Get(this, Transform()).PublishGlobal();
  co_return;
}

// Taps on areas are heard only from here on, so OpenArea cannot change the screen during the move
// in.
void RegionScreenPresenter::OnStartScreen() {
  WorldController::Instance()->NotifyOpenedShrine();
  WorldController::EventBroker()
      .Receive<Events::SelectAreaEvent>()
      .Subscribe([this](const Events::SelectAreaEvent& selected) { OpenArea(selected.SelectAreaCell()); })
      .AddTo(Disposable());
  Networking::Trackings::LogTutorialEvent("tutorial_region");
}

Routine RegionScreenPresenter::OnStartMoveOut(bool /*isBack*/) {
  WorldController::Instance()->ChangeScrollerStatus(false);
  Events::DisableGuideSymbolEvent::Get(this).PublishGlobal();
  co_return;
}

// The area's screen comes in when the camera has arrived.
Routine RegionScreenPresenter::OnEndMoveOut(bool /*isBack*/) {
  const Ref<WorldController> world = WorldController::Instance();
  const World::LocationInfoPtr location = world->NowFocusLocationInfo();
  // After a tap on an island, OpenArea has set both the area and the place read here. With no
  // place in focus, the zero vector is passed instead.
  world->RegionCamera().PlayZoomIn(world->NowFocusAreaInfo().Value()->SettingData()->CameraSettings(),
                                   location ? location->LocationSettingData().Focus() : vec3(0), false);
  co_await Engine::Until{[world] { return world->RegionCamera().Status() != World::RegionCamera::StatusType::Zooming; }};
}

void RegionScreenPresenter::OnClickedBackButton() {
  if (Models::Users::IsTutorialCompleted())
    SceneManagements::SceneRootManager::Instance().LoadNextScene(SceneManagements::SceneNames::Home);
}

// At the farthest place of its road that is open.
void RegionScreenPresenter::OpenArea(const AreaCellData& cell) {
  // A place without a record for this player counts as closed.
  const auto isOpen = [](const Models::Location& location) {
    const auto reached = location.UserLocations().First();
    return reached && !reached->IsMatchStatus(Protocol::LocationStatus::Locked) &&
           location.IsMatchLocationType(Protocol::LocationType::Normal);
  };
  // If places 1 and 2 are open and 3 is locked, this picks 2, in whatever order the cell lists
  // them. A cell with no open place ignores the tap.
  const auto farthest = cell.Locations.Where(isOpen).OrderBy([](const Models::Location& location) { return location.PlaceNo; }).Last();
  if (!farthest) return;
  // Area and place must both be in focus before ChangeScreen, since the move out reads them for
  // its zoom.
  WorldController::Instance()->ChangeFocusArea(cell.Area);
  WorldController::Instance()->ChangeFocusLocation(farthest);
  Events::ChangeSelectAreaLevelEvent::Get(cell.Area, static_cast<std::uint8_t>(Protocol::LevelType::Normal)).PublishScene();
  ChangeScreen(QuestScreens::Area, true);
}

// --- The rail, and the area in focus ---

void RegionScreenPresenter::GenerateNavigationDots() {
  float height = 0;
  for (const AreaInfoPtr& area : WorldController::Instance()->GeneratedAreaInfos()) {
    const auto dot = Engine::Instantiate(dotTemplate, navigationRoot);
    dot->Host()->SetActive(true);
    dot->Transform()->SetLocalPosition({0, height, 0});
    dot->Initialize(*area);
    height += dotSpacing;
  }
  navigationRoot->Host()->SetActive(height > dotSpacing);  // one island alone leaves nothing to choose
  // Three areas put dots at 0, 100 and 200 and leave height at 300, so the bar becomes 250 long.
  navigationBar->SetSizeDelta({navigationBar->SizeDelta().x, height - dotSpacing / 2});
}

void RegionScreenPresenter::SetFocusArea(const World::AreaInfo& area) {
  areaName->SetText(area.Area()->Name);
  const auto& levels = area.AreaLevelInfos();
  // Rows are added when an area has more levels than any before it, and then kept: with three made
  // and two levels to show, the third is only hidden.
  while (generatedAreaProgresses.size() < levels.size())
    generatedAreaProgresses.push_back(Engine::Instantiate(areaProgressTemplate, areaProgressRoot));
  for (std::size_t index = 0; index < generatedAreaProgresses.size(); ++index) {
    generatedAreaProgresses[index]->Host()->SetActive(index < levels.size());
    if (index < levels.size()) generatedAreaProgresses[index]->SetData(*levels[index]);
  }
  RefreshFocusMarkPosition(false);
}

void RegionScreenPresenter::RefreshFocusMarkPosition(bool isIgnoreTween) {
  const auto area = WorldController::Instance()->NowFocusAreaInfo().Value()->Area();
  const vec3 place(0, dotSpacing * static_cast<float>(IndexOf(*area)), 0);
  // A tween left from the last change of focus would go on pulling the mark away from its new
  // place.
  markMotion.Kill();
  if (isIgnoreTween)
    navigationMark->SetLocalPosition(place);
  else
    markMotion = Engine::MoveLocalTo(navigationMark, place, 1s).Ease(Engine::Ease::OutExpo);
  // Only the icon goes. The button may still be tapped, which is why ChangeFocusArea looks for an
  // open neighbour again.
  UpArrow.ArrowIcon->SetActive(OpenNeighbour(*area, +1) != nullptr);
  DownArrow.ArrowIcon->SetActive(OpenNeighbour(*area, -1) != nullptr);
}

void RegionScreenPresenter::ChangeFocusArea(int step) const {
  const Ref<WorldController> world = WorldController::Instance();
  // Steps from the aimed area, not the focused one, so that a second tap during a move counts from
  // where the first one leads.
  if (const AreaInfoPtr neighbour = OpenNeighbour(*world->AimedArea(), step)) world->MoveToArea(*neighbour->Area());
}

}  // namespace Radez::QV::UI
