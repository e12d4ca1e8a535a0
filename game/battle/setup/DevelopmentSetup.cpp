#include "game/battle/setup/DevelopmentSetup.h"

#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/setup/DataBridge.h"
#include "game/battle/setup/DevelopmentParameters.h"
#include "game/data/battle/BattleRecords.h"
#include "game/data/quests/Quests.h"
#include "game/net/ApiRequest.h"
#include "protocol/api/Syncs.h"

namespace Radez::QV::Battle {
namespace {

void ToAssetBundlePath(std::string& path) {
  for (char& sign : path) sign = static_cast<char>(std::tolower(static_cast<unsigned char>(sign)));
}

// The pictures of the buttons are looked up by name, as they are written.
CharacterBundles WithBundlePaths(CharacterBundles bundles) {
  for (std::string* path : {&bundles.Model, &bundles.AnimatorController, &bundles.RightWeapon, &bundles.LeftWeapon, &bundles.FacialIcon,
                            &bundles.FinishCamera, &bundles.FinishCharacter, &bundles.FinishFacial})
    ToAssetBundlePath(*path);
  std::ranges::for_each(bundles.ActiveSkillAnimations, ToAssetBundlePath);
  std::ranges::for_each(bundles.CueSheetPackages, ToAssetBundlePath);
  return bundles;
}

}  // namespace

REGISTER(LoadRequestAssetsStandalone)

BattleSetupControllerOnDevelopment::BattleSetupControllerOnDevelopment(Ref<LoadRequestAssetsStandalone> assets)
    : BattleSetupController(std::make_shared<const Models::Battle::Quest>(Models::Battle::Quest::Dummy(assets->Difficulty))),
      assets(assets) {}

Routine BattleSetupControllerOnDevelopment::LoadScenes() {
  // It may be the first thing that this device ever plays: the answer brings the tables and the list of bundles.
  co_await Networking::Ask(Protocol::SyncsMasterRequest{});
  const auto& map = assets->PvEMap;
  std::vector<std::string> paths{map.finishMapPath, map.collisionPath, map.mapPath};
  std::erase(paths, "");
  std::ranges::for_each(paths, ToAssetBundlePath);
  co_await Load(paths);
}

// The tuning comes first here: it holds the hits, and they say which effects are needed.
Routine BattleSetupControllerOnDevelopment::LoadAssets() {
  for (const std::int32_t id : assets->PartyParameter) {
    const auto character = std::ranges::find(assets->CharacterAssetsList, id, &LoadRequestAssetsStandalone::CharacterAssets::characterId);
    if (character != assets->CharacterAssetsList.end())
      AddCharacter(Quest()->My().AccountId, static_cast<std::uint32_t>(id), WithBundlePaths(*character));
  }
  co_await Load(AssetManagements::AssetBundleList(1, AdjustersBundle()));
  if (HasFailed()) co_return;
  co_await BattleAdjusters::Setup();

  const std::vector<HitDataPtr> hits = BattleAdjusters::Instance()->SkillParameter->AllHitDatas();
  co_await Load(BattleBundles(hits));
  if (HasFailed()) co_return;
  co_await SetupSpawners(hits);
  SetDataBridge(std::make_unique<Battle::DataBridge>(assets->PartyParameter, TakeCharacterAssets()));
}

}  // namespace Radez::QV::Battle
