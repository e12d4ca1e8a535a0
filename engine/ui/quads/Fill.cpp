/*
 * Cuts a mesh down to the filled part of a gauge by clipping its quads against straight lines.
 * FilledPieces describes that part as one or two convex pieces, Cut trims a copy of the quad to a
 * piece, and KeepFilled writes what is left back as quads. Buffers are static and reused between
 * calls, so two calls must not overlap.
 */
#include "engine/ui/quads/Fill.h"

namespace Engine {
namespace {

// The side of a line to which its normal points.
struct Side {
  vec2 point;
  vec2 normal;
  float Depth(const Picture::Vertex& vertex) const { return glm::dot(vec2(vertex.position) - point, normal); }
};

PackedColour Between(PackedColour from, PackedColour to, float factor) {
  PackedColour colour = 0;
  for (int shift = 0; shift < 32; shift += 8) {
    const auto a = static_cast<float>(from >> shift & 255), b = static_cast<float>(to >> shift & 255);
    colour |= static_cast<PackedColour>(a + (b - a) * factor + 0.5f) << shift;
  }
  return colour;
}

// Starts as a copy, so whatever is not blended here, such as grow and soft, comes from the first
// corner.
Picture::Vertex Between(const Picture::Vertex& from, const Picture::Vertex& to, float factor) {
  Picture::Vertex vertex = from;
  vertex.position = LerpUnclamped(from.position, to.position, factor);
  vertex.uv = LerpUnclamped(from.uv, to.uv, factor);
  vertex.colour = Between(from.colour, to.colour, factor);
  return vertex;
}

using Shape = std::vector<Picture::Vertex>;  // convex

void Cut(Shape& shape, const Side& side) {
  static Shape kept;
  kept.clear();
  for (std::size_t i = 0; i < shape.size(); ++i) {
    const Picture::Vertex &from = shape[i], &to = shape[(i + 1) % shape.size()];
    const float depth = side.Depth(from), next = side.Depth(to);
    if (depth >= 0) kept.push_back(from);
    // Depths of 3 and -1 put the new corner at 0.75 of the way. A corner exactly on the line is
    // kept by the test above, and the strict comparisons here avoid adding it twice.
    if ((depth > 0 && next < 0) || (depth < 0 && next > 0)) kept.push_back(Between(from, to, depth / (depth - next)));
  }
  shape.swap(kept);
}

// Pieces that together are the filled part, each between the sides.
std::vector<std::vector<Side>> FilledPieces(const Rect& area, FillWay way, float amount) {
  // For an area from 0 to 10 and an amount of 0.3, cut lies at 3 and rest at 7.
  const vec2 cut = LerpUnclamped(area.min, area.max, amount), rest = LerpUnclamped(area.max, area.min, amount);
  switch (way) {
    case FillWay::Right: return {{{cut, {-1, 0}}}};
    case FillWay::Left: return {{{rest, {1, 0}}}};
    case FillWay::Up: return {{{cut, {0, -1}}}};
    case FillWay::Down: return {{{rest, {0, 1}}}};
    case FillWay::Clockwise:
    case FillWay::CounterClockwise: break;
  }
  const float turn = way == FillWay::Clockwise ? 1 : -1, angle = amount * glm::two_pi<float>();
  const vec2 middle = area.Centre();
  const Side firstHalf{middle, {turn, 0}}, secondHalf{middle, {-turn, 0}};
  // The angle starts at the top. A clockwise quarter gives the normal (0, 1), which together with
  // the right half leaves the upper right.
  const Side end{middle, {-turn * std::cos(angle), std::sin(angle)}};
  if (amount <= 0.5f) return {{firstHalf, end}};
  // More than half a turn is not convex and cannot be cut in one go, so a full half and a
  // remainder are cut separately.
  return {{firstHalf}, {secondHalf, end}};
}

}  // namespace

void KeepFilled(CanvasMesh& mesh, const Rect& area, FillWay way, float amount) {
  if (amount >= 1) return;
  static CanvasMesh whole;
  std::swap(mesh, whole);
  // After the swap the mesh holds what an earlier call left behind.
  mesh.Clear();
  if (amount <= 0) return;
  const std::vector<std::vector<Side>> pieces = FilledPieces(area, way, amount);
  Shape shape;
  const Picture::Vertex* quad = whole.Vertices().data();
  for (const CanvasMesh::Run& run : whole.Runs())
    for (std::uint32_t i = 0; i < run.Quads; ++i, quad += 4)
      for (const std::vector<Side>& piece : pieces) {
        shape.assign(quad, quad + 4);
        for (const Side& side : piece) Cut(shape, side);
        // A fan of quads, the last of which may be a triangle.
        for (std::size_t corner = 1; corner + 1 < shape.size(); corner += 2) {
          const std::span<Picture::Vertex> part = mesh.Add(run.Texture, 1, run.Blend);
          part[0] = shape[0];
          // Five corners give the quads 0 1 2 3 and 0 3 4 4, the repeated corner making a
          // triangle. Fewer than three corners never get here.
          for (std::size_t k = 0; k < 3; ++k) part[k + 1] = shape[std::min(corner + k, shape.size() - 1)];
        }
      }
}

}  // namespace Engine
