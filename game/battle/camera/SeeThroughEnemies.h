#pragma once
#include "game/battle/actors/Fwd.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Battle {

// Stands beside the battle's camera. An enemy between it and the player's hero fades, or the back of a boss would hide him.
class SeeThroughEnemies : public Engine::Component {
  FIELDS(SeeThroughEnemies, (float, visibility, 0.72), (float, duration, 0.2))  // of one who stands before the hero; seconds until then

public:
  void OnLateFrame() override;

private:
  struct Fading {
    Ref<Actor> enemy;
    float visibility = 1;
  };

  std::vector<Ref<Actor>> EnemiesBeforeHero() const;

  std::vector<Fading> fading;
};

}  // namespace Radez::QV::Battle
