#pragma once
#include "game/world/targeting/Targetable.h"

namespace Radez::QV::Battle::Adjusters {

class TargetChaseEffectAdjuster : public Engine::Asset {
public:
  FIELDS(TargetChaseEffectAdjuster, (float, DefaultOffset), (float, FlyingEnemyOffset),  // metres above the target
         (float, ScaleOffset, 1))                                                        // times half its width
};

}  // namespace Radez::QV::Battle::Adjusters

namespace Radez::QV::Targeting {

// The circle that follows whatever the player aims at.
class TargetChaseEffectController : public Engine::Component {
public:
  void OnCreated() override;
  void OnLateFrame() override;

  void Attach(const Ref<ITargetable>& value);
  void Detach();
  vec3 Offset() const;

private:
  Ref<ITargetable> target;
  bool isFinished = false;
};

}  // namespace Radez::QV::Targeting
