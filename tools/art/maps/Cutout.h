#pragma once
#include <array>
#include <functional>
#include <vector>

#include "engine/maths/Vectors.h"

namespace Radez::QV::Tools::MapKit {

// Points of the ground plan (x, z) that close to a ring. What they enclose lies to their right.
using Loop = std::vector<Engine::vec2>;

// A piece of the ground plan in small triangles, from which the kit cuts its shapes as from paper.
struct Cutout {
  using Distance = std::function<float(Engine::vec2)>;  // to the edge of a shape; negative inside

  static Cutout Covering(Engine::vec2 least, Engine::vec2 most, float spacing);

  // Gives what lies inside the shape, and keeps the rest. The two fit each other without a gap.
  Cutout CutOut(const Distance& distance);
  std::vector<Loop> Outlines() const;

  std::vector<Engine::vec2> points;
  std::vector<std::array<int, 3>> triangles;  // clockwise from above
};

// Without the points that lie closer than so much to the line between their neighbours.
Loop Simplified(const Loop& loop, float tolerance);
// Points at equal steps along it.
Loop Paced(const Loop& loop, float step);
// Away from what the loop encloses, at one of its points.
Engine::vec2 Outwards(const Loop& loop, std::size_t index);
float DistanceToLine(Engine::vec2 point, Engine::vec2 from, Engine::vec2 to);

}  // namespace Radez::QV::Tools::MapKit
