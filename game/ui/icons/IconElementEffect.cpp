/*
 * Keeps up to three effect copies for one element: one behind the picture, two in front. Refresh
 * asks a finder shared by all instances for the templates and rebuilds only when the element
 * changes or the back or loop copy is missing. The start effect switches itself off when its
 * particles are gone.
 */
#include "game/ui/icons/IconElementEffect.h"

#include "engine/core/Single.h"
#include "engine/render/ParticleSystem.h"

namespace Radez::QV::UI::Icons {
namespace {

struct Source {
  // Until SetFinder is called, every element counts as one without effects.
  IconElementEffect::Finder Find = [](std::uint8_t) { return std::nullopt; };
};

Ref<SceneObject> Copy(const Ref<SceneObject>& original, const Ref<Engine::Transform>& root) {
  if (!original) return {};
  const Ref<SceneObject> copy = Instantiate(original, root);
  copy->SetActive(true);
  return copy;
}

// It is switched off when its last spark has gone, also each time that it is played again.
void SwitchOffAtEnd(const Ref<SceneObject>& effect) {
  const auto particles = effect ? effect->GetComponentInChildren<Engine::ParticleSystem>() : Ref<Engine::ParticleSystem>();
  // An effect without a particle system has no end to watch for and stays on.
  if (!particles) return;
  effect->EveryFrame()
      .Where([particles] { return particles && !particles->IsAlive(); })
      .Subscribe([effect] { effect->SetActive(false); })
      .AddTo(effect);
}

}  // namespace

// Copies that already stand are not touched; the new finder is asked when a Refresh next builds.
void IconElementEffect::SetFinder(Finder finder) { Engine::Single<Source>().Find = std::move(finder); }

void IconElementEffect::Refresh(std::uint8_t newElementType) {
  if (elementType == newElementType && backEffect && frontLoopEffect) {
    // A start effect that has burnt out does not count here. It is switched on again only together
    // with a back or loop effect that was off.
    if (!backEffect->ActiveSelf() || !frontLoopEffect->ActiveSelf()) SetEffectsActive(true);
    return;
  }
  // Also sets the element to 0, so if the finder knows none for the new one, nothing of the old
  // remains.
  DestroyEffects();
  const std::optional<Effects> effects = Engine::Single<Source>().Find(newElementType);
  if (!effects) return;
  elementType = newElementType;
  backEffect = Copy(effects->BackObject, backEffectRoot);
  frontStartEffect = Copy(effects->StartObject, frontEffectRoot);
  frontLoopEffect = Copy(effects->LoopObject, frontEffectRoot);
  SwitchOffAtEnd(frontStartEffect);
}

void IconElementEffect::SetEffectsActive(bool isActive) const {
  for (const auto& effect : {backEffect, frontStartEffect, frontLoopEffect}) SetActive(effect, isActive);
}

void IconElementEffect::DestroyEffects() {
  // Each field is emptied as its copy is handed over, so none keeps pointing at a destroyed
  // object.
  for (Ref<SceneObject>* effect : {&backEffect, &frontStartEffect, &frontLoopEffect}) Destroy(std::exchange(*effect, {}));
  elementType = 0;
}

}  // namespace Radez::QV::UI::Icons
