#pragma once
// Conditions that watch the gimmick on which their trigger hangs, or the time. Where tags are asked for, an empty list lets nobody pass.
#include "game/foundation/maths/ConditionUtility.h"
#include "game/world/gimmicks/Targets.h"
#include "game/world/gimmicks/Walls.h"

namespace Radez::QV::Maps::Gimmicks::Triggers {

// The wall has gone up, or down. Also at once, when it is so already.
class Activated : public ConditionOf<GimmickBehaviorWall> {
  FIELDS(Activated, (bool, isActive, true))
  Observable<Unit> Watch(GimmickBehaviorWall& wall) override;
};

class AttackedBy : public Condition {
  FIELDS(AttackedBy, (std::vector<std::string>, tags))  // of the attacker

public:
  const std::vector<std::string>& Tags() const { return tags; }
  const std::optional<ActorControllers::Hit>& LastHit() const { return lastHit; }

private:
  Observable<Unit> InitializeCondition(const Owner& owner) override;
  std::optional<ActorControllers::Hit> lastHit;
};

// As long as it listens on a trigger volume, a hero's check point is where he enters it, whatever the tags.
class CharacterEnter : public Condition {
  FIELDS(CharacterEnter, (std::vector<std::string>, tags))
  Observable<Unit> InitializeCondition(const Owner& owner) override;
};

enum class CollisionDirection : std::int32_t { Any = -1, Up, Down, Forward, Back, Right, Left };
ENUM_NAMES(CollisionDirection, Any, Up, Down, Forward, Back, Right, Left)

// Something solid has run into it. The angle between the side that was met and the world's direction is compared with the degrees.
class CollidedBy : public Condition {
public:
  using Direction = CollisionDirection;

private:
  FIELDS(CollidedBy, (std::vector<std::string>, tags), (Direction, direction, Direction::Any), (ConditionMode, mode), (float, degree))
  Observable<Unit> InitializeCondition(const Owner& owner) override;
  bool ComesFromItsSide(vec3 normal) const;
};

class IsBroken : public ConditionOf<GimmickBehaviorBreakable> {
  Observable<Unit> Watch(GimmickBehaviorBreakable& breakable) override;
};

// Each time that the duration has passed in the quest's time, until the owner is switched off.
class Timer : public Condition {
  FIELDS(Timer, (float, duration))

public:
  float CountDown() const { return CountDownProperty().Value(); }  // seconds to the first signal
  ReadOnlyProperty<float> CountDownProperty() const;

private:
  Observable<Unit> InitializeCondition(const Owner& owner) override;
  ReactiveProperty<float> countDown;
  SubscriptionSlot counting;
};

// Of the player's own hero.
class FeverChanged : public Condition {
  FIELDS(FeverChanged, (bool, triggerOnFeverStarted, true), (bool, triggerOnFeverFinished))
  Observable<Unit> InitializeCondition(const Owner& owner) override;
};

// Reserved: it fits no owner, so maps must not use it.
class CharacterChanged : public Condition {
  FIELDS(CharacterChanged, (std::int32_t, characterID))
  bool Fits(const Owner&) const override { return false; }
  Observable<Unit> InitializeCondition(const Owner&) override { return {}; }
};

}  // namespace Radez::QV::Maps::Gimmicks::Triggers
