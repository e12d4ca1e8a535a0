#include "engine/ui/UiTweens.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/RectTransform.h"

namespace Engine {

Tween AnchorTo(const Ref<RectTransform>& target, vec2 end, Seconds duration) {
  return Animate<&RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition>(target, end, duration);
}
Tween FadeTo(const Ref<CanvasGroup>& target, float alpha, Seconds duration) {
  return Animate<&CanvasGroup::Alpha, &CanvasGroup::SetAlpha>(target, alpha, duration);
}
Tween FadeTo(const Ref<Graphic>& target, float alpha, Seconds duration) {
  const auto set = [target](float value) { target->SetColor(target->Color().WithAlpha(value)); };
  return Animate([target] { return target->Color().a; }, set, alpha, duration).BoundTo(target);
}
Tween ColourTo(const Ref<Graphic>& target, Colour end, Seconds duration) {
  return Animate<&Graphic::Color, &Graphic::SetColor>(target, end, duration);
}
Tween FillTo(const Ref<Image>& target, float amount, Seconds duration) {
  return Animate<&Image::FillAmount, &Image::SetFillAmount>(target, amount, duration);
}

}  // namespace Engine
