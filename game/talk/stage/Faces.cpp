/*
 * Plays the controllers of face and gaze through a mixer on the figure's animator. The mixer is
 * built when the component is enabled or gets another controller, and OnMixerBuilt then looks up
 * the face's layers or hands over the gaze. Weight, gaze and blink intervals are kept in the
 * component, so they outlast a mixer; blend parameters and states live in the mixer and go with
 * it.
 */
#include "game/talk/stage/Faces.h"

#include "engine/core/Clock.h"
#include "engine/data/Text.h"
#include "engine/maths/Random.h"
#include "game/battle/models/CharacterSkeleton.h"

namespace Radez::QV::Animations {

REGISTER(FacialController)
REGISTER(LookAtController)

namespace {
constexpr std::int32_t eyeAutoTransition = Engine::NameId("Eye_AutoTransition"), eyeBlink = Engine::NameId("Eye_Blink");
constexpr std::int32_t lookAtHorizontal = Engine::NameId("LookAtHorizontal"), lookAtVertical = Engine::NameId("LookAtVertical");
}  // namespace

void MixedController::SetAnimatorController(const Ref<Engine::RuntimeAnimatorController>& value) {
  // Setting the same controller again must not rebuild the mixer, which would lose the states that
  // it is playing.
  if (value == animatorController) return;
  animatorController = value;
  if (IsActiveAndEnabled()) PlayMixer();
}

void MixedController::SetWeight(float value) {
  weight = std::clamp(value, 0.0f, 1.0f);
  if (mixer) mixer->SetWeight(weight);
}

void MixedController::Pause(bool isPaused) {
  if (mixer) mixer->Pause(isPaused);
}

void MixedController::PlayMixer() {
  // The old mixer goes first, so that nothing plays on when the animator or the controller turns
  // out to be missing.
  mixer.reset();
  const Ref<Engine::Animator> animator = GetComponent<Engine::Animator>();
  if (!animator || !animatorController || !animatorController->Base()) return;
  mixer = std::make_unique<AnimatorControllerMixer>(animator, animatorController, weight);
  OnMixerBuilt();
}

// --- The face ---

std::int32_t FacialController::Part::ParameterId(std::string_view look) const {
  return Engine::NameId(Engine::Format("{0}_{1}", Name, look));
}

void FacialController::OnMixerBuilt() {
  // Layer numbers and parameters belong to the controller and are read anew for each mixer. The
  // underscore is part of the test: "Mouth_Open" belongs to the mouth, "Mouthpiece" would not.
  for (Part* part : {&mouth, &eye, &brow}) {
    part->LayerIndex = mixer->LayerIndex(part->Name);
    part->Parameters.clear();
    for (const Engine::AnimatorParameter& parameter : AnimatorController()->Base()->Parameters())
      if (parameter.kind == Engine::AnimatorParameterKind::Float && parameter.name.starts_with(std::string(part->Name) + '_'))
        part->Parameters.push_back(Engine::NameId(parameter.name));
  }
}

void FacialController::SetBlendParameter(std::int32_t id, float value) {
  if (mixer) mixer->SetFloat(id, std::clamp(value, 0.0f, 1.0f));
}

void FacialController::Play(std::int32_t state, int layer, float transitionDuration) {
  if (!mixer) return;
  // A state that the story asks for takes the eyes over: a blink that is still pending is called
  // off, so that it does not cut in.
  if (layer == eye.LayerIndex) {
    mixer->SetBool(eyeAutoTransition, false);
    mixer->ResetTrigger(eyeBlink);
  }
  if (transitionDuration > 0)
    mixer->CrossFadeInSeconds(state, transitionDuration, layer);
  else
    mixer->PlayState(state, layer);
}

// Time counts in lengths of the state, so 1 is its end.
void FacialController::JumpToEnd(std::int32_t state, int layer) {
  if (mixer) mixer->PlayState(state, layer, 1);
}

void FacialController::SetEyeBlinkInterval(float least, float most) {
  minEyeBlinkInterval = std::max(least, 0.0f);
  maxEyeBlinkInterval = std::max(most, 0.0f);
}

void FacialController::OnFrame() {
  // The timer runs only while the eyes idle. It starts at 0, so the first idle frame with blinking
  // enabled blinks at once.
  if (!isAutoBlinkEnabled || GetCurrentAnimatorStateInfo(eye.LayerIndex).Tag != "Idle") return;
  blinkTimer -= Engine::Clock::FrameTime();
  if (blinkTimer > 0) return;
  mixer->SetBool(eyeAutoTransition, true);
  mixer->SetTrigger(eyeBlink);
  // With the default interval of 0.1 to 5 seconds, a random value of 0.5 gives 0.1 + 4.9 * 0.5 =
  // 2.55 seconds to the next blink.
  blinkTimer = minEyeBlinkInterval + (maxEyeBlinkInterval - minEyeBlinkInterval) * Engine::Random::Value();
}

// --- The gaze ---

void LookAtController::SetLookAt(vec2 value) {
  // Kept even without a mixer; OnMixerBuilt passes it on later.
  lookAt = glm::clamp(value, -1.0f, 1.0f);
  if (!mixer) return;
  mixer->SetFloat(lookAtHorizontal, lookAt.x);
  mixer->SetFloat(lookAtVertical, lookAt.y);
}

// A figure may have been told where to look while it was hidden.
void LookAtController::OnMixerBuilt() { SetLookAt(lookAt); }

Engine::Transform& LookAtController::Bone(std::int32_t id) const {
  const auto skeleton = GetComponent<Battle::CharacterSkeleton>();
  const Ref<Engine::Transform> bone = skeleton ? skeleton->GetBoneTransform(id) : nullptr;
  return bone ? *bone : *Transform();
}

vec3 LookAtController::EyePosition() const { return Bone(Battle::Bones::Mouth).Position(); }

vec3 LookAtController::GetLookAtDirection(vec3 position) const {
  // Up runs from the mouth's bone to the centre's. The inverse of the face's rotation turns the
  // way to the place into the face's own axes, and normalizing leaves out the distance, so x and y
  // stay within the -1 to 1 that SetLookAt takes.
  const vec3 faceUp = Engine::Normalized(Bone(Battle::Bones::Center).Position() - EyePosition());
  const quat face = Engine::LookRotation(Bone(Battle::Bones::Mouth).Forward(), faceUp);
  return Engine::Normalized(glm::inverse(face) * (position - EyePosition()));
}

}  // namespace Radez::QV::Animations
