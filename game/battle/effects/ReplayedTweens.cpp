#include "engine/tween/AuthoredTween.h"

namespace Radez::QV::Battle {

// For a pooled effect: the tweens of its object begin anew each time it is rented.
class ReplayedTweens : public Engine::Component {
  FIELDS(ReplayedTweens)

public:
  void OnEnabled() override {
    for (const auto& authored : GetComponents<Engine::AuthoredTween>()) authored->Tween().Rewind().Restart();
  }
};
REGISTER(ReplayedTweens)

}  // namespace Radez::QV::Battle
