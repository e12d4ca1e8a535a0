#pragma once
#include "game/battle/hud/HudParts.h"
#include "game/battle/models/Fwd.h"

namespace Radez::QV::Battle::UI {

// What the plates over heroes and over enemies have in common: they float above a head, and a hit shows them for a while.
class CharacterPlate : public PoolableHudPart {
protected:
  // Runs in the battle's time: it stands still in the pause.
  class Countdown {
  public:
    void Start(float seconds) { left = seconds; }
    void Tick();
    bool IsRunning() const { return left > 0; }

  private:
    float left = 0;
  };

  void Follow(const Ref<Actor>& subject, float visibleOnDamageDuration);
  void FindHead(const Ref<CharacterModel>& model);
  vec3 TargetPosition() const { return head->Position(); }
  float SqrDistanceTo(const Ref<Actor>& other) const;

  Ref<Actor> actor;
  Countdown afterDamage;

private:
  Ref<Engine::Transform> head;
};

}  // namespace Radez::QV::Battle::UI
