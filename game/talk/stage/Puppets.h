#pragma once
// What stands on a story's stage and is moved by its script.
#include "engine/render/ParticleSystem.h"
#include "game/talk/stage/AnimatorControllerMixer.h"

namespace Radez::QV::Talk {

// A figure, a thing, an effect or an object of the location, such as the camera.
class PuppetController {
public:
  explicit PuppetController(const Ref<SceneObject>& body);  // none, when the location has no object of the name that was bound

  const Ref<SceneObject>& Body() const { return body; }
  const Ref<Engine::Animator>& BodyAnimator() const { return bodyAnimator; }
  // Moves the body in place of the animator's own controller.
  const std::unique_ptr<AnimatorControllerMixer>& BodyMixer() const { return bodyMixer; }
  void MixIn(const Ref<Engine::RuntimeAnimatorController>& controller);

  bool IsActive() const { return body && body->ActiveInHierarchy(); }
  void Pause(bool isPaused) const;

private:
  Ref<SceneObject> body;
  Ref<Engine::Animator> bodyAnimator;
  std::unique_ptr<AnimatorControllerMixer> bodyMixer;
};

// The states of a puppet's body, whichever controller has them. The puppet has an animator.
class PuppetAnimatorControllerWrapper {
public:
  explicit PuppetAnimatorControllerWrapper(const PuppetController& puppet) : puppet(puppet) {}

  const Ref<Engine::RuntimeAnimatorController>& Controller() const;
  int GetLayerIndex(std::string_view name) const;
  bool IsAnimationFinished(int layer, std::int32_t state) const;
  void Play(std::int32_t state, int layer, float time = 0) const;
  void CrossFadeInFixedTime(std::int32_t state, float transitionDuration, int layer) const;
  void JumpToEnd(std::int32_t state, int layer) const { Play(state, layer, 1); }

private:
  template <class Action>
  auto With(Action action) const {
    return puppet.BodyMixer() ? action(*puppet.BodyMixer()) : action(*puppet.BodyAnimator());
  }

  const PuppetController& puppet;
};

// Whether a layer that does this has played the state: one that loops has as soon as it stands alone.
bool HasPlayed(std::int32_t state, const Engine::AnimatorStateInfo& current, bool isInTransition);
bool HasState(const Ref<Engine::RuntimeAnimatorController>& controller, int layer, std::int32_t state);

// Keeps an effect silent until the story asks for it.
class EffectPlayer : public Engine::Component {
  FIELDS(EffectPlayer)

public:
  void OnCreated() override;

  bool IsLooping() const { return isLooping; }
  bool IsPlaying() const;  // something of it can still be seen
  void Play();
  void Stop();   // what flies lives on
  void Abort();  // all is gone at once

private:
  std::vector<Ref<Engine::ParticleSystem>> rootParticleSystems;
  bool isLooping = false;
};

// An animated rig whose points travel; puppets that are bound to one go along.
class FlowLineController : public Engine::Component {
  FIELDS(FlowLineController)

public:
  Ref<Engine::Animator> AttachedAnimator() const { return GetComponent<Engine::Animator>(); }
  // By a path of names. The first answer holds, so that a puppet which has come to hang there is never taken for a point.
  Ref<Engine::Transform> FindMovingPoint(const std::string& name);

  // Begins at once. One value when the state has run through; none when the layer goes to another before.
  Observable<Unit> Play(std::int32_t state, int layer);
  void JumpToEnd(std::int32_t state, int layer) { AttachedAnimator()->Play(state, layer, 1); }

private:
  std::map<std::string, Ref<Engine::Transform>> movingPoints;
};

}  // namespace Radez::QV::Talk
