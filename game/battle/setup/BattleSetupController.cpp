/*
 * Turns the server's quest bytes into a battle that can start: EnterBattle checks the device's
 * tables, then hands a setup object to the battle scene, and LoadScenes and LoadAssets fetch what
 * it needs. Both go through Load, which gathers bundles in `arrived` and raises `hasFailed` when
 * one is absent; from then on Load does nothing and no DataBridge is set. LoadAssets builds the
 * DataBridge last, from the characters that AddCharacter listed and the objects taken out of
 * `arrived`. PreloadSkillEffects reads that DataBridge, so it has to come after.
 */
#include "game/battle/setup/BattleSetupController.h"

#include "game/app/scenes/SceneRootManager.h"
#include "game/battle/actors/PoolManager.h"
#include "game/battle/animation/AnimationName.h"
#include "game/battle/animation/SpawnBehaviours.h"
#include "game/battle/effects/EffectSpawner.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/setup/DataBridge.h"
#include "game/battle/skills/SkillHolder.h"
#include "game/battle/status/StatusModifierEffects.h"
#include "game/data/battle/BattleRecords.h"
#include "game/foundation/objects/PoolableEffect.h"
#include "game/net/BattleMasterValidator.h"
#include "game/ui/WaitingUI.h"
#include "game/world/pickups/ItemSpawner.h"

namespace Radez::QV::Battle {
namespace {

using AssetManagements::AssetBundleDescriptor;
using AssetManagements::AssetBundleList;
using AssetManagements::AssetBundleManager;
using EffectControllers::StatusModifier::StatusModifierEffectSpawner;

// The looks of what some hits can leave behind, each once.
struct ModifierEffects {
  using TypePath = StatusModifierEffectSpawner::TypePath;

  explicit ModifierEffects(const std::vector<HitDataPtr>& hits) {
    for (const HitDataPtr& hit : hits) {
      const StatusModifierType type = hit->StatusModifier.Type;
      if (type == StatusModifierType::None) continue;
      // Ailments are picked out first, so one goes to Ailments whatever IsBuff says of it.
      if (IsStatusAilment(type))
        Add(Ailments, TypePath::CreateAsStatusAilment(type));
      else if (hit->StatusModifier.IsBuff())
        Add(Buffs, TypePath::CreateAsBuff(type));
      else
        Add(Debuffs, TypePath::CreateAsDebuff(type));
    }
  }
  // Compares types alone and keeps the first path. Two hits with the same debuff give one entry,
  // but a type that comes both as buff and as debuff gets one in each list.
  static void Add(std::vector<TypePath>& paths, TypePath path) {
    if (std::ranges::find(paths, path.Type, &TypePath::Type) == paths.end()) paths.push_back(std::move(path));
  }

  std::vector<TypePath> Buffs, Debuffs, Ailments;
};

// Builds the state names by counting up from Combination1, so the enum values of the steps must
// follow one another without a gap.
bool IsCombinationState(std::string_view stateName) {
  for (int step = 0; step < CombinationCount; ++step)
    if (stateName == ToStateName(AnimationName::Combination1 + step)) return true;
  return false;
}

// The effects that a hero's chain of attacks shows.
std::vector<Ref<SceneObject>> EffectsOfCombinations(const Engine::RuntimeAnimatorController& controller) {
  std::vector<Ref<SceneObject>> effects;
  for (const Engine::AnimatorState& state : controller.Base()->Layers().at(0).states) {
    // The states come from the base controller, but the clip is asked of the hero's own one, which
    // may play another in its place.
    const Ref<Engine::AnimationClip> clip = IsCombinationState(state.name) ? controller.ClipFor(state.clip) : nullptr;
    if (!clip) continue;
    // Doubles are kept: an effect spawned by two events is listed twice, so a preload of 3 copies
    // rents 6 of it.
    for (const Engine::AnimationEvent& event : clip->Events())
      if (const auto spawn = event.with.object.As<Animations::Behaviours::SpawnPooledEffect>(); spawn && spawn->Parameter.Effect)
        effects.push_back(spawn->Parameter.Effect);
  }
  return effects;
}

}  // namespace

BattleSetupController::BattleSetupController(QuestDataPtr quest) : quest(std::move(quest)) {}

// The heroes' controllers were made for this battle, of bundles that may stay for the next.
BattleSetupController::~BattleSetupController() {
  // The entities in `dataBridge` refer to these same controllers, so nothing may animate with them
  // once this object is gone.
  for (const LoadedAssets::CharacterAssets& hero : loadedAssets.CharacterAssetsList)
    for (const auto& controller : {hero.RuntimeAnimatorController, hero.BattleFinishPhaseBCameraAnimatorController,
                                   hero.BattleFinishPhaseBCharacterAnimatorController})
      Engine::Destroy(controller);
}

// --- What is needed ---

std::vector<std::string> BattleSetupController::SceneBundleNames() const {
  return {quest->MapFinishSceneAssetBundleName(), quest->MapCollisionSceneAssetBundleName(), quest->MapSceneAssetBundleName()};
}

const AssetBundleList& BattleSetupController::AssetDescriptors() {
  // The list is made once. A second pass would add every hero to `loadedAssets` again, and the
  // list is never empty afterwards, as the adjusters' bundle is always in it.
  if (!assetDescriptors.empty()) return assetDescriptors;
  for (const Models::Battle::User* user : quest->AllUsers())
    for (const Models::Battle::Hero& hero : user->Heroes) AddCharacter(user->AccountId, hero.HeroEvolutionId, CharacterBundles::Of(hero));
  // Comes after the loop because BattleBundles reads the characters that AddCharacter has just
  // listed. The hits are those known at this first call; skills learned later add no bundles.
  assetDescriptors = BattleBundles(SkillHolder::Instance()->AllHitData());
  assetDescriptors.push_back(AdjustersBundle());
  return assetDescriptors;
}

void BattleSetupController::AddCharacter(std::uint64_t accountId, std::uint32_t heroEvolutionId, CharacterBundles bundles) {
  // The leading empty braces are the character's objects, filled by TakeCharacterAssets once the
  // bundles are there.
  loadedAssets.CharacterAssetsList.push_back({{}, accountId, heroEvolutionId, std::move(bundles)});
}

AssetBundleList BattleSetupController::BattleBundles(const std::vector<HitDataPtr>& hits) const {
  using Names = AssetManagements::AssetNamingConventions;
  // These two are needed whatever the party and its skills. Nothing below removes doubles, so a
  // bundle that two characters name appears twice.
  AssetBundleList bundles{std::string(Names::ItemSpawnerAdjuster), std::string(Names::EffectSpawner)};
  for (const LoadedAssets::CharacterAssets& character : loadedAssets.CharacterAssetsList)
    std::ranges::copy(character.Bundles.Descriptors(), std::back_inserter(bundles));
  const ModifierEffects effects(hits);
  for (const auto* paths : {&effects.Buffs, &effects.Debuffs, &effects.Ailments})
    for (const auto& path : *paths) bundles.push_back(std::make_shared<AssetBundleDescriptor>(path.AssetBundlePath));
  return bundles;
}

// The rules of the game never lie on the device, where they could be changed.
AssetManagements::AssetBundleDescriptorPtr BattleSetupController::AdjustersBundle() {
  return std::make_shared<AssetBundleDescriptor>(BattleAdjusters::AssetBundleName(), true);
}

std::vector<std::string> BattleSetupController::AllBundleNames() {
  std::vector<std::string> names = SceneBundleNames();
  for (const auto& descriptor : AssetDescriptors()) names.push_back(descriptor->Path());
  if (QV::UI::WaitingUI::IsShowingTips()) names.push_back(QV::UI::WaitingUI::NowShowingTipsAssetBundleName());
  return names;
}

// --- Loading it ---

Routine BattleSetupController::Load(AssetBundleList bundles) {
  // A failure lasts: a later Load would otherwise judge only its own bundles and clear the flag
  // again.
  if (hasFailed) co_return;
  AssetBundleManager& manager = AssetBundleManager::Instance();
  const std::uint32_t chunkSize = manager.IsEnableLowMemoryDeviceMode().Value() ? 10 : 30;
  co_await manager.LoadAssetBundles(bundles, {.ChunkSize = chunkSize})
      .Do([this](const AssetManagements::AssetBundleReferenceDataPtr& bundle) {
        // A bundle that came with an exception is left out, so being absent from `arrived` is what
        // counts as failure. The callback writes to this object, which must therefore outlive the
        // wait.
        if (!bundle->Exception()) arrived[bundle->Name()] = bundle;
      });
  // Bundles are stored under Name() and looked up by Path(), so the two must agree.
  hasFailed = !std::ranges::all_of(bundles, [this](const auto& wanted) { return arrived.contains(wanted->Path()); });
}

Routine BattleSetupController::LoadScenes() { return Load(SceneBundleNames()); }

Routine BattleSetupController::LoadAssets() {
  co_await Load(AssetDescriptors());
  if (hasFailed) co_return;
  co_await BattleAdjusters::Setup();
  co_await SetupSpawners(SkillHolder::Instance()->AllHitData());
  // Set last, so whoever finds a DataBridge also finds the adjusters and spawners ready. The
  // adjusters must be there in any case, as GetEnemySpec falls back on them.
  SetDataBridge(std::make_unique<Battle::DataBridge>(*quest, TakeCharacterAssets()));
}

// The hits are taken by value because the routine goes on after its caller's list may be gone.
// ModifierEffects sorts them just as BattleBundles did, so the same hits must be passed to both.
Routine BattleSetupController::SetupSpawners(std::vector<HitDataPtr> hits) {
  const ModifierEffects effects(hits);
  co_await Maps::ItemSpawner::Instance()->Setup();
  co_await StatusModifierEffectSpawner::Setup(effects.Buffs, effects.Debuffs, effects.Ailments);
  co_await EffectSpawner::Setup();
}

const LoadedAssets& BattleSetupController::TakeCharacterAssets() {
  for (LoadedAssets::CharacterAssets& character : loadedAssets.CharacterAssetsList) character.TakeFrom(arrived);
  return loadedAssets;
}

void BattleSetupController::SetDataBridge(std::unique_ptr<Battle::DataBridge> value) { dataBridge = std::move(value); }

// --- Warming up ---

Routine BattleSetupController::PreloadSkillEffects(int preloadNum, int intervalCount) {
  std::vector<Ref<ObjectPooling::PoolableEffect>> rented;
  int inThisFrame = 0;
  for (const auto& [account, entities] : dataBridge->AllyCharacterEntities())
    for (const CharacterEntityPtr& entity : entities)
      for (const Ref<SceneObject>& effect : EffectsOfCombinations(*entity->RuntimeAnimatorController))
        for (int copy = 0; copy < preloadNum; ++copy) {
          rented.push_back(ObjectPooling::PoolManager::Effects().Rent(effect));
          // Spreads the work over frames. With an intervalCount of 2 the first two rents go
          // straight on, and the third resets the count and waits for the next frame.
          if (inThisFrame++ < intervalCount) continue;
          inThisFrame = 0;
          co_await Engine::NextFrame{};
        }
  for (const auto& effect : rented)
    if (effect && !effect->IsPooledInstance()) effect->ReturnToPool();
}

// --- The way in ---

bool EnterBattle(BattleSetupPtr setup) {
  namespace SceneNames = SceneManagements::SceneNames;
  auto& scenes = SceneManagements::SceneRootManager::Instance();
  // Checked before anything loads, since the quest's ids are looked up in this device's tables. On
  // a mismatch the setup is dropped and the battle scene is never asked for.
  if (!Security::BattleMasterValidator::ValidateCaches(setup->Quest()->Digest)) {
    scenes.LoadNextScene(SceneNames::Title);
    return false;
  }
  scenes.LoadNextScene(SceneNames::Battle, std::move(setup));
  return true;
}

bool EnterBattle(const Engine::Bytes& questRecord) {
  using Models::Battle::Quest;
  return EnterBattle(std::make_shared<BattleSetupController>(std::make_shared<const Quest>(Engine::Unpack<Quest>(questRecord))));
}

}  // namespace Radez::QV::Battle
