/*
 * Keeps an image enabled but clear, and hands out tweens of its opacity.
 */
#include "game/ui/FadeController.h"

#include "engine/ui/UiTweens.h"

namespace Radez::QV::UI {

REGISTER(FadeController)

void FadeController::OnCreated() {
  image->SetEnabled(true);
  image->SetColor(image->Color().WithAlpha(0));
}

Engine::Tween FadeController::Fade(const Colour& initialColor, float toAlpha, Seconds duration) {
  // The tween starts from the given colour's alpha, whatever the image has before.
  return FadeTo(image, toAlpha, duration).From(initialColor.a).OnStart([image = image, initialColor] { image->SetColor(initialColor); });
}

}  // namespace Radez::QV::UI
