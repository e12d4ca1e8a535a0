#pragma once
#include "engine/core/Component.h"
#include "engine/tween/Tween.h"

namespace Engine {

// A tween that a template describes. It is kept: played, rewound and put into sequences as long as its object is there.
class AuthoredTween : public Component {
  FIELDS(AuthoredTween, (Seconds, duration, 0.3), (Seconds, delay), (bool, isSpeedBased), (Engine::Ease, ease),
         (std::optional<Curve>, curve), (std::int32_t, loops, 1),  // 0: without end
         (LoopKind, loopKind), (bool, playsByItself, true), (bool, isActive, true))

public:
  void OnCreated() override;

  // One that has ended when this is not active.
  const Engine::Tween& Tween();
  bool IsActive() const { return isActive; }

protected:
  virtual Engine::Tween Make(Seconds length) = 0;

private:
  Engine::Tween tween;
  bool isMade = false;
};

}  // namespace Engine
