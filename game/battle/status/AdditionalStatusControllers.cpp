/*
 * Decides how heroes and enemies react to a hit before its damage is sent out. ApplyHit runs on
 * the judging client: it feeds the damage stacks, adjusts the smash scale, calls back into
 * ActorStatusController for the damage, and then publishes the result to the scene. OnDamaged
 * follows on every client whose hit points dropped, and there starts the recovery of an enemy's
 * guard. The constructors expect the controller to have its actor and status already.
 */
#include "game/battle/status/AdditionalStatusControllers.h"

#include "engine/maths/Rounding.h"
#include "engine/physics/Collider.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/actors/BattleExtensions.h"
#include "game/battle/actors/HitMessages.h"
#include "game/battle/hits/BattleCalculator.h"
#include "game/battle/hits/MechanicsTuning.h"
#include "game/battle/motion/CharacterLocomotion.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/status/ActorExtentions.h"
#include "game/battle/status/ActorStatusController.h"
#include "game/foundation/objects/Layers.h"

namespace Radez::QV::Battle {

using ActorControllers::HitResult;
using TimeManagements::VirtualTimeScaleSchedulers;

// Sums up damage until it reaches a share of the maximum hit points. With 1000 and 10 percent,
// hits of 60 and 50 make 6 and then 11 percent: the second returns true and the sum starts over at
// 0.
bool DamageStack::Add(std::int32_t more, std::int32_t maxHP, float percent, Seconds keptFor) {
  damage += static_cast<float>(more);
  if (damage / static_cast<float>(maxHP) * 100 >= percent) {
    Clear();
    return true;
  }
  // The timer keeps this stack's address, so the stack must not move while one is pending.
  VirtualTimeScaleSchedulers::Actors().Schedule(keptFor, [this] { damage = 0; }).AddTo(forget);
  return false;
}

void DamageStack::Clear() {
  forget.Clear();
  damage = 0;
}

// --- Heroes ---

AllyStatusController::AllyStatusController(ActorStatusController& controller) : AdditionalStatusController(controller) {
  Postman::SceneBroker()
      .Receive<Events::Battle::OnMemberChanged>()
      .Where([](const auto& change) { return ActorExtentions::IsPlayerCharacter(change.ChangedActor()); })
      .Subscribe([this] {
        // The sums are measured against the hit points of the member on the field, so what one
        // hero took must not floor the next.
        knockbackStack.Clear();
        downStack.Clear();
      })
      .AddTo(subscriptions);
  controller.EveryFrame().Subscribe([this] { DeclineFever(); }).AddTo(subscriptions);
}

void AllyStatusController::ApplyHit(HitResult& hitResult) {
  // Comes before Damage, so the reaction is judged with the armour he had when the hit landed.
  React(hitResult);
  controller.Damage(hitResult.Damage, hitResult.ExpectedRemainHP);
  Events::Battle::AllyDamaged().Set(&hitResult).PublishScene();
}

void AllyStatusController::React(HitResult& hitResult) {
  const ActorStatus& status = *controller.Status();
  if (status.SuperArmor()) {
    downStack.Keep();
    knockbackStack.Keep();
    return;
  }
  const auto& tuning = BattleAdjusters::Instance()->DamageReaction->allyDamageReaction;
  // Down is tried first, and when it comes the knockback stack is not fed. Say the rates are 30
  // and 10 percent of 1000: a hit of 150 knocks back and empties that stack, and 160 more bring
  // the down stack to 310 and floor him. Below both rates the scale stays as it came.
  if (downStack.Add(hitResult.Damage, status.HP(), tuning.DownDamageRate, Seconds(tuning.DownStackDuration))) {
    hitResult.SmashScale = SmashScale::None;
    controller.Actor()->ForceTransition(Actor::TransitionEventType::Down);
  } else if (knockbackStack.Add(hitResult.Damage, status.HP(), tuning.KnockbackDamageRate, Seconds(tuning.KnockbackStackDuration))) {
    hitResult.SmashScale = SmashScale::Knockback;
  }
}

void AllyStatusController::DeclineFever() {
  ActorStatus& status = *controller.Status();
  const Ref<BattleAdjusters> adjusters = BattleAdjusters::Instance();
  if (status.FeverGauge().Value() <= 0 || !adjusters) return;
  // The rate is per second, so it is scaled by the frame's time: 2 per second over half a second
  // takes 1.
  status.DeclineFever(adjusters->FeverSettings->DeclineAmountPerSecond * VirtualTimeScaleSchedulers::Quest().DeltaTime());
}

void TutorialAllyStatusController::ApplyHit(HitResult& hitResult) {
  // DamageRPC accepts only a value below the current one, so with full hit points as the expected
  // rest nothing is lost and no damage event is published. The stagger still happens.
  hitResult.ExpectedRemainHP = controller.Status()->HP();
  AllyStatusController::ApplyHit(hitResult);
}

// --- Enemies ---

EnemyStatusController::EnemyStatusController(ActorStatusController& controller) : AdditionalStatusController(controller) {
  controller.Host()->SetTag(std::string(ExtensionMethods::ToTag(controller.Status()->EnemyRank())));
  TakeSize();
}

void EnemyStatusController::TakeSize() {
  const ActorStatus& status = *controller.Status();
  // A scale of zero in all three axes counts as a cube of 1.
  const vec3 size = status.HitboxScale() == vec3(0) ? vec3(1) : status.HitboxScale();
  const Ref<Engine::BoxCollider> hitbox = controller.GetComponent<Engine::BoxCollider>();
  // Half the height puts the bottom of the box at the feet: a height of 2 gives a centre at 1,
  // before the offset.
  hitbox->SetCentre(vec3(0, size.y * 0.5f, 0) + status.HitboxOffset());
  hitbox->SetSize(size);

  // It moves as a ball that rests on the ground.
  const float radius = status.NavMeshSize() * 0.5f;
  CharacterLocomotion& mover = *controller.Actor()->CharacterLocomotion();
  // A size of 3 gives a radius of 1.5 and a centre 1.5 above the ground.
  mover.BoundingCapsule() = BoundingCapsule(status.NavMeshSize(), radius, vec3(0, radius, 0));
  mover.BoundingCapsule().CreateCapsuleCollider(mover.Transform(), Layers::EnemyMove);
  mover.ClampGroundCheckDistance();
}

void EnemyStatusController::ApplyHit(HitResult& hitResult) {
  const ActorStatus& status = *controller.Status();
  // Read before Damage, which changes the hit points at once. Listeners can tell the blow that
  // killed from one on a body.
  const bool wasAlive = status.IsAlive();
  // A true smash keeps its scale and feeds no stack. A lighter hit loses its scale until the stack
  // is full, and that hit keeps the scale it came with.
  if (!IsSmash(hitResult.SmashScale)) {
    const auto& tuning = BattleAdjusters::Instance()->DamageReaction->enemyDamageReaction;
    if (status.SuperArmor())
      knockbackStack.Keep();
    else if (!knockbackStack.Add(hitResult.Damage, status.HP(), tuning.KnockbackDamageRate, Seconds(tuning.KnockbackStackDuration)))
      hitResult.SmashScale = SmashScale::None;
  }
  controller.BlastDamage(hitResult.Blast);
  // Smash3 sends 0 as the remaining hit points, so it kills however small the damage is.
  controller.Damage(hitResult.TotalDamage(), hitResult.SmashScale == SmashScale::Smash3 ? 0 : hitResult.ExpectedRemainHP);
  Events::Battle::EnemyDamaged().Set(controller.Actor(), &hitResult, wasAlive).PublishScene();
}

void EnemyStatusController::OnDamaged() {
  // Without a gauge there is nothing to refill.
  if (controller.Status()->BlastDurability() <= 0) return;
  const Seconds quiet(BattleAdjusters::Instance()->DamageReaction->AutoBlastRecoveryStartTime);
  VirtualTimeScaleSchedulers::Actors().Schedule(quiet, [this] { RecoverBlast(); }).AddTo(blastRecovery);
}

void EnemyStatusController::RecoverBlast() {
  ActorStatus& status = *controller.Status();
  const float percent = BattleAdjusters::Instance()->DamageReaction->AutoBlastRecoveryRatio;
  // A share of the full gauge, worked out once, so the steps do not shrink or grow as it fills.
  const float step = static_cast<float>(status.BlastDurability()) * percent * BattleCalculator::Reducer;
  // Adds one step per frame, rounded up so that even a small one gets ahead. A step of 2.4 adds 3:
  // from 190 of 200 it goes 193, 196, 199, then 200, where the setter stops it and TakeWhile ends
  // the run.
  controller.EveryFrame()
      .TakeWhile([&status] { return status.RemainBlastDurability() < status.BlastDurability(); })
      .Subscribe([&status, step] { status.SetRemainBlastDurability(status.RemainBlastDurability() + Engine::Ceil<std::int32_t>(step)); })
      .AddTo(blastRecovery);
}

}  // namespace Radez::QV::Battle
