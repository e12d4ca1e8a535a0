#pragma once
// The outline of one letter, and the distances to its edge that a glyph sheet holds.
#include <span>
#include <vector>

#include "engine/maths/Rect.h"

namespace Engine {

class GlyphShape {
public:
  struct Line {
    vec2 from, to;
  };

  void AddLine(vec2 from, vec2 to);
  void AddCurve(vec2 from, vec2 bend, vec2 to);
  void AddBox(const Rect& box, bool asHole);
  const Rect& Ink() const { return ink; }

  // Writes one byte a texel, the top row first: 128 on the edge, more inside, less outside, 1 or 255 at `spread` texels from it. The area
  // begins at `corner`, in texels of the shape; texels are seen at their middles.
  void WriteDistances(std::uint8_t* to, int stride, glm::ivec2 corner, glm::ivec2 size, float spread);

private:
  bool FindInside(glm::ivec2 corner, glm::ivec2 size);
  int Winding(vec2 point) const;
  void RemoveHiddenLines();

  std::vector<Line> lines;
  Rect ink;
  std::vector<bool> isInside;
  std::vector<float> squares;  // of the distance to the nearest line
};

}  // namespace Engine
