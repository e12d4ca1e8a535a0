/*
 * Runs timed modifiers on a member of the party, and limit skills that depend on his hit points.
 * The factory picks a class by type; Start then applies the effect, sets the timer and announces
 * it, and Finish undoes all that. Stat modifiers write the strongest value into a layer of the
 * status, special effects put themselves in a list, and ailments deal damage or count towards
 * their release. A limit skill has no timer and switches itself on and off as the hit points
 * change.
 */
#include "game/battle/status/StatusModifiers.h"

#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/actors/HitMessages.h"
#include "game/battle/animation/AnimationName.h"
#include "game/battle/hits/BattleCalculator.h"
#include "game/battle/hits/MechanicsTuning.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/status/ActorStatusController.h"
#include "game/battle/status/ActorStatusModifier.h"

namespace Radez::QV::Battle::StatusModifiers {

// Each modifier gets a time scale of its own under that of the actors, and its expiry is timed on
// that clock.
BaseStatusModifier::BaseStatusModifier(ActorStatus& status, const StatusModifierSpec& spec)
    : ActorController(status.Actor()),
      status(status),
      spec(spec),
      timeScale(std::make_shared<TimeManagements::TimeScale>(TimeManagements::TimeScales::Actors())),
      clock(timeScale),
      remain(spec.BaseSpec.Duration) {}

// The modifier must be in the member's lists before this is called, because a stat modifier looks
// there for the strongest value. The effect is in place before the event goes out.
void BaseStatusModifier::Start() {
  OnStart();
  // The last step may overshoot: 10 seconds due and 10.02 elapsed gives 0, not a negative rest.
  const auto follow = [this](float due, float elapsed) { remain = std::max(due - elapsed, 0.0f); };
  Engine::Timer(Seconds(spec.BaseSpec.Duration), follow, &clock)
      .TakeUntilDisabled(Actor())
      .Subscribe([this] { Finish(); })
      .AddTo(whileRunning);
  Actor()->Publish<Events::Battle::StartStatusModifier>(spec, &status);
}

void BaseStatusModifier::Finish() {
  // A second call does nothing, so the effect is undone and announced just once.
  if (std::exchange(isFinished, true)) return;
  // Removing the modifier may drop the last other owner; this keeps it alive through OnRelease and
  // the event.
  const auto keeper = shared_from_this();
  whileRunning.Dispose();
  // Must come before OnRelease, which for a stat looks for the strongest of those that are left.
  status.StatusModifier().Remove(*this);
  OnRelease();
  // The actor may be gone by now; the status is put right all the same.
  if (Actor()) Actor()->Publish<Events::Battle::FinishStatusModifier>(spec, &status);
}

namespace {

// A buff or debuff of one stat. They do not add up: of the flat ones and of the percent ones on each side, the strongest counts.
class ParameterModifier final : public BaseStatusModifier {
public:
  using BaseStatusModifier::BaseStatusModifier;

private:
  // Starting and ending do the same work, since the value is always taken anew from the list. With
  // 10 and 20 percent running, the end of the 20 writes 10, and the end of the 10 writes 0.
  void OnStart() override { Apply(); }
  void OnRelease() override { Apply(); }

  void Apply() {
    const StatusModifierBaseSpec& own = Spec().BaseSpec;
    const std::optional<float> strongest = StrongestRunning();
    ActorStatus& status = Status();
    // Noted before the recalculation changes the maximum. With 400 of 1000 left, 600 are lost; a
    // buff to 1200 then leaves 600.
    const std::int32_t lostHP = status.HP() - status.RemainHP();
    const std::int32_t lostDurability = status.BlastDurability() - status.RemainBlastDurability();

    status.Parameter(own.IsBuff ? ActorStatus::Layer::Buff : ActorStatus::Layer::Debuff)
        .Overwrite(own.Type, strongest.value_or(0), own.IsMultiply);
    status.RecalculateAll();

    // What remains of a gauge moves with its maximum while a buff runs, and stays when the last one ends: that is how healing works.
    // It neither raises the fallen nor fells anybody.
    if (!own.IsBuff || !strongest) return;
    // The floor of 1 matters when a stronger buff ends and a weaker one stays: 50 of 1200 left
    // means 1150 lost, and at a maximum of 1100 that would give -50.
    if (status.IsAlive()) status.SetRemainHP(std::max(status.HP() - lostHP, 1));
    status.SetRemainBlastDurability(status.BlastDurability() - lostDurability);
  }

  std::optional<float> StrongestRunning() const {
    const StatusModifierBaseSpec& own = Spec().BaseSpec;
    const ActorStatusModifier& modifiers = Status().StatusModifier();
    std::optional<float> strongest;
    // Find must give a list even after the last modifier of the type has been removed; an empty
    // one leads to no value.
    for (const auto& modifier : *(own.IsBuff ? modifiers.Buffs() : modifiers.Debuffs()).Find(own.Type)) {
      const StatusModifierBaseSpec& other = modifier->Spec().BaseSpec;
      if (other.IsMultiply != own.IsMultiply) continue;
      // Compared by size but kept with its sign, so -30 beats -20. Of equals the first stays.
      if (!strongest || std::abs(other.EffectValue1) > std::abs(*strongest)) strongest = other.EffectValue1;
    }
    return strongest;
  }
};

// Changes no stat: the calculator finds its effect in the member's lists.
class SpecialEffectModifier final : public BaseStatusModifier {
public:
  SpecialEffectModifier(ActorStatus& status, const StatusModifierSpec& spec) : BaseStatusModifier(status, spec), effect(spec.BaseSpec) {}

private:
  // The list holds a bare pointer into this object, so OnRelease has to take it out before the
  // object dies.
  void OnStart() override { Effects().push_back(&effect); }
  void OnRelease() override { std::erase(Effects(), &effect); }
  std::vector<const PassiveSkillEffect*>& Effects() const {
    return (Spec().BaseSpec.IsBuff ? Status().BuffEffects() : Status().DebuffEffects())[Type()];
  }

  PassiveSkillEffect effect;
};

// By itself, paralysis: that it runs is all that the member's set needs to know.
class StatusAilment : public BaseStatusModifier {
public:
  using BaseStatusModifier::BaseStatusModifier;

protected:
  // Each client counts what it sees; the first to have seen enough ends the ailment for all.
  void CountTowardsRelease(bool isEnough = false) {
    if (Actor()->Status().get() != &Status()) return;  // it is not this member who dodges or is hit
    // With 3 required, the third call asks for the end. As the test is not for equality, further
    // calls ask again until the ailment has stopped.
    if (++count >= Spec().ReleaseRequires || isEnough) Actor()->StatusController()->StopStatusAilment(Type());
  }

private:
  std::int32_t count = 0;
};

// By itself, poison.
class ReflectOverTime : public StatusAilment {
public:
  using StatusAilment::StatusAilment;

protected:
  void OnStart() override {
    Engine::Interval(Seconds(Spec().ReflectPerSeconds), &Clock())
        .TakeUntilDisabled(Actor())
        .Subscribe([this] { Actor()->StatusController()->AilmentsDamage(TickDamage(static_cast<float>(Status().HP()))); })
        .AddTo(WhileRunning());
  }
  virtual std::int32_t TickDamage(float maxHP) const {
    return BattleCalculator::CalculatePoison(maxHP, BattleAdjusters::Instance()->Rules());
  }
};

// Is put out by dodging, or by trying to. Where a flick strikes instead, that does it too.
class Blaze final : public ReflectOverTime {
public:
  using ReflectOverTime::ReflectOverTime;

private:
  void OnStart() override {
    // Without this call the blaze would count dodges but never burn.
    ReflectOverTime::OnStart();
    const auto dodges = Actor()->Receive<Events::ActorControllers::State::TransitionEvent>().Where(
        [](const auto& wish) { return wish.EventType() == Actor::TransitionEventType::Dodge; });
    const auto flicks = Actor()->Receive<ActorControllers::ChangeAnimation>().Where(
        [](const auto& change) { return IsFlickAttack(change.NextAnimation()); });
    Engine::Merge(dodges.AsUnit(), flicks.AsUnit()).Subscribe([this] { CountTowardsRelease(); }).AddTo(WhileRunning());
  }
  std::int32_t TickDamage(float maxHP) const override {
    return BattleCalculator::CalculateBlaze(maxHP, BattleAdjusters::Instance()->Rules());
  }
};

// Is broken by attacks, at once by a smash.
class Freeze final : public StatusAilment {
public:
  using StatusAilment::StatusAilment;

private:
  void OnStart() override {
    // Only hits of the attack type count. A smash passes isEnough and so needs no full count.
    Actor()
        ->Receive<ActorControllers::HitActual>()
        .Where([](const auto& landed) { return landed.Hit().HitData()->HitType == HitType::Attack; })
        .Subscribe([this](const auto& landed) { CountTowardsRelease(IsSmash(landed.HitResult().SmashScale)); })
        .AddTo(WhileRunning());
  }
};

}  // namespace

// Gives nothing for None, for an ailment and for a number without a name, such as 20, which lies
// between 17 and 70. Callers must check for that, and must call Start themselves.
std::shared_ptr<BaseStatusModifier> StatusModifierFactory::CreateParameterModifier(ActorStatus& target,
                                                                                   const StatusModifierBaseSpec& baseSpec) {
  const StatusModifierType type = baseSpec.Type;
  if (type == StatusModifierType::None || NameOf(type).empty() || IsStatusAilment(type)) return nullptr;
  const StatusModifierSpec spec{.BaseSpec = baseSpec};
  if (IsSpecialEffect(type)) return std::make_shared<SpecialEffectModifier>(target, spec);
  return std::make_shared<ParameterModifier>(target, spec);
}

std::shared_ptr<BaseStatusModifier> StatusModifierFactory::CreateStatusAilment(ActorStatus& target, StatusModifierType ailmentType) {
  const Adjusters::StatusModifiers& tuning = *BattleAdjusters::Instance()->StatusModifiers;
  // Zeros mean neither a release count nor ticks. Paralysis uses both defaults and is left to its
  // duration.
  const auto spec = [ailmentType](float duration, std::int32_t releaseRequires = 0, float tickInterval = 0) {
    return StatusModifierSpec{
        {.Type = ailmentType, .Target = StatusModifierTarget::Ailment, .Duration = duration}, releaseRequires, tickInterval};
  };
  switch (ailmentType) {
    case StatusModifierType::Poison:
      return std::make_shared<ReflectOverTime>(target, spec(tuning.PoisonDuration, 0, tuning.PoisonReflectPerSeconds));
    case StatusModifierType::Blaze:
      return std::make_shared<Blaze>(target, spec(tuning.BlazeDuration, tuning.BlazeReleaseRequires, tuning.BlazeReflectPerSeconds));
    case StatusModifierType::Paralysis: return std::make_shared<StatusAilment>(target, spec(tuning.ParalysisDuration));
    case StatusModifierType::Freeze: return std::make_shared<Freeze>(target, spec(tuning.FreezeDuration, tuning.FreezeReleaseRequires));
    default: return nullptr;
  }
}

// --- Limit skills ---

LimitSkillController::LimitSkillController(ActorStatus& status, const LimitSkill& skill) : status(status), limitSkill(skill) {
  limitSkill.BaseSpec.Target = StatusModifierTarget::Limit;
}

void LimitSkillController::Start() {
  status.ReactiveRemainHP()
      .Subscribe([this] {
        const float rate = status.HPRate();
        // Both comparisons include the limit itself, so a rate that exactly equals it switches
        // either kind on.
        Switch(limitSkill.Condition == LimitSkillCondition::HPOver ? rate >= limitSkill.ConditionValue : rate <= limitSkill.ConditionValue);
      })
      .AddTo(watch);
}

void LimitSkillController::Switch(bool isOn) {
  // Only a change goes further. Switching off hands over the negated value, 15 and then -15, so
  // the two calls must alternate strictly. The flag turns before the event goes out, so a listener
  // that asks already sees the new state.
  if (std::exchange(isActive, isOn) == isOn) return;
  const StatusModifierBaseSpec& own = BaseSpec();
  status.Parameter(ActorStatus::Layer::Limit).SetPassiveEffect(own.Type, isOn ? own.EffectValue1 : -own.EffectValue1, own.IsMultiply);
  status.RecalculateAll();
  if (isOn)
    status.Actor()->Publish<Events::Battle::StartStatusModifier>(StatusModifierSpec{own}, &status);
  else
    status.Actor()->Publish<Events::Battle::FinishStatusModifier>(StatusModifierSpec{own}, &status);
}

}  // namespace Radez::QV::Battle::StatusModifiers
