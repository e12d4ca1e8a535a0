/*
 * Keeps a number between two ends and shows it as the anchors of a handle and a fill, or as the
 * fill amount of a filled image. A press or drag goes through MoveTo, which turns the point into a
 * share of the bar, to SetValue, where code enters too. There the value is rounded and limited,
 * then shown, then told.
 */
#include "engine/ui/controls/Slider.h"

#include "engine/ui/Graphic.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Screen.h"

namespace Engine {

REGISTER(Slider)

void Slider::OnCreated() { Show(); }

void Slider::SetValue(float wanted) {
  if (wholeNumbers) wanted = std::round(wanted);
  // "Not a number", from an empty gauge, counts as the lower end.
  wanted = wanted > min ? std::min(wanted, std::max(min, max)) : min;
  if (value == wanted) return;
  value = wanted;
  Show();
  changes.SetAndTell(wanted);
}

void Slider::SetMin(float end) {
  min = end;
  SetValue(value);
  // SetValue returns early when the value still fits, yet its share has changed: 5 of 10 is half
  // the bar, 5 of 20 a quarter.
  Show();
}

void Slider::SetMax(float end) {
  max = end;
  SetValue(value);
  Show();
}

void Slider::SetWholeNumbers(bool isWhole) {
  wholeNumbers = isWhole;
  SetValue(value);
}

bool Slider::Takes(PointerKind kind) const {
  return kind == PointerKind::Down || kind == PointerKind::Up || kind == PointerKind::BeginDrag || kind == PointerKind::Drag;
}

void Slider::React(PointerKind kind, const PointerEventRef& event) {
  if ((kind == PointerKind::Down || kind == PointerKind::Drag) && IsEffective()) MoveTo(event->Position);
}

void Slider::MoveTo(vec2 screenPoint) {
  const Ref<RectTransform>& part = handle ? handle : fill;
  const RectTransform* above = part ? RectTransform::Of(part->Parent()) : nullptr;
  // The handle's parent is the bar, without a handle the fill's parent, and failing both the
  // slider itself.
  const RectTransform& bar = above ? *above : *RectTransform::Of(Transform());
  const std::optional<vec2> point = Ui::ScreenPointToLocal(bar, screenPoint);
  const int axis = IsUpright() ? 1 : 0;
  if (!point || bar.Size()[axis] <= 0) return;
  const float share = (((*point) - bar.Rect().min) / bar.Size())[axis];
  // With ends 0 and 10, a touch at 0.2 of the width gives 2 to the Right and 8 to the Left.
  SetValue(min + (max - min) * (IsReversed() ? 1 - share : share));
}

void Slider::Show() const {
  const float share = max > min ? std::clamp((value - min) / (max - min), 0.0f, 1.0f) : 0.0f;
  const int axis = IsUpright() ? 1 : 0;
  const float end = IsReversed() ? 1 - share : share;
  const auto stretch = [axis](RectTransform& part, float from, float to) {
    vec2 low = part.AnchorMin(), high = part.AnchorMax();
    low[axis] = std::min(from, to);
    high[axis] = std::max(from, to);
    part.SetAnchors(low, high);
  };
  if (handle) stretch(*handle, end, end);
  if (!fill) return;
  const Ref<Image> image = fill->GetComponent<Image>();
  if (image && image->Kind() == ImageKind::Filled)
    image->SetFillAmount(share);
  else
    stretch(*fill, IsReversed() ? 1.0f : 0.0f, end);
}

}  // namespace Engine
