#pragma once
// Where enemies come from. The room's master alone asks for them; every player hears of each that has come or gone, and so all count alike.
#include "game/battle/skills/CharacterSpec.h"
#include "game/data/Fwd.h"
#include "game/world/ai/Fwd.h"
#include "game/world/gimmicks/GimmickArchive.h"
#include "game/world/gimmicks/SpawnCount.h"

namespace Radez::QV {
class SizeHolder;
}

namespace Radez::QV::Maps::Gimmicks {

// When, and how many.
struct SpawnData {
  FIELDS(SpawnData, (bool, InactiveOnDifficulty),                      // it has no part in this difficulty
         (bool, InactiveOnAwake),                                      // it waits for a task
         (bool, LookAtPlayer, true), (float, Interval),                // seconds; below 1: one enemy each time it is switched on
         (std::int32_t, ConcurrentCount), (std::int32_t, TotalCount),  // below 1: no limit
         (OptionalObject, SpawnEffect), (std::string, SpawnCueSheetName), (std::string, SpawnCueName), (float, SpawnEffectLag, 0.3f))
};
// Who. The looks count where the archive has none.
struct SpecData {
  FIELDS(SpecData, (std::int32_t, SpecID), (std::int32_t, EnemyLevelOffset), (OptionalObject, Model),
         (Ref<Animations::SerializableAnimatorOverrideController>, Controller), (Ref<Engine::DataFile>, CueSheetFile),
         (EnemyRank, Rank))  // unspecified: that of the enemy's row
};
struct DropData {
  FIELDS(DropData, (std::vector<IndexLineupPair>, Lineups))
};
using SpawnDataProperty = DifficultyProperty<SpawnData>;
using SpecDataProperty = DifficultyProperty<SpecData>;
using DropDataProperty = DifficultyProperty<DropData>;

class GimmickBehaviorEnemySpawner : public GimmickBehavior, public Triggers::ITriggerHolder, public ITreasureContainer {
  FIELDS(GimmickBehaviorEnemySpawner, (bool, aliveAfterBattleWin), (SpawnDataProperty, spawnData), (SpecDataProperty, specData),
         (DropDataProperty, dropData), (bool, hasDrop), (std::vector<Ref<AI::AIArchive>>, aiArchives),  // 0: while waiting, 1: in battle
         (Triggers::TriggerSettings, triggerSettings))

public:
  // --- Spawning ---
  void SpawnEnemy();                             // whatever the limits say; the master does it, and the others note that it is due
  void OnEnemyComing(std::int32_t internalId);   // on every player's side, when the master has made one
  void OnEnemySpawned(const Ref<Actor>& enemy);  // on every player's side, once the enemy is set up
  void SetSpawnGambitIndex(std::int32_t index);
  Observable<Ref<Actor>> EnemySpawnedAsObservable() const { return enemySpawned; }
  Observable<Ref<Actor>> EnemyKilledAsObservable() const { return enemyKilled; }

  // --- Counts and limits ---
  const std::vector<Ref<Actor>>& AliveEnemies() const { return spawnedEnemies; }
  std::int32_t AliveEnemyCount() const { return static_cast<std::int32_t>(spawnedEnemies.size()); }
  std::int32_t TotalSpawnedCount() const { return count.TotalSpawned(); }
  std::int32_t AliveAndAboutToSpawnCount() const { return AliveEnemyCount() + count.AboutToSpawn(); }
  bool IsValidInterval() const { return spawnData->Interval >= 1; }
  bool IsConcurrentLimitReached() const;
  bool IsTotalLimitReached() const;
  bool CanSpawn() const;
  bool IsSleeping() const;  // no more will come
  bool IsAllKilled() const { return IsSleeping() && spawnedEnemies.empty(); }
  bool IsInactiveOnDifficulty() const;  // also without a model, or with an enemy that the battle does not know

  // --- The enemy ---
  std::uint16_t SpecID() const { return static_cast<std::uint16_t>(specData->SpecID); }
  const SpecDataProperty& SpecProperty() const { return specData; }
  Models::RowPtr<Models::Enemy> CachedSpec() const;
  std::int32_t RaceNo() const;
  std::int32_t EnemyNo() const;
  std::int32_t SkinCode() const;
  std::string EnemyName() const;
  Gimmicks::EnemyRank OverriddenRank() const { return specData->Rank; }
  Gimmicks::EnemyRank EnemyRank() const;
  std::int32_t EnemyLevel() const;
  const std::vector<Ref<AI::AIArchive>>& AIArchives() const { return aiArchives; }
  Ref<SceneObject> Model() const;
  Ref<Animations::SerializableAnimatorOverrideController> Controller() const;
  Ref<Engine::DataFile> CueSheetFile() const;
  Ref<SizeHolder> CachedSizeHolder() const;
  std::int32_t GetAgentTypeIndex() const;  // the narrowest kind of way that it fits
  std::int32_t GetAgentTypeID() const;

  // --- Its entrance; where nothing is said, the archive's ---
  Ref<SceneObject> SpawnEffect() const { return spawnData->SpawnEffect.value_or(nullptr); }
  const std::string& SpawnCueSheetName() const { return spawnData->SpawnCueSheetName; }
  const std::string& SpawnCueName() const { return spawnData->SpawnCueName; }
  float SpawnEffectLag() const { return spawnData->SpawnEffectLag; }

  // --- Drops ---
  bool CanSetupDrop() const;  // its enemies can be counted beforehand
  bool HasDrop() const;
  const std::vector<IndexLineupPair>& Lineups() const { return dropData->Lineups; }
  std::uint16_t DropSpawnCount() const;
  std::vector<TreasureSource> Sources() const override;

  Triggers::TriggerSettings& TriggerSettingList() override { return triggerSettings; }
  void OnCreated() override;
  void OnStarted() override;
  void OnMapStart() override;
  void Check(MapCheck& check) override;

private:
  template <class T>
  using ArchiveLookUp = Ref<T> (GimmickArchive::*)(std::int32_t, std::int32_t, std::int32_t) const;
  template <class T>
  Ref<T> FromArchive(ArchiveLookUp<T> lookUp, const Ref<T>& own) const;
  void OnActiveChanged(bool isActive);
  void Begin();
  void AskForDueEnemies();
  void OnEnemyGone(const Ref<Actor>& actor);
  quat SpawnRotation() const;
  bool IsEnemyKnown() const;  // to the tables, and to the running quest
  std::int32_t LevelIn(const Models::RowPtr<Models::Quest>& quest) const;

  std::vector<Ref<Actor>> spawnedEnemies;
  SpawnCount count;
  std::int32_t spawnGambitIndex = 1;
  bool isEnemyGroupStarted = false;
  Subject<Ref<Actor>> enemySpawned, enemyKilled;
  SubscriptionSlot spawning;
};

// Spawners that are switched on, watched and announced as one.
class GimmickBehaviorEnemyGroup : public GimmickBehavior, public Triggers::ITriggerHolder {
  FIELDS(GimmickBehaviorEnemyGroup, (PickableCollection, spawnerIDs),
         (std::vector<Seconds>, SpawnersActiveIntervals),  // how long each of them waits when the group is switched on
         (Triggers::TriggerSettings, triggerSettings))

public:
  const PickableCollection& SpawnerIDs() const { return spawnerIDs; }
  void SetSpawnersActive(bool active, bool skipToast);
  void SetSpawnersGambitIndex(std::int32_t index);  // for the enemies to come
  void SwitchGambitsOfAlive(std::int32_t index) const;

  bool IsAllKilled() const;
  std::int32_t AliveEnemyCount() const;
  std::vector<Ref<Actor>> AliveEnemies() const;
  Observable<Ref<Actor>> EnemySpawnedAsObservable() const { return enemySpawned; }
  Observable<Ref<Actor>> EnemyKilledAsObservable() const { return enemyKilled; }

  Triggers::TriggerSettings& TriggerSettingList() override { return triggerSettings; }
  void OnMapStart() override;
  void Check(MapCheck& check) override;

private:
  void Announce();

  std::vector<Ref<GimmickBehaviorEnemySpawner>> spawners;
  Observable<Ref<Actor>> enemySpawned, enemyKilled;
};

}  // namespace Radez::QV::Maps::Gimmicks
