#pragma once
// What lights up along the edges of the screen, and leaves its middle to the fight.
#include "engine/tween/AuthoredTween.h"
#include "game/battle/hud/HudParts.h"

namespace Radez::QV::ActorControllers {
struct Hit;
}

namespace Radez::QV::Battle::UI {

// Throbs while the hero who is out is about to fall.
class DangerUIController : public Engine::Component {
  FIELDS(DangerUIController, (Ref<SceneObject>, warning))

public:
  void OnCreated() override;

private:
  void RegisterHitPoint(const ActorStatusPtr& status);

  SubscriptionSlot hitPoints;
};

// Beside its canvas group: the word at the start of a fever, and the glow until the last hero's has ended.
class FeverEffectUIController : public Engine::Component {
  FIELDS(FeverEffectUIController, (Ref<Engine::Transform>, wordPlace))

public:
  void OnCreated() override;

private:
  void InvokeStartEffect();
  void InvokeEndEffect();
  void ReturnToPoolImmediateLoopEffect();

  EffectRef loopEffect;
  Engine::Tween fadeOutTweener;
  SubscriptionSlot loopDelay;
};

// Lines that rush at the middle when the player's blows land: faintly at the first of a chain, strongly at a smash and at its last.
class BattleFocusLine : public Engine::Component {
  FIELDS(BattleFocusLine, (Ref<Engine::AuthoredTween>, firstAttack), (Ref<Engine::AuthoredTween>, completeAttack),
         (Ref<Engine::AuthoredTween>, smashAttack))

public:
  void OnCreated() override;
  void ReceiveOnHit(const ActorControllers::Hit& hit);
  void StartCompleteAttackTween();

private:
  bool isFirstAttack = true;
};

}  // namespace Radez::QV::Battle::UI
