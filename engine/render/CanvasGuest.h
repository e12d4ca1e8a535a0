#pragma once
#include "engine/core/Component.h"
#include "engine/render/Fwd.h"

namespace Engine {

class GuestGraphic;

// Lets something of the world (a sprite, a mesh, particles) be seen in its place among the pictures of a canvas, while it stands below
// one: flat, in its own colours, and faded and cut like its neighbours.
class CanvasGuest {
public:
  // The picture that the owner writes into in this frame.
  Picture& Choose(Component& owner, Picture& world);
  bool IsOnCanvas() const { return isOnCanvas; }

private:
  Ref<GuestGraphic> graphic;
  bool isOnCanvas = false;
};

}  // namespace Engine
