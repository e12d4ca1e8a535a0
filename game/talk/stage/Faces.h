#pragma once
// What a story drives of a figure beside its body: the face and the gaze. Each plays a controller of its own over the body's, while it is
// enabled and has one. Without, it tells nothing and does nothing.
#include "game/talk/stage/AnimatorControllerMixer.h"

namespace Radez::QV::Animations {

class MixedController : public Engine::Component {
  FIELDS(MixedController, (Ref<Engine::RuntimeAnimatorController>, animatorController))

public:
  void OnEnabled() override { PlayMixer(); }
  void OnDisabled() override { mixer.reset(); }

  const Ref<Engine::RuntimeAnimatorController>& AnimatorController() const { return animatorController; }
  void SetAnimatorController(const Ref<Engine::RuntimeAnimatorController>& value);
  void SetWeight(float value);  // 0 to 1
  void Pause(bool isPaused);

protected:
  virtual void OnMixerBuilt() = 0;

  std::unique_ptr<AnimatorControllerMixer> mixer;

private:
  void PlayMixer();

  float weight = 1;
};

class FacialController : public MixedController {
  FIELDS(FacialController, (float, minEyeBlinkInterval, 0.1f), (float, maxEyeBlinkInterval, 5))

public:
  // Mouth, eyes or brows: a layer of the controller, and the looks that it blends.
  struct Part {
    std::int32_t ParameterId(std::string_view look) const;  // of "Mouth_Open", for "Open"

    std::string_view Name;
    int LayerIndex = 0;
    std::vector<std::int32_t> Parameters{};
  };
  const Part& Mouth() const { return mouth; }
  const Part& Eye() const { return eye; }
  const Part& Brow() const { return brow; }

  float GetBlendParameter(std::int32_t id) const { return mixer ? mixer->GetFloat(id) : 0; }
  void SetBlendParameter(std::int32_t id, float value);  // 0 to 1

  void Play(std::int32_t state, int layer, float transitionDuration);
  void JumpToEnd(std::int32_t state, int layer);
  bool IsInTransition(int layer) const { return mixer && mixer->IsInTransition(layer); }
  Engine::AnimatorStateInfo GetCurrentAnimatorStateInfo(int layer) const {
    return mixer ? mixer->State(layer) : Engine::AnimatorStateInfo();
  }

  // The eyes blink by themselves while they rest in a state that is tagged "Idle".
  void SetAutoBlinkEnabled(bool value) { isAutoBlinkEnabled = value; }
  void SetEyeBlinkInterval(float least, float most);
  void OnFrame() override;

protected:
  void OnMixerBuilt() override;

private:
  Part mouth{"Mouth"}, eye{"Eye"}, brow{"Brow"};
  bool isAutoBlinkEnabled = false;
  float blinkTimer = 0;
};

class LookAtController : public MixedController {
  FIELDS(LookAtController)

public:
  // To the figure's right and upwards, from -1 to 1.
  vec2 LookAt() const { return lookAt; }
  void SetLookAt(vec2 value);

  vec3 EyePosition() const;
  // Where a place lies as the face sees it now: x to its right, y above it.
  vec3 GetLookAtDirection(vec3 position) const;

protected:
  void OnMixerBuilt() override;

private:
  Engine::Transform& Bone(std::int32_t id) const;  // the figure itself when it has none such

  vec2 lookAt{0};
};

}  // namespace Radez::QV::Animations
