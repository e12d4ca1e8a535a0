/*
 * Recolours the world and draws the fighters over it with a second camera, for skills, fever and
 * the last blow. Setup has to run first, since it makes that camera and the profile whose colours
 * are changed. Each effect picks a set of layers, then fades the colour channels or the field of
 * view towards its target. Three flags settle who wins when effects overlap: the dark goes before
 * fever, and the finish holds its layers against both.
 */
#include "game/battle/effects/BattleCameraEffects.h"

#include "engine/data/content/BuiltIn.h"
#include "game/battle/effects/EffectSpawner.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/foundation/objects/Layers.h"

namespace Radez::QV::Battle {

REGISTER(Adjusters::BattleCameraEffectsAdjuster)
REGISTER(BattleCameraEffects)

namespace {

const Adjusters::BattleCameraEffectsAdjuster& CameraEffectsTuning() { return *BattleAdjusters::Instance()->BattleCameraEffectsAdjuster; }

}  // namespace

void BattleCameraEffects::Setup(const Ref<Engine::Camera>& camera) {
  mainCamera = camera;
  initialMainCameraCullingMask = camera->CullingMask();
  initialFieldOfView = camera->FieldOfView();

  // Copied before the main camera gets a profile of its own, so that it is never recoloured.
  subCamera = Engine::Instantiate(camera);
  // A child without any offset of its own, so it sees just what the main camera sees, wherever
  // that one moves.
  subCamera->Transform()->SetParent(camera->Transform(), false);
  ExtensionMethods::ResetLocal(subCamera->Transform());
  subCamera->SetDepth(camera->Depth() + 1);
  // The picture below is kept and only its depth is cleared, so the overlay's layers cover the
  // world even where they stand behind something.
  subCamera->SetClear(Engine::CameraClear::Depth);
  // Gives the overlay a mask to start with, as HideOverlay sets only the main camera's part.
  shown = CameraEffectsTuning().SkillEffect;
  HideOverlay();

  const auto effects = ExtensionMethods::RequireComponent<Engine::PostProcessing>(camera->Host());
  const auto profile = effects->Profile() ? effects->Profile() : Engine::BuiltIn::Load<Engine::PostProfile>("PlainPostProfile");
  // The effects write into the profile, so the battle works on a duplicate and leaves the shared
  // one as it was.
  mainCameraPostProcessingProfile = Engine::Duplicate(profile, *this);
  effects->SetProfile(mainCameraPostProcessingProfile);
  defaultChannelMixer = profile->Grading().Mixer;
}

void BattleCameraEffects::InvokeStartBlackOut() {
  const auto& skill = CameraEffectsTuning().SkillEffect;
  canEndBlackOut = true;
  ShowOverlay(skill);
  CreateColorChannelTweener(skill.blackOutChannel, skill.blackOutDuration, skill.blackOutEase);
  ZoomTo(skill.zoom, skill.zoomDuration, Engine::Ease::OutCubic);
}

void BattleCameraEffects::InvokeEndBlackOut() {
  // An end without a start does nothing. Clearing the flag also lets fever change the picture
  // again.
  if (!std::exchange(canEndBlackOut, false)) return;
  const auto& tuning = CameraEffectsTuning();
  ZoomTo(1, Seconds(tuning.SkillEffect.blackOutDuration), Engine::Ease::OutBack);
  // When fever has begun or gone on under the dark, the colours go to its gold and not back to the
  // plain ones.
  CreateColorChannelTweener(isFeverMode ? tuning.Fever.inToChannel : defaultChannelMixer, tuning.SkillEffect.blackOutDuration,
                            tuning.SkillEffect.blackOutEase)
      .OnComplete([this] { isFeverMode ? ShowOverlay(CameraEffectsTuning().Fever) : HideOverlay(); });
}

void BattleCameraEffects::InvokeStartFeverMode() {
  // The exchange stands first so that fever is noted even while the dark holds; InvokeEndBlackOut
  // then picks it up. InvokeEndFeverMode keeps the same order for the same reason.
  if (std::exchange(isFeverMode, true) || canEndBlackOut) return;
  const auto& fever = CameraEffectsTuning().Fever;
  ShowOverlay(fever);
  SetPostProcessingColorChannel(fever.inFromChannel);
  CreateColorChannelTweener(fever.inToChannel, fever.inDuration, fever.inEase);
}

void BattleCameraEffects::InvokeEndFeverMode() {
  if (!std::exchange(isFeverMode, false) || canEndBlackOut) return;
  const auto& fever = CameraEffectsTuning().Fever;
  CreateColorChannelTweener(defaultChannelMixer, fever.outDuration, fever.outEase).OnComplete([this] { HideOverlay(); });
}

void BattleCameraEffects::InvokeBattleFinishPhaseAEffect() {
  if (BattleManager::IsTutorial()) return;
  // A zoom still running would change the view after the backdrop has been stretched to fit it.
  zoomTweener.Kill();
  mainCamera->SetFieldOfView(initialFieldOfView);
  // Who strikes the last blow is seen even behind a boss.
  const Ref<Engine::Camera> front = Engine::Instantiate(subCamera, subCamera->Transform());
  ExtensionMethods::ResetLocal(front->Transform());
  // Three cameras now lie over each other: the world, then the overlay with the backdrop, then the
  // allies.
  front->SetDepth(subCamera->Depth() + 1);
  front->SetCullingMask(Layers::Mask(Layers::Ally));
  front->SetFieldOfView(mainCamera->FieldOfView());
  front->SetEnabled(true);
  if (const EffectRef backdrop = EffectSpawner::InstantiateEffect(EffectType::BattleFinishBackground)) {
    backdrop->Transform()->SetParent(subCamera->Transform(), false);
    // One unit inside the far plane, so it is as far back as can be and still drawn.
    ExtensionMethods::ResetLocal(backdrop->Transform())->SetLocalPosition({0, 0, mainCamera->Far() - 1});
    // It is made for a view of 45 degrees; a long phone's is higher.
    const float stretch = std::tan(glm::radians(mainCamera->SeenAngle() / 2)) / std::tan(glm::radians(45.0f / 2));
    backdrop->Transform()->SetLocalScale({1, stretch, 1});
  }
  ShowOverlay(CameraEffectsTuning().BattleFinishPhaseA);
  // Set last, because ShowOverlay does nothing once it is set.
  isFinishing = true;
}

void BattleCameraEffects::ShowOverlay(const Adjusters::CameraLayers& layers) {
  if (isFinishing) return;
  shown = layers;
  ShowLayers();
  subCamera->SetFieldOfView(mainCamera->FieldOfView());
  subCamera->SetEnabled(true);
}

void BattleCameraEffects::HideOverlay() {
  if (isFinishing) return;
  shown.mainCameraCullingMask = initialMainCameraCullingMask;
  ShowLayers();
  subCamera->SetEnabled(false);
}

// The chosen layers stay as they are in shown, so a later 0 brings everybody back. A mask of 0111
// with 0010 left out draws 0101.
void BattleCameraEffects::LeaveOut(std::uint32_t layers) {
  leftOut = layers;
  ShowLayers();
}

void BattleCameraEffects::ShowLayers() {
  mainCamera->SetCullingMask(shown.mainCameraCullingMask & ~leftOut);
  subCamera->SetCullingMask(shown.subCameraCullingMask & ~leftOut);
}

// The fade starts from the mixer in force at the call, so one that cuts into another goes on from
// its colours. The old one is killed first, or both would write the same grading. A negative
// duration counts as 0.
Engine::Tween BattleCameraEffects::CreateColorChannelTweener(const ChannelMixer& to, float duration, Engine::Ease ease) {
  colorChannelTweener.Kill();
  const auto blend = [this, from = mainCameraPostProcessingProfile->Grading().Mixer, to](float part) {
    using Engine::Lerp;
    SetPostProcessingColorChannel({Lerp(from.Red, to.Red, part), Lerp(from.Green, to.Green, part), Lerp(from.Blue, to.Blue, part)});
  };
  return colorChannelTweener = Engine::Animate([] { return 0.0f; }, blend, 1, Seconds(std::max(duration, 0.0f))).Ease(ease).BoundTo(this);
}

// The share is of the field of view at Setup, not of the present one, so repeated zooms do not add
// up: from 60 degrees, 0.8 leads to 48 each time. Both cameras get the same angle, or the fighters
// would slip against the world.
void BattleCameraEffects::ZoomTo(float share, Seconds duration, Engine::Ease ease) {
  zoomTweener.Kill();
  const auto show = [this](float degrees) {
    mainCamera->SetFieldOfView(degrees);
    subCamera->SetFieldOfView(degrees);
  };
  zoomTweener =
      Engine::Animate([this] { return mainCamera->FieldOfView(); }, show, initialFieldOfView * share, duration).Ease(ease).BoundTo(this);
}

void BattleCameraEffects::SetPostProcessingColorChannel(const ChannelMixer& mixer) {
  mainCameraPostProcessingProfile->SetGrading({.Enabled = true, .Mixer = mixer});
}

}  // namespace Radez::QV::Battle
