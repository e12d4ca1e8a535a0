#include "game/app/scenes/FadeImage.h"

#include "engine/core/Methods.h"
#include "engine/ui/Texture.h"

namespace Radez::QV::SceneManagements {

REGISTER(FadeImage)
METHODS(FadeImage, UpdateMaskCutoutFade)

void FadeImage::UpdateMaskCutoutFade(float range) {
  SetEnabled(range < 1);
  SetColor(Color().WithAlpha(1 - std::clamp(range, 0.0f, 1.0f)));
}

}  // namespace Radez::QV::SceneManagements
