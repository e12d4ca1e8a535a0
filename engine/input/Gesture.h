#pragma once
#include "engine/input/Pointer.h"

namespace Engine {

// What the fingers touch. The canvases are one.
struct TouchSurface {
  // The front-most object at a point of the screen; one object with all below it can be left out.
  std::function<Ref<SceneObject>(vec2 point, const Ref<SceneObject>& except)> FrontMost = [](auto&&...) { return nullptr; };
  std::function<float()> PixelsPerUnit = [] { return 1.0f; };  // of the canvas
};

// One finger from its press to its release: finds out whom it means, and tells them.
class Gesture {
public:
  Gesture(const TouchSurface& surface, int id, vec2 position, double time);

  void Move(vec2 position, double time);
  void Release(vec2 position, double time);
  void Cancel();  // nobody is clicked, nothing dropped
  void StepFrame();

  const PointerEventRef& Event() const { return event; }

private:
  void End();
  void Advance(vec2 position, double time);
  void Hover(const Ref<SceneObject>& hit);
  void FollowTargets();
  void TakeBack(PointerKind kind, const Ref<SceneObject>& object) const;
  void BeginDragWhenFar();
  float Way() const;  // from the press, in canvas units
  bool MayClick(const Ref<SceneObject>& target, const Ref<SceneObject>& hit) const;
  Ref<SceneObject> HitNow() const;

  const TouchSurface& surface;
  PointerEventRef event;
  Ref<SceneObject> touched;               // by the press
  std::vector<Ref<SceneObject>> hovered;  // the object under the finger and all above it
  // Who was told of the press and of the drag: the game may write others into the record.
  Ref<SceneObject> pressed;
  Ref<SceneObject> dragged;
  bool isLifted = false;  // the game made it the dragged object: it hangs at the finger
};

}  // namespace Engine
