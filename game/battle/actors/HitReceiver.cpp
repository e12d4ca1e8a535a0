#include "game/battle/actors/HitReceiver.h"

#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/animation/CharacterAnimation.h"
#include "game/battle/effects/EffectSpawner.h"
#include "game/battle/hits/HitReturn.h"
#include "game/battle/hits/MechanicsTuning.h"
#include "game/battle/motion/ActorLocomotion.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/BattleRecords.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/skills/ActorSkill.h"
#include "game/battle/status/ActorStatus.h"
#include "game/battle/status/ActorStatusController.h"
#include "game/ui/media/SoundNames.h"

namespace Radez::QV::ActorControllers {

using AttackType = Battle::HitData::AttackType;

HitReceiver::HitReceiver(Actor& actor) : actor(actor) {
  actor.Receive<Hit>().Subscribe([this](const Hit& hit) { OnHit(hit); }).AddTo(subscriptions);
  actor.Receive<HitActual>().Subscribe([this](const HitActual& actual) { Apply(actual.Hit(), actual.HitResult()); }).AddTo(subscriptions);
  actor.Receive<Events::ActorControllers::ValidHit>()
      .Subscribe([this](const auto& valid) { OnValidHit(valid.HitResult()); })
      .AddTo(subscriptions);
  actor.Receive<ChangeAnimation>()
      .Subscribe([this](const ChangeAnimation& change) {
        if (!IsCombination(change.NextAnimation())) lastCombinationState = 0;
        if (!IsAttack(change.NextAnimation())) lastHitAttackType = AttackType::None;
      })
      .AddTo(subscriptions);
}

void HitReceiver::OnHit(const Hit& hit) {
  if (!actor.IsActiveAndEnabled() || !actor.IsSetUp() || !hit.IsHit(&actor, hitHistory)) return;
  const Battle::HitData& data = *hit.HitData();
  // Nothing hurts the invincible, but help still reaches them.
  if (actor.Status()->Invincible() && data.HitTarget == Battle::HitTarget::Opponents) return;
  hitHistory.push_back(hit.History);
  Strike(hit);

  if (!data.IsMultiHit()) return;
  Engine::Interval(Seconds(data.MultiHitInterval), &TimeManagements::VirtualTimeScaleSchedulers::Actors())
      .Take(data.MultiHitNum - 1u)
      .Subscribe([this, hit] {
        if (hit.Attacker()) Strike(hit);
      })
      .AddTo(subscriptions);
}

void HitReceiver::Strike(const Hit& hit) {
  HitResult result = hit.ResultOn(&actor);
  actor.Publish<HitActual>(&hit, &result);
}

void HitReceiver::Apply(const Hit& hit, HitResult& result) {
  Battle::ActorStatusController& status = *actor.StatusController();
  const Battle::HitData& data = *hit.HitData();
  status.PrepareOnHit(data);
  if (data.HitType == Battle::HitType::Pull) actor.ActorLocomotion()->OnHit(result);
  if (data.HitType != Battle::HitType::Attack) return;

  status.OnHit(result);
  actor.ActorLocomotion()->OnHit(result);
  actor.PlayHitEffect(result.HitEffectType, Battle::EffectSpawner::GetHitEffectPosition(actor.Targets(), hit.BulletTransform()));
  React(result.SmashScale);
  if (actor.IsAlly()) actor.PlayCv(Media::CueNames::Battle::DamageCv);

  hit.Attacker()->Publish<Events::ActorControllers::ValidHit>(&result);
  Battle::Environment::Instance().Records().LogValidHit(hit.Attacker(), &actor, result.TotalDamage());
  if (hit.Attacker()->IsAlly() && hit.CanHitStop) ReturnWeight(hit, result.SmashScale);
  actor.Publish<Events::Battle::DamageNotifier>(&actor, Events::Battle::DamageValues{.Damage = result.TotalDamage(),
                                                                                     .IsCritical = hit.IsCriticalHit,
                                                                                     .ElementAffinity = result.ElementAffinity,
                                                                                     .SmashScale = result.SmashScale});
  if (IsSmash(result.SmashScale)) status.RecoveryBlastDurability();
}

// What the blow would do to its victim by itself. His owner decides, where all blows meet.
void HitReceiver::React(Battle::SmashScale scale) {
  using enum State::TransitionEventType;
  const bool isAlive = actor.Status()->IsAlive();
  if (isAlive && scale == Battle::SmashScale::None) return;
  actor.RequestForceTransition(IsSmash(scale) ? Smash : isAlive ? Damage : Down, scale);
}

// What the player feels of his own blow: time catches, and the camera shakes.
void HitReceiver::ReturnWeight(const Hit& hit, Battle::SmashScale scale) {
  const Battle::BattleAdjusters& adjusters = *Battle::BattleAdjusters::Instance();
  const auto weight = adjusters.HitReturn->GetRegulation(hit.Attacker(), &actor, scale);
  Events::Battle::ShakeCamera::Get(weight.ShakeCameraDuration, weight.ShakeCameraMagnitude).PublishScene();
  Events::Battle::HitStop::Subscribe(weight.HitStopDuration, weight.DuringHitStopTimeScale, hit.Attacker(), &actor);
  if (adjusters.ActionSettings->HitStopOnce) hit.CanHitStop = false;
}

void HitReceiver::OnValidHit(const HitResult& result) {
  actor.PlayHitSE(result.HitEffectType);
  if (!actor.IsPlayerCharacter()) return;
  Battle::Environment::Hit();
  if (!result.HitActor || !result.HitActor->IsEnemy()) return;

  const Battle::Adjusters::FeverSettings& fever = *Battle::BattleAdjusters::Instance()->FeverSettings;
  const Battle::EnemyRank rank = result.HitActor->Status()->EnemyRank();
  if (IsFirstOfAction(result.Hit.HitData()->HitAttackType)) {
    actor.Skill()->ReduceCooldownOnAttack();
    actor.StatusController()->ChargeFever(fever.GetAttackCharge(rank));
  }
  if (IsSmash(result.SmashScale)) actor.StatusController()->ChargeFever(fever.GetSmashCharge(rank, result.SmashScale));
}

bool HitReceiver::IsFirstOfAction(AttackType type) {
  if (type == AttackType::AttackMove || type == AttackType::FlickAttack) return std::exchange(lastHitAttackType, type) != type;
  const std::int32_t step = actor.CharacterAnimation()->CombinationState();
  if (type != AttackType::Combination || step <= lastCombinationState) return false;
  lastCombinationState = step;
  lastHitAttackType = type;
  return true;
}

}  // namespace Radez::QV::ActorControllers
