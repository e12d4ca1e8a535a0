#pragma once
// The moments of a clip that steer its actor: states only start a clip, and the clip does the rest.
#include "engine/maths/Ease.h"
#include "game/battle/animation/AnimationEventBehaviour.h"

namespace Radez::QV::Animations::Behaviours {

// A lunge, a step back, a dash. A later one replaces the one that runs.
class Move : public AnimationEventBehaviour {
public:
  struct MoveParameter {
    enum class FrontType : std::int32_t {
      None,       // keeps the direction that it began with
      Direction,  // turns into the offset, then goes where the actor faces
      Target,     // keeps facing the target
    };
    FIELDS(MoveParameter, (vec2, OffsetOnPlane),         // sideways, forwards
           (FrontType, Front), (bool, HasPenetratable),  // through the target, instead of stopping before it
           (float, StopDistance), (Engine::Ease, Easing, Engine::Ease::Linear), (bool, HasUnstoppable))  // outlasts the clip
  };
  FIELDS(Move, (MoveParameter, Parameter), (float, Duration))
  void Execute(AnimationEventBridge& bridge) const override;
};
ENUM_NAMES(Move::MoveParameter::FrontType, None, Direction, Target)

struct RotateWhileParameter {
  FIELDS(RotateWhileParameter, (float, DegreePerSecond), (float, AngleEpsilon, 0.5f))
};

// Keeps turning towards the target, also when the clip has been left.
class RotateWhile : public AnimationEventBehaviour {
public:
  FIELDS(RotateWhile, (RotateWhileParameter, Parameter), (float, Duration))
  void Execute(AnimationEventBridge& bridge) const override;
};

// Chooses the target anew, and faces it.
class Retarget : public AnimationEventBehaviour {
public:
  struct RetargetParameter {
    FIELDS(RetargetParameter, (bool, LookAt, true))
  };
  FIELDS(Retarget, (RetargetParameter, Parameter))
  void Execute(AnimationEventBridge& bridge) const override;
};

// From here on the next blow of a chain may begin. Flick attacks and skills cannot be cut short.
class Recovery : public AnimationEventBehaviour {
public:
  void Execute(AnimationEventBridge& bridge) const override;
};

class ReceivePrecedeInput : public AnimationEventBehaviour {
public:
  void Execute(AnimationEventBridge& bridge) const override;
};

class StartInvincible : public AnimationEventBehaviour {
public:
  void Execute(AnimationEventBridge& bridge) const override;
};

class EndInvincible : public AnimationEventBehaviour {
public:
  void Execute(AnimationEventBridge& bridge) const override;
};

// No flinching for so many seconds of real time. Several do not add up: the first to end ends all.
class SuperArmor : public AnimationEventBehaviour {
public:
  FIELDS(SuperArmor, (float, Duration))
  void Execute(AnimationEventBridge& bridge) const override;
};

// The world, darkened for a skill, comes back.
class EndBlackOut : public AnimationEventBehaviour {
public:
  void Execute(AnimationEventBridge& bridge) const override;
};

}  // namespace Radez::QV::Animations::Behaviours
