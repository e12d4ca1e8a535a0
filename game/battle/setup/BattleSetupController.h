#pragma once
#include "game/app/bundles/AssetBundleManager.h"
#include "game/app/scenes/ISceneArgument.h"
#include "game/battle/hits/Fwd.h"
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

protected:
  // Waits for the bundles. The player is told of those that fail, and the battle is given up when they stay away.
  Routine Load(AssetManagements::AssetBundleList bundles);
  bool HasFailed() const { return hasFailed; }

  void AddCharacter(std::uint64_t accountId, std::uint32_t heroEvolutionId, CharacterBundles bundles);
  // What the characters need, and the effects of those hits.
  AssetManagements::AssetBundleList BattleBundles(const std::vector<HitDataPtr>& hits) const;
  static AssetManagements::AssetBundleDescriptorPtr AdjustersBundle();
  // Once those bundles have come.
  Routine SetupSpawners(std::vector<HitDataPtr> hits);
  const LoadedAssets& TakeCharacterAssets();
  void SetDataBridge(std::unique_ptr<Battle::DataBridge> value);

private:
  std::vector<std::string> SceneBundleNames() const;
  const AssetManagements::AssetBundleList& AssetDescriptors();

  QuestDataPtr quest;
  AssetManagements::AssetBundleList assetDescriptors;
  ArrivedBundles arrived;
  LoadedAssets loadedAssets;
  std::unique_ptr<Battle::DataBridge> dataBridge;
  bool hasFailed = false;
};

// The battle of the first run. It differs by its class alone.
class BattleSetupControllerOnTutorial final : public BattleSetupController {
public:
  using BattleSetupController::BattleSetupController;
};

// From the answer to a start request into the battle. False when the tables of this device are not the server's: the way leads to the title
// then, where they are fetched anew.
//
//   if (const auto answer = co_await Networking::Ask(start)) Battle::EnterBattle(answer->Payload.Quest);
bool EnterBattle(const Engine::Bytes& questRecord);
bool EnterBattle(BattleSetupPtr setup);

}  // namespace Radez::QV::Battle
