/*
 * Keeps the running count of gold, mana and treasure in a battle. PrecalculateGoldAndMana fills
 * queues of amounts by enemy key, and RegisterActor notes where each enemy came from; both must
 * precede the enemy's fall. A fall or a broken box then takes the next amounts from its queue,
 * books them and starts the pickups. Each booking also stores a timed copy of the whole result,
 * which SyncDropResult uses to reconcile the count with the master's.
 */
#include "game/battle/runtime/BattleDrops.h"

#include "engine/core/Clock.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/hud/BattlePlayingUIHolder.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/status/ActorStatus.h"
#include "game/data/battle/BattleRecords.h"
#include "game/data/battle/Enemies.h"
#include "game/foundation/events/Battle.h"
#include "game/world/gimmicks/Enemies.h"
#include "game/world/gimmicks/GimmickArchive.h"
#include "game/world/maps/MapStatus.h"
#include "game/world/pickups/ItemSpawner.h"

namespace Radez::QV::Battle {

using Models::QuestEnemies;

void BattleDrops::PrecalculateGoldAndMana() {
  const Models::Battle::Quest& quest = *BattleManager::QuestData();
  precalculatedDrops = QuestEnemies::PrecalculateDrops(quest.QuestEnemies(), quest.Seed);
}

// --- Enemies ---

void BattleDrops::RegisterActor(const Ref<Actor>& actor, std::int32_t spawnerId, std::int32_t internalId) {
  const auto archive = Maps::MapStatus::Archive();
  // An enemy left unregistered here later yields neither gold nor mana nor treasure, as all three
  // are looked up through its origin.
  if (!archive) return;
  origins[actor->ViewId()] = {spawnerId, archive->TreasureSourceId(spawnerId, internalId)};
}

std::uint16_t BattleDrops::GetTreasureByActor(const Ref<Actor>& actor) const {
  const auto origin = origins.find(actor->ViewId());
  return origin == origins.end() ? 0 : origin->second.TreasureSourceId;
}

void BattleDrops::GetEnemyDrops(const Ref<Actor>& actor) {
  // MayBook marks the id as it asks, so the null check goes first, and a second call for the same
  // target ends here. Enemies and boxes share that one set of ids.
  if (!actor || !MayBook(actor->TargetID())) return;
  // This removes the amounts from their queue, so they are read once and kept for the effect
  // below.
  const Amounts amounts = GetGoldAndManaByActor(actor);
  const std::uint16_t treasure = GetTreasureByActor(actor);
  Book(amounts);
  if (treasure != 0) OpenTreasure(treasure);
  // It is the player's from the blow on, but he sees it only when the body bursts.
  actor->Receive<Events::Battle::SpawnRequestItemEffect>()
      .First()
      .Subscribe([actor, gold = amounts.Gold, treasure] { CreateEffects(actor->Transform(), gold, treasure); })
      .AddTo(actor);
}

// Those of an endless spawner leave nothing.
BattleDrops::Amounts BattleDrops::GetGoldAndManaByActor(const Ref<Actor>& actor) {
  using namespace Maps::Gimmicks;
  const auto origin = origins.find(actor->ViewId());
  if (origin == origins.end()) return {};
  const auto spawner = GimmickBuilder::Find<GimmickBehaviorEnemySpawner>(origin->second.SpawnerId);
  if (!spawner || !spawner->CanSetupDrop()) return {};
  const ActorStatus& status = *actor->Status();
  return TakeNext(
      QuestEnemies::EnemyKey::GetFromStatus(status.CharacterID(), static_cast<std::uint8_t>(status.EnemyRank()), status.Level()));
}

// --- Wooden boxes: to the quest's tables they are one more kind of enemy ---

void BattleDrops::GetGoldAndManaFromWoodBox(std::int32_t targetId, const Ref<Engine::Transform>& box) {
  // A missing box must not use up its target id, hence the order of the two checks.
  if (!box || !MayBook(targetId)) return;
  const Amounts amounts = GetGoldAndManaOfWoodBox();
  Book(amounts);
  CreateEffects(box, amounts.Gold, 0);
}

BattleDrops::Amounts BattleDrops::GetGoldAndManaOfWoodBox() {
  const auto archive = Maps::MapStatus::Archive();
  if (!archive || !archive->Adjusters()) return {};
  const std::int32_t enemyId = archive->Adjusters()->WoodBoxEnemyID();
  const auto row = Models::Enemies::First<&Models::Enemy::Id>(enemyId);
  // An enemy without a row counts as rank 1, and the rank also decides the level that goes into
  // the key.
  const std::uint8_t rank = row ? row->EnemyRank : 1;
  return TakeNext(QuestEnemies::EnemyKey::GetFromStatus(enemyId, rank, archive->GetEnemyLevel(static_cast<EnemyRank>(rank))));
}

// --- The books ---

bool BattleDrops::MayBook(std::int32_t targetId) { return !BattleManager::IsTutorial() && droppedTargetIds.insert(targetId).second; }

// Amounts belong to a key, not to a certain enemy, so it does not matter which of several equals
// falls first. With golds 10, 12 and manas 1, 2 the first to fall gives 10 and 1, the second 12
// and 2, a third nothing. Both queues are popped together to keep the pairs intact.
BattleDrops::Amounts BattleDrops::TakeNext(const QuestEnemies::EnemyKey& key) {
  const auto found = precalculatedDrops.find(key);
  if (found == precalculatedDrops.end()) return {};
  auto& [golds, manas] = found->second;
  if (golds.empty() || manas.empty()) return {};
  const Amounts next{golds.front(), manas.front()};
  golds.pop_front();
  manas.pop_front();
  return next;
}

// The master's count makes all alike: what has just fallen, or falls after the win, falls for each player at another moment, and for some
// after their report. But he takes nothing from the others that they have long seen.
void BattleDrops::SyncDropResult(BattleResult mastersResult) {
  // In seconds. At time 100, entries from 93, 96 and 99 lose the last two, being later than 95,
  // and the one from 93 speaks for what the player has long seen.
  constexpr double lastMoment = 5;
  result = std::move(mastersResult);
  while (!books.empty() && books.back().first > Engine::Clock::RealTime() - lastMoment) books.pop_back();
  if (!books.empty()) {
    const BattleResult& seen = books.back().second;
    // Both figures are totals of the same battle, so the larger is taken and they are not added:
    // 50 seen against the master's 40 stays 50, against 60 becomes 60.
    result.Gold = std::max(result.Gold, seen.Gold);
    result.Mana = std::max(result.Mana, seen.Mana);
    for (const std::uint16_t id : seen.TreasureSourceIDs)
      if (std::ranges::count(result.TreasureSourceIDs, id) == 0) result.TreasureSourceIDs.push_back(id);
  }
  // In multiplayer the count is closed from here on: OpenTreasure and Book return at once, though
  // pickups may still fly. A player alone goes on booking.
  isFinal = Environment::Instance().IsMultiPlay();
}

void BattleDrops::OpenTreasure(std::uint16_t treasureSourceId) {
  if (isFinal) return;
  result.TreasureSourceIDs.push_back(treasureSourceId);
  // Stores the whole result and not just the change, so the latest entry that survives
  // SyncDropResult is enough by itself.
  books.emplace_back(Engine::Clock::RealTime(), result);
}

void BattleDrops::Book(Amounts amounts) {
  if (isFinal) return;
  result.Gold += amounts.Gold;
  result.Mana += amounts.Mana;
  books.emplace_back(Engine::Clock::RealTime(), result);
}

// --- What the player sees of it ---

std::vector<std::uint8_t> BattleDrops::GetDisplayTypeByTreasure(std::uint16_t treasureSourceId) {
  const QuestDataPtr& quest = BattleManager::QuestData();
  if (!quest || !quest->Treasures || treasureSourceId == 0) return {};
  const auto found = std::ranges::find(*quest->Treasures, treasureSourceId, &Models::Battle::Treasure::TreasureSourceId);
  return found == quest->Treasures->end() ? std::vector<std::uint8_t>() : found->DisplayTypes;
}

DropsInfo BattleDrops::Info() const {
  DropsInfo info{.Gold = result.Gold, .Mana = result.Mana};
  // A source may add several items, and one that the quest does not list adds none.
  for (const std::uint16_t id : result.TreasureSourceIDs) std::ranges::copy(GetDisplayTypeByTreasure(id), std::back_inserter(info.Items));
  return info;
}

void BattleDrops::CreateEffects(const Ref<Engine::Transform>& from, std::uint32_t gold, std::uint16_t treasureSourceId) {
  using Events::Battle::AcquireItems;
  const Ref<Maps::ItemSpawner> spawner = Maps::ItemSpawner::Instance();
  const Ref<BattlePlayingUIHolder> hud = BattlePlayingUIHolder::Instance();
  // The amounts are booked apart from this, so without a spawner or HUD just the display is lost.
  if (!spawner || !hud) return;
  const auto onArrival = [&spawner](const Maps::ItemSpawner::Pickups& pickups, void (*count)(std::int32_t amount)) {
    // Each pickup reports its own amount on arrival, so the counter rises step by step. The
    // subscriptions are tied to the spawner and end with it.
    for (const Maps::PickupPtr& pickup : pickups)
      pickup->CompleteInhal().Subscribe([pickup, count] { count(pickup->ResourceAmount()); }).AddTo(spawner);
  };
  if (gold != 0)
    onArrival(spawner->SpawnGold(hud->CoinIcon(), from->Position(), static_cast<std::int32_t>(gold)),
              [](std::int32_t amount) { AcquireItems::Get(amount, 0, {}).PublishScene(); });
  // For treasure, the number a pickup carries is its display type, not a quantity.
  if (treasureSourceId != 0)
    onArrival(spawner->SpawnTreasure(hud->TreasureIcon(), from->Position(), GetDisplayTypeByTreasure(treasureSourceId)),
              [](std::int32_t displayType) { AcquireItems::Get(0, 0, {static_cast<std::uint8_t>(displayType)}).PublishScene(); });
}

}  // namespace Radez::QV::Battle
