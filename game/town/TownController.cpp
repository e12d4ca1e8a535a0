/*
 * Sets up the player's town, keeps the list of its placements and records when the player leaves.
 * Initialize joins an offline room, subscribes to the construction and present events, and builds
 * the placements and the player's character from the user data. AssetBundleNames reads both and so
 * has to come after it. PrepareTown sets isPreparedTown, and until then OnAppPaused does nothing.
 * The placements are shared with the views, and changes to them are announced through events, the
 * badge and the renewed reminders.
 */
#include "game/town/TownController.h"

#include "engine/data/Log.h"
#include "engine/data/Preferences.h"
#include "engine/net/Rooms.h"
#include "game/app/links/NotificationManager.h"
#include "game/app/scenes/SceneRoot.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/PoolManager.h"
#include "game/foundation/events/App.h"
#include "game/foundation/events/Inbox.h"
#include "game/foundation/objects/SceneSingle.h"
#include "game/foundation/rendering/TimeSlots.h"
#include "game/foundation/time/Times.h"
#include "game/town/buildings/CompleteConstructionScreenPresenter.h"
#include "game/town/buildings/TownPlacement.h"
#include "game/town/home/TownCamera.h"
#include "game/town/home/TownPlayableCharacter.h"
#include "game/town/residents/TownResidentController.h"
#include "game/town/zadezede/TownRequestZadezedeGather.h"

namespace Radez::QV::Home {

REGISTER(TownController)

using SceneManagements::SceneRootManager;

namespace {

void RenewReminders() {
  Notification::NotificationManager::RefreshLocalNotification(Notification::NotificationType::LOCAL_PLACEMENT_CONSTRUCTION);
}

// Lower ranks come first in the list: buildings still at work (0), those whose time is up but
// which wait to be completed (1), established ones (2), and the rest (3).
int ListRankOf(const TownPlacementPtr& placement) {
  if (placement->IsConstruction()) return placement->RemainingTime() > 0s ? 0 : 1;
  return placement->IsEstablished() ? 2 : 3;
}

}  // namespace

Ref<TownController> TownController::Instance() { return SceneSingle<TownController>(); }

void TownController::OnCreated() { SceneSingle<TownController>() = this; }

void TownController::OnDestroyed() {
  // The pointers are shared, so others may still hold a placement after the town has gone; it is
  // disposed of here and not left to the last owner.
  for (const TownPlacementPtr& placement : placementInfos) placement->Dispose();
}

// --- Coming home ---

void TownController::Initialize(Banners banners) {
  // A second call changes nothing, and its banners are dropped. Without this, the events would be
  // subscribed twice and the placements listed twice.
  if (std::exchange(isInitialized, true)) return;
  miniBanners = std::move(banners);
  JoinRoom();
  EventBroker().Receive<StartConstructionEvent>().Subscribe([] { RenewReminders(); }).AddTo(this);
  EventBroker()
      .Receive<CompletedConstructionEvent>()
      .Subscribe([this](const CompletedConstructionEvent& completed) { OnCompletedConstruction(completed.TargetTownPlacement()); })
      .AddTo(this);
  Postman::GlobalBroker().Receive<Events::PresentReceivedEvent>().Subscribe([this] { ShowPresentedPlacements(); }).AddTo(this);
  PreparePlacements();
  playableCharacter =
      std::make_shared<TownPlayableCharacter>(*initialPlayableCharacterAttitude, Models::UserParties::GetDefaultParty()->LeaderPartyHero());
  ObjectPooling::PoolManager::Clear();

  const Ref<TownResidentController> residents = TownResidentController::Instance();
  residents->Initialize();
  // The actor may come later than this call; each one that is set is registered, and an empty
  // reference is passed over.
  player.NotNull().Subscribe([residents](const Ref<Actor>& actor) { residents->RegisterReactionTarget(actor->Transform()); }).AddTo(this);
}

// Actors need a room, also one who is alone.
void TownController::JoinRoom() {
  Engine::RoomService& rooms = Engine::RoomService::Get();
  // An open room is left first, as the mode is to change before the offline room is joined.
  if (rooms.InRoom()) rooms.Disconnect();
  rooms.SetOffline(true);
  rooms.JoinRoom("offlineroom");
  // Not from a room with others, which the player has entered meanwhile.
  SceneRootManager::ReceiveFinishedSceneEvent()
      .Where([] { return Engine::RoomService::Get().IsOffline(); })
      .Subscribe([] { Engine::RoomService::Get().Disconnect(); })
      .AddTo(this);
}

void TownController::PreparePlacements() {
  for (const auto record : Models::UserPlacements::All()) {
    // Each link may be missing: the level, its placement, a viewer for the type, a point with that
    // number, and the skin. One gap is enough to leave the record out with a warning, while the
    // others are still placed.
    const auto level = record->PlacementLevel();
    const auto placement = level ? level->Placement() : nullptr;
    const auto viewer = placement ? ViewerOf(*placement) : nullptr;
    const TownPlacementSettings::Point* point = viewer ? viewer->FindPoint(placement->PlaceNo) : nullptr;
    if (point && record->PlacementSkin())
      placementInfos.push_back(std::make_shared<TownPlacement>(record, viewer->Transform(), *point));
    else
      Engine::Log::Warn("The town has no place for the player's placement {}", record->Id);
  }
  // Renewed even when no placement was found, so that the reminders match the list as it is now.
  RenewReminders();
  Events::RefreshHomeFooterBadgeEvent::Get().PublishGlobal();
}

Ref<TownPlacementSettingsViewer> TownController::ViewerOf(const Models::Placement& placement) const {
  switch (static_cast<Protocol::PlacementType>(placement.PlacementType)) {
    case Protocol::PlacementType::Building: return buildingPlacementSetting;
    case Protocol::PlacementType::Decoration: return decorationPlacementSetting;
    case Protocol::PlacementType::Infra: return infrastructurePlacementSetting;
  }
  // Reached for a type outside the three above. The empty reference makes PreparePlacements skip
  // the record.
  return {};
}

std::vector<std::string> TownController::AssetBundleNames() const {
  std::vector<std::string> names;
  for (const TownPlacementPtr& placement : placementInfos) {
    if (placement->IsEstablished()) names.push_back(placement->ModelBundle());
    if (placement->IsConstruction()) names.push_back(placement->IconBundle());
  }
  // The character is made in Initialize; before that this pointer is null and must not be
  // followed.
  std::ranges::copy(playableCharacter->AssetBundleNames(), std::back_inserter(names));
  std::ranges::copy(TownResidentController::Instance()->AssetBundleNames(), std::back_inserter(names));
  return names;
}

void TownController::PrepareTown() {
  // The flag does two things: it keeps the setup to one run, and it lets OnAppPaused start its
  // work.
  if (std::exchange(isPreparedTown, true)) return;
  TimeSlots::TimeSlotManager::ChangeToIndex(timeZoneSettings->NowTimeZoneIndex());
  TownRequestZadezedeGather::Instance()->Setup();
  // At each attempt: one may be refused, and the player then stays on.
  SceneRootManager::ReceiveStartTransitionSceneEvent().Subscribe([this] { RegistFinishedTime(); }).AddTo(this);
}

// --- Leaving it ---

void TownController::OnAppPaused(bool isPaused) {
  if (!isPreparedTown) return;
  if (!isPaused) {
    // Time has passed while the app was away, so the placements are refreshed from the records
    // they already hold.
    for (const TownPlacementPtr& placement : placementInfos) placement->RefreshUserPlacement(placement->UserPlacement());
    return;
  }
  // Stored at the pause already, because the system may end an app in the background without
  // further notice.
  RegistFinishedTime();
  const Ref<TownRequestZadezedeGather> reporter = TownRequestZadezedeGather::Instance();
  // The report is left out while a scene is loading or the reporter is still busy with an earlier
  // request.
  if (!SceneRootManager::Instance().IsLoading().Value() && !reporter->IsConnecting()) reporter->RequestQuietly();
}

// Each call overwrites the last, so after a refused transition the next attempt or pause puts a
// later time in its place.
void TownController::RegistFinishedTime() const { Engine::Preferences::Set(FinishedTimeKey, TimeManagements::Times::UtcNow().TicksText()); }

// --- The plots ---

std::vector<TownPlacementPtr> TownController::PlacementInfos() const {
  // Sorts a copy: placementInfos keeps the order of the user data, and placements of equal rank
  // keep that order among themselves.
  std::vector<TownPlacementPtr> sorted = placementInfos;
  std::ranges::stable_sort(sorted, {}, ListRankOf);
  return sorted;
}

int TownController::ConstructionCount() const {
  return static_cast<int>(std::ranges::count_if(placementInfos, &TownPlacement::IsConstruction));
}

int TownController::NowEstablishedCount() const {
  // Counts those that are not unused: of five placements with two unused, the result is 3.
  return static_cast<int>(std::ranges::count(placementInfos, false, &TownPlacement::IsUnused));
}

int TownController::MaxEstablishCount() const {
  for (const TownPlacementPtr& placement : placementInfos)
    if (const auto buff = placement->MaxPlacementsBuff()) return Engine::Floor<int>(buff->Amount);
  return 0;
}

// A building from the present box waits on its plot to be completed.
void TownController::ShowPresentedPlacements() const {
  for (const TownPlacementPtr& placement : placementInfos) {
    // Only unused plots are reloaded, so a building that was already shown is not announced again.
    if (!placement->IsUnused()) continue;
    placement->ReloadUserPlacement();
    // Other presents arrive by the same event; a plot that they did not change is passed over
    // here.
    if (!placement->IsConstruction()) continue;
    StartConstructionEvent().Set(placement).PublishScene();
    Events::RefreshHomeFooterBadgeEvent::Get().PublishGlobal();
  }
}

void TownController::OnCompletedConstruction(const TownPlacementPtr& placement) const {
  auto& screens = SceneRootManager::Instance().NowSceneRoot()->ScreenChanger();
  // The name of the present screen is read before the change takes place, and so names the one the
  // player comes from.
  screens.ChangeScreen("CompleteConstructionScreen", false,
                       std::make_shared<Screens::CompleteConstructionScreenArgument>(placement, screens.NowScreen()->Name()));
  // The finished building no longer needs its reminder, and the badge has to be counted anew.
  RenewReminders();
  Events::RefreshHomeFooterBadgeEvent::Get().PublishGlobal();
}

}  // namespace Radez::QV::Home
