/*
 * Answers what the gimmicks and enemies of one map ask of their shared data: levels, treasure
 * numbers, sounds and looks. Levels come from the running quest, or from the map's own numbers
 * when there is none. Looks are found by building a name from race, enemy and skin numbers and
 * comparing it with the names of the cached assets, so a renamed asset is no longer found. The
 * lookups change nothing, and a failed one gives null or 0.
 */
#include "game/world/gimmicks/GimmickArchive.h"

#include "game/battle/models/SerializableAnimatorOverrideController.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/skills/CharacterSpec.h"
#include "game/data/battle/BattleRecords.h"
#include "game/data/quests/Quests.h"

namespace Radez::QV::Maps::Gimmicks {

REGISTER(GimmickArchive)

namespace {

// The zeros keep kinds apart: race 1, enemy 12 gives "00112" and race 11, enemy 2 gives "01102",
// where both would be "112" without them.
std::string KindName(std::int32_t raceNo, std::int32_t enemyNo) { return Engine::Format("{0:D3}{1:D2}", raceNo, enemyNo); }
std::string LookName(std::int32_t raceNo, std::int32_t enemyNo, std::int32_t skinCode) {
  return Engine::Format("{0}_{1:D4}", KindName(raceNo, enemyNo), skinCode);
}

template <class T>
Ref<T> Named(const std::vector<Ref<T>>& assets, const std::string& name) {
  // Empty entries are passed over before their name is read. Of two assets with one name the first
  // wins.
  const auto found = std::ranges::find_if(assets, [&](const Ref<T>& asset) { return asset && asset->Name() == name; });
  return found == assets.end() ? nullptr : *found;
}

}  // namespace

Models::RowPtr<Models::Quest> GimmickArchive::RunningQuest() {
  const auto& run = Battle::BattleManager::QuestData();
  return run && run->QuestId != 0 ? Models::Quests::First<&Models::Quest::Id>(run->QuestId) : nullptr;
}

std::int32_t GimmickArchive::GetEnemyLevel(EnemyRank rank) const { return GetEnemyLevel(RunningQuest(), rank); }

std::int32_t GimmickArchive::GetEnemyLevel(const Models::RowPtr<Models::Quest>& quest, EnemyRank rank) const {
  if (!quest) return GetMapSceneLevel(rank);
  switch (rank) {
    case EnemyRank::MinionBroken: return quest->MinionBrokenLevel;
    case EnemyRank::Minion: return quest->MinionLevel;
    case EnemyRank::Key: return quest->KeyLevel;
    default: return quest->BossLevel;
  }
}

std::int32_t GimmickArchive::GetMapSceneLevel(EnemyRank rank) const {
  switch (rank) {
    case EnemyRank::MinionBroken: return minionLevel.Value();
    case EnemyRank::Minion: return normalLevel.Value();
    case EnemyRank::Key: return keyLevel.Value();
    default: return bossLevel.Value();
  }
}

std::uint16_t GimmickArchive::TreasureSourceId(std::int32_t gimmickId, std::optional<std::int32_t> internalId) const {
  const std::vector<TreasureSource>& sources = TreasureSources();
  const auto found = std::ranges::find_if(sources, [&](const TreasureSource& source) {
    // Without an internalId the source's own is compared with itself, so the gimmick's id alone
    // decides.
    return source.GimmickId == gimmickId && source.InternalId == internalId.value_or(source.InternalId);
  });
  // The number is the place in the list plus one: a match at index 2 gives 3. Reordering the
  // sources renumbers them, and the cast holds numbers up to 65535.
  return found == sources.end() ? 0 : static_cast<std::uint16_t>(found - sources.begin() + 1);
}

void GimmickArchive::PlaySpawnSound() const { PlayCue(spawnCueSheetName, spawnCueName); }
void GimmickArchive::PlayExitSound() const { PlayCue(exitCueSheetName, exitCueName); }
void GimmickArchive::PlayDeathAreaSound() const { PlayCue(deathAreaCueSheetName, deathAreaCueName); }

Ref<SceneObject> GimmickArchive::GetEnemyModel(std::int32_t raceNo, std::int32_t enemyNo, std::int32_t skinCode) const {
  return Named(enemyModelCaches, "en_" + LookName(raceNo, enemyNo, skinCode));
}

// One set of motions mostly serves all skins.
Ref<Animations::SerializableAnimatorOverrideController> GimmickArchive::GetEnemyModelController(std::int32_t raceNo, std::int32_t enemyNo,
                                                                                                std::int32_t skinCode) const {
  // Skin 7 of race 12, enemy 3 tries "01203_0007" first and then "01203".
  const auto own = Named(enemyAnimatorControllerCaches, LookName(raceNo, enemyNo, skinCode));
  return own ? own : Named(enemyAnimatorControllerCaches, KindName(raceNo, enemyNo));
}

Ref<Engine::DataFile> GimmickArchive::GetEnemySound(std::int32_t raceNo, std::int32_t enemyNo, std::int32_t skinCode) const {
  return Named(enemySoundCaches, "en_" + LookName(raceNo, enemyNo, skinCode) + ".sheet");
}

}  // namespace Radez::QV::Maps::Gimmicks
