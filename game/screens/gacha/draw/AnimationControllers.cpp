/*
 * Drives the two presentations of a draw, the heroes' smash and the forging of equipment.
 * Initialize subscribes to the sounds and the closing camera move that both share, then has the
 * subclass build its scene from the loaded package. Build instantiates the pieces that the rarity
 * setting picks and keeps the cue sheet, without which Play stays silent. After that StartGacha or
 * StartCutAnimation sets the animators going, and later triggers arrive from outside or as scene
 * messages.
 */
#include "game/screens/gacha/draw/AnimationControllers.h"

#include "engine/core/Clock.h"
#include "engine/core/NameId.h"
#include "engine/render/Renderer.h"
#include "engine/tween/TransformTweens.h"
#include "game/app/bundles/AssetBundleManager.h"
#include "game/app/sound/SharedSoundSource.h"
#include "game/data/account/Users.h"
#include "game/foundation/objects/ObjectExtensions.h"
#include "game/screens/gacha/GachaAnimationEvent.h"
#include "game/ui/media/CueSheetManager.h"
#include "game/ui/media/UiSounds.h"

namespace Radez::QV::UI {

REGISTER(HeroGachaNormalAnimationController)
REGISTER(EquipGachaAnimationController)

using AssetManagements::AssetBundleManager;
using Engine::NameId;

// False means that the package is not there, is of another type or lacks something the subclass
// needs. The subscriptions above remain in that case, tied to this component.
bool GachaAnimationController::Initialize(int rarity, const std::string& packagePath) {
  OnScene<GachaAnimationEvent::OnStartWhiteOut>()
      .Subscribe([] {
        // The shared source may be missing, so it is looked up when the message comes.
        if (const auto source = SharedSoundSource::Instance()) source->Stop();
      })
      .AddTo(this);
  OnScene<GachaAnimationEvent::OnStartWhiteIn>().Subscribe([this] { Play("BGM_002"); }).AddTo(this);
  OnScene<GachaAnimationEvent::PlaySE>().Subscribe([this](const auto& sound) { Play(sound.CueName()); }).AddTo(this);
  OnScene<GachaAnimationEvent::OnEndGachaAnimation>()
      .Subscribe([this] { Engine::MoveLocalTo(moveRoot, onEndPosition, onEndMoveDuration).Ease(onEndEase); })
      .AddTo(this);
  return Build(rarity, AssetBundleManager::Instance().Loaded<Engine::Object>(packagePath));
}

void GachaAnimationController::KeepCueSheet(const Ref<Engine::DataFile>& sheet) {
  // The name is stored only if the sheet was added, and an empty name is what mutes Play.
  if (sheet && Media::CueSheetManager::AddCueSheet(sheet->Name(), sheet->Bytes(), true)) cueSheetName = sheet->Name();
}

void GachaAnimationController::Play(std::string_view cueName) const {
  if (!cueSheetName.empty()) Media::Play(cueSheetName, cueName);
}

Ref<SceneObject> GachaAnimationController::Add(const Ref<SceneObject>& piece, const Ref<SceneObject>& root) {
  return piece ? Engine::Instantiate(piece, root->Transform()) : nullptr;
}
Ref<SceneObject> GachaAnimationController::Add(const std::vector<Ref<SceneObject>>& pieces, int number, const Ref<SceneObject>& root) {
  // A number outside the list adds nothing, so a setting can leave a piece out.
  return number >= 0 && number < static_cast<int>(pieces.size()) ? Add(pieces[static_cast<std::size_t>(number)], root) : nullptr;
}

// --- The smash ---

bool HeroGachaNormalAnimationController::Build(int rarity, const Ref<Engine::Object>& loaded) {
  const Ref<Package> package = loaded.As<Package>();
  const Package::RaritySetting* setting = package ? package->Setting.GetRaritySetting(rarity) : nullptr;
  if (!setting) return false;
  AddFigure(Add(package->Hero, animationRoot));
  // Until the tutorial is completed, the hero appears alone. Afterwards the cut number picks the
  // companion: 1 and 2 are the heroines, and 0 meets the null entry and adds nobody.
  if (Models::Users::IsTutorialCompleted())
    AddFigure(Add({nullptr, package->Heroine1, package->Heroine2}, setting->Chara.GetCutNumber(), animationRoot));
  AddBackground(*package, setting->Bg.GetCutNumber());
  AddEnemies(*package, setting->Enemy.GetCutNumber());
  cutin = Add(package->Cutins, setting->Cutin.GetCutNumber(), cutinRoot);
  // The cutin is built in advance but stays hidden until SetActiveCutin shows it.
  SetActiveCutin(false);
  AddEffects(*package, *setting);
  KeepCueSheet(package->CueSheet);
  return true;
}

// They leap far out of the box that they were shaped in.
Ref<Engine::Animator> HeroGachaNormalAnimationController::AddFigure(const Ref<SceneObject>& figure) {
  constexpr float boundsSize = 6;
  if (!figure) return {};
  // The bounds keep their centre and reach 3 to each side, 6 across. With the original box, the
  // renderer could cull a figure that is still in view. Inactive meshes are included, since they
  // may be shown later.
  for (const auto& mesh : figure->GetComponentsInChildren<Engine::SkinnedMeshRenderer>(Engine::IncludeInactive))
    mesh->SetLocalBounds({mesh->LocalBounds().centre, vec3(boundsSize / 2)});
  return figures.emplace_back(ExtensionMethods::RequireComponent<Engine::Animator>(figure));
}

// It stays when the figures have gone: the drawn heroes pose on it.
void HeroGachaNormalAnimationController::AddBackground(const Package& package, int number) {
  constexpr int lightIds[] = {1, 2, 2, 3, 3};
  // It hangs beside animationRoot instead of under it, so removing the figures does not touch it.
  Add(package.Bgs, number, animationRoot->Transform()->Parent()->Host());
  // Backgrounds 1 and 2 share light 2, and 3 and 4 share light 3; a number outside the table takes
  // light 0.
  const int light = number >= 0 && number < std::ssize(lightIds) ? lightIds[number] : 0;
  AssetBundleManager::Instance()
      .LoadAll({AssetManagements::AssetNamingConventions::GachaLightScene(true, 1, light)}, {.IsIgnoreError = true})
      .Subscribe()
      .AddTo(this);
}

void HeroGachaNormalAnimationController::AddEnemies(const Package& package, int number) {
  // Every controller gets its own copy of the same enemy: three controllers make three enemies
  // that move differently. If the number picks no enemy, none is added.
  for (const auto& controller : package.EnemyControllers)
    if (const auto enemy = AddFigure(Add(package.Enemies, number, animationRoot)))
      enemy->SetController(controller->ToRuntimeAnimatorController());
}

void HeroGachaNormalAnimationController::AddEffects(const Package& package, const Package::RaritySetting& setting) {
  const int first = setting.SmashEffect1.GetCutNumber(0);
  // The second effect depends on the rank of the first, so the order of these two lines matters.
  // The first is used for cut 5 alone, the second for cuts 6, 8 and the lasers and sphere of 9,
  // which therefore match.
  const int second = setting.SmashEffect2.GetCutNumber(setting.SmashEffect1.RankOf(first));
  Add(package.Cut4Effect, cut4EffectRoot);
  Add(package.Cut5Effects, first, cut5EffectRoot);
  Add(package.Cut6Effects, second, cut6EffectRoot);
  Add(package.Cut8Effects, second, cut8EffectRoot);
  Add(package.Cut9lazerEffects, second, cut9LazerEffectRoot);
  // An animator forgets its parameters while its object is hidden.
  if (const Ref<SceneObject> sphere = Add(package.Cut9sphereEffect, cut9SphereEffectRoot))
    if (const auto animator = sphere->GetComponent<Engine::Animator>())
      sphere->WhenEnabled().Subscribe([animator, second] { animator->SetInt(NameId("Pattern"), second); }).AddTo(sphere);
  Add(package.Cut9HitEffects, setting.HeroSmashEffect.GetCutNumber(), cut9HitEffectRoot);
}

void HeroGachaNormalAnimationController::StartGacha() {
  // Rebinding puts the camera's animator back to its initial state before the trigger, so that
  // nothing is left from an earlier run.
  cameraAnimator->Rebind();
  cameraAnimator->SetTrigger(NameId("GachaStart"));
  SetTrigger("GachaStart");
  Play("BGM_001");
}

void HeroGachaNormalAnimationController::StartSmash() {
  // The cutin is optional, and so is its animator; the camera gets its trigger either way.
  if (const auto cutinAnimator = cutin ? cutin->GetComponent<Engine::Animator>() : nullptr) cutinAnimator->SetTrigger(NameId("SmashStart"));
  cameraAnimator->SetTrigger(NameId("SmashStart"));
}

void HeroGachaNormalAnimationController::SetTrigger(std::string_view name) const {
  for (const Ref<Engine::Animator>& figure : figures) figure->SetTrigger(NameId(name));
  effectAnimator->SetTrigger(NameId(name));
  // An animator on a hidden object cannot take the trigger, so it is left out.
  if (uiEffectAnimator->Host()->ActiveInHierarchy()) uiEffectAnimator->SetTrigger(NameId(name));
}

void HeroGachaNormalAnimationController::SetActiveCutin(bool isActive) const {
  if (cutin) cutin->SetActive(isActive);
}

void HeroGachaNormalAnimationController::SetTimeScale(bool isRunning) {
  // A slowdown still under way must end first, or it would go on lowering the scale after it was
  // set back to 1. Slowing starts from the present scale and reaches 0 in 330 ms.
  slowing.Kill();
  if (isRunning)
    Engine::Clock::SetScale(1);
  else
    slowing =
        Engine::Animate([] { return Engine::Clock::Scale(); }, [](float scale) { Engine::Clock::SetScale(scale); }, 0, 330ms).BoundTo(this);
}

// --- The forging ---

bool EquipGachaAnimationController::Build(int drawnRarity, const Ref<Engine::Object>& loaded) {
  // Each weapon brings its own rarity with its spawn message, which may differ from the one given
  // to Build.
  OnScene<GachaAnimationEvent::OnStartSpawn>()
      .Subscribe([this](const auto& spawn) { StartRarityAnimation(spawn.Model()->Rarity()); })
      .AddTo(this);
  OnScene<GachaAnimationEvent::OnNeutralCamera>().Subscribe([this] { gachaAnimator->SetTrigger(NameId("Skipped")); }).AddTo(this);
  OnScene<GachaAnimationEvent::OnEndGachaAnimation>()
      .Subscribe([this] { shakeWeaponAnimation->ChangeInwardSequencePosition(1s); })
      .AddTo(this);

  const auto package = loaded.As<EquipGachaNormalAnimationPackage>();
  // The pieces are checked here because the results of Add are used below without a test.
  if (!package || !package->Smith || !package->Effect || !package->Controller) return false;
  rarity = drawnRarity;
  const auto* setting = package->Setting.GetRaritySetting(rarity);
  // A rarity without a setting of its own borrows that of rarity 3. The setting is copied, so
  // StartCutAnimation does not need the package.
  cachedSetting = setting ? *setting : package->Setting.rarity3;
  Add(package->Smith, animationRoot->Transform()->Parent()->Host())->SetName("smith");
  Add(package->Effect, animationRoot)->SetName("effct");
  gachaAnimator->SetController(package->Controller);
  KeepCueSheet(package->CueSheet);
  return true;
}

void EquipGachaAnimationController::StartCutAnimation() {
  // The patterns are set before the trigger, so that the transitions it starts already see them.
  // The third cut takes the rarity itself, while the first two take numbers from the setting.
  gachaAnimator->SetInt(NameId("Cut1Pattern"), cachedSetting.Cut1.GetCutNumber());
  gachaAnimator->SetInt(NameId("Cut2Pattern"), cachedSetting.Cut2.GetCutNumber());
  gachaAnimator->SetInt(NameId("Cut3Pattern"), rarity);
  gachaAnimator->SetTrigger(NameId("CutStart"));
  Play("BGM_001");
}

void EquipGachaAnimationController::StartRarityAnimation(int weaponRarity) {
  // A trigger stays set until a transition uses it. One left over from skipping the previous
  // weapon would otherwise cut this one short.
  gachaAnimator->ResetTrigger(NameId("Skipped"));
  gachaAnimator->SetInt(NameId("Rarity"), weaponRarity);
  gachaAnimator->SetTrigger(NameId("RarityStart"));
  shakeWeaponAnimation->PlayInwardTweens().Subscribe().AddTo(this);
}

}  // namespace Radez::QV::UI
