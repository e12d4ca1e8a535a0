#pragma once
// Arrows at the edge of the screen, for enemies whom the player's hero could aim at and the player does not see.
#include "engine/ui/Graphic.h"
#include "game/battle/hud/HudParts.h"
#include "game/world/targeting/Fwd.h"

namespace Radez::QV::Battle::UI {

// Its picture points to the right.
class ScreenOutArrowUIController : public PoolableHudPart {
  FIELDS(ScreenOutArrowUIController, (Ref<Engine::Graphic>, image))

public:
  void Setup(const Ref<Actor>& enemy);
  void OnLateFrame() override;

private:
  Ref<Targeting::Target> FindTarget(const std::vector<Ref<Targeting::Target>>& candidates) const;

  Ref<Actor> actor;
  Ref<Targeting::Target> target;  // none while the actor is no candidate
};

// The arrows stay inside its rectangle.
class ScreenOutArrowUISpawner : public Engine::Component {
  FIELDS(ScreenOutArrowUISpawner, (Ref<ScreenOutArrowUIController>, arrowUITemplate))

public:
  void OnCreated() override;

private:
  HudPools pools;
};

}  // namespace Radez::QV::Battle::UI
