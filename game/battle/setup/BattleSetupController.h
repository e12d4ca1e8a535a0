#pragma once
#include "game/app/bundles/AssetBundleManager.h"
#include "game/app/scenes/ISceneArgument.h"
#include "game/battle/runtime/Fwd.h"
#include "game/battle/setup/LoadedAssets.h"

namespace Radez::QV::Battle {

// What "BattleScene" is opened with: the quest as the server sent it. It knows which bundles that takes, and loads them when the battle
// asks. Each battle has a new one.
class BattleSetupController : public SceneManagements::SceneArgumentBase, public std::enable_shared_from_this<BattleSetupController> {
public:
  explicit BattleSetupController(QuestDataPtr quest);
  ~BattleSetupController() override;

  const QuestDataPtr& Quest() const { return quest; }
  // None until the assets are loaded, and for ever when they could not be.
  const Battle::DataBridge* DataBridge() const { return dataBridge.get(); }

  // All that stays in memory during the battle. The skills must be known by then: they say which effects are needed.
  std::vector<std::string> AllBundleNames();

  virtual Routine LoadScenes();
  virtual Routine LoadAssets();
  // Makes the effects of the heroes' attack chains ahead.
  Routine PreloadSkillEffects(int preloadNum, int intervalCount);
  static bool IsCombinationClip(std::string_view clipName);

protected:
  struct ModifierEffects;

  // Waits for the bundles; the player is asked about those that fail.
  Routine Load(AssetManagements::AssetBundleList bundles);
  void LoadCharacterAssets(std::uint64_t accountId, std::uint32_t heroEvolutionId, CharacterBundles bundles);
  AssetManagements::AssetBundleList BattleBundles(const ModifierEffects& effects) const;
  static AssetManagements::AssetBundleDescriptorPtr AdjustersBundle();
  Routine SetupSpawners(ModifierEffects effects);

  LoadedAssets loadedAssets;
  std::unique_ptr<Battle::DataBridge> dataBridge;
  bool hasFailed = false;

private:
  std::vector<std::string> SceneBundleNames() const;
  const AssetManagements::AssetBundleList& AssetDescriptors();

  QuestDataPtr quest;
  AssetManagements::AssetBundleList assetDescriptors;
};

// The battle of the first run. It differs by its class alone.
class BattleSetupControllerOnTutorial final : public BattleSetupController {
public:
  using BattleSetupController::BattleSetupController;
};

// From the answer to a start request into the battle. False when the tables of this device are not the server's: the way leads to the title
// then, where they are fetched anew.
bool EnterBattle(BattleSetupPtr setup);
bool EnterBattle(Models::Battle::Quest quest);

}  // namespace Radez::QV::Battle
