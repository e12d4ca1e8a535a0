/*
 * Turns the outline of a letter into a small picture of distances to its edge. The Add methods
 * collect straight lines, with curves cut into pieces, and widen the ink box as they go.
 * WriteDistances then marks the texels inside by winding, drops lines buried under overlapping
 * strokes, and measures from each texel to the nearest line left. The y axis points up, and
 * outlines must be closed for the winding to come out right.
 */
#include "engine/render/GlyphShape.h"

namespace Engine {

void GlyphShape::AddLine(vec2 from, vec2 to) {
  // While no line is stored the box starts afresh at `from`, so that what it held before cannot
  // stretch it.
  ink = lines.empty() ? Rect{from, from} : ink;
  ink = {glm::min(ink.min, glm::min(from, to)), glm::max(ink.max, glm::max(from, to))};
  // A line without length would make WriteDistances divide by zero.
  if (from != to) lines.push_back({from, to});
}

void GlyphShape::AddCurve(vec2 from, vec2 bend, vec2 to) {
  // Its distance from the straight line falls with the square of the number of pieces: a twentieth of a texel is not seen.
  const float depth = glm::length(from - bend * 2.0f + to) * 0.25f;
  // With n pieces the error is depth / n²: a depth of 5 gives sqrt(100) = 10 pieces and 5 / 100 =
  // 0.05 texels. A straight curve still gets one piece; beyond a depth of 12.8 the limit of 16
  // lets the error grow.
  const int pieces = std::clamp(static_cast<int>(std::ceil(std::sqrt(depth * 20))), 1, 16);
  vec2 last = from;
  for (int i = 1; i <= pieces; ++i) {
    const float t = static_cast<float>(i) / pieces;
    const vec2 next = from * ((1 - t) * (1 - t)) + bend * (2 * t * (1 - t)) + to * (t * t);
    AddLine(last, next);
    last = next;
  }
}

// The corners run clockwise, a hole's the other way: its winding of -1 cancels the 1 of a box
// around it, which leaves 0, outside.
void GlyphShape::AddBox(const Rect& box, bool asHole) {
  const std::array corners{box.min, vec2(box.min.x, box.max.y), box.max, vec2(box.max.x, box.min.y)};
  for (int i = 0; i < 4; ++i) {
    const vec2 a = corners[i], b = corners[(i + 1) % 4];
    asHole ? AddLine(b, a) : AddLine(a, b);
  }
}

void GlyphShape::WriteDistances(std::uint8_t* to, int stride, glm::ivec2 corner, glm::ivec2 size, float spread) {
  // FindInside needs the whole outline, so it runs before RemoveHiddenLines replaces `lines`. The
  // removal tests every piece against every line, hence only on overlap.
  if (FindInside(corner, size)) RemoveHiddenLines();

  // Squares start at the limit, so a texel far from all lines ends at 1 or 255.
  squares.assign(std::size_t(size.x) * size.y, spread * spread);
  for (const Line& line : lines) {
    // Taking off half a texel puts the middles of the texels on whole numbers.
    const vec2 a = line.from - vec2(corner) - 0.5f;
    const vec2 b = line.to - vec2(corner) - 0.5f;
    const vec2 along = b - a;
    const vec2 step = along / glm::dot(along, along);
    const glm::ivec2 min = glm::max(glm::ivec2(glm::floor(glm::min(a, b) - spread)), 0);
    const glm::ivec2 max = glm::min(glm::ivec2(glm::ceil(glm::max(a, b) + spread)), size - 1);
    for (int y = min.y; y <= max.y; ++y) {
      float* row = &squares[std::size_t(y) * size.x];
      const float fromY = y - a.y;
      for (int x = min.x; x <= max.x; ++x) {
        const float fromX = x - a.x;
        // The nearest point of the line, as a part of its length. For a line from (0, 0) to (4, 0)
        // and the texel (5, 1) this is 1.25, held to 1, so the square becomes 1 + 1 = 2.
        const float part = std::clamp(fromX * step.x + fromY * step.y, 0.0f, 1.0f);
        const float awayX = fromX - along.x * part;
        const float awayY = fromY - along.y * part;
        row[x] = std::min(row[x], awayX * awayX + awayY * awayY);
      }
    }
  }

  for (int y = 0; y < size.y; ++y)
    for (int x = 0; x < size.x; ++x) {
      const std::size_t at = std::size_t(y) * size.x + x;
      const float distance = std::sqrt(squares[at]) / spread * 127;
      to[(size.y - 1 - y) * stride + x] = static_cast<std::uint8_t>(128.5f + (isInside[at] ? distance : -distance));
    }
}

// Marks the texels within the letter. True when parts of it overlap somewhere.
bool GlyphShape::FindInside(glm::ivec2 corner, glm::ivec2 size) {
  struct Crossing {
    float x;
    int turn;
  };
  isInside.assign(std::size_t(size.x) * size.y, false);
  std::vector<std::vector<Crossing>> rows(size.y);
  for (const Line& line : lines) {
    const vec2 a = line.from - vec2(corner) - 0.5f;
    const vec2 b = line.to - vec2(corner) - 0.5f;
    const int turn = b.y > a.y ? 1 : -1;
    const int end = std::min(static_cast<int>(std::ceil(std::max(a.y, b.y))), size.y);
    // The upper end is left out, so a corner shared by two lines counts once: a line from y 1 to 3
    // crosses rows 1 and 2, the next begins at 3. Level lines cross no row, which also avoids a
    // division by zero.
    for (int y = std::max(static_cast<int>(std::ceil(std::min(a.y, b.y))), 0); y < end; ++y)
      rows[y].push_back({a.x + (b.x - a.x) * (y - a.y) / (b.y - a.y), turn});
  }
  bool overlaps = false;
  for (int y = 0; y < size.y; ++y) {
    std::ranges::sort(rows[y], {}, &Crossing::x);
    int winding = 0;
    for (std::size_t i = 0; i + 1 < rows[y].size(); ++i) {
      winding += rows[y][i].turn;
      // Two overlapping strokes give the turns 1, 1, -1, -1 and so windings of 1, 2, 1, 0; the 2
      // reveals the overlap.
      overlaps |= std::abs(winding) > 1;
      if (winding == 0) continue;
      const int end = std::min(static_cast<int>(std::ceil(rows[y][i + 1].x)), size.x);
      for (int x = std::max(static_cast<int>(std::ceil(rows[y][i].x)), 0); x < end; ++x) isInside[std::size_t(y) * size.x + x] = true;
    }
  }
  return overlaps;
}

// Adds up the lines that cross a ray to the right of the point. For a closed outline the sign is
// opposite to the running sum in FindInside, so compare it with zero only.
int GlyphShape::Winding(vec2 point) const {
  int winding = 0;
  for (const Line& line : lines) {
    const bool isAbove = line.from.y > point.y;
    if (isAbove == (line.to.y > point.y)) continue;
    const float x = line.from.x + (line.to.x - line.from.x) * (point.y - line.from.y) / (line.to.y - line.from.y);
    if (x > point.x) winding += isAbove ? -1 : 1;
  }
  return winding;
}

// Where strokes overlap, the lines inside the letter are no edges of it.
void GlyphShape::RemoveHiddenLines() {
  std::vector<Line> edges;
  for (const Line& line : lines) {
    const vec2 along = line.to - line.from;
    const float length = glm::length(along);
    const vec2 aside = vec2(-along.y, along.x) / length * 0.02f;
    const int pieces = static_cast<int>(std::ceil(length * 2));
    for (int i = 0; i < pieces; ++i) {
      const vec2 from = line.from + along * (static_cast<float>(i) / pieces);
      const vec2 to = line.from + along * (static_cast<float>(i + 1) / pieces);
      const vec2 middle = (from + to) * 0.5f;
      // A piece, at most half a texel long, is an edge if there is outside just to one side of it.
      // Winding still reads `lines` here, so the result is gathered apart.
      if (Winding(middle + aside) == 0 || Winding(middle - aside) == 0) edges.push_back({from, to});
    }
  }
  lines = std::move(edges);
}

}  // namespace Engine
