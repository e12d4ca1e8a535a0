/*
 * Runs the map of one region: a swiped list of areas decides where the region model stands and
 * which area is in focus. Initialize takes the starting point and subscribes to the list and to
 * the frame; PrepareWorld then fills the list, generates the islands and sets camera, scroll and
 * bend without gliding. From then on the list leads: a snapped cell changes the focus and is
 * published, and the region follows the scroll position frame by frame.
 */
#include "game/screens/worldmap/WorldController.h"

#include "game/data/quests/UserWorlds.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/screens/worldmap/WorldInitializeData.h"
#include "game/ui/popup/OpenPopup.h"
#include "game/ui/toast/Toaster.h"

namespace Radez::QV::World {

REGISTER(WorldController)

using Models::RowPtr;

void WorldController::OnCreated() { UI::Present<WorldController>() = this; }

// --- Building it ---

void WorldController::Initialize(const WorldInitializeData& initializeData, std::vector<MiniBanner> banners) {
  // A second call ends here; otherwise the list and the frame would be subscribed twice.
  if (std::exchange(isInitialized, true)) return;
  miniBanners = std::move(banners);
  nowFocusRegion = initializeData.StartRegion();
  // The islands are generated only in PrepareWorld, which therefore calls this again to find the
  // info of the area.
  ChangeFocusArea(initializeData.StartArea());
  ChangeFocusLocation(initializeData.StartLocation());
  openedShrineLocations = initializeData.OpenedShrineLocations();
  hints = initializeData.Hints();

  scrollerController.Initialize();
  airshipController.Initialize(regionCurveRate);
  FollowAreaList();
  Host()
      ->EveryFrame()
      .Subscribe([this] {
        SyncScroll(false);
        SyncRegionCurveRate();
      })
      .AddTo(this);
}

void WorldController::FollowAreaList() {
  scrollerController.SnappedCell()
      .Subscribe([this](const UI::AreaCellData& cell) {
        ChangeFocusArea(cell.Area);
        Events::RegionSnappedEvent::Get(cell.Area).PublishScene();
      })
      .AddTo(this);
  isListMoving = scrollerController.IsMoving();
  isListMoving
      .Subscribe([](bool isMoving) {
        if (isMoving)
          Events::RegionBeginScrollEvent::Get().PublishScene();
        else
          Events::RegionEndScrollEvent::Get().PublishScene();
      })
      .AddTo(this);
}

// Call this before HeroArrival: Descriptors() creates the hero, and without him the arrival is
// reported at once.
AssetManagements::AssetBundleList WorldController::UsingAssetBundleDescriptors() {
  std::vector<std::string> names{nowFocusRegion->SkySceneAssetBundleName(), nowFocusRegion->TerrainSceneAssetBundleName(),
                                 nowFocusRegion->LightSceneAssetBundleName()};
  for (const auto area : nowFocusRegion->Areas()) names.push_back(area->AssetBundleName());
  std::ranges::copy(areaHeroController.Descriptors(), std::back_inserter(names));
  return names;
}

void WorldController::PrepareWorld() {
  std::vector<UI::AreaCellData> cells;  // the farthest area stands at the top
  // Each reached area is put in front of the earlier ones: areas 1, 2, 3 become cells 3, 2, 1.
  for (const auto area : nowFocusRegion->Areas())
    if (Models::UserAreaLevels::IsMatch(*area)) cells.emplace(cells.begin(), area);
  scrollerController.Register(std::move(cells));

  worldGenerator.Generate(*nowFocusRegion);
  ChangeFocusArea(nowFocusArea);
  if (!nowFocusAreaInfo.Value()) throw std::runtime_error("The area at which the map opens is not on it");
  // Comes before ForceFocus because NowFocusLocationInfo searches the selected level only: a place
  // on another level would not be found, and the camera would stay out.
  if (nowFocusLocation) Events::ChangeSelectAreaLevelEvent::Get(nowFocusArea, nowFocusLocation->AreaLevel()->LevelType).PublishScene();
  ForceFocus();
  areaHeroController.Initialize();
  // Reads the position of the list, so it has to follow the jump in ForceFocus.
  SyncScroll(true);
  SyncRegionCurveRate();
  // Zoomed fully in, the curve is 0 and equals the initial rate, so SyncRegionCurveRate returns
  // without bending. The new islands get their bend here in either case.
  worldGenerator.Bend(regionCurveRate.Value());
}

void WorldController::ForceFocus() {
  scrollerController.JumpToArea(*nowFocusArea);
  const LocationInfoPtr location = NowFocusLocationInfo();
  if (location)
    regionCamera.PlayZoomIn(nowFocusAreaInfo.Value()->SettingData()->CameraSettings(), location->LocationSettingData().Focus(), true);
  else
    regionCamera.PlayZoomOut(true);
  Events::ChangeLocationPointEvent::Get(location != nullptr, true).PublishScene();
}

// --- Every frame ---

float WorldController::ScrollOffset(int cellCount, float position) {
  // With 3 cells the span is 2 * AreaSpace: position 1 gives 0, 0.5 gives AreaSpace, 0 gives the
  // whole span. The clamp lets the list overshoot by one span at either end; one cell or none
  // gives a span of 0.
  const float span = WorldGenerator::AreaSpace * static_cast<float>(std::max(cellCount - 1, 0));
  return span * (1 - std::clamp(position, -1.0f, 2.0f));
}

// Without force each frame covers springSpeed of the rest: at 0.2 a gap of 10 shrinks to 8, then
// to 6.4. The pace therefore depends on the frame rate.
void WorldController::SyncScroll(bool isForce) {
  const float target = ScrollOffset(scrollerController.CellCount(), scrollerController.GetScrollPosition());
  regionModelScrollRoot->SetLocalPosition(
      {0, 0, isForce ? target : Engine::Lerp(regionModelScrollRoot->LocalPosition().z, target, springSpeed)});
}

void WorldController::SyncRegionCurveRate() {
  const float curve = Engine::Lerp(regionCurveValue, 0.0f, regionCamera.ZoomRate());
  if (curve == regionCurveRate.Value()) return;
  regionCurveRate.Set(curve);
  worldGenerator.Bend(curve);
}

// --- What the player looks at ---

void WorldController::ChangeFocusArea(const RowPtr<Models::Area>& area) {
  nowFocusArea = area;
  const auto& infos = GeneratedAreaInfos();
  const auto found = std::ranges::find_if(infos, [&](const AreaInfoPtr& info) { return area && info->Area()->Id == area->Id; });
  nowFocusAreaInfo.Set(found == infos.end() ? nullptr : *found);
}

void WorldController::ChangeFocusLocation(const RowPtr<Models::Location>& location) {
  nowFocusLocation = location;
  // Leaving a place for the whole region keeps the stored one, so the next opening can still
  // return to it.
  if (location)
    Serialization::PlayerPrefsSerializer::SetInt(WorldInitializeData::LastFocusLocationKey, static_cast<std::int32_t>(location->Id));
}

LocationInfoPtr WorldController::NowFocusLocationInfo() const {
  const AreaInfoPtr& area = nowFocusAreaInfo.Value();
  if (!area || !nowFocusLocation) return nullptr;
  for (const LocationInfoPtr& info : area->NowSelectLevelInfo()->LocationInfos())
    if (info->Location()->Id == nowFocusLocation->Id) return info;
  return nullptr;
}

bool WorldController::IsEventWorld() const { return nowFocusRegion->World()->IsMatchWorldType(Protocol::WorldType::Event); }

void WorldController::MoveToArea(const Models::Area& area) {
  // A repeated order for the area already aimed at must not start the sound again. The focus
  // itself changes later, when the list has snapped.
  if (const RowPtr<Models::Area> aimed = AimedArea(); aimed && aimed->Id == area.Id) return;
  scrollerController.SnapToArea(area);
  Media::PlayBuiltin("SE_0010");
}

// --- For the screens ---

void WorldController::ChangeVisibleFilter(bool isEnable) {
  Engine::FadeTo(filter, isEnable ? 1 : 0, 200ms);
  filter->SetBlocksTouches(isEnable);
}

void WorldController::ArriveInFocusArea() const {
  Events::AirshipLandingOrderEvent::Get(nowFocusAreaInfo.Value()->SettingData()).PublishScene();
  Events::ImmigrationAreaEvent::Get().PublishScene();
}

void WorldController::NotifyOpenedShrine() {
  // The exchange empties the list first, so a second call announces nothing again.
  for (const auto shrine : std::exchange(openedShrineLocations, {}))
    Toast::Toaster::RegisterSystemToastMessage(Engine::Format(Engine::Localize("Messages/OpenedShrine"), shrine->Name));
  for (std::string& hint : std::exchange(hints, {}))
    Toast::Toaster::RegisterInstantTalk(Toast::TalkerType::Heroine01, Toast::IconType::Joy,
                                        Engine::Localize("BuiltinInstantTalk/Name_Heroine1"), std::move(hint), 6s);
}

void WorldController::OpenHelperSelectPopup() const {
  UI::Popup::PopupManager::Instance().OpenPopup<UI::Popup::PopupBase>(UI::Popup::PopupInitializeBaseData(helperSelectPopup)).Subscribe();
}

}  // namespace Radez::QV::World
