/*
 * Each Play puts its target at the start value at once and hands only the movement to Start, so
 * during the delay the target already stands at its start.
 */
#include "game/foundation/tweening/Tweening.h"

#include "engine/tween/TransformTweens.h"
#include "engine/ui/UiTweens.h"

namespace Radez::QV::Tweening {

void AnchorPositionTween::Play(Seconds additiveDelay, Subscriptions& bag) const {
  if (!target) return;
  target->SetAnchoredPosition(from);
  Start(Engine::AnchorTo(target, to, duration), additiveDelay, bag);
}

void CanvasGroupFadeTween::Play(Seconds additiveDelay, Subscriptions& bag) const {
  if (!target) return;
  target->SetAlpha(from);
  Start(Engine::FadeTo(target, to, duration), additiveDelay, bag);
}

void ScaleTween::Play(Seconds additiveDelay, Subscriptions& bag) const {
  if (!target) return;
  target->SetLocalScale(vec3(from));
  Start(Engine::ScaleTo(target, to, duration), additiveDelay, bag);
}

// The delay is the same for all three lists, and each tween adds its own: 0.2 s here and 0.1 s
// there start it after 0.3 s.
void CellViewTweenInfo::Play(Seconds delay, Subscriptions& bag) const {
  for (const auto& tween : moveTweens) tween.Play(delay, bag);
  for (const auto& tween : fadeTweens) tween.Play(delay, bag);
  for (const auto& tween : scaleTweens) tween.Play(delay, bag);
}

}  // namespace Radez::QV::Tweening
