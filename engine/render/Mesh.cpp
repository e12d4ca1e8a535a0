#include "engine/render/Mesh.h"

#include "engine/core/Single.h"

namespace Engine {

REGISTER(Mesh)

std::array<vec3, 3> Mesh::Triangle(int index) const {
  std::array<vec3, 3> corners;
  for (std::size_t i = 0; i < 3; ++i)
    corners[i] = vertices.at(static_cast<std::size_t>(triangles.at(static_cast<std::size_t>(index) * 3 + i)));
  return corners;
}

Mesh::~Mesh() { Hide(); }

void Mesh::Hide() {
  // At the end of the process the resources may have gone before.
  for (const Shown& part : std::exchange(shown, {}))
    if (Single<DrawResources>().Mesh(part.id)) Single<DrawResources>().RemoveMesh(part.id);
}

MeshVertex Mesh::VertexAt(std::size_t index) const {
  MeshVertex vertex = index < paintedVertices.size() ? paintedVertices[index] : MeshVertex{};
  vertex.position = vertices.at(index);
  vertex.normal = index < normals.size() ? normals[index] : Axis::Up;
  vertex.uv = index < uvs.size() ? uvs[index] : vec2(0);
  return vertex;
}

std::span<const Mesh::Shown> Mesh::Show() {
  if (std::exchange(shownRevision, revision) == revision) return shown;
  const std::vector<SubMesh> parts = subMeshes.empty() ? std::vector<SubMesh>{{.count = std::uint32_t(TriangleCount())}} : subMeshes;
  if (shown.size() != parts.size()) Hide();
  shown.resize(parts.size());
  auto& resources = Single<DrawResources>();
  constexpr std::uint32_t unused = ~0u;
  for (std::size_t i = 0; i < parts.size(); ++i) {
    // Each takes only its own vertices, and so has its own bounds.
    auto shape = std::make_shared<MeshShape>();
    std::vector<std::uint32_t> places(vertices.size(), unused);
    for (const std::int32_t corner : std::span(triangles).subspan(parts[i].first * 3, parts[i].count * 3)) {
      std::uint32_t& place = places.at(corner);
      if (place == unused) {
        place = shape->vertices.size();
        shape->vertices.push_back(VertexAt(corner));
      }
      shape->triangles.push_back(place);
    }
    if (shown[i].id == 0) shown[i].id = resources.AddMesh(nullptr);
    resources.ChangeMesh(shown[i].id, std::move(shape));
    shown[i].material = parts[i].material;
  }
  return shown;
}

void Mesh::Set(MeshData data) {
  vertices.clear();
  normals.clear();
  uvs.clear();
  for (const MeshVertex& vertex : data.vertices) {
    vertices.push_back(vertex.position);
    normals.push_back(vertex.normal);
    uvs.push_back(vertex.uv);
  }
  triangles.assign(data.triangles.begin(), data.triangles.end());
  paintedVertices = std::move(data.vertices);
  subMeshes = std::move(data.subMeshes);
  bones = std::move(data.bones);
  RecalculateBounds();
  ++revision;
}

void Mesh::SetVertices(std::vector<vec3> value) {
  vertices = std::move(value);
  ++revision;
}

void Mesh::SetTriangles(std::vector<std::int32_t> value) {
  triangles = std::move(value);
  subMeshes.clear();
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
