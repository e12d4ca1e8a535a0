/*
 * Tints a button's picture and turns its presses into a stream of long taps.
 */
#include "game/foundation/objects/ButtonExtensions.h"

#include "engine/ui/Graphic.h"

namespace Radez::QV::ExtensionMethods {

void SetButtonColorDisable(const Ref<Engine::Button>& button, bool interactable) {
  if (!button) return;
  if (const auto image = button->Image()) image->SetColor(interactable ? Colour::White : Colour::Grey);
}

Observable<Engine::PointerEventRef> OnLongTapAsObservable(const Ref<Engine::Button>& button) {
  constexpr Seconds longTapDuration = 0.15s;
  // HasMoved is read after the delay, not at the press. A release ends the stream before a waiting
  // press gets through, and the repeat listens for the next one.
  return button->OnPointerDown()
      .Delay(longTapDuration)
      .Where([](const Engine::PointerEventRef& touch) { return !touch->HasMoved; })
      .TakeUntil(button->OnPointerUp())
      .RepeatUntilDestroyed(button);
}

}  // namespace Radez::QV::ExtensionMethods
