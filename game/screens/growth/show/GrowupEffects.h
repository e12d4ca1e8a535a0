#pragma once
// The light of the show: around the hero or the anvil, and behind the title.
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

enum class ResultEffectID : std::uint8_t;

// Those that stand in the world. They begin when they are switched on.
class GrowupWorldEffects : public Engine::Component {
  using Effect = Ref<SceneObject>;

public:
  FIELDS(GrowupWorldEffects, (Effect, growupEffect), (Effect, enhanceEffect), (Effect, evolveEffect), (Effect, awakeEffect),
         (Effect, levelUpEffect), (Effect, itemStartEffect), (Effect, itemEndLightEffect), (Effect, itemEndBurstEffect))
};

// A plain member of the screen. Any effect may be missing.
class GrowupAnimationEffectController {
public:
  struct Placement {
    FIELDS(Placement, (vec3, Position), (vec3, Scale, 1, 1, 1))
  };

private:
  using Effect = Ref<SceneObject>;
  FIELDS(GrowupAnimationEffectController, (Ref<GrowupWorldEffects>, worldEffects), (Placement, heroData), (Placement, equipData),
         (Effect, enhanceNormal2DEffect), (Effect, enhanceLucky2DEffect), (Effect, awake2DEffect), (Effect, evolve2DEffect))

public:
  // Puts them at the hero's feet or on the anvil, all off but the glow that lasts for the whole show.
  void Begin(vec3 place, bool isHero);
  void End();

  void SetResultEffectActive(ResultEffectID id, bool isActive, bool is2D) const;
  void SetLevelUpEffectActive(bool isActive) const;
  void SetItemStartEffectActive(bool isActive) const;  // not once the materials have begun to land
  void SetItemEndEffectActive(bool isActive) const;

private:
  using WorldEffect = Effect GrowupWorldEffects::*;
  Effect Standing(WorldEffect effect) const { return world ? (*world).*effect : Effect(); }

  Ref<GrowupWorldEffects> world;  // the copy for this show
};

}  // namespace Radez::QV::UI
