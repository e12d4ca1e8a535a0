#pragma once
#include "engine/core/SceneObject.h"
#include "engine/maths/Vectors.h"
#include "engine/ui/Fwd.h"

namespace Engine {

// Something that lies under a point of the screen.
struct TouchHit {
  Ref<SceneObject> Object;
  Ref<Raycaster> Module;  // who found it
  float Distance = 0;
  float Index = 0;
  int Depth = 0;         // place in the order of drawing
  int SortingLayer = 0;  // its value
  int SortingOrder = 0;
  vec2 ScreenPoint{0};
  vec3 WorldPoint{0};
  vec3 Normal{0, 0, -1};
};

// All that lies there, the front-most first. An object can be left out with all below it.
std::vector<TouchHit> HitsAt(vec2 screenPoint, const Ref<SceneObject>& except = {});

}  // namespace Engine
