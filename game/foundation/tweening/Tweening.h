#pragma once
// Small movements that templates describe and code starts, mostly the cells of a list that appear one after the other.
#include "engine/maths/Curve.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransform.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Tweening {

// Each jumps to its start and goes to its end, as long as nobody clears the bag. Without a target nothing happens.
struct QVTweenBase {
  FIELDS(QVTweenBase, (Seconds, duration), (Seconds, delay), (Engine::Curve, easeCurve))

protected:
  void Start(const Engine::Tween& tween, Seconds additiveDelay, Subscriptions& bag) const {
    tween.Delay(delay + additiveDelay).Ease(easeCurve).BoundTo(bag);
  }
};

struct AnchorPositionTween : QVTweenBase {
  FIELDS(AnchorPositionTween, (Ref<Engine::RectTransform>, target), (vec2, from), (vec2, to))

  void Play(Seconds additiveDelay, Subscriptions& bag) const;
};

struct CanvasGroupFadeTween : QVTweenBase {
  FIELDS(CanvasGroupFadeTween, (Ref<Engine::CanvasGroup>, target), (float, from), (float, to))

  void Play(Seconds additiveDelay, Subscriptions& bag) const;
};

struct ScaleTween : QVTweenBase {
  FIELDS(ScaleTween, (Ref<Engine::Transform>, target), (float, from), (float, to))

  void Play(Seconds additiveDelay, Subscriptions& bag) const;
};

struct CellViewTweenInfo {
  FIELDS(CellViewTweenInfo, (std::vector<AnchorPositionTween>, moveTweens), (std::vector<CanvasGroupFadeTween>, fadeTweens),
         (std::vector<ScaleTween>, scaleTweens))

  void Play(Seconds delay, Subscriptions& bag) const;
};

}  // namespace Radez::QV::Tweening
