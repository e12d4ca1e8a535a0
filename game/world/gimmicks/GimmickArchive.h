#pragma once
#include "game/battle/models/Fwd.h"
#include "game/battle/skills/Fwd.h"
#include "game/data/Fwd.h"
#include "game/world/gimmicks/GimmickBehavior.h"
#include "game/world/maps/Treasures.h"

namespace Radez::QV::Maps::Gimmicks {

using Battle::EnemyRank;

// What the gimmicks and enemies of one map share.
class GimmickArchive : public Engine::Asset {
  FIELDS(GimmickArchive, (Ref<MapAdjusters>, adjusters),
         // Outside a quest: of broken minions, minions, key enemies and bosses.
         (IntProperty, minionLevel), (IntProperty, normalLevel), (IntProperty, keyLevel), (IntProperty, bossLevel),
         (TreasureSourceCollectionProperty, treasureSourceCollections), (EnemySourceCollectionProperty, enemySourceCollections),
         (OptionalObject, defaultSpawnEffect), (std::string, spawnCueSheetName), (std::string, spawnCueName),
         (OptionalObject, defaultExitEffect), (std::string, exitCueSheetName), (std::string, exitCueName),
         (std::string, deathAreaCueSheetName), (std::string, deathAreaCueName),
         // Found by their names: "en_01203_0001"; "01203_0001" or "01203"; "en_01203_0001.sheet".
         (std::vector<Ref<SceneObject>>, enemyModelCaches),
         (std::vector<Ref<Animations::SerializableAnimatorOverrideController>>, enemyAnimatorControllerCaches),
         (std::vector<Ref<Engine::DataFile>>, enemySoundCaches))

public:
  const Ref<MapAdjusters>& Adjusters() const { return adjusters; }

  static Models::RowPtr<Models::Quest> RunningQuest();  // none in a battle that no quest began

  // --- Levels: the quest's, or outside a quest the map's own ---
  std::int32_t GetEnemyLevel(EnemyRank rank) const;
  std::int32_t GetEnemyLevel(const Models::RowPtr<Models::Quest>& quest, EnemyRank rank) const;
  std::int32_t GetMapSceneLevel(EnemyRank rank) const;

  // --- Of the difficulty in force ---
  const std::vector<TreasureSource>& TreasureSources() const { return treasureSourceCollections->Sources; }
  const std::vector<EnemySource>& EnemySources() const { return enemySourceCollections->Sources; }
  // The first source of that gimmick, or of that enemy of a spawner, counted from 1; 0: it gives no treasure.
  std::uint16_t TreasureSourceId(std::int32_t gimmickId, std::optional<std::int32_t> internalId = {}) const;

  // --- Coming and going ---
  Ref<SceneObject> DefaultSpawnEffect() const { return defaultSpawnEffect.value_or(nullptr); }
  Ref<SceneObject> DefaultExitEffect() const { return defaultExitEffect.value_or(nullptr); }
  void PlaySpawnSound() const;
  void PlayExitSound() const;
  void PlayDeathAreaSound() const;

  // --- An enemy's looks; none when the map has not brought them ---
  Ref<SceneObject> GetEnemyModel(std::int32_t raceNo, std::int32_t enemyNo, std::int32_t skinCode) const;
  Ref<Animations::SerializableAnimatorOverrideController> GetEnemyModelController(std::int32_t raceNo, std::int32_t enemyNo,
                                                                                  std::int32_t skinCode) const;
  Ref<Engine::DataFile> GetEnemySound(std::int32_t raceNo, std::int32_t enemyNo, std::int32_t skinCode) const;
};

}  // namespace Radez::QV::Maps::Gimmicks
