/*
 * Takes a blow from message to consequence, on both sides of it. A Hit sent to the victim passes
 * the checks in OnHit, Strike works out its result and publishes HitActual on the same actor, and
 * Apply, subscribed to that, changes status and motion and calls the remote functions for what is
 * seen. Apply then publishes ValidHit on the attacker, so that his own receiver runs OnValidHit
 * for sound, cooldown and fever. Forced transitions end in RequestForceTransitionRPC, which checks
 * the victim's state again before it moves him.
 */
#include "game/battle/actors/HitReceiver.h"

#include "engine/net/RoomMoments.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorCalls.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/animation/CharacterAnimation.h"
#include "game/battle/effects/EffectSpawner.h"
#include "game/battle/hits/HitReturn.h"
#include "game/battle/hits/MechanicsTuning.h"
#include "game/battle/motion/ActorLocomotion.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/BattleRecords.h"
#include "game/battle/runtime/BattleTimeSchedulers.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/skills/ActorSkill.h"
#include "game/battle/status/ActorStatus.h"
#include "game/battle/status/ActorStatusController.h"
#include "game/ui/media/SoundNames.h"
#include "game/ui/media/SystemCueSheets.h"
#include "game/ui/media/UiSounds.h"

namespace Radez::QV::ActorControllers {

using AttackType = Battle::HitData::AttackType;
using Engine::RpcTarget;

REGISTER(HitReceiver)

namespace {

// --- What comes of a blow, on every copy ---

void PlayHitEffectRPC(Actor& actor, std::uint8_t number, std::uint8_t hitEffectPosition) {
  // The number arrives as a bare byte, so one beyond the last effect is dropped before anything is
  // chosen by it.
  const auto type = static_cast<Battle::HitEffectType>(number);
  if (type > Battle::HitEffectType::SmashL || !actor.IsSetUp()) return;
  const Ref<Battle::BattleManager> battle = Battle::BattleManager::Instance();
  // Without a battle manager the effect still plays, as in a battle not yet won.
  Battle::EffectSpawner::PlayHitEffect(type, hitEffectPosition, &actor, battle && battle->IsWin());
  // The master's minds ask who was struck, whoever struck him.
  Battle::Environment::Instance().Records().LogValidHit({}, &actor, 0);
}

// The sound is the attacker's.
void PlayHitSERPC(Actor& actor, std::uint8_t type) {
  const auto playCommon = [](std::string_view cue) { Media::Play(Media::SystemCueSheets::BattleSheetName, cue); };
  switch (static_cast<Battle::HitEffectType>(type)) {
    case Battle::HitEffectType::SmashS: return playCommon("SE_032");
    case Battle::HitEffectType::SmashM: return playCommon("SE_033");
    case Battle::HitEffectType::SmashL: return playCommon("SE_034");
    default:
      // The blows of a chain climb, as far as the weapon has tones for them.
      if (const std::int32_t step = actor.CharacterAnimation()->CombinationState();
          step > 1 && actor.PlayCue("weapon", "SE_hit" + std::to_string(step)))
        return;
      // Reached at step 0 or 1, or when the numbered cue did not play. At step 3 the order is
      // SE_hit3, then SE_hit, then the common SE_030.
      if (!actor.PlayCue("weapon", "SE_hit")) playCommon("SE_030");
  }
}

void HitStopRPC(Actor& actor, float duration, float scale) {
  // A stop of more than two seconds, or a scale outside 0 to 1, is ignored whole rather than
  // clamped.
  constexpr float longest = 2;
  if (duration > longest || scale < 0 || scale > 1) return;
  actor.TimeScale()->SetRawValue(scale);
  // The end sets 1 and not the scale found at the start, which could be that of another stop still
  // running. The timer is tied to the actor because its callback holds a plain reference to him.
  Battle::BattleTimeSchedulers::GetTimeScheduler(&actor, Battle::SchedulerType::HitStop)
      .Schedule(Seconds(duration), [&actor] { actor.TimeScale()->SetRawValue(1); })
      .AddTo(&actor);
}

// On the owner alone, where all blows meet.
void RequestForceTransitionRPC(Actor& actor, std::int32_t number, std::uint8_t scale) {
  using enum State::TransitionEventType;
  const auto type = static_cast<State::TransitionEventType>(number);
  const auto smashScale = static_cast<Battle::SmashScale>(scale);
  if (!actor.IsSetUp()) return;
  // Two may strike at once: a blow that left its victim standing for its dealer must not raise him again.
  const bool isAlive = actor.Status()->IsAlive();
  // The order of the branches matters. A dead victim is still thrown by Smash3, while any other
  // Smash falls through to Down. A Damage request that comes after his death does nothing, and
  // neither does one during a knock-up, which a flinch would cut short.
  if (type == Smash && IsSmash(smashScale) && (isAlive || smashScale == Battle::SmashScale::Smash3))
    actor.ForceTransition(type, State::SmashTransitionArgument{smashScale});
  else if (type == Damage && isAlive && !QV::IsSmash(actor.CurrentAnimation()))
    actor.ForceTransition(Damage);
  else if (type == Down || (type == Smash && !isAlive))
    actor.ForceTransition(Down);
}

}  // namespace

ACTOR_ANSWERS(Judge, PlayHitEffectRPC, RequestForceTransitionRPC, HitStopRPC)
ACTOR_ANSWERS(Anybody, PlayHitSERPC)
OF_THE_MOMENT("PlayHitEffectRPC", "PlayHitSERPC", "HitStopRPC")

void HitReceiver::Setup(const Ref<QV::Actor>& value) {
  // Must be set before any message arrives, since the handlers below use it without a check.
  actor = value;
  actor->Receive<Hit>().Subscribe([this](const Hit& hit) { OnHit(hit); }).AddTo(this);
  actor->Receive<HitActual>().Subscribe([this](const HitActual& actual) { Apply(actual.Hit(), actual.HitResult()); }).AddTo(this);
  actor->Receive<Events::ActorControllers::ValidHit>().Subscribe([this](const auto& valid) { OnValidHit(valid.HitResult()); }).AddTo(this);
  actor->Receive<ChangeAnimation>()
      .Subscribe([this](const ChangeAnimation& change) {
        // Leaving the chain sets the step back to 0, so that the first blow of the next chain
        // charges again. Going from one combination to the next keeps it.
        if (!IsCombination(change.NextAnimation())) lastCombinationState = 0;
        if (!IsAttack(change.NextAnimation())) lastHitAttackType = AttackType::None;
      })
      .AddTo(this);
  // The message is local to one client; the call passes the stop on to every copy, and HitStopRPC
  // applies it there.
  actor->Receive<Events::Battle::HitStop>()
      .Where([this] { return actor->IsActiveAndEnabled(); })
      .Subscribe([this](const auto& stop) { View()->Call("HitStopRPC", RpcTarget::All, stop.Duration(), stop.TimeScale()); })
      .AddTo(this);
}

void HitReceiver::OnHit(const Hit& hit) {
  if (!actor->IsActiveAndEnabled() || !actor->IsSetUp() || !hit.IsHit(actor, hitHistory)) return;
  const Battle::HitData& data = *hit.HitData();
  // Nothing hurts the invincible, but help still reaches them.
  if (actor->Status()->Invincible() && data.HitTarget == Battle::HitTarget::Opponents) return;
  // Remembered before the strike, so that IsHit can weigh the same blow against it when it comes
  // again.
  hitHistory.push_back(hit.History);
  Strike(hit);

  if (!data.IsMultiHit()) return;
  // The first strike has been dealt above, so one fewer remains: with 3 hits at 0.2 seconds they
  // fall at 0, 0.2 and 0.4 on the actors' clock. The repeats go straight to Strike, past the
  // history, and hold their own copy of the hit because the message does not outlive this call.
  Engine::Interval(Seconds(data.MultiHitInterval), &TimeManagements::VirtualTimeScaleSchedulers::Actors())
      .Take(data.MultiHitNum - 1u)
      .Subscribe([this, hit] {
        // The attacker may be gone by the time a repeat is due, and Apply needs him.
        if (hit.Attacker()) Strike(hit);
      })
      .AddTo(this);
}

void HitReceiver::Strike(const Hit& hit) {
  // Worked out anew for each strike. It lives only as long as this call, so a subscriber to
  // HitActual must copy what it wants to keep.
  HitResult result = hit.ResultOn(actor);
  actor->Publish<HitActual>(&hit, &result);
}

void HitReceiver::Apply(const Hit& hit, HitResult& result) {
  Battle::ActorStatusController& status = *actor->StatusController();
  const Battle::HitData& data = *hit.HitData();
  // Runs for every type of hit. After it a Pull only moves the victim, and whatever is not an
  // Attack ends there.
  status.PrepareOnHit(data);
  if (data.HitType == Battle::HitType::Pull) actor->ActorLocomotion()->OnHit(result);
  if (data.HitType != Battle::HitType::Attack) return;

  // Status comes first, so that IsAlive, read below for the cry and in React, speaks of the victim
  // after this blow.
  status.OnHit(result);
  actor->ActorLocomotion()->OnHit(result);
  View()->Call("PlayHitEffectRPC", RpcTarget::All, static_cast<std::uint8_t>(result.HitEffectType),
               Battle::EffectSpawner::GetHitEffectPosition(actor->Targets(), hit.BulletTransform()));
  React(result.SmashScale);
  const bool falls = !actor->Status()->IsAlive() && !IsSmash(result.SmashScale);  // which has a cry of its own
  if (actor->IsAlly() && !falls) actor->PlayCv(Media::CueNames::Battle::DamageCv);

  hit.Attacker()->Publish<Events::ActorControllers::ValidHit>(&result);
  // Names the dealer and the total damage, unlike the entry made in PlayHitEffectRPC, which has no
  // attacker and a 0.
  Battle::Environment::Instance().Records().LogValidHit(hit.Attacker(), actor, result.TotalDamage());
  if (hit.Attacker()->IsAlly() && hit.CanHitStop) ReturnWeight(hit, result.SmashScale);
  actor->Publish<Events::Battle::DamageNotifier>(actor, Events::Battle::DamageValues{.Damage = result.TotalDamage(),
                                                                                     .IsCritical = hit.IsCriticalHit,
                                                                                     .ElementAffinity = result.ElementAffinity,
                                                                                     .SmashScale = result.SmashScale});
  if (IsSmash(result.SmashScale)) status.RecoveryBlastDurability();
}

// What the blow would do to its victim by itself.
void HitReceiver::React(Battle::SmashScale scale) {
  using enum State::TransitionEventType;
  const bool isAlive = actor->Status()->IsAlive();
  // A living victim is left alone by a blow without a scale. Otherwise a smash asks for Smash even
  // on the dead, a lesser scale asks for Damage, and a dead victim goes Down; the answering side
  // settles whether a dead one flies or falls.
  if (isAlive && scale == Battle::SmashScale::None) return;
  RequestForceTransition(IsSmash(scale) ? Smash : isAlive ? Damage : Down, scale);
}

void HitReceiver::RequestForceTransition(State::TransitionEventType type, Battle::SmashScale smashScale) {
  const auto number = static_cast<std::int32_t>(type);
  const auto scale = static_cast<std::uint8_t>(smashScale);
  // Both ways end in the same function, so the same checks hold whether the request is local or
  // sent.
  if (IsMine())
    RequestForceTransitionRPC(*actor, number, scale);
  else
    View()->Call("RequestForceTransitionRPC", RpcTarget::Master, number, scale);
}

// What the player feels of his own blow: time catches, and the camera shakes.
void HitReceiver::ReturnWeight(const Hit& hit, Battle::SmashScale scale) {
  const Battle::BattleAdjusters& adjusters = *Battle::BattleAdjusters::Instance();
  const auto weight = adjusters.HitReturn->GetRegulation(hit.Attacker(), actor, scale);
  Events::Battle::ShakeCamera::Get(weight.ShakeCameraDuration, weight.ShakeCameraMagnitude).PublishScene();
  Events::Battle::HitStop::Subscribe(weight.HitStopDuration, weight.DuringHitStopTimeScale, hit.Attacker(), actor);
  // The flag can be changed through a const hit. OnHit copies the hit for its repeats after the
  // first strike, so they inherit the false and do not stop time again.
  if (adjusters.ActionSettings->HitStopOnce) hit.CanHitStop = false;
}

void HitReceiver::OnValidHit(const HitResult& result) {
  // Sent for any attacker; what follows is for the player's character, and the charges only for
  // blows on enemies.
  View()->Call("PlayHitSERPC", RpcTarget::All, static_cast<std::uint8_t>(result.HitEffectType));
  if (!actor->IsPlayerCharacter()) return;
  Battle::Environment::Hit();
  if (!result.HitActor || !result.HitActor->IsEnemy()) return;

  const Battle::Adjusters::FeverSettings& fever = *Battle::BattleAdjusters::Instance()->FeverSettings;
  const Battle::EnemyRank rank = result.HitActor->Status()->EnemyRank();
  // The call also records the blow as counted, so it must be made just once for each hit.
  if (IsFirstOfAction(result.Hit.HitData()->HitAttackType)) {
    actor->Skill()->ReduceCooldownOnAttack();
    actor->StatusController()->ChargeFever(fever.GetAttackCharge(rank));
  }
  // Outside the test above, so each smashed enemy counts: a swing that strikes three and smashes
  // two gives one attack charge and two smash charges.
  if (IsSmash(result.SmashScale)) actor->StatusController()->ChargeFever(fever.GetSmashCharge(rank, result.SmashScale));
}

bool HitReceiver::IsFirstOfAction(AttackType type) {
  // The exchange stores the type and compares it with the former one. A flick that strikes two
  // enemies gives true, then false, until Setup's handler resets it on leaving the attack.
  if (type == AttackType::AttackMove || type == AttackType::FlickAttack) return std::exchange(lastHitAttackType, type) != type;
  const std::int32_t step = actor->CharacterAnimation()->CombinationState();
  // A chain counts by its step: step 2 after step 1 is new, but its second victim finds 2 already
  // stored. Types not named here, such as skills, never count.
  if (type != AttackType::Combination || step <= lastCombinationState) return false;
  lastCombinationState = step;
  // Stored so that a flick after a chain counts as new, even if a flick came before the chain.
  lastHitAttackType = type;
  return true;
}

}  // namespace Radez::QV::ActorControllers
