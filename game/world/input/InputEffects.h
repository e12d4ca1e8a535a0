#pragma once
// What the player sees of his first finger.
#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransform.h"
#include "game/foundation/objects/PoolableEffect.h"
#include "game/world/input/InputSettings.h"

namespace Radez::QV::InputSystems {

// On a rectangle of a canvas: a burst where a tap landed, a light that follows the finger, a streak where it flicked.
class InputSystemEffect : public Engine::Component {
  FIELDS(InputSystemEffect, (Ref<SceneObject>, tapEffect), (Ref<SceneObject>, swipeEffect), (Ref<SceneObject>, flickEffect))

public:
  void OnCreated() override;
  void OnDestroyed() override { pools.Clear(); }

  void ShowTap(vec2 screenPoint) { ShowBriefly(tapEffect, screenPoint); }

private:
  using Effect = Ref<ObjectPooling::PoolableEffect>;

  void Listen(const InputSystem& system);
  Effect Show(const Ref<SceneObject>& original, vec2 screenPoint);
  Effect ShowBriefly(const Ref<SceneObject>& original, vec2 screenPoint);
  void Place(const Effect& effect, vec2 screenPoint) const;
  void FollowFinger(vec2 screenPoint);
  void EndSwipe();

  ObjectPooling::ObjectPools<ObjectPooling::PoolableEffect> pools;
  Effect currentSwipeEffect;
};

// Lays out a picture of the joystick, for whoever tunes it: it is invisible until `shownAlpha` is raised. `pointer`, `deadZone` and
// `movableArea` hang below `origin`. Centimetres are shown as canvas units.
class InputViewer : public Engine::Component {
  FIELDS(InputViewer, (Ref<Engine::RectTransform>, rootCanvasTransform), (Ref<Engine::CanvasGroup>, rootCanvasGroup),
         (Ref<Engine::RectTransform>, origin), (Ref<Engine::RectTransform>, movableArea), (Ref<Engine::RectTransform>, deadZone),
         (Ref<Engine::RectTransform>, pointer), (float, shownAlpha), (float, hiddenAlpha))

public:
  void OnCreated() override;
  void UpdateView(const InputSettings& settings, const InputEventData& touch) const;

private:
  void Listen(const InputSystem& system);
  vec2 ScreenToCanvas(vec2 screenPoint) const;
};

}  // namespace Radez::QV::InputSystems
