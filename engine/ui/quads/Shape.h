#pragma once
#include <array>

#include "engine/ui/Graphic.h"

namespace Engine {

// A picture in nine parts: the lines between them lie at these places of the rectangle and of the texture, from left to right and from
// the bottom up. The corners keep their size, whatever the rectangle has.
struct NineParts {
  std::array<vec2, 4> places;
  std::array<vec2, 4> uvs;

  // Calls with the place and texture area of each part that is not empty, and with whether it is the middle one.
  template <class Action>
  void ForEach(Action action) const {
    for (int y = 0; y < 3; ++y)
      for (int x = 0; x < 3; ++x) {
        const Rect place{{places[x].x, places[y].y}, {places[x + 1].x, places[y + 1].y}};
        if (place.max.x > place.min.x && place.max.y > place.min.y)
          action(place, Rect{{uvs[x].x, uvs[y].y}, {uvs[x + 1].x, uvs[y + 1].y}}, x == 1 && y == 1);
      }
  }
};

// Draws a rectangle with round corners, its line and its shadow. They come from one small texture of distances to the edge of a disc,
// so they are smooth at every size and all shapes of a canvas are drawn together.
void DrawShape(CanvasMesh& mesh, const Rect& place, const ShapeStyle& style, const Colour& colour);

}  // namespace Engine
