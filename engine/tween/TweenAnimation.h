#pragma once
#include "engine/tween/AuthoredTween.h"

namespace Engine {

enum class TweenKind : std::int32_t {
  Move,  // a rectangle's anchored position, else the place below the parent
  Scale,
  Rotate,  // the shorter way
  Turn,    // through the angles as they are: 360 is once round
  Fade,    // the group of that object, else its graphic
  Fill,
  Colour,
};
ENUM_NAMES(TweenKind, Move, Scale, Rotate, Turn, Fade, Fill, Colour)

// Moves, fades or colours its own object. What is not given is the value that the template has; with `from` the object stands there from
// its creation on, so that nothing flashes up before it appears.
//
//   - TweenAnimation: {kind: Move, from: [0, -40, 0], isRelative: true, duration: 0.2, ease: OutBack}
class TweenAnimation : public AuthoredTween {
  FIELDS(TweenAnimation, (TweenKind, kind), (std::optional<vec3>, from), (std::optional<vec3>, to),  // one number counts for all
         (std::optional<Colour>, fromColor), (std::optional<Colour>, toColor),
         (bool, isRelative))  // both count from the value that the template has

protected:
  Engine::Tween Make(Seconds length) override;

private:
  template <class Value, class Begin>
  Engine::Tween Aim(Value own, Begin begin);
};

}  // namespace Engine
