/*
 * Makes the tween once, on creation or at an earlier request, and sets it up from the fields.
 */
#include "engine/tween/AuthoredTween.h"

namespace Engine {

void AuthoredTween::OnCreated() { Tween(); }

const Engine::Tween& AuthoredTween::Tween() {
  // While inactive, isMade is left alone and the empty tween returned.
  if (!isActive || std::exchange(isMade, true)) return tween;
  tween = Make(duration);
  tween.Delay(delay).Loops(loops > 0 ? loops : Endless, loopKind).Keep().BoundTo(this);
  if (ease != Ease::Unset) tween.Ease(ease);
  if (curve) tween.Ease(*curve);
  if (isSpeedBased) tween.SpeedBased();
  if (!playsByItself) tween.Pause();
  return tween;
}

}  // namespace Engine
