#pragma once
// Plays the states of a controller. Events and callbacks are exact: in battle they are what hits.
//
// One update, in this order: what was asked for since the last one; transitions; time; exits, entries and updates of states; the pose;
// events; root motion. A state that has just started stands at its start.
#include "engine/animation/AnimatorController.h"
#include "engine/reactive/Subject.h"

namespace Engine {

// A component that takes the clips' motion upon itself: the object stays where it is, and it reads Animator::Velocity.
struct AnimatorMoveReceiver {
  virtual void OnAnimatorMove() = 0;

protected:
  ~AnimatorMoveReceiver() = default;
};

struct AnimatorStateEvent {
  AnimatorStateInfo State;
  int Layer;
};

namespace Detail {
class AnimatorPlayer;
class BonePose;
}  // namespace Detail

class Animator : public Component {
  FIELDS(Animator, (Ref<RuntimeAnimatorController>, controller), (float, speed, 1), (bool, usesUnscaledTime), (bool, firesEvents, true))

public:
  Animator();
  ~Animator() override;
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

  const Ref<RuntimeAnimatorController>& Controller() const { return controller; }
  void SetController(const Ref<RuntimeAnimatorController>& value);
  void Rebind();  // default states and parameters

  // States go by the id of their name or path; an unknown one, and 0, is ignored. Of several requests on one layer the last counts.
  void Play(std::int32_t state, int layer = -1, float time = 0);
  void CrossFade(std::int32_t state, float fraction, int layer = 0);  // of the current state's length
  void CrossFadeInSeconds(std::int32_t state, float seconds, int layer = 0, float offsetSeconds = 0);

  // Also reach the mixers. One that the controller lacks is ignored and reads 0.
  void SetFloat(std::int32_t id, float value);
  void SetFloat(std::int32_t id, float value, float dampTime, float deltaTime);
  void SetInt(std::int32_t id, int value) { SetFloat(id, static_cast<float>(value)); }
  void SetBool(std::int32_t id, bool value) { SetFloat(id, value); }
  void SetTrigger(std::int32_t id) { SetFloat(id, 1); }
  void ResetTrigger(std::int32_t id) { SetFloat(id, 0); }
  float GetFloat(std::int32_t id) const;
  int GetInt(std::int32_t id) const { return static_cast<int>(GetFloat(id)); }
  bool GetBool(std::int32_t id) const { return GetFloat(id) != 0; }

  AnimatorStateInfo State(int layer = 0) const;  // during a cross-fade still the old one
  bool IsInTransition(int layer = 0) const;
  int LayerIndex(std::string_view name) const;  // -1 when missing
  template <class T>
  std::vector<Ref<T>> Behaviours() const {
    std::vector<Ref<T>> found;
    for (const Ref<StateBehaviour>& each : AllBehaviours())
      if (const Ref<T> fitting = each.As<T>()) found.push_back(fitting);
    return found;
  }

  float Speed() const { return speed; }
  void SetSpeed(float value) { speed = value; }
  bool FireEvents() const { return firesEvents; }
  void SetFireEvents(bool value) { firesEvents = value; }
  vec3 Velocity() const { return velocity; }  // of the clip's own time: speed left out

  // With 0: applies what was asked, so that the pose shows in this frame.
  void Update(float seconds);
  void Step();  // once a frame, by the engine

  Observable<AnimatorStateEvent> WhenStateEnter() const { return entered; }
  Observable<AnimatorStateEvent> WhenStateUpdate() const { return updated; }
  Observable<AnimatorStateEvent> WhenStateExit() const { return exited; }

private:
  friend class AnimatorMixer;
  friend class Detail::AnimatorPlayer;
  std::vector<Ref<StateBehaviour>> AllBehaviours() const;

  std::shared_ptr<Detail::AnimatorPlayer> player;
  std::vector<std::weak_ptr<Detail::AnimatorPlayer>> mixers;
  std::unique_ptr<Detail::BonePose> bones;
  Subject<AnimatorStateEvent> entered, updated, exited;
  vec3 velocity{0};
  bool mustReset = false;
};

// A further controller on the same figure, over those before it: a face, a gaze. It writes only what its clips move.
class AnimatorMixer {
public:
  AnimatorMixer(const Ref<Animator>& animator, const Ref<RuntimeAnimatorController>& controller);
  ~AnimatorMixer() { Dispose(); }
  AnimatorMixer(const AnimatorMixer&) = delete;

  float Weight() const;
  void SetWeight(float value);  // 0 to 1
  void Play();
  void Stop();  // holds the pose
  void Dispose();

  void PlayState(std::int32_t state, int layer = -1, float time = 0);
  void CrossFadeInSeconds(std::int32_t state, float seconds, int layer = 0, float offsetSeconds = 0);
  void SetFloat(std::int32_t id, float value);
  void SetBool(std::int32_t id, bool value) { SetFloat(id, value); }
  void SetTrigger(std::int32_t id) { SetFloat(id, 1); }
  void ResetTrigger(std::int32_t id) { SetFloat(id, 0); }
  float GetFloat(std::int32_t id) const;
  AnimatorStateInfo State(int layer = 0) const;
  bool IsInTransition(int layer = 0) const;
  int LayerIndex(std::string_view name) const;  // -1 when missing

private:
  std::shared_ptr<Detail::AnimatorPlayer> player;
};

}  // namespace Engine
