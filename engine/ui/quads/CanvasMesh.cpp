/*
 * Corners pile up in one vector while a second list counts quads by run of like texture and blend.
 * Neither stores an offset, so readers must walk both from the start, four corners to a quad.
 */
#include "engine/ui/quads/CanvasMesh.h"

namespace Engine {

std::span<Picture::Vertex> CanvasMesh::Add(TextureId texture, std::size_t quads, Picture::Blend blend) {
  if (runs.empty() || runs.back().Texture != texture || runs.back().Blend != blend) runs.push_back({texture, blend, 0});
  runs.back().Quads += static_cast<std::uint32_t>(quads);
  vertices.resize(vertices.size() + quads * 4);
  // Growing the vector may move it, which leaves spans from earlier calls dangling.
  return std::span(vertices).last(quads * 4);
}

std::span<Picture::Vertex> CanvasMesh::AddQuad(TextureId texture, const Rect& place, const Rect& uv, PackedColour colour) {
  const std::span<Picture::Vertex> quad = Add(texture, 1);
  quad[0] = {.position = vec3(place.min, 0), .uv = uv.min, .colour = colour};
  quad[1] = {.position = vec3(place.min.x, place.max.y, 0), .uv = vec2(uv.min.x, uv.max.y), .colour = colour};
  quad[2] = {.position = vec3(place.max, 0), .uv = uv.max, .colour = colour};
  quad[3] = {.position = vec3(place.max.x, place.min.y, 0), .uv = vec2(uv.max.x, uv.min.y), .colour = colour};
  return quad;
}

Rect CanvasMesh::Bounds() const {
  // Starts at the first corner, since an empty rectangle at zero would pull the origin into the
  // bounds.
  Rect bounds = vertices.empty() ? Rect() : Rect{vec2(vertices[0].position), vec2(vertices[0].position)};
  for (const Picture::Vertex& vertex : vertices)
    bounds = {glm::min(bounds.min, vec2(vertex.position)), glm::max(bounds.max, vec2(vertex.position))};
  return bounds;
}

void CanvasMesh::Clear() {
  vertices.clear();
  runs.clear();
}

}  // namespace Engine
