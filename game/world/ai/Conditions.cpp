/*
 * Answers what a gambit asks before its task may start. Tests of single candidates sit in
 * EvaluateTarget, which AnyTargets or FilterTargets calls for the members of the controller's
 * shared target set; other conditions answer once, in FinalEvaluate. Junctions combine two members
 * and pass both kinds of question down to them. Actor conditions cast the candidate first and then
 * call Test, which for hits and used skills searches the battle's records.
 */
#include "game/world/ai/Conditions.h"

#include "engine/maths/Random.h"
#include "engine/physics/Physics.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/animation/AnimationName.h"
#include "game/battle/runtime/BattleRecords.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/status/ActorExtentions.h"
#include "game/battle/status/ActorStatus.h"
#include "game/foundation/maths/MathUtility.h"
#include "game/world/ai/AIController.h"

namespace Radez::QV::AI::GambitConditions {
namespace {

using Record = Battle::BattleRecords::Record;
using RecordType = Battle::BattleRecords::RecordType;

bool HasHappened(float withinSeconds, const std::function<bool(const Record&)>& matches) {
  return Battle::Environment::Instance().Records().FindLastWithinSeconds(withinSeconds, matches).has_value();
}

}  // namespace

REGISTER(AlwaysTrue)
REGISTER(AnyTarget)
REGISTER(Random)
REGISTER(And)
REGISTER(Or)
REGISTER(Not)
REGISTER(WithinDirection)
REGISTER(WithinDistance)
REGISTER(HPRate)
REGISTER(BlastRate)
REGISTER(HasAilment)
REGISTER(HasBuff)
REGISTER(HasDebuff)
REGISTER(IsHit)
REGISTER(IsSkillUsed)
REGISTER(IsSmashed)

bool AnyTarget::FinalEvaluate(bool) {
  // Dead members can be in the set when the filter let them in, so life is tested here. The set
  // itself stays unchanged.
  return TargetHolder().AnyTargets([](const Ref<ITargetable>& target) { return target->IsAlive(); });
}

// Rolls anew at each evaluation: a rate of 0.25 passes about one time in four.
bool Random::FinalEvaluate(bool) { return Engine::Random::Value() < rate; }

// --- And, Or ---

void Junction::OnAwake() {
  // Has to run before any evaluation: a side left empty becomes the shared AlwaysTrue here, which
  // is why the methods below use both sides without a null check.
  InitializeMemberCondition(leftSide);
  InitializeMemberCondition(rightSide);
}

bool Junction::EvaluateAllTargets() {
  const bool keepsLeft = leftSide->KeepTargetsUnchanged(), keepsRight = rightSide->KeepTargetsUnchanged();
  // If nothing may be removed, one pass with the combined test is enough. The same holds below
  // when both sides narrow the set.
  if (KeepTargetsUnchanged() || (keepsLeft && keepsRight)) return TargetHolder().AnyTargets(Match());
  if (!keepsLeft && !keepsRight) return TargetHolder().FilterTargets(Match());
  // The one narrows the set, and the other looks at what is left.
  const bool isLeft = TargetHolder().FilterTargets((keepsLeft ? rightSide : leftSide)->Match());
  // Runs after the filter on purpose. For And with five candidates of which the filter leaves two,
  // one of those two has to pass here; one of the removed three would not count.
  const bool isFound = TargetHolder().AnyTargets((keepsLeft ? leftSide : rightSide)->Match());
  return isLeft == Decisive() ? isLeft : isFound;
}

bool Junction::EvaluateTarget(const Ref<ITargetable>& target) {
  // And stops at a left false, Or at a left true; otherwise the right side's answer is the result.
  return leftSide->EvaluateTarget(target) == Decisive() ? Decisive() : rightSide->EvaluateTarget(target);
}

bool Junction::FinalEvaluate(bool result) {
  return leftSide->FinalEvaluate(result) == Decisive() ? Decisive() : rightSide->FinalEvaluate(result);
}

// --- Where a candidate is ---

bool SightCondition::IsInSight(vec3 from, vec3 to) const {
  return !checkObstacle || !Engine::Physics::IsBlocked(from, to, obstacleLayerMask, Engine::Triggers::Ignore);
}

bool WithinDirection::EvaluateTarget(const Ref<ITargetable>& target) {
  const Engine::Transform& eye = *AIController().Transform();
  const vec3 from = eye.Position() + offset, to = target->Transform()->Position() + targetOffset;
  vec3 way = to - from, forward = eye.Forward();
  // Flattens the angle test alone; the line of sight below still runs between the real heights.
  if (onlyXZ) way.y = forward.y = 0;
  // Closer than 0.1 (0.1 squared is 0.01) the direction means little, so the candidate passes
  // without a test of angle or obstacles.
  if (glm::dot(way, way) < 0.01f) return true;
  // The angle is the full cone, hence the half: 20 allows 10 to either side.
  return Engine::Angle(forward, way) <= angle / 2 && IsInSight(from, to);
}

void WithinDistance::OnAwake() { self = AIController().GetComponent<ITargetable>(); }

bool WithinDistance::EvaluateTarget(const Ref<ITargetable>& target) {
  const vec3 position = AIController().Transform()->Position();
  // Half the depth of the enemy's own collider; a controller without an ITargetable counts as a
  // point.
  const float radius = self ? self->ColliderSize().z / 2 : 0;
  const vec3 from = position + offset;
  const vec3 to = MathUtility::GetDestinationToBox(position, radius, target->Transform(), vec3(0), target->ColliderSize()) + targetOffset;
  const vec3 gap = to - from;
  // Compares squares to spare the root. The limit itself fails: with distance 10, a gap of (6, 0,
  // 8) gives 100 against 100 and is out of reach.
  if (glm::dot(gap, gap) >= distance * distance) return false;
  // The height gap includes both offsets; with their equal defaults they cancel out.
  if (checkHeight && std::abs(gap.y) > heightEpsilon) return false;
  return IsInSight(from, to);
}

// --- How an actor is ---

bool ActorCondition::EvaluateTarget(const Ref<ITargetable>& target) {
  const Ref<QV::Actor> actor = target.As<QV::Actor>();
  return actor && Test(actor);
}

bool BlastRate::Test(const Ref<QV::Actor>& actor) const {
  // The rate is what is left of the gauge, so 0.3 left is compared as 0.7 broken.
  return ConditionUtility::Evaluate(mode, 1 - actor->Status()->BlastDurabilityRate(), value);
}

// The inequality flips the answer when isNot is set: an ailment that is present then gives false.
bool HasAilment::Test(const Ref<QV::Actor>& actor) const { return Battle::ActorExtentions::HasAilment(actor, ailmentType) != isNot; }
bool HasBuff::Test(const Ref<QV::Actor>& actor) const { return Battle::ActorExtentions::HasBuff(actor, buffType) != isNot; }
bool HasDebuff::Test(const Ref<QV::Actor>& actor) const { return Battle::ActorExtentions::HasDebuff(actor, debuffType) != isNot; }

bool IsHit::Test(const Ref<QV::Actor>& actor) const {
  // Looks for the actor as the object of a hit, whereas IsSkillUsed looks for it as the subject.
  return HasHappened(duration,
                     [id = actor->ViewId()](const Record& record) { return record.Type == RecordType::ValidHit && record.ObjectID == id; });
}

bool IsSkillUsed::Test(const Ref<QV::Actor>& actor) const {
  // Ids and slots count from 1. Without this exit, two unset fields would match any skill record
  // of the actor whose NumberParam2 is 0.
  if (skillID < 1 && skillIndex < 1) return false;
  return HasHappened(duration, [this, id = actor->ViewId()](const Record& record) {
    return record.Type == RecordType::ActiveSkill && record.SubjectID == id &&
           (skillID >= 1 ? record.NumberParam == skillID : record.NumberParam2 == skillIndex);
  });
}

bool IsSmashed::Test(const Ref<QV::Actor>& actor) const { return ExtensionMethods::IsSmash(actor->CurrentAnimation()); }

}  // namespace Radez::QV::AI::GambitConditions
