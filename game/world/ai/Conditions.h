#pragma once
// What a gambit can ask. Most conditions test each candidate, and those who fail leave the set.
#include "game/battle/status/StatusModifierType.h"
#include "game/foundation/maths/ConditionUtility.h"
#include "game/foundation/objects/Layers.h"
#include "game/world/ai/Gambit.h"

namespace Radez::QV::AI::GambitConditions {

// --- Without a look at each ---

class FinalCondition : public GambitCondition {
public:
  bool KeepTargetsUnchanged() const final { return true; }
  bool IsFinalEvaluateOnly() const final { return true; }
};

class AlwaysTrue : public FinalCondition {
public:
  bool FinalEvaluate(bool) override { return true; }
};

// Somebody in the set is alive.
class AnyTarget : public FinalCondition {
public:
  bool FinalEvaluate(bool) override;
};

class Random : public FinalCondition {
  FIELDS(Random, (float, rate))  // at each tick, 0 to 1

public:
  bool FinalEvaluate(bool) override;
};

// --- Made of others; a member that is left out is always true ---

class Junction : public GambitCondition {
  FIELDS(Junction, (Ref<GambitCondition>, leftSide), (Ref<GambitCondition>, rightSide))

public:
  bool EvaluateAllTargets() override;
  bool EvaluateTarget(const Ref<ITargetable>& target) override;
  bool FinalEvaluate(bool result) override;

protected:
  void OnAwake() override;
  virtual bool Decisive() const = 0;  // the answer of one member that makes the other's needless
};

class And : public Junction {
  bool Decisive() const override { return false; }
};

class Or : public Junction {
  bool Decisive() const override { return true; }
};

// Of a test of each: somebody fails it. That is not "nobody passes it".
class Not : public GambitCondition {
  FIELDS(Not, (Ref<GambitCondition>, condition))

public:
  bool KeepTargetsUnchanged() const override { return GambitCondition::KeepTargetsUnchanged() || condition->KeepTargetsUnchanged(); }
  bool EvaluateTarget(const Ref<ITargetable>& target) override { return !condition->EvaluateTarget(target); }
  bool FinalEvaluate(bool result) override { return condition->IsFinalEvaluateOnly() ? !condition->FinalEvaluate(result) : result; }

protected:
  void OnAwake() override { InitializeMemberCondition(condition); }
};

// --- Where a candidate is ---

class SightCondition : public GambitCondition {
protected:
  FIELDS(SightCondition, (bool, checkObstacle),
         (std::uint32_t, obstacleLayerMask, Layers::Mask(Layers::MapCliff, Layers::Gimmick, Layers::GimmickWalkable)),
         (vec3, offset, 0, 0.01f, 0), (vec3, targetOffset, 0, 0.01f, 0))

  bool IsInSight(vec3 from, vec3 to) const;
};

class WithinDirection : public SightCondition {
  FIELDS(WithinDirection, (float, angle, 20), (bool, onlyXZ))  // the full width of the cone

public:
  bool EvaluateTarget(const Ref<ITargetable>& target) override;
};

// Measures the gap between the two bodies.
class WithinDistance : public SightCondition {
  FIELDS(WithinDistance, (float, distance, 10), (bool, checkHeight), (float, heightEpsilon, 1))

public:
  bool EvaluateTarget(const Ref<ITargetable>& target) override;

protected:
  void OnAwake() override;

private:
  Ref<ITargetable> self;
};

// --- How a candidate is ---

class HPRate : public GambitCondition {
  FIELDS(HPRate, (ConditionMode, mode), (float, value))

public:
  bool EvaluateTarget(const Ref<ITargetable>& target) override { return ConditionUtility::Evaluate(mode, target->HPRate(), value); }
};

// Whatever is no actor fails it.
class ActorCondition : public GambitCondition {
public:
  bool EvaluateTarget(const Ref<ITargetable>& target) final;

protected:
  virtual bool Test(const Ref<QV::Actor>& actor) const = 0;
};

// The broken part of the blast gauge.
class BlastRate : public ActorCondition {
  FIELDS(BlastRate, (ConditionMode, mode), (float, value))
  bool Test(const Ref<QV::Actor>& actor) const override;
};

// The type None asks for any, and `isNot` turns the question round.
class HasAilment : public ActorCondition {
  FIELDS(HasAilment, (Battle::StatusModifiers::StatusModifierType, ailmentType), (bool, isNot))
  bool Test(const Ref<QV::Actor>& actor) const override;
};

class HasBuff : public ActorCondition {
  FIELDS(HasBuff, (Battle::StatusModifiers::StatusModifierType, buffType), (bool, isNot))
  bool Test(const Ref<QV::Actor>& actor) const override;
};

class HasDebuff : public ActorCondition {
  FIELDS(HasDebuff, (Battle::StatusModifiers::StatusModifierType, debuffType), (bool, isNot))
  bool Test(const Ref<QV::Actor>& actor) const override;
};

// Within the last seconds.
class IsHit : public ActorCondition {
  FIELDS(IsHit, (float, duration, 10))
  bool Test(const Ref<QV::Actor>& actor) const override;
};

// Likewise; the skill is named by its id, or else by its slot.
class IsSkillUsed : public ActorCondition {
  FIELDS(IsSkillUsed, (float, duration, 10), (std::int32_t, skillID), (std::int32_t, skillIndex))
  bool Test(const Ref<QV::Actor>& actor) const override;
};

class IsSmashed : public ActorCondition {
  bool Test(const Ref<QV::Actor>& actor) const override;
};

}  // namespace Radez::QV::AI::GambitConditions
