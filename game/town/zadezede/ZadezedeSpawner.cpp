#include "game/town/zadezede/ZadezedeSpawner.h"

#include <sstream>

#include "engine/data/Preferences.h"
#include "game/app/links/NotificationManager.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/data/town/ResourceBuffer.h"
#include "game/data/town/Zadezedes.h"
#include "game/foundation/events/Home.h"
#include "game/foundation/time/FrameRate.h"
#include "game/foundation/time/Times.h"
#include "game/town/TownController.h"

namespace Radez::QV::ZadezedeSystems {

REGISTER(ZadezedeSpawner)

using Engine::DateTime;
using Engine::Preferences;
using Notification::NotificationManager;
using TimeManagements::Times;

namespace {

// Never below 0: the clock may have been put right since.
float SecondsSince(DateTime moment) { return std::max(static_cast<float>(Seconds(Times::UtcNow() - moment).count()), 0.0f); }
DateTime After(DateTime moment, float seconds) { return moment + Engine::ToTimeSpan(Seconds(seconds)); }

std::optional<DateTime> FinishedTime() { return DateTime::FromTicksText(Preferences::GetString(Home::TownController::FinishedTimeKey)); }

}  // namespace

void ZadezedeSpawner::OnCreated() {
  resourceZadezede.Initialize(Transform()->Position());
  itemZadezede.Initialize(Transform()->Position());
  NotificationManager::CancelLocalNotifications(Notification::NotificationType::LOCAL_MANA_CHARGED);
}

void ZadezedeSpawner::SetPlayer(const Ref<Engine::Transform>& transform, Protocol::JobType job) {
  playerJobType = job;
  if (std::exchange(playerTransform, transform)) return;
  spawnResourceZadezedeWait = spawnSettings->RandomSpawnWait();
  SpawnItemZadezedeFromUserZadezedes();
  SpawnResourceZadezedeFromSetup();
  Postman::GlobalBroker()
      .Receive<Events::ZadezedeSystems::PostedZadezedeGather>()
      .Subscribe([this] { SpawnItemZadezedeFromUserZadezedes(); })
      .AddTo(this);
  // Once more when the picture has gone: one that broke meanwhile has paid, and must not be back at the next visit.
  using SceneManagements::SceneRootManager;
  Engine::Merge(SceneRootManager::ReceiveStartTransitionSceneEvent().AsUnit(), SceneRootManager::ReceiveFinishedSceneEvent().AsUnit())
      .Subscribe([this] { RegistCreatedResourceZadezede(); })
      .AddTo(this);
}

// --- While the player is here ---

void ZadezedeSpawner::OnFrame() {
  if (!playerTransform || (spawnResourceZadezedeWait -= TimeManagements::DeltaTime::Unscaled()) > 0) return;
  for (std::int32_t left = spawnSettings->RandomSpawnNumber(); left > 0; --left) SpawnResourceZadezede(Times::UtcNow());
  spawnResourceZadezedeWait = spawnSettings->RandomSpawnWait();
}

void ZadezedeSpawner::Spawn(RegionController& regions, Zadezede::Birth birth) {
  birth.AdditiveMana = spawnSettings->AdditiveMana;
  birth.StatusSettings = statusSettings;
  birth.PlayerJobType = playerJobType;
  const RegionController::Spot spot = regions.TakeAwayFrom(playerTransform->Position());
  const Ref<Zadezede> creature =
      Engine::Instantiate(zadezede, Transform(), {.Position = regions.PositionOf(spot)})->GetComponent<Zadezede>();
  creature->Initialize(birth);
  instances.push_back(creature);
  Subscription::Of([self = Ref<ZadezedeSpawner>(this), &regions, spot, creature] {
    if (!self) return;
    regions.GiveBack(spot);
    std::erase_if(self->instances, [&](const Ref<Zadezede>& each) { return !each || each == creature; });
  }).AddTo(creature);
}

// One that was gathered stays in the table until the server has heard of it.
void ZadezedeSpawner::SpawnItemZadezedeFromUserZadezedes() {
  const std::vector<std::uint32_t>& gathered = UserData::ResourceBuffer::Instance().Local().ZadezedeIds;
  for (const auto record : Models::UserZadezedes::All())
    if (itemZadezede.CanSpawn() && std::ranges::count(gathered, record->Id) == 0 && spawnedItemZadezedeIds.insert(record->Id).second)
      Spawn(itemZadezede, {.ZadezedeId = record->Id, .CreatedTime = Times::UtcNow(), .GrowthSettings = itemZadezedeGrowthSettings});
}

// With all that it has grown since.
void ZadezedeSpawner::SpawnResourceZadezede(DateTime createdTime) {
  if (!CanGrow() || !resourceZadezede.CanSpawn()) return;
  Spawn(resourceZadezede, {.Mana = spawnSettings->RandomInitialMana() + SecondsSince(createdTime) * spawnSettings->AdditiveMana,
                           .CreatedTime = createdTime,
                           .GrowthSettings = resourceZadezedeSpawnWeight->RandomGrowthSettings()});
}

// --- Coming back ---

void ZadezedeSpawner::SpawnResourceZadezedeFromSetup() {
  if (!CanGrow()) return;
  const std::string createdTimes = Preferences::GetString(CreatedTimesKey);
  if (createdTimes.empty() && Preferences::GetString(Home::TownController::FinishedTimeKey).empty()) {
    // The first visit finds every point taken.
    const DateTime created = After(Times::UtcNow(), -spawnSettings->InitialManaMax / spawnSettings->AdditiveMana);
    while (resourceZadezede.CanSpawn()) SpawnResourceZadezede(created);
    return;
  }
  std::istringstream pieces(createdTimes);
  for (std::string piece; std::getline(pieces, piece, ',');)
    if (const auto created = DateTime::FromTicksText(piece)) SpawnResourceZadezede(*created);
  Preferences::Delete(CreatedTimesKey);
  if (const auto finished = FinishedTime()) SpawnResourceZadezedeFromFinishedHomeScene(*finished);
}

void ZadezedeSpawner::SpawnResourceZadezedeFromFinishedHomeScene(DateTime finished) {
  const float elapsed = SecondsSince(finished);
  for (float at = spawnSettings->RandomSpawnWait(); at < elapsed && CanGrow() && resourceZadezede.CanSpawn();
       at += spawnSettings->RandomSpawnWait())
    for (std::int32_t left = spawnSettings->RandomSpawnNumber(); left > 0; --left) SpawnResourceZadezede(After(finished, at));
}

void ZadezedeSpawner::OnAppPaused(bool isPaused) {
  if (!playerTransform) return;
  if (isPaused) return RegistCreatedResourceZadezede();
  NotificationManager::CancelLocalNotifications(Notification::NotificationType::LOCAL_MANA_CHARGED);
  const auto finished = FinishedTime();
  if (!finished) return;
  // In the background they gain a mana a second.
  for (const Ref<Zadezede>& creature : instances) creature->UpdateMana(SecondsSince(*finished));
  SpawnResourceZadezedeFromFinishedHomeScene(*finished);
}

// --- Leaving ---

void ZadezedeSpawner::RegistCreatedResourceZadezede() const {
  std::string times;
  for (const Ref<Zadezede>& creature : instances)
    if (creature->IsResourceZadezede() && !creature->IsBroken()) times += (times.empty() ? "" : ",") + creature->CreatedTime().TicksText();
  Preferences::Set(CreatedTimesKey, times);
  NotificationManager::RefreshLocalZadezedeChargedNotification(CompletedAtResourceZadezede());
}

DateTime ZadezedeSpawner::CompletedAtResourceZadezede() const {
  if (!CanGrow()) return Times::Now();
  const ZadezedeSpawnSettings& settings = *spawnSettings;
  if (const auto free = static_cast<float>(resourceZadezede.CurrentSpawnableCount()); free > 0)
    return After(Times::Now(), free * settings.SpawnWaitMax / static_cast<float>(settings.SpawnNumberMin) +
                                   (resourceZadezedeSpawnWeight->LargestManaLimit() - settings.InitialManaMin) / settings.AdditiveMana);
  float most = 0;
  for (const Ref<Zadezede>& creature : instances)
    if (creature->IsResourceZadezede()) most = std::max(most, creature->RemainAdditiveMana());
  return After(Times::Now(), most / settings.AdditiveMana);
}

}  // namespace Radez::QV::ZadezedeSystems
