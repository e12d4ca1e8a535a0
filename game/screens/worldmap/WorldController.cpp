#include "game/screens/worldmap/WorldController.h"

#include "engine/maths/Random.h"
#include "game/app/scenes/SceneArguments.h"
#include "game/battle/runtime/BattlePopups.h"
#include "game/data/quests/UserQuests.h"
#include "game/data/quests/UserWorlds.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/screens/worldmap/QuestHelperManager.h"
#include "game/screens/worldmap/QuestSceneArguments.h"
#include "game/ui/popup/OpenPopup.h"
#include "game/ui/toast/Toaster.h"

namespace Radez::QV::World {

REGISTER(WorldController)

using Models::RowPtr;
using Networking::Ask;
using SceneManagements::SceneRootManager;
namespace SceneNames = SceneManagements::SceneNames;

void WorldController::OnCreated() { UI::Present<WorldController>() = this; }

// --- Building it ---

void WorldController::Initialize(const WorldInitializeData& initializeData, std::vector<MiniBanner> banners) {
  if (std::exchange(isInitialized, true)) return;
  miniBanners = std::move(banners);
  nowFocusRegion = initializeData.StartRegion();
  ChangeFocusArea(initializeData.StartArea());
  ChangeFocusLocation(initializeData.StartLocation());
  openedShrineLocations = initializeData.OpenedShrineLocations();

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

AssetManagements::AssetBundleList WorldController::UsingAssetBundleDescriptors() {
  std::vector<std::string> names{nowFocusRegion->SkySceneAssetBundleName(), nowFocusRegion->TerrainSceneAssetBundleName(),
                                 nowFocusRegion->LightSceneAssetBundleName()};
  for (const auto area : nowFocusRegion->Areas()) names.push_back(area->AssetBundleName());
  std::ranges::copy(areaHeroController.Descriptors(), std::back_inserter(names));
  return names;
}

void WorldController::PrepareWorld() {
  std::vector<UI::AreaCellData> cells;  // the farthest area stands at the top
  for (const auto area : nowFocusRegion->Areas())
    if (Models::UserAreaLevels::IsMatch(*area)) cells.emplace(cells.begin(), area);
  scrollerController.Register(std::move(cells));

  worldGenerator.Generate(*nowFocusRegion);
  ChangeFocusArea(nowFocusArea);
  if (!nowFocusAreaInfo.Value()) throw std::runtime_error("The area at which the map opens is not on it");
  if (nowFocusLocation) Events::ChangeSelectAreaLevelEvent::Get(nowFocusArea, nowFocusLocation->AreaLevel()->LevelType).PublishScene();
  ForceFocus();
  areaHeroController.Initialize();
  SyncScroll(true);
  SyncRegionCurveRate();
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
  const float span = WorldGenerator::AreaSpace * static_cast<float>(std::max(cellCount - 1, 0));
  return span * (1 - std::clamp(position, -1.0f, 2.0f));
}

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
  if (area.Id == nowFocusArea->Id || (isListMoving.HasValue() && isListMoving.Value())) return;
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
  for (const auto shrine : std::exchange(openedShrineLocations, {}))
    Toast::Toaster::RegisterSystemToastMessage(Engine::Format(Engine::Localize("Messages/OpenedShrine"), shrine->Name));
}

void WorldController::OpenHelperSelectPopup() const {
  UI::Popup::PopupManager::Instance().OpenPopup<UI::Popup::PopupBase>(UI::Popup::PopupInitializeBaseData(helperSelectPopup)).Subscribe();
}

// --- A quest is chosen ---

namespace {

// Runs in the talk's scene, when the map is long gone.
Routine OnClearStoryQuest() {
  const auto answer = co_await Ask(Protocol::QuestsCompleteRequest{});
  if (!answer) {
    co_await Engine::EveryFrames(2).First();  // an error that leads elsewhere goes first
    SceneRootManager::Instance().LoadNextScene(SceneNames::Quest);
  } else if (answer->Payload.FirstQuestRewards.empty()) {
    const auto argument = std::make_shared<SceneManagements::QuestSceneArgument>(UI::UnlockQuestInfo(answer->Payload));
    SceneRootManager::Instance().LoadNextScene(SceneNames::Quest, argument);
  } else {
    UI::Popup::ResultPopupInitializeData result(*answer);
    result.IgnoreOpenSE();
    UI::Popup::Open(result);
  }
}

Routine StartStoryQuest(std::uint32_t questId) {
  const auto answer = co_await Ask(Protocol::QuestsStartRequest{
      .QuestId = questId, .UserPartyId = Models::UserParties::GetDefaultParty()->Id, .Token = Engine::Random::Guid()});
  if (!answer) co_return;
  const auto story = std::make_shared<SceneManagements::PlayTalkArgument>(answer->Payload.StoryCode, [] { OnClearStoryQuest(); });
  SceneRootManager::Instance().LoadNextScene(SceneNames::Talk, story);
}

}  // namespace

Routine WorldController::QuestSelect(RowPtr<Models::UserQuest> selectQuest) {
  const auto quest = selectQuest->Quest();
  if (quest->IsMatchQuestType(Protocol::QuestType::Story)) co_return co_await StartStoryQuest(quest->Id);

  using User = QuestHelperManager::User;
  QuestHelperManager& helpers = QuestHelperManager::Instance();
  QuestHelperManager::Helper helper;
  if (quest->IsMatchHelperType(Protocol::HelperType::QuestHelper)) {
    if (!helpers.IsCachedQuestHelper(quest->Id)) {
      auto answer = co_await Ask(Protocol::QuestsHelperRequest{.QuestId = quest->Id});
      if (!answer) co_return;
      if (!answer->SealedPart().empty()) helpers.CacheQuestHelper(quest->Id, Protocol::TakeSealed<User>(*answer));
    }
    helper = helpers.TryGetQuestHelper(quest->Id);
  } else if (quest->IsMatchHelperType(Protocol::HelperType::FriendHelper)) {
    if (!helpers.IsCachedFriendHelpers()) {
      auto answer = co_await Ask(Protocol::QuestsFriendsRequest{});
      if (!answer) co_return;
      if (!answer->SealedPart().empty()) helpers.CacheFriendHelpers(Protocol::TakeSealed<std::vector<User>>(*answer));
    }
    if (helpers.IsCachedFriendHelpers()) helper = helpers.FriendHelpers().front();
  }
  helpers.AssignAllPartyHelper(helper);
  SceneRootManager::Instance().NowSceneRoot()->ScreenChanger().ChangeScreen(UI::QuestScreens::Prepare, true,
                                                                            std::make_shared<Screens::SelectQuestArgument>(selectQuest));
}

}  // namespace Radez::QV::World
