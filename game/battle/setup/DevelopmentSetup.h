#pragma once
// A battle without a quest: "BattleScene" opened with no argument loads a map and a party that are written down by hand.
#include "engine/core/Asset.h"
#include "game/battle/setup/BattleSetupController.h"

namespace Radez::QV::Battle {

// Names of bundles may be written in any case.
class LoadRequestAssetsStandalone : public Engine::Asset {
public:
  struct MapAssets {
    FIELDS(MapAssets, (std::string, mapPath), (std::string, collisionPath), (std::string, finishMapPath))  // each may be left out
  };
  struct CharacterAssets : CharacterBundles {
    FIELDS(CharacterAssets, (std::int32_t, characterId))
  };
  // The party is a list of ids, of characters here and in the CharacterParameter.
  FIELDS(LoadRequestAssetsStandalone, (MapAssets, PvEMap), (std::uint8_t, Difficulty), (std::vector<CharacterAssets>, CharacterAssetsList),
         (std::vector<std::int32_t>, PartyParameter))
};

class BattleSetupControllerOnDevelopment : public BattleSetupController {
public:
  explicit BattleSetupControllerOnDevelopment(Ref<LoadRequestAssetsStandalone> assets);

  Routine LoadScenes() override;
  Routine LoadAssets() override;

private:
  Ref<LoadRequestAssetsStandalone> assets;
};

}  // namespace Radez::QV::Battle
