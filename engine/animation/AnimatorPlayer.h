#pragma once
#include "engine/animation/Animator.h"
#include "engine/animation/BonePose.h"

namespace Engine::Detail {

// One controller at work on one figure.
class AnimatorPlayer {
public:
  explicit AnimatorPlayer(Animator& owner) : owner(owner) {}
  ~AnimatorPlayer();

  void SetController(const Ref<RuntimeAnimatorController>& value);
  void Reset();

  void Request(std::int32_t state, int layer, float fade, bool isFraction, float time, bool isOffsetInSeconds);
  float* Parameter(std::int32_t id);
  AnimatorStateInfo Info(int layer) const;
  bool IsInTransition(int layer) const;
  int LayerIndex(std::string_view name) const;
  const std::vector<Ref<StateBehaviour>>& Behaviours() const { return behaviours; }

  // Steps 1 to 5; the events are fired by the next call, since they may change the animation.
  void Advance(float seconds);
  void FireEvents();
  vec3 Velocity() const { return velocity; }

  float weight = 1;
  bool isPlaying = true;

private:
  struct Playing {  // one state that runs
    int state = -1;
    float time = 0;  // in lengths
    bool isNew = true;
  };
  struct Layer {
    Playing current, next;  // `next` is being entered during a cross-fade
    float fade = 0, fadeLength = 0;
    bool isAsked = false;
    bool fromPose = false;             // a cross-fade that was cut off goes on from the pose as it stood
    BonePose::Layer bones, heldBones;  // as they stand, and as they stood then
  };
  struct StateIds {
    std::int32_t name, path;
  };
  struct Wish {
    int layer, state;
    float fade;
    bool isFraction;
    float time;
    bool isOffsetInSeconds;
  };
  // A value that clips move, found once.
  struct Slot {
    Ref<SceneObject> object;
    AnimatedValue value;
    const AnimatedProperty::Setter* setter;
    vec4 pose, old;  // as it stands, and as it stood when a cross-fade was cut off
    vec4 mixed;      // of one layer, with the sum of its weights
    float filled;
    vec4 result;  // of the layers so far
    bool isMoved;
    int layer;  // that moved it last
  };
  struct Sample {
    Ref<AnimationClip> clip;
    float weight;
  };
  struct Binding {
    std::vector<int> slots;  // of the clip's channels
    std::vector<int> bones;  // of its motion's tracks
  };

  const AnimatorState& StateOf(int layer, const Playing& playing) const;
  AnimatorStateInfo InfoOf(int layer, const Playing& playing) const;
  std::vector<Sample>& Samples(const AnimatorState& state);
  float LengthOf(const AnimatorState& state);
  bool LoopsOf(const AnimatorState& state);
  bool Holds(const AnimatorTransition& transition, const Playing& playing);
  // These four call back, and are false when a callback has reset the player: then nothing that was known of its states holds.
  bool PlayOn(float seconds);
  bool Start(int layer, int state, float seconds, float time);
  bool TakeTransitions(int layer);
  bool Tell(int layer, const Playing& playing, Subject<AnimatorStateEvent> Animator::*stream,
            void (StateBehaviour::*call)(Animator&, const AnimatorStateInfo&, int));
  void Move(int layer, Playing& playing, float seconds, float weight);
  const Binding& BindingOf(const Ref<AnimationClip>& clip);
  void AddPose(const AnimatorState& state, float time, float weight, BonePose::Layer& bones);
  void CloseLayer(int layer, float over);
  void WritePose();

  Animator& owner;
  Ref<RuntimeAnimatorController> controller;
  std::vector<std::pair<std::int32_t, float>> parameters;
  std::vector<Layer> layers;
  std::vector<std::vector<StateIds>> stateIds;  // by layer and state
  std::vector<Wish> wishes;
  std::vector<Ref<StateBehaviour>> behaviours;  // the controller's own, then in the order of layers and states
  std::map<std::pair<int, int>, std::vector<Ref<StateBehaviour>>> behavioursOf;
  std::vector<Slot> slots;
  std::unordered_map<Ref<AnimationClip>, Binding> bindings;
  std::vector<Sample> samples;
  std::vector<std::pair<std::string, MethodArguments>> due;
  vec3 velocity{0};
  std::uint32_t resets = 0;
};

}  // namespace Engine::Detail
