#pragma once
#include "game/battle/actors/HitMessages.h"
#include "game/battle/actors/RealtimeActorBehaviour.h"

namespace Radez::QV::ActorControllers {

// An actor's part in the road of a blow: he takes those that count against him, and profits from those that he lands. One client judges a
// blow; its sparks, sounds and hit stop reach all.
class HitReceiver : public RealtimeActorBehaviour {
  FIELDS(HitReceiver)

public:
  void Setup(const Ref<QV::Actor>& value);
  // From any client: the actor flinches, flies or falls, if his owner finds that he still can.
  void RequestForceTransition(State::TransitionEventType type, Battle::SmashScale smashScale);

private:
  // --- Struck ---
  void OnHit(const Hit& hit);
  void Strike(const Hit& hit);
  void Apply(const Hit& hit, HitResult& result);
  void React(Battle::SmashScale scale);
  void ReturnWeight(const Hit& hit, Battle::SmashScale scale);

  // --- Striking ---
  void OnValidHit(const HitResult& result);
  bool IsFirstOfAction(Battle::HitData::AttackType type);

  Ref<QV::Actor> actor;
  std::vector<HitHistory> hitHistory;
  // What last charged the attacker's fever: an action does so once, however many it strikes.
  std::int32_t lastCombinationState = 0;
  Battle::HitData::AttackType lastHitAttackType = Battle::HitData::AttackType::None;
};

}  // namespace Radez::QV::ActorControllers
