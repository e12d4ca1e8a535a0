#include "engine/render/Mesh.h"

namespace Engine {

REGISTER(Mesh)

std::array<vec3, 3> Mesh::Triangle(int index) const {
  std::array<vec3, 3> corners;
  for (std::size_t i = 0; i < 3; ++i)
    corners[i] = vertices.at(static_cast<std::size_t>(triangles.at(static_cast<std::size_t>(index) * 3 + i)));
  return corners;
}

void Mesh::SetVertices(std::vector<vec3> value) {
  vertices = std::move(value);
  ++revision;
}

void Mesh::SetTriangles(std::vector<std::int32_t> value) {
  triangles = std::move(value);
  ++revision;
}

void Mesh::SetUvs(std::vector<vec2> value) {
  uvs = std::move(value);
  ++revision;
}

void Mesh::RecalculateBounds() {
  bounds = {};
  if (vertices.empty()) return;
  vec3 min = vertices.front(), max = min;
  for (const vec3& vertex : vertices) {
    min = glm::min(min, vertex);
    max = glm::max(max, vertex);
  }
  bounds = Engine::Bounds::FromCorners(min, max);
}

void Mesh::RecalculateNormals() {
  normals.assign(vertices.size(), vec3(0));
  for (int i = 0; i < TriangleCount(); ++i) {
    const auto [a, b, c] = Triangle(i);
    const vec3 normal = glm::cross(b - a, c - b);  // as long as twice the area
    for (int corner = 0; corner < 3; ++corner)
      normals[static_cast<std::size_t>(triangles[static_cast<std::size_t>(3 * i + corner)])] += normal;
  }
  for (vec3& normal : normals)
    if (const float length = glm::length(normal); length > 0) normal /= length;
  ++revision;
}

}  // namespace Engine
