#pragma once
#include "engine/tween/Tween.h"
#include "game/battle/runtime/Fwd.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Battle {

class BattleCameraController;

// The moment after the win. When the last blow sends an enemy flying, time slows and the camera closes in on him; when none does, the HUD
// just fades. Either way it ends with CompleteBattleFinishPhaseA.
class BattleFinishPhaseAController : public Engine::Component {
  FIELDS(BattleFinishPhaseAController, (Ref<BattleCameraController>, cameraController))

public:
  static Ref<BattleFinishPhaseAController> Instance();
  void OnCreated() override;

  static void PlayBattleFinishEffect(const Ref<Actor>& smashed);  // for all, by the enemy's owner
  // On every client. Only the first counts, and none once the phase is over.
  void Invoke(const Ref<Actor>& smashed);

private:
  void OnWin();
  Routine CompleteWithoutSmash();
  Routine InvokeEffects(Ref<Actor> smashed);
  static void InvokeSmashUIEffect();
  Engine::Tween SlowTween();
  Engine::Tween CameraTween(const Ref<Actor>& smashed);
  Engine::Tween TurnBehindHero(vec3 focus, Seconds duration) const;
  Engine::Tween FollowFlight(vec3 focus, const Ref<Actor>& smashed, Seconds duration) const;
  float DollyInDistance(vec3 focus, const Ref<Actor>& smashed) const;

  SubscriptionSlot notSmashCompletePhase;
  bool canInvoke = true;
};

}  // namespace Radez::QV::Battle
