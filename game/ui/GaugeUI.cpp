/*
 * Moves a gauge to a value by a tween that reads and writes through GetValue and SetValue, so each
 * kind of bar supplies just those two.
 */
#include "game/ui/GaugeUI.h"

namespace Radez::QV::UI {

REGISTER(ImageToGaugeUI)
REGISTER(SliderToGaugeUI)
REGISTER(RectTransformToGaugeUI)

Engine::Tween GaugeBase::Set(float value) {
  if (IsTweening() && speedBased) {
    tweener.ChangeEnd(value);
    return tweener;
  }
  // Completing first makes the new tween start at the old end: sent to 0.8 and then to 0.3, it
  // runs from 0.8.
  tweener.Complete();
  tweener = Engine::Animate([this] { return GetValue(); }, [this](float number) { SetValue(number); }, value, duration)
                .Delay(delay)
                .Ease(ease)
                .BoundTo(this);
  if (speedBased) tweener.SpeedBased();
  return tweener;
}

void GaugeBase::SetImmediate(float value) {
  tweener.Complete();
  SetValue(value);
}

void RectTransformToGaugeUI::OnCreated() {
  GaugeUI::OnCreated();
  initialSize = Target()->Size();
}

float RectTransformToGaugeUI::GetValue() const {
  const float full = initialSize[Axis()];
  return full > 0 ? Target()->Size()[Axis()] / full : 0;
}

void RectTransformToGaugeUI::SetValue(float value) {
  // Scaled from the first size, not the present one, so repeated calls do not add up: 200 at 0.25
  // gives 50.
  vec2 size = initialSize;
  size[Axis()] *= value;
  Target()->SetSize(size);
}

void GaugeUIUtility::ResizeRectTransform(const Ref<Engine::RectTransform>& rectTransform, vec2 size) {
  constexpr vec2 topLeft(0, 1);
  rectTransform->SetPivot(topLeft);
  rectTransform->SetAnchors(topLeft, topLeft);
  rectTransform->SetSizeDelta(size);
}

}  // namespace Radez::QV::UI
