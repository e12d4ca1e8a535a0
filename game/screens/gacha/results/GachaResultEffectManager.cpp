/*
 * Spawns the models of the drawn rewards out of sight and brings them on, with camera, voice and
 * flashes, as the events of the scene ask for them. SpawnModels comes first, since it also
 * subscribes to those events. Models are kept by the Id of their evolution, so rewards that repeat
 * share one. StartAppeal sets the current hero, and voice, flashes and the awake effect work on
 * him until the next one. DeleteAll stops the waiting spawns and then removes the models.
 */
#include "game/screens/gacha/results/GachaResultEffectManager.h"

#include "engine/core/NameId.h"
#include "game/battle/models/UniqueClipPackage.h"
#include "game/data/heroes/Heroes.h"
#include "game/foundation/objects/Layers.h"
#include "game/foundation/objects/ObjectExtensions.h"
#include "game/screens/gacha/results/ResultEffects.h"
#include "game/ui/Present.h"

namespace Radez::QV::UI {

REGISTER(AppealCameraAnimationPackage)
REGISTER(GachaResultEffectManager)

using Engine::NameId;
using Mannequin::MannequinCommand;

namespace {

// The world darkens behind the results, and those on this layer do not.
void HideInLimelight(const Ref<SceneObject>& model) {
  ExtensionMethods::SetLayerRecursively(model, Layers::Ally);
  // It stays hidden until OnActiveModel asks for it.
  model->SetActive(false);
}

}  // namespace

AppealCameraAnimationPackage::Pair AppealCameraAnimationPackage::GetPair(int rarity, int job, int bone) const {
  // The first match wins, and a job or bone of 0 fits all. Special packs must therefore stand
  // before general ones: a pack with both at 0 hides those of the same rarity behind it.
  for (const CameraAnimationPack& pack : packages)
    if (pack.rarity == rarity && (pack.job == 0 || pack.job == job) && (pack.bone == 0 || pack.bone == bone)) return pack.pair;
  // No match is no error: the caller gets a pair without clips.
  return {};
}

const Ref<GachaResultEffectManager>& GachaResultEffectManager::Instance() { return Present<GachaResultEffectManager>(); }

void GachaResultEffectManager::OnCreated() { Present<GachaResultEffectManager>() = this; }

void GachaResultEffectManager::OnAppPaused(bool isPaused) {
  // The skip is sent on the return from a pause, not when it begins.
  if (!isPaused) GachaAnimationEvent::OnSkip::Get(true).PublishScene();
}

void GachaResultEffectManager::Listen() {
  namespace On = GachaAnimationEvent;
  OnScene<On::OnActiveModel>().Subscribe([this](const auto& wish) { SetModelActive(*wish.Model(), wish.IsActive()); }).AddTo(this);
  OnScene<On::OnDeleteAllModel>().Subscribe([this] { DeleteAll(); }).AddTo(this);
  // The handlers below use this animator unchecked. Without it, models can still be shown, hidden
  // and deleted, but no hero makes his appeal.
  if (!appealCameraAnimator) return;
  OnScene<On::OnStartAppeal>().Subscribe([this](const auto& appeal) { StartAppeal(appeal); }).AddTo(this);
  OnScene<On::OnSkipAppeal>().Subscribe([this] { SkipAppeal(); }).AddTo(this);
  OnScene<On::OnNeutralCamera>().Subscribe([this] { appealCameraAnimator->Play(NameId("Default")); }).AddTo(this);
  OnScene<On::PlayVoice>().Subscribe([this] { PlayVoice(); }).AddTo(this);
  OnScene<On::TextEffect>().Subscribe([this](const auto& text) { SwitchByRarity(flashEffects, text.IsActive()); }).AddTo(this);
  OnScene<On::AmbientFlashEffect>().Subscribe([this](const auto& light) { SwitchByRarity(ambientEffects, light.IsActive()); }).AddTo(this);
  OnScene<On::FlashRootEnable>().Subscribe([this](const auto& flash) { flashEffectRoot->SetActive(flash.IsEnabled()); }).AddTo(this);
  OnScene<On::AwakeEffect>().Subscribe([this] { AwakeEffect(); }).AddTo(this);
}

// --- The models ---

void GachaResultEffectManager::SpawnModels(const std::vector<GachaRewardPtr>& rewards) {
  // These subscriptions last as long as this component, not just until DeleteAll, so a second call
  // would make each event run its handler twice.
  Listen();
  for (const GachaRewardPtr& reward : rewards) {
    descriptors.push_back(reward->IconAssetBundleName());
    // A kind without a spawn root gets no models, though its icons are still listed.
    if (const HeroRewardModel* hero = AsHero(*reward); hero && heroSpawnRoot) SpawnHero(*hero);
    if (const EquipRewardModel* equip = AsEquip(*reward); equip && equipSpawnRoot) SpawnEquip(*equip);
  }
}

void GachaResultEffectManager::SpawnHero(const HeroRewardModel& hero) {
  // The lookup creates an empty entry for a new Id. A filled one means that the hero was drawn
  // before: three of the same among ten rewards make one model.
  auto& character = mannequinCharacters[hero.Evolution()->Id];
  if (character) return;
  character =
      std::make_shared<Mannequin::MannequinCharacter>(hero.Evolution(), Mannequin::MannequinSettings{.Parent = heroSpawnRoot->Transform()});
  std::ranges::move(character->Descriptors(), std::back_inserter(descriptors));
  // The handler refers to the entry in the map, so it must not outlive it; DeleteAll sees to that
  // by clearing spawning first.
  character->OnSpawned()
      .Subscribe([&character] {
        character->Mannequin()->SetShadowEnable(true);
        HideInLimelight(character->Mannequin()->Host());
      })
      .AddTo(spawning);
}

void GachaResultEffectManager::SpawnEquip(const EquipRewardModel& equip) {
  auto& loader = showcaseWeaponLoaders[equip.Evolution()->Id];
  if (loader) return;
  loader = std::make_unique<Weapon::ShowcaseWeaponLoader>(equip.Evolution(), Weapon::DisplayPlace{.Parent = equipSpawnRoot->Transform()});
  std::ranges::move(loader->WeaponModelAssetBundleDescriptors(), std::back_inserter(descriptors));
  // Waits for the first report that comes with a weapon; until then there is no host to hide.
  loader->IsSpawned()
      .First([&loader](bool isSpawned) { return isSpawned && loader->ShowcaseWeapon(); })
      .Subscribe([&loader] { HideInLimelight(loader->ShowcaseWeapon()->Host()); })
      .AddTo(spawning);
}

void GachaResultEffectManager::CreateAddonEffect(const Models::Gacha& gacha) {
  descriptors.push_back(gacha.AddonEffectAssetPath());
  // Errors are swallowed, so a gacha whose effect can't be loaded goes on without one.
  AssetManagements::AssetBundleManager::Instance()
      .ReserveAssetBundle(descriptors.back())
      .First()
      .Subscribe(
          [this](const auto& bundle) { Engine::Instantiate(bundle->template GetObject<SceneObject>(), addonEffectRoot->Transform()); },
          Engine::IgnoreErrors)
      .AddTo(spawning);
}

void GachaResultEffectManager::DeleteAll() {
  // Handlers that still wait refer to entries of the maps below, so they go first.
  spawning.Clear();
  // The map is emptied before the first model is removed, so a lookup made meanwhile finds none
  // that is half gone.
  for (const auto& [stage, character] : std::exchange(mannequinCharacters, {})) character->Remove();
  for (const auto& [stage, loader] : std::exchange(showcaseWeaponLoaders, {})) loader->Destroy();
  descriptors.clear();
}

Mannequin::MannequinCharacterPtr GachaResultEffectManager::GetMannequinCharacter(const HeroRewardModel& hero) const {
  // Looked up with find, as the index operator would leave an empty entry behind for a hero who
  // was never spawned.
  const auto found = mannequinCharacters.find(hero.Evolution()->Id);
  return found == mannequinCharacters.end() ? nullptr : found->second;
}

void GachaResultEffectManager::SetModelActive(const IGachaRewardModel& reward, bool isActive) const {
  if (const HeroRewardModel* hero = AsHero(reward)) {
    // A hero who is unknown or has not spawned yet is passed over.
    if (const auto model = Mannequin::ModelOf(GetMannequinCharacter(*hero))) model->Host()->SetActive(isActive);
    return;
  }
  // A reward that is no hero must be a weapon, since the result of AsEquip is used unchecked.
  const auto found = showcaseWeaponLoaders.find(AsEquip(reward)->Evolution()->Id);
  if (found == showcaseWeaponLoaders.end() || !found->second->ShowcaseWeapon()) return;
  found->second->ShowcaseWeapon()->Host()->SetActive(isActive);
  found->second->ShowcaseWeapon()->SetRotateEnable(true);
}

// --- A hero in the limelight ---

void GachaResultEffectManager::StartAppeal(const GachaAnimationEvent::OnStartAppeal& appeal) {
  const auto character = GetMannequinCharacter(*appeal.Model());
  currentDisplayHeroModel = appeal.Model();
  // This may be null when the model has not spawned; the camera and the flashes then go on without
  // him.
  currentDisplayMannequin = Mannequin::ModelOf(character);
  // Each appeal may speak once more.
  isPlayedCV = false;
  if (currentDisplayMannequin)
    currentDisplayMannequin->ExecuteCommand(appeal.UseCharacterAppealStart() ? MannequinCommand::GachaAppeal
                                                                             : MannequinCommand::GachaAppealLoop);
  // The camera's clips must be in place before Play, because Rebind puts the animator back to its
  // beginning and a state chosen earlier would be lost.
  ChooseCameraWay(*currentDisplayHeroModel, character);
  // The camera has a flag of its own, so it can start in its loop while the hero still plays his
  // opening, or the other way round.
  appealCameraAnimator->Play(appeal.UseCamraAppealStart() ? NameId("Start") : NameId("Loop"));
}

void GachaResultEffectManager::ChooseCameraWay(const HeroRewardModel& hero, const Mannequin::MannequinCharacterPtr& character) {
  AppealCameraAnimationPackage::Pair way;
  if (const auto own = character ? character->LoadedUniqueClipPackage() : nullptr)
    way = {own->GachaAppealStartCamera(), own->GachaAppealLoopCamera()};
  // A hero's own clips count only as a pair. If one of the two is missing, both come from the
  // package, so that start and loop fit together.
  if (!way.start || !way.loop) way = appealCameraPackage->GetPair(hero.Rarity(), hero.JobType(), hero.Evolution()->HeroSkin()->BoneType);
  // The runtime controller is made once and kept; later heroes only replace its two clips.
  if (!cameraWays) cameraWays = appealCameraAnimatorController->ToRuntimeAnimatorController();
  cameraWays->Replace("gacha_appeal_start", way.start);
  cameraWays->Replace("gacha_appeal_loop", way.loop);
  appealCameraAnimator->SetController(cameraWays);
  appealCameraAnimator->Rebind();
}

void GachaResultEffectManager::SkipAppeal() {
  // Hero and camera both go on to their loops, and what the skipped part would have brought, the
  // voice and the flash, is made up for at once.
  if (currentDisplayMannequin) currentDisplayMannequin->ExecuteCommand(MannequinCommand::GachaAppealLoop);
  appealCameraAnimator->SetTrigger(NameId("Skip"));
  PlayVoice();
  SwitchByRarity(flashEffects, true);
}

void GachaResultEffectManager::PlayVoice() {
  // The flag is set only when there is somebody to speak. After that, a skip following the voice
  // event, or the reverse, does not repeat the line.
  if (currentDisplayMannequin && !std::exchange(isPlayedCV, true)) currentDisplayMannequin->ExecuteCV(Mannequin::CVType::GachaAppeal);
}

void GachaResultEffectManager::SwitchByRarity(const std::vector<Root>& effects, bool isActive) const {
  // Switching off is asked for as rarity 0. Before the first appeal there is no rarity to go by,
  // and the effects stay as they are.
  if (currentDisplayHeroModel) ShowOnlyRarity(effects, isActive ? currentDisplayHeroModel->Rarity() : 0);
}

// It shines for as long as he stands there.
Routine GachaResultEffectManager::AwakeEffect() {
  // Kept in a local, since the next StartAppeal may change the member while this routine waits,
  // and the light belongs to the hero it began with.
  const Ref<Mannequin::Mannequin> model = currentDisplayMannequin;
  awakeEffect->SetActive(true);
  while (model && model->Host()->ActiveInHierarchy()) co_await Engine::NextFrame{};
  // Reached when the model is hidden or gone. Without a model the loop is not entered, and the
  // effect goes off again at once.
  awakeEffect->SetActive(false);
}

}  // namespace Radez::QV::UI
