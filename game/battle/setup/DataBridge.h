#pragma once
#include "engine/audio/CueSheet.h"
#include "game/battle/runtime/Fwd.h"
#include "game/battle/setup/LoadedAssets.h"
#include "game/battle/skills/Fwd.h"
#include "game/data/battle/Enemies.h"

namespace Radez::QV {
class SizeHolder;
}

namespace Radez::QV::Battle {

// All that a hero of the battle is made of.
struct CharacterEntity : CharacterObjects {
  std::uint64_t AccountId = 0;
  CharacterSpecPtr CharacterSpec;
  AdditionalEffectPtr AdditionalEffect;                  // what the hero's party gives him, or none
  std::map<std::string, Engine::CueSheetPtr> CueSheets;  // by tag
};

// Carries what was loaded into the running battle: the heroes of each player, the quest's kinds of enemies, and whose battle it is.
class DataBridge {
public:
  using CharacterEntity = Battle::CharacterEntity;

  // That of the running battle; none while it loads, and outside a battle.
  static const DataBridge* Current();

  DataBridge(const Models::Battle::Quest& quest, const LoadedAssets& loaded);
  // For the development battle: one player with those heroes.
  DataBridge(const std::vector<std::int32_t>& characterIds, const LoadedAssets& loaded);

  // By account, in the order of the party. The helper has an entry of his own.
  const std::map<std::uint64_t, std::vector<CharacterEntityPtr>>& AllyCharacterEntities() const { return allyCharacterEntities; }
  std::vector<CharacterEntityPtr> EntitiesOf(std::uint64_t accountId) const;

  std::uint64_t MyAccountId() const { return myAccountId; }
  bool IsExistHelper() const { return helperId.has_value(); }
  std::uint64_t HelperId() const { return helperId.value_or(0); }

  // Also for enemies that only the map knows of. None for an id that nobody knows.
  CharacterSpecPtr GetEnemySpec(std::int32_t enemyId, std::int32_t level, const Ref<SizeHolder>& size) const;

private:
  void AddEntity(const LoadedAssets& loaded, std::uint64_t accountId, std::uint32_t heroEvolutionId, CharacterSpecPtr spec,
                 AdditionalEffectPtr effect);
  static void OptimizeAssetBundleMemoryCaches(const LoadedAssets& loaded);

  std::map<std::uint64_t, std::vector<CharacterEntityPtr>> allyCharacterEntities;
  std::map<std::int32_t, Models::RowPtr<Models::Enemy>> enemies;
  std::uint64_t myAccountId = 0;
  std::optional<std::uint64_t> helperId;
};

}  // namespace Radez::QV::Battle
