#pragma once
#include <string>

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/maths/Vectors.h"

namespace Engine {

// The player's finger in a test: it touches points of the screen, and whatever lies there gets it. Each call runs one frame.
class Finger {
public:
  // An object, a component on it, or the name of the first active object that is called so.
  struct Target {
    Target(const Ref<SceneObject>& object) : Object(object) {}
    template <std::derived_from<Component> T>
    Target(const Ref<T>& component) : Object(component->Host()) {}
    Target(const char* name);
    vec2 Middle() const;  // on the screen
    Ref<SceneObject> Object;
  };

  void Press(vec2 screenPoint);
  void Press(const Target& target) { Press(target.Middle()); }
  void Move(vec2 screenPoint);
  void MoveBy(vec2 canvasUnits);
  void Release();

  // Press and release on the middle of something. The test fails when anything else lies there, and names it.
  void Click(const Target& target);
  // Presses the middle of something, moves evenly over some frames, and lets go while still moving.
  void Drag(const Target& target, vec2 canvasUnits, int frames = 6);
  // At the keyboard; what is typed goes to the field that is being edited.
  void Type(const std::string& text);

private:
  void Send(int kind);
  vec2 place{0};
};

}  // namespace Engine
