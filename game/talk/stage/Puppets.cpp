/*
 * Moves the bodies, effects and flow lines of a story's stage. A puppet is played by its mixer
 * once it has one and by its animator until then, and the wrapper hides which of the two answers.
 * Effects are steered through their topmost particle systems, and a flow line reports the end of
 * its state through an observable.
 */
#include "game/talk/stage/Puppets.h"

#include "engine/render/Renderer.h"
#include "game/talk/stage/Faces.h"

namespace Radez::QV::Talk {

REGISTER(EffectPlayer)
REGISTER(FlowLineController)

PuppetController::PuppetController(const Ref<SceneObject>& body) : body(body) {
  // A puppet without a body is allowed: its animator stays empty too, and Pause and IsActive check
  // for that.
  if (!body) return;
  // The events of the clips are for battles.
  bodyAnimator = body->GetComponent<Engine::Animator>();
  if (bodyAnimator) bodyAnimator->SetFireEvents(false);
  Engine::PropertyBlock unlined;
  unlined.SetFloat(Engine::ShaderProperty::OutlineSwitch, 0);
  for (const auto& renderer : body->GetComponentsInChildren<Engine::Renderer>()) renderer->SetPropertyBlock(unlined);
}

// Needs a body with an animator, which TalkStage::Bind checks before it calls. A further
// controller replaces the mixer of the one before.
void PuppetController::MixIn(const Ref<Engine::RuntimeAnimatorController>& controller) {
  bodyMixer = std::make_unique<AnimatorControllerMixer>(bodyAnimator, controller);
}

void PuppetController::Pause(bool isPaused) const {
  if (!bodyAnimator) return;
  // Mixers are paused one by one, beside the animator's speed. Resuming sets the speed to 1,
  // whatever it was before.
  bodyAnimator->SetSpeed(isPaused ? 0 : 1);
  if (bodyMixer) bodyMixer->Pause(isPaused);
  for (const auto& mixed : body->GetComponents<Animations::MixedController>()) mixed->Pause(isPaused);
}

// --- Its states ---

const Ref<Engine::RuntimeAnimatorController>& PuppetAnimatorControllerWrapper::Controller() const {
  return puppet.BodyMixer() ? puppet.BodyMixer()->AnimatorController() : puppet.BodyAnimator()->Controller();
}

int PuppetAnimatorControllerWrapper::GetLayerIndex(std::string_view name) const {
  return With([=](const auto& player) { return player.LayerIndex(name); });
}

bool PuppetAnimatorControllerWrapper::IsAnimationFinished(int layer, std::int32_t state) const {
  return With([=](const auto& player) { return HasPlayed(state, player.State(layer), player.IsInTransition(layer)); });
}

// Written out instead of using With, because the mixer and the animator name this call
// differently.
void PuppetAnimatorControllerWrapper::Play(std::int32_t state, int layer, float time) const {
  if (puppet.BodyMixer())
    puppet.BodyMixer()->PlayState(state, layer, time);
  else
    puppet.BodyAnimator()->Play(state, layer, time);
}

void PuppetAnimatorControllerWrapper::CrossFadeInFixedTime(std::int32_t state, float transitionDuration, int layer) const {
  With([=](auto& player) { player.CrossFadeInSeconds(state, transitionDuration, layer); });
}

bool HasPlayed(std::int32_t state, const Engine::AnimatorStateInfo& current, bool isInTransition) {
  // A state that does not loop is done at Time 1, its full length: 0.6 is still under way. During
  // a cross-fade the answer is no, even for a loop.
  return !isInTransition && current.Is(state) && (current.Loops || current.Time >= 1);
}

bool HasState(const Ref<Engine::RuntimeAnimatorController>& controller, int layer, std::int32_t state) {
  const Engine::AnimatorController* base = controller ? controller->Base() : nullptr;
  // A layer looked up by a wrong name may come as a negative number, so both ends of the range are
  // checked.
  if (!base || layer < 0 || layer >= std::ssize(base->Layers())) return false;
  const Engine::AnimatorLayer& plan = base->Layers()[static_cast<std::size_t>(layer)];
  return std::ranges::any_of(plan.states, [&](const Engine::AnimatorState& each) {
    // Stories may name a state alone or with its layer: "Wave" in the layer "Arms" is found as
    // "Wave" and as "Arms.Wave".
    return Engine::NameId(each.name) == state || Engine::NameId(plan.name + '.' + each.name) == state;
  });
}

// --- Effects ---

void EffectPlayer::OnCreated() {
  for (const auto& system : GetComponentsInChildren<Engine::ParticleSystem>(Engine::IncludeInactive)) {
    system->SetPlayOnActivation(false);
    // One looping system anywhere in the effect makes the whole effect loop.
    isLooping |= system->Loop();
    const Engine::Transform* parent = system->Transform()->Parent();
    // The search begins at the parent, since a system would otherwise find itself. Only those with
    // no particle system above them are kept.
    if (!parent || !parent->GetComponentInParents<Engine::ParticleSystem>()) rootParticleSystems.push_back(system);
  }
  // Comes after the loop, as it works on the roots collected there; it removes what may have begun
  // to play already.
  Abort();
}

bool EffectPlayer::IsPlaying() const {
  return std::ranges::any_of(rootParticleSystems, [](const auto& system) { return system->IsAlive(); });
}

void EffectPlayer::Play() {
  for (const auto& system : rootParticleSystems) system->Play();
}

void EffectPlayer::Stop() {
  for (const auto& system : rootParticleSystems) system->Stop();
}

void EffectPlayer::Abort() {
  // Stopping comes first, so that nothing new is emitted after the clearing.
  Stop();
  for (const auto& system : rootParticleSystems) system->Clear();
}

// --- Flow lines ---

Ref<Engine::Transform> FlowLineController::FindMovingPoint(const std::string& name) {
  // The search runs at each call, but its result is stored only for a new name. A point that was
  // not found is remembered as missing too.
  return movingPoints.try_emplace(name, Transform()->FindChild(name)).first->second;
}

Observable<Unit> FlowLineController::Play(std::int32_t state, int layer) {
  const Ref<Engine::Animator> animator = AttachedAnimator();
  animator->Play(state, layer);
  animator->Update(0);  // or the layer would tell of the state before for one more frame
  // The check for leaving the state stands before the one for its end, so a Time of 1 in some
  // other state is not taken for this one's.
  return EveryFrame().TakeWhile([=] { return animator->State(layer).Is(state); }).First([=] { return animator->State(layer).Time >= 1; });
}

}  // namespace Radez::QV::Talk
