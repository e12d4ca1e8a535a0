/*
 * A Hit is fixed when the attacker strikes: its luck, its time stamp and its pull point do not
 * change afterwards. The touched side asks IsHit whether the blow counts here, and ResultOn then
 * reads both actors as they stand at that moment and leaves the sums to BattleCalculator. The
 * histories passed in guard against counting one blow twice.
 */
#include "game/battle/actors/HitMessages.h"

#include "engine/physics/Collider.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/animation/CharacterAnimation.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/skills/ActorSkill.h"
#include "game/battle/status/ActorStatus.h"

namespace Radez::QV::ActorControllers {

namespace {

// The opponent matters just for his Spec, against which the special effects are worked out.
// Casting is reported for allies alone; an enemy in the midst of a skill counts as not casting.
Battle::Combatant CombatantOf(const Actor& actor, const Actor& opponent) {
  Battle::ActorStatus& status = *actor.Status();
  const Battle::ActorSkill& skill = *actor.Skill();
  const Battle::EffectSources effects{.Spec = *status.Spec(),
                                      .AutoSkills = skill.AutoSkills(),
                                      .LimitSkills = skill.LimitSkills(),
                                      .BuffEffects = status.BuffEffects(),
                                      .DebuffEffects = status.DebuffEffects(),
                                      .HPRate = status.HPRate(),
                                      .IsCasting = actor.IsAlly() && IsActiveSkill(actor.CurrentAnimation())};
  const Engine::Transform& place = *actor.Transform();
  return {.IsAlly = actor.IsAlly(),
          .Element = status.Element(),
          .Stats = status.Stats(),
          .RemainHP = status.RemainHP(),
          .RemainBlastDurability = status.RemainBlastDurability(),
          .KnockbackCutRate = status.KnockbackCutRate(),
          .SuperArmor = status.SuperArmor(),
          .OnFever = status.OnFever(),
          .Effect = Battle::BattleCalculator::GetSpecialEffectParameter(effects, *opponent.Status()->Spec()),
          .Position = place.Position(),
          .Forward = place.Forward()};
}

}  // namespace

Hit Hit::Make(Battle::HitDataPtr hitData, const Ref<Actor>& attacker, std::int32_t hitOrder, const Ref<Engine::Transform>& bullet) {
  const CharacterAnimation& animation = *attacker->CharacterAnimation();
  Hit hit;
  hit.Set(hitData, attacker, nullptr, bullet);
  // Rolled here and not for each victim, so a critical blow is critical for whatever the collider
  // touches.
  hit.IsCriticalHit = Battle::BattleCalculator::IsCriticalHit(attacker->Status()->CriticalRate(), Battle::Dice());
  hit.History = {.AttackerInstanceID = attacker->InstanceId(),
                 .ActionTimeStamp = animation.ActionTimeStamp(),
                 .CombinationState = animation.CombinationState(),
                 .SkillId = hitData->ActiveSkillId,
                 .HitOrder = hitOrder};
  if (hitData->HasPull) {
    const Engine::Transform& place = *attacker->Transform();
    // The offset is in the attacker's own axes, its y being his forward. Unturned at (5, 0, 5)
    // with offset (0, 2), he pulls to (5, 0, 7), even if he walks on afterwards.
    hit.PullPosition = place.Position() + place.DirectionToWorld({hitData->PullOffsetOnPlane.x, 0, hitData->PullOffsetOnPlane.y});
  }
  return hit;
}

void Hit::Subscribe(const Ref<Engine::Collider>& hitCollider, Battle::HitDataPtr hitData, const Ref<Actor>& attacker,
                    std::int32_t hitOrder) {
  // The blow is made once, at subscription, and the handler reuses it, changing just the touched
  // collider.
  auto tell = [hit = Make(std::move(hitData), attacker, hitOrder, hitCollider->Transform())](const Ref<Engine::Collider>& touched) mutable {
    hit.Set(hit.HitData(), hit.Attacker(), touched, hit.BulletTransform()).PublishObject(touched->Host());
  };
  // The subscription ends when the collider is disabled, so an object that is switched on again
  // needs a new call and does not deal the old blow.
  hitCollider->WhenTriggerEnter().TakeUntil(hitCollider->WhenDisabled()).Subscribe(std::move(tell));
}

bool Hit::IsTarget(const Battle::HitData& hitData, const Ref<Actor>& attacker, const Ref<Actor>& hitActor) {
  if (!attacker || !hitActor) return false;
  switch (hitData.HitTarget) {
    case Battle::HitTarget::Opponents: return attacker->IsAlly() != hitActor->IsAlly();
    // Sides are compared, not persons, so the attacker himself is among his friends.
    case Battle::HitTarget::Friends: return attacker->IsAlly() == hitActor->IsAlly();
    case Battle::HitTarget::Myself: return attacker == hitActor;
    default: return false;
  }
}

bool Hit::IsHit(const Ref<Actor>& hitActor, std::vector<HitHistory>& histories) const {
  if (!Attacker()) return false;
  // Each player judges what hits his hero and what his hero hits, so that both are as he saw them. The rest is the master's.
  const bool isJudgedHere = hitActor->IsAlly()     ? hitActor->IsMine() && hitActor->Status()->IsAlive()
                            : Attacker()->IsAlly() ? Attacker()->IsMine()
                                                   : Attacker()->IsMine() && hitActor->IsMine();
  // IsNew has to come last, because it may erase a record; a blow that is refused for another
  // reason must leave the histories alone.
  return isJudgedHere && IsTarget(*HitData(), Attacker(), hitActor) && IsNew(histories);
}

// With a record stamped 4.0, the same blow at 4.0 or earlier is refused, and one at 6.5 removes
// the record and counts. The new blow is not recorded here; that is left to the caller.
bool Hit::IsNew(std::vector<HitHistory>& histories) const {
  const auto same = std::ranges::find_if(histories, [this](const HitHistory& history) { return IsSameAction(history); });
  if (same == histories.end()) return true;
  if (History.ActionTimeStamp <= same->ActionTimeStamp) return false;
  histories.erase(same);
  return true;
}

// The time stamp is left out, as IsNew needs to find the older record before it can compare the
// times.
bool Hit::IsSameAction(const HitHistory& history) const {
  return History.SkillId == history.SkillId && History.CombinationState == history.CombinationState && History.HitOrder == history.HitOrder;
}

// The attacker must still exist, which IsHit has checked. The result holds its own copy of this
// hit, so it does not depend on the one that the collider goes on using.
HitResult Hit::ResultOn(const Ref<Actor>& hitActor) const {
  Battle::Strike strike{.HitData = *HitData(),
                        .Attacker = CombatantOf(*Attacker(), *hitActor),
                        .HitActor = CombatantOf(*hitActor, *Attacker()),
                        .IsCriticalHit = IsCriticalHit,
                        .PullPosition = PullPosition};
  // Without a bullet transform the strike keeps its default bullet position.
  if (BulletTransform()) strike.BulletPosition = BulletTransform()->Position();
  return {Battle::BattleCalculator::CalculateHitResult(strike, Battle::BattleAdjusters::Instance()->Rules()), *this, hitActor};
}

// The hit data alone decides here: the attacker's stats and the critical roll are not passed on.
HitResult Hit::ResultOnGimmick() const { return {Battle::BattleCalculator::CalculateHitResultOnGimmick(*HitData()), *this}; }

}  // namespace Radez::QV::ActorControllers
