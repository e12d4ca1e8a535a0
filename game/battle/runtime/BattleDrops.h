#pragma once
#include <set>
#include <unordered_map>

#include "game/battle/runtime/Fwd.h"
#include "game/data/quests/Quests.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Battle {

// What a won battle yields.
struct BattleResult {
  std::vector<std::uint16_t> TreasureSourceIDs;  // in the order in which they were opened
  std::uint32_t Gold = 0;
  std::uint32_t Mana = 0;
  std::uint16_t ClearTime = 0;  // seconds
};

// The same as the player is shown it.
struct DropsInfo {
  std::uint32_t Gold = 0;
  std::uint32_t Mana = 0;
  std::vector<std::uint8_t> Items;  // display types
};

// Books what fallen enemies and opened boxes leave. The amounts are drawn from the quest's seed while it loads, so all players of a room
// find the same. A treasure source is named by its place in the map's list, from 1; 0 is none.
class BattleDrops {
public:
  using DropsByKey = Models::QuestEnemies::DropsByKey;

  void PrecalculateGoldAndMana();
  const DropsByKey& PrecalculatedDrops() const { return precalculatedDrops; }

  // The enemy is the internalId-th of that spawner.
  void RegisterActor(const Ref<Actor>& actor, std::int32_t spawnerId, std::int32_t internalId);

  // Each enemy and each box counts once; in the tutorial nothing does.
  void GetEnemyDrops(const Ref<Actor>& actor);
  void GetGoldAndManaFromWoodBox(std::int32_t targetId, const Ref<Engine::Transform>& box);
  void OpenTreasure(std::uint16_t treasureSourceId);

  std::uint16_t GetTreasureByActor(const Ref<Actor>& actor) const;
  static std::vector<std::uint8_t> GetDisplayTypeByTreasure(std::uint16_t treasureSourceId);

  // Pickups that fly from there to their counters; each tells `AcquireItems` when it arrives.
  static void CreateEffects(const Ref<Engine::Transform>& from, std::uint32_t gold, std::uint16_t treasureSourceId);

  const BattleResult& Result() const { return result; }
  void SyncDropResult(BattleResult mastersResult);
  DropsInfo Info() const;

private:
  struct Origin {
    std::int32_t SpawnerId = 0;
    std::uint16_t TreasureSourceId = 0;
  };
  struct Amounts {
    std::uint32_t Gold = 0, Mana = 0;
  };

  bool MayBook(std::int32_t targetId);
  Amounts GetGoldAndManaByActor(const Ref<Actor>& actor);
  Amounts GetGoldAndManaOfWoodBox();
  Amounts TakeNext(const Models::QuestEnemies::EnemyKey& key);
  void Book(Amounts amounts);

  DropsByKey precalculatedDrops;
  std::unordered_map<std::int32_t, Origin> origins;  // by view id
  std::set<std::int32_t> droppedTargetIds;
  BattleResult result;
  std::vector<std::pair<double, BattleResult>> books;  // as they stood at each time
  bool isFinal = false;
};

}  // namespace Radez::QV::Battle
