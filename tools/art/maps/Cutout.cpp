/*
 * Cuts shapes out of a flat sheet of triangles and turns their borders into loops of points.
 * `Covering` lays the sheet, `CutOut` parts it where a signed distance passes zero, and `Outlines`
 * walks the edges that are left without a neighbour. `Simplified` and `Paced` then thin a loop or
 * space it evenly. All triangles run clockwise with y up, and the cutting keeps this: `Outlines`
 * and `Outwards` depend on it.
 */
#include "tools/art/maps/Cutout.h"

#include <map>
#include <set>

namespace Radez::QV::Tools::MapKit {

using Engine::vec2;

namespace {

// The triangles, with only the points that they use.
Cutout Gathered(const std::vector<vec2>& points, std::vector<std::array<int, 3>> triangles) {
  Cutout piece{.points = {}, .triangles = std::move(triangles)};
  // The new index of each old point, or -1 while it has none. Points are taken at their first use,
  // and the corners are rewritten in place.
  std::vector<int> places(points.size(), -1);
  for (auto& triangle : piece.triangles)
    for (int& corner : triangle) {
      if (places[corner] < 0) {
        places[corner] = static_cast<int>(piece.points.size());
        piece.points.push_back(points[corner]);
      }
      corner = places[corner];
    }
  return piece;
}

// Splits the stretch at the point farthest from its chord until none is off by more than the
// tolerance. Only the first point of a stretch is kept, as the last one begins the next. `last`
// may equal the size of the loop and then means its first point.
void KeepBends(const Loop& loop, std::size_t first, std::size_t last, float tolerance, Loop& kept) {
  std::size_t farthest = first;
  float most = tolerance;
  for (std::size_t index = first + 1; index < last; ++index)
    if (const float away = DistanceToLine(loop[index], loop[first], loop[last % loop.size()]); away > most) {
      most = away;
      farthest = index;
    }
  if (farthest == first) return kept.push_back(loop[first]);
  KeepBends(loop, first, farthest, tolerance, kept);
  KeepBends(loop, farthest, last, tolerance, kept);
}

}  // namespace

// Every other row is shifted by half: triangles with equal sides show no direction.
Cutout Cutout::Covering(vec2 least, vec2 most, float spacing) {
  const vec2 step(spacing, spacing * 0.866f);
  // One row and column more than the area needs: for a width of 10 and a spacing of 3, five
  // columns reach to 12.
  const glm::ivec2 count = glm::ivec2((most - least) / step) + 2;
  Cutout sheet;
  for (int row = 0; row < count.y; ++row)
    for (int column = 0; column < count.x; ++column) {
      sheet.points.push_back(least + step * vec2(column + 0.5f * (row % 2), row));
      if (row == 0 || column == 0) continue;
      const int here = row * count.x + column, below = here - count.x;
      if (row % 2)
        sheet.triangles.insert(sheet.triangles.end(), {{below - 1, here - 1, below}, {below, here - 1, here}});
      else
        sheet.triangles.insert(sheet.triangles.end(), {{below - 1, here - 1, here}, {below - 1, here, below}});
    }
  return sheet;
}

Cutout Cutout::CutOut(const Distance& distance) {
  std::vector<float> distances;
  for (const vec2& point : points) distances.push_back(distance(point));
  std::map<std::pair<int, int>, int> crossings;
  const auto crossing = [&](int a, int b) {
    // The key is the same from either end of an edge, so both triangles beside it share one new
    // point and no crack opens.
    const auto [found, isNew] = crossings.try_emplace(std::minmax(a, b), static_cast<int>(points.size()));
    // Distances of 3 and -1 put the point at 3 / 4 of the way. The two ends lie on different
    // sides, so the difference is never 0; the clamp keeps the point off the corners, where a
    // triangle would shrink to nothing.
    if (isNew) points.push_back(glm::mix(points[a], points[b], std::clamp(distances[a] / (distances[a] - distances[b]), 0.02f, 0.98f)));
    return found->second;
  };
  std::vector<std::array<int, 3>> sides[2];  // outside, inside
  for (auto corners : triangles) {
    // A distance of exactly 0 counts as outside.
    const auto sideOf = [&](int index) { return distances[corners[index]] < 0; };
    if (sideOf(0) == sideOf(1) && sideOf(1) == sideOf(2)) {
      sides[sideOf(0)].push_back(corners);
      continue;
    }
    while (sideOf(1) != sideOf(2)) std::ranges::rotate(corners, corners.begin() + 1);
    // The first corner is now alone on its side. Rotating, unlike swapping, has kept the
    // triangle's direction. Its tip goes to one side, and the four-cornered rest to the other as
    // two triangles.
    const auto [alone, second, third] = corners;
    const int left = crossing(alone, second), right = crossing(alone, third);
    sides[sideOf(0)].push_back({alone, left, right});
    sides[sideOf(1)].insert(sides[sideOf(1)].end(), {{left, second, third}, {left, third, right}});
  }
  // The inside must be gathered first: the next statement replaces `points`, which both pieces
  // draw from.
  Cutout inside = Gathered(points, std::move(sides[1]));
  *this = Gathered(points, std::move(sides[0]));
  return inside;
}

std::vector<Loop> Cutout::Outlines() const {
  // An edge inside is run along in both directions.
  std::set<std::pair<int, int>> edges;
  // An edge whose reverse is already there cancels out, so only the border remains.
  for (const auto& corners : triangles)
    for (int side = 0; side < 3; ++side)
      if (const int from = corners[side], to = corners[(side + 1) % 3]; !edges.erase({to, from})) edges.emplace(from, to);
  std::vector<Loop> loops;
  while (!edges.empty()) {
    Loop& loop = loops.emplace_back();
    for (auto edge = edges.begin(); edge != edges.end();) {
      const auto [from, to] = *edge;
      loop.push_back(points[from]);
      edges.erase(edge);
      // Edges are sorted by their start, so this finds one that sets out from `to`. Back at the
      // beginning that edge is already erased, and the loop closes without repeating its first
      // point.
      edge = edges.lower_bound({to, 0});
      if (edge != edges.end() && edge->first != to) break;
    }
  }
  return loops;
}

// A loop ends where it began and has no chord of its own, so it is split in two: of 8 points, 0
// and 4 always stay. The loop must not be empty.
Loop Simplified(const Loop& loop, float tolerance) {
  Loop kept;
  KeepBends(loop, 0, loop.size() / 2, tolerance, kept);
  KeepBends(loop, loop.size() / 2, loop.size(), tolerance, kept);
  return kept;
}

Loop Paced(const Loop& loop, float step) {
  const auto next = [&](std::size_t index) { return loop[(index + 1) % loop.size()]; };
  float length = 0;
  for (std::size_t index = 0; index < loop.size(); ++index) length += glm::distance(loop[index], next(index));
  // Rounded so that the steps come out even: 20 around at a step of 3 gives 7 points about 2.86
  // apart. Three is the least that encloses anything.
  const auto count = static_cast<std::size_t>(std::max(std::round(length / step), 3.0f));
  Loop paced;
  float walked = 0;
  for (std::size_t index = 0; index < loop.size(); ++index) {
    const float side = glm::distance(loop[index], next(index));
    // A long side may take several points and a short one none. A side of no length takes none
    // either, so the division by `side` is not reached with 0.
    for (float due; paced.size() < count && (due = length * paced.size() / count) < walked + side;)
      paced.push_back(glm::mix(loop[index], next(index), (due - walked) / side));
    walked += side;
  }
  return paced;
}

// Loops from `Outlines` have the piece on their right, so the left of the line between both
// neighbours points away from it, and into the hole on the edge of a hole.
vec2 Outwards(const Loop& loop, std::size_t index) {
  const vec2 along = Engine::Normalized(loop[(index + 1) % loop.size()] - loop[(index + loop.size() - 1) % loop.size()]);
  return {-along.y, along.x};
}

float DistanceToLine(vec2 point, vec2 from, vec2 to) {
  const float lineX = to.x - from.x, lineY = to.y - from.y, x = point.x - from.x, y = point.y - from.y;
  // Clamped to the stretch between the ends: from (0, 0) to (2, 0), the point (5, 4) is measured
  // to (2, 0) and gives 5. The tiny addend covers ends that coincide.
  const float share = std::clamp((x * lineX + y * lineY) / (lineX * lineX + lineY * lineY + 1e-9f), 0.0f, 1.0f);
  const float awayX = x - lineX * share, awayY = y - lineY * share;
  return std::sqrt(awayX * awayX + awayY * awayY);
}

}  // namespace Radez::QV::Tools::MapKit
