#pragma once
// How each side takes a hit. Light ones do not stagger: their damage heaps up, and only enough of it in a short time does.
#include "game/battle/hits/Fwd.h"
#include "game/battle/status/Fwd.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Battle {

// Damage that is forgotten when no more follows.
class DamageStack {
public:
  // True when the heap has come to so many percent of the full hit points; it begins anew then.
  bool Add(std::int32_t damage, std::int32_t maxHP, float percent, Seconds keptFor);
  void Keep() { forget.Clear(); }  // until the next damage is added
  void Clear();

private:
  float damage = 0;
  SubscriptionSlot forget;
};

class AdditionalStatusController {
public:
  explicit AdditionalStatusController(ActorStatusController& controller) : controller(controller) {}
  virtual ~AdditionalStatusController() = default;

  virtual void ApplyHit(ActorControllers::HitResult& hitResult) = 0;  // on the client that judges it
  virtual void OnDamaged() {}                                         // on every client

protected:
  ActorStatusController& controller;
};

// A hero staggers, or falls; his fever gauge sinks while he does not fight.
class AllyStatusController : public AdditionalStatusController {
public:
  explicit AllyStatusController(ActorStatusController& controller);
  void ApplyHit(ActorControllers::HitResult& hitResult) override;

private:
  void React(ActorControllers::HitResult& hitResult);
  void DeclineFever();

  DamageStack knockbackStack, downStack;
  Subscriptions subscriptions;
};

// Reels like any hero, but loses nothing.
class TutorialAllyStatusController : public AllyStatusController {
public:
  using AllyStatusController::AllyStatusController;
  void ApplyHit(ActorControllers::HitResult& hitResult) override;
};

// An enemy staggers, has its guard broken and is smashed; left alone, it gets its guard back.
class EnemyStatusController : public AdditionalStatusController {
public:
  explicit EnemyStatusController(ActorStatusController& controller);
  void ApplyHit(ActorControllers::HitResult& hitResult) override;
  void OnDamaged() override;

private:
  void TakeSize();
  void RecoverBlast();

  DamageStack knockbackStack;
  SubscriptionSlot blastRecovery;  // the wait, then the recovery itself
};

}  // namespace Radez::QV::Battle
