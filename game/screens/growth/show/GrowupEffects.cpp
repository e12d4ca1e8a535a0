/*
 * Switches the lights of the show on and off. Begin makes one copy of the world effects, and the
 * setters reach its parts through Standing, which gives an empty reference before Begin and after
 * End. SwitchEffect passes over empty references, so such calls do nothing, while the canvas
 * effects work without the copy.
 */
#include "game/screens/growth/show/GrowupEffects.h"

#include "game/foundation/objects/ObjectExtensions.h"
#include "game/screens/growth/show/ResultViews.h"
#include "game/screens/party/stage/HeroCamera.h"

namespace Radez::QV::UI {

REGISTER(GrowupWorldEffects)

namespace {

void SwitchEffect(const Ref<SceneObject>& effect, bool isActive) {
  if (effect) effect->SetActive(isActive);
}

}  // namespace

void GrowupAnimationEffectController::Begin(vec3 place, bool isHero) {
  const Placement& placement = isHero ? heroData : equipData;
  world = Engine::Instantiate(worldEffects, {}, {.Position = place + placement.Position});
  world->Transform()->SetLocalScale(placement.Scale);
  ExtensionMethods::SetLayerRecursively(world->Host(), HeroCamera::SpotlightLayer);
  SwitchEffect(world->growupEffect, true);
}

void GrowupAnimationEffectController::End() {
  // The exchange empties the member before the copy is destroyed, so a second End finds nothing to
  // do.
  if (world) Engine::Destroy(Ref<SceneObject>(std::exchange(world, {})->Host()));
}

void GrowupAnimationEffectController::SetResultEffectActive(ResultEffectID id, bool isActive, bool is2D) const {
  using World = GrowupWorldEffects;
  // Rows follow the order of ResultEffectID. EnhanceLucky is 1 and picks enhanceEffect in the
  // world, shared with EnhanceNormal, but its own enhanceLucky2DEffect on the canvas.
  const std::pair<WorldEffect, Effect> byId[] = {{&World::enhanceEffect, enhanceNormal2DEffect},
                                                 {&World::enhanceEffect, enhanceLucky2DEffect},
                                                 {&World::awakeEffect, awake2DEffect},
                                                 {&World::evolveEffect, evolve2DEffect}};
  const auto& [inWorld, onCanvas] = byId[static_cast<std::size_t>(id)];
  SwitchEffect(is2D ? onCanvas : Standing(inWorld), isActive);
}

void GrowupAnimationEffectController::SetLevelUpEffectActive(bool isActive) const {
  SwitchEffect(Standing(&GrowupWorldEffects::levelUpEffect), isActive);
}

void GrowupAnimationEffectController::SetItemStartEffectActive(bool isActive) const {
  const Effect landing = Standing(&GrowupWorldEffects::itemEndLightEffect);
  // If the landing light is already on, a request for true becomes false and switches the start
  // effect off.
  SwitchEffect(Standing(&GrowupWorldEffects::itemStartEffect), isActive && !(landing && landing->ActiveSelf()));
}

void GrowupAnimationEffectController::SetItemEndEffectActive(bool isActive) const {
  SwitchEffect(Standing(&GrowupWorldEffects::itemEndLightEffect), isActive);
  SwitchEffect(Standing(&GrowupWorldEffects::itemEndBurstEffect), isActive);
}

}  // namespace Radez::QV::UI
