#pragma once
// Tasks that move or turn an enemy. They decide at the ticks and steer in every frame.
#include "game/world/ai/Gambit.h"
#include "game/world/ai/Navigators.h"

namespace Radez::QV::AI::GambitTasks {

// Goes on while the enemy can move and has a target, for so many seconds of its own time; with 0, without end.
class TimedTask : public GambitTask {
protected:
  FIELDS(TimedTask, (float, stoppingTime, 2), (bool, allowDeadTargets))

public:
  bool IsValid() override;
  void OnStart() override { timePassed = 0; }
  void OnEngineUpdate() override;
  bool CanAbort() override { return !Target() || IsTimeUp(); }

protected:
  bool IsTimeUp() const { return stoppingTime > 0 && timePassed >= stoppingTime; }
  Ref<ITargetable> Target() const { return TargetHolder().GetTarget(allowDeadTargets); }
  std::optional<float> DistanceToTarget() const;  // from middle to middle
  vec3 Position() const;

private:
  float timePassed = 0;
};

// Walks or flies to what it hands to its navigator.
class Move : public TimedTask {
protected:
  FIELDS(Move, (float, speed, 10), (float, angularSpeed, 120), (float, stoppingDistance, 1), (float, speedSmoothTime, 2))

public:
  void OnStart() override;
  Status OnUpdate() override { return navigator->HasArrived() ? Status::Success : Status::Running; }
  void OnEngineUpdate() override;
  void OnEnd() override { navigator->OnEnd(); }

protected:
  bool Flies() const;
  void HeadFor(const std::optional<vec3>& destination) const;
  Status KeepHeadingFor(const std::optional<vec3>& destination) const;  // for a destination that moves

private:
  std::unique_ptr<INavigator> navigator;
};

// Up to the target's body.
class Chase : public Move {
  FIELDS(Chase, (float, fleeDistance))  // from here on the target has got away; 0: never

public:
  bool CanStart() override { return DistanceToTarget().value_or(0) > stoppingDistance; }
  void OnStart() override;
  Status OnUpdate() override;
  bool CanAbort() override { return Move::CanAbort() || (fleeDistance > 0 && DistanceToTarget().value_or(0) >= fleeDistance); }

private:
  std::optional<vec3> GetOBBTargetDestination() const;
};

class Flee : public Move {
  FIELDS(Flee, (float, fleedDistance, 10), (float, lookAheadDistance, 5),
         (float, directionRate, 2))  // how far it strays from straight away

public:
  Status OnUpdate() override;
};

// Around the target: at 90 degrees on a circle, below that closing in.
class RotateAround : public Move {
public:
  enum class DirectionChoice : std::int32_t { Random, AvoidFrontSide };

private:
  FIELDS(RotateAround, (DirectionChoice, choice), (float, degree, 90), (float, abortDistance, 2))

public:
  bool CanStart() override { return DistanceToTarget().value_or(0) > abortDistance; }
  void OnStart() override;
  Status OnUpdate() override { return KeepHeadingFor(GetDestination(false)); }
  bool CanAbort() override { return Move::CanAbort() || DistanceToTarget().value_or(0) <= abortDistance; }

private:
  std::optional<vec3> GetDestination(bool choosesDirection);

  float directionSign = 1;
};
ENUM_NAMES(RotateAround::DirectionChoice, Random, AvoidFrontSide)

// A flier changes its height on the spot: to above its target or the ground, or the higher of the two.
class VerticalTakeOffLanding : public Move {
public:
  enum class TargetType : std::int32_t { None, Target, Ground, All };

private:
  FIELDS(VerticalTakeOffLanding, (TargetType, targetType, TargetType::All), (float, heightOffset))

public:
  bool IsValid() override { return Move::IsValid() && Flies(); }
  bool CanStart() override { return GetTargetPosition().has_value(); }
  void OnStart() override;
  Status OnUpdate() override { return GetTargetPosition() ? Move::OnUpdate() : Status::Success; }

private:
  std::optional<vec3> GetTargetPosition() const;  // none when it is there
};
ENUM_NAMES(VerticalTakeOffLanding::TargetType, None, Target, Ground, All)

// Strolls on, roughly ahead, within a range around where it appeared. It needs no target.
class Wander : public Move {
public:
  enum class RangeType : std::int32_t { None, Sphere, Cube };

private:
  FIELDS(Wander, (float, wanderDistance, 20), (float, wanderRate, 2), (RangeType, rangeType),
         (vec3, range))  // the cube's size; the largest of the three is the sphere's radius

public:
  void OnStart() override;
  bool CanAbort() override { return IsTimeUp(); }
  void OnEnd() override;

protected:
  void OnAwake() override;

private:
  vec3 DrawDestination() const;

  vec3 awakePoint{};
};
ENUM_NAMES(Wander::RangeType, None, Sphere, Cube)

// Turns on the spot, at the enemy's own turning speed.
class RotateTo : public TimedTask {
  FIELDS(RotateTo, (float, rotationEpsilon, 0.5f), (bool, onlyY, true))

public:
  void OnStart() override;
  Status OnUpdate() override;
  void OnEngineUpdate() override;
  void OnEnd() override;

private:
  bool arrived = false;
};

}  // namespace Radez::QV::AI::GambitTasks
