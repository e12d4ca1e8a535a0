#pragma once
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI::Icons {

// The light of a hero's element, behind his picture and in front of it. A plain member of the view that shows him.
class IconElementEffect {
  FIELDS(IconElementEffect, (Ref<Engine::Transform>, backEffectRoot), (Ref<Engine::Transform>, frontEffectRoot))

public:
  // Templates; any of them may be missing.
  struct Effects {
    Ref<SceneObject> StartObject;  // once, when the hero appears
    Ref<SceneObject> LoopObject;
    Ref<SceneObject> BackObject;
  };
  // Whoever has the effects of the elements says so here. None for an element without any.
  using Finder = std::function<std::optional<Effects>(std::uint8_t elementType)>;
  static void SetFinder(Finder finder);

  void Refresh(std::uint8_t newElementType);
  void DestroyEffects();
  void SetEffectsActive(bool isActive) const;
  void StopStartEffect() const { SetActive(frontStartEffect, false); }

private:
  static void SetActive(const Ref<SceneObject>& effect, bool isActive) {
    if (effect) effect->SetActive(isActive);
  }

  Ref<SceneObject> backEffect, frontStartEffect, frontLoopEffect;
  std::uint8_t elementType = 0;  // 0: none is shown
};

}  // namespace Radez::QV::UI::Icons
