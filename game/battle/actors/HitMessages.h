#pragma once
// The road of one blow. Its collider tells `Hit` to whatever it touches. An actor for whom it counts has it worked out to a `HitResult`,
// tells himself `HitActual`, and answers the attacker with `ValidHit`. All of that happens on one client; the others get the outcome.
#include "engine/physics/Fwd.h"
#include "game/battle/actors/Fwd.h"
#include "game/battle/hits/BattleCalculator.h"
#include "game/foundation/QVEvent.h"

namespace Radez::QV::ActorControllers {

// Which blow of which action it was.
struct HitHistory {
  std::int32_t AttackerInstanceID = 0;
  float ActionTimeStamp = 0;
  std::int32_t CombinationState = 0;
  std::int32_t SkillId = 0;
  std::int32_t HitOrder = 0;
};

struct HitResult;

// By the broker of the touched object. One collider has one of these for all that it touches: they share its luck.
struct Hit : QVEvent<Hit, Battle::HitDataPtr, Ref<Actor>, Ref<Engine::Collider>, Ref<Engine::Transform>> {
  PARAMETERS(HitData, Attacker, HitCollider, BulletTransform)  // the collider that was touched; the place of the one that hits

  bool IsCriticalHit = false;
  HitHistory History;
  vec3 PullPosition{0};
  mutable bool CanHitStop = true;  // the first one struck may use it up

  // The blow that the attacker deals at this moment, from that place.
  static Hit Make(Battle::HitDataPtr hitData, const Ref<Actor>& attacker, std::int32_t hitOrder, const Ref<Engine::Transform>& bullet);
  // Until the collider's object is switched off, what enters it is told of that blow.
  static void Subscribe(const Ref<Engine::Collider>& hitCollider, Battle::HitDataPtr hitData, const Ref<Actor>& attacker,
                        std::int32_t hitOrder);
  static bool IsTarget(const Battle::HitData& hitData, const Ref<Actor>& attacker, const Ref<Actor>& hitActor);

  // Whether it counts against that actor, and on this client.
  bool IsHit(const Ref<Actor>& hitActor, std::vector<HitHistory>& histories) const;
  // Whether it is new to one whom these have struck. The record of the same blow of an earlier action is dropped.
  bool IsNew(std::vector<HitHistory>& histories) const;
  bool IsSameAction(const HitHistory& history) const;  // whoever dealt it, and whenever

  // What one strike of it comes to, as both stand now. Nothing is changed yet.
  HitResult ResultOn(const Ref<Actor>& hitActor) const;
  HitResult ResultOnGimmick() const;
};

struct HitResult : Battle::StrikeResult {
  ActorControllers::Hit Hit;
  Ref<Actor> HitActor{};  // none when a gimmick was struck
};

// By the broker of the actor who was hit.
struct HitActual : QVEvent<HitActual, const ActorControllers::Hit*, ActorControllers::HitResult*> {
  const auto& Hit() const { return *ValueAt<0>(); }
  auto& HitResult() const { return *ValueAt<1>(); }  // the victim's status may still soften it
};

// By an actor's broker, on the owner: his states ask for a motion.
struct ChangeAnimation : QVEvent<ChangeAnimation, AnimationName> {
  PARAMETERS(NextAnimation)
};

}  // namespace Radez::QV::ActorControllers

// Each carries the address of a result that its publisher keeps: `ValidHit::Get(&result)`.
namespace Radez::QV::Events {

namespace ActorControllers {
// By the broker of the attacker; a gimmick that was struck tells it by its own.
struct ValidHit : QVEvent<ValidHit, const QV::ActorControllers::HitResult*> {
  const auto& HitResult() const { return *ValueAt<0>(); }
};
}  // namespace ActorControllers

namespace Battle {
// Of the scene.
struct AllyDamaged : QVEvent<AllyDamaged, const QV::ActorControllers::HitResult*> {
  const auto& HitResult() const { return *ValueAt<0>(); }
};
struct EnemyDamaged : QVEvent<EnemyDamaged, Ref<Actor>, const QV::ActorControllers::HitResult*, bool> {
  PARAMETERS(DamageActor)
  const auto& HitResult() const { return *ValueAt<1>(); }
  bool WasAlive() const { return ValueAt<2>(); }
};
}  // namespace Battle

}  // namespace Radez::QV::Events
