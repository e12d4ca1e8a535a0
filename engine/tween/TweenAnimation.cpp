/*
 * Turns the fields of a component into a tween of its own object. Make chooses by `kind` what
 * changes and on which component, and Aim works out the ends from the value that is there when
 * Make is called. When a needed component is missing, Make throws an error with the object's name.
 */
#include "engine/tween/TweenAnimation.h"

#include "engine/tween/TransformTweens.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/UiTweens.h"

namespace Engine {

REGISTER(TweenAnimation)

namespace {

template <class T>
T Part(vec3 given) {
  if constexpr (std::is_same_v<T, float>)
    return given.x;
  else
    return T(given);
}

}  // namespace

// `begin` makes the tween to an end; `own` is the value that the template has.
template <class Value, class Begin>
Engine::Tween TweenAnimation::Aim(Value own, Begin begin) {
  // With an own value of 100 and `from` -40, a relative tween goes from 60 to 100 and an absolute
  // one from -40 to 100.
  const Value base = isRelative ? own : Value(0);
  const Engine::Tween tween = begin(to ? base + Part<Value>(*to) : own);
  // From alone would show nothing until the first step. Rewind writes the fixed start at once but
  // also stops the tween, hence Play.
  if (from) tween.From(base + Part<Value>(*from)).Rewind().Play();
  return tween;
}

Engine::Tween TweenAnimation::Make(Seconds length) {
  const Ref<Engine::Transform> place = Transform();
  const auto needs = [this](const char* what) {
    return std::runtime_error("a TweenAnimation on \"" + Name() + "\" needs " + what + " on the same object");
  };
  switch (kind) {
    case TweenKind::Move:
      if (const Ref<RectTransform> rectangle = place.As<RectTransform>())
        return Aim(rectangle->AnchoredPosition(), [&](vec2 end) { return AnchorTo(rectangle, end, length); });
      return Aim(place->LocalPosition(), [&](vec3 end) { return MoveLocalTo(place, end, length); });
    case TweenKind::Scale: return Aim(place->LocalScale(), [&](vec3 end) { return ScaleTo(place, end, length); });
    case TweenKind::Rotate: return Aim(place->LocalEuler(), [&](vec3 end) { return RotateLocalTo(place, end, length); });
    // Here the angles themselves are interpolated, while Rotate goes through quaternions and loses
    // whole turns.
    case TweenKind::Turn: return Aim(place->LocalEuler(), [&](vec3 end) { return RotateLocalTo(place, end, length, FullTurn); });
    case TweenKind::Fade:
      if (const auto group = GetComponent<CanvasGroup>()) return Aim(group->Alpha(), [&](float end) { return FadeTo(group, end, length); });
      if (const auto graphic = GetComponent<Graphic>())
        return Aim(graphic->Color().a, [&](float end) { return FadeTo(graphic, end, length); });
      throw needs("a CanvasGroup or a Graphic");
    case TweenKind::Fill:
      if (const auto image = GetComponent<Image>()) return Aim(image->FillAmount(), [&](float end) { return FillTo(image, end, length); });
      throw needs("an Image");
    case TweenKind::Colour:
      if (const auto graphic = GetComponent<Graphic>()) {
        // Colours do not go through Aim, so isRelative has no effect on them. Without toColor the
        // end is the colour that the graphic has now.
        const Engine::Tween tween = ColourTo(graphic, toColor.value_or(graphic->Color()), length);
        if (fromColor) tween.From(*fromColor).Rewind().Play();
        return tween;
      }
      throw needs("a Graphic");
  }
  // Reached by a number outside the cases: the result counts as a tween that has ended.
  return {};
}

}  // namespace Engine
