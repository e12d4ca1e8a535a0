#pragma once
#include "engine/tween/Tween.h"
#include "engine/ui/Fwd.h"

namespace Engine {

// Tweens of the interface. They end with their target.
Tween AnchorTo(const Ref<RectTransform>& target, vec2 end, Seconds duration);
Tween FadeTo(const Ref<CanvasGroup>& target, float alpha, Seconds duration);
Tween FadeTo(const Ref<Graphic>& target, float alpha, Seconds duration);
Tween ColourTo(const Ref<Graphic>& target, Colour end, Seconds duration);
Tween FillTo(const Ref<Image>& target, float amount, Seconds duration);

}  // namespace Engine
