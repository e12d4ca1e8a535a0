#pragma once
#include "engine/ui/Graphic.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::SceneManagements {

// Covers what lies behind it and clears away with the range, from 0 to 1. Animations drive it. The mask says in which order its parts would
// go; they go together.
class FadeImage : public Engine::Image {
  FIELDS(FadeImage, (Ref<Engine::Texture>, maskTexture))

public:
  void SetMaskTexture(const Ref<Engine::Texture>& value) { maskTexture = value; }
  void UpdateMaskCutoutFade(float range);
};

}  // namespace Radez::QV::SceneManagements
