#pragma once
#include "engine/tween/AuthoredTween.h"

namespace Engine {

// Moves its own object through points below its parent, at a steady pace unless an ease is given. It begins where the object stands.
// What follows it reads the place in OnStep.
class TweenPath : public AuthoredTween {
  FIELDS(TweenPath, (std::vector<vec3>, points), (bool, isCurved, true), (bool, isClosed),  // comes back to its beginning
         (bool, looksAhead))                                                                // the object turns along the way

protected:
  Engine::Tween Make(Seconds length) override;

private:
  void Measure();
  vec3 PointAt(float distance) const;

  // The way as short straight pieces, and how far each begins from the start.
  std::vector<vec3> line;
  std::vector<float> distances;
};

}  // namespace Engine
