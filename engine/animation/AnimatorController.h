#pragma once
#include "engine/animation/AnimationClip.h"

namespace Engine {

class Animator;

// What an animator is doing on one layer.
struct AnimatorStateInfo {
  std::int32_t NameId = 0;  // of "Idle"
  std::int32_t PathId = 0;  // of "Facial.Idle"
  std::string_view Tag;
  float Time = 0;    // in lengths: 1.5 is half way through the second loop
  float Length = 0;  // in seconds
  bool Loops = false;
  bool Is(std::int32_t id) const { return id != 0 && (id == NameId || id == PathId); }
};

// Code that goes with a state. Each animator has its own.
class StateBehaviour : public Asset {
public:
  virtual void OnStateEnter(Animator&, const AnimatorStateInfo&, int /*layer*/) {}
  virtual void OnStateUpdate(Animator&, const AnimatorStateInfo&, int /*layer*/) {}
  virtual void OnStateExit(Animator&, const AnimatorStateInfo&, int /*layer*/) {}
};

enum class AnimatorParameterKind : std::uint8_t { Float, Int, Bool, Trigger };
ENUM_NAMES(AnimatorParameterKind, Float, Int, Bool, Trigger)
struct AnimatorParameter {
  FIELDS(AnimatorParameter, (std::string, name), (AnimatorParameterKind, kind), (float, value))
};

enum class AnimatorComparison : std::uint8_t { If, IfNot, Greater, Less, Equals, NotEqual };
ENUM_NAMES(AnimatorComparison, If, IfNot, Greater, Less, Equals, NotEqual)
struct AnimatorCondition {
  FIELDS(AnimatorCondition, (std::string, parameter), (AnimatorComparison, is), (float, value))
};
struct AnimatorTransition {
  FIELDS(AnimatorTransition, (std::string, to), (std::vector<AnimatorCondition>, conditions), (std::optional<float>, exitTime),
         (float, duration))
};

// A clip at a place among others: they are blended by one or two parameters.
struct AnimatorMotion {
  FIELDS(AnimatorMotion, (Ref<AnimationClip>, clip), (vec2, at))
};
struct AnimatorState {
  FIELDS(AnimatorState, (std::string, name), (std::string, tag), (Ref<AnimationClip>, clip), (std::vector<AnimatorMotion>, motions),
         (std::string, blendX), (std::string, blendY), (float, speed, 1), (std::string, speedParameter), (std::optional<bool>, loops),
         (std::vector<AnimatorTransition>, transitions), (std::vector<Ref<StateBehaviour>>, behaviours))
};
struct AnimatorLayer {
  FIELDS(AnimatorLayer, (std::string, name, "Base"), (float, weight, 1), (std::string, start), (std::vector<AnimatorState>, states),
         (std::vector<AnimatorTransition>, fromAny))
};

class AnimatorController;

class RuntimeAnimatorController : public Asset {
public:
  virtual const AnimatorController* Base() const = 0;
  virtual Ref<AnimationClip> ClipFor(const Ref<AnimationClip>& clip) const { return clip; }
  // Those that are really played, with their events.
  std::vector<Ref<AnimationClip>> Clips() const;
};

class AnimatorController : public RuntimeAnimatorController {
  FIELDS(AnimatorController, (std::vector<AnimatorParameter>, parameters), (std::vector<AnimatorLayer>, layers),
         (std::vector<Ref<StateBehaviour>>, behaviours))

public:
  const AnimatorController* Base() const override { return this; }
  const std::vector<AnimatorParameter>& Parameters() const { return parameters; }
  const std::vector<AnimatorLayer>& Layers() const { return layers; }
  std::vector<AnimatorParameter>& Parameters() { return parameters; }
  std::vector<AnimatorLayer>& Layers() { return layers; }
  // Those of the whole controller hear of every state.
  const std::vector<Ref<StateBehaviour>>& Behaviours() const { return behaviours; }
  std::vector<Ref<StateBehaviour>>& Behaviours() { return behaviours; }
};

// The states of another controller with other clips.
class AnimatorOverrideController : public RuntimeAnimatorController {
  FIELDS(AnimatorOverrideController, (Ref<AnimatorController>, base))

public:
  const AnimatorController* Base() const override { return base.Get(); }
  void SetBase(const Ref<AnimatorController>& value) { base = value; }
  // By the name of the base's clip; the later one wins, and an empty clip means the base's own.
  void Replace(const std::string& clipName, const Ref<AnimationClip>& clip);
  Ref<AnimationClip> ClipFor(const Ref<AnimationClip>& clip) const override;

private:
  std::map<std::string, Ref<AnimationClip>> replacements;
};

}  // namespace Engine
