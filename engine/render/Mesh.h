#pragma once
#include "engine/core/Asset.h"
#include "engine/maths/Bounds.h"

namespace Engine {

// A surface of triangles, shared by whoever shows it and the colliders that have its shape. A triangle's front is where its corners
// run clockwise: cross(b - a, c - b) points out of it.
class Mesh : public Asset {
  FIELDS(Mesh, (std::vector<vec3>, vertices), (std::vector<std::int32_t>, triangles), (std::vector<vec2>, uvs),
         (std::vector<vec3>, normals), (Engine::Bounds, bounds))

public:
  const std::vector<vec3>& Vertices() const { return vertices; }
  const std::vector<std::int32_t>& Triangles() const { return triangles; }  // three corners each
  const std::vector<vec2>& Uvs() const { return uvs; }                      // none, or one a vertex, as the normals
  const std::vector<vec3>& Normals() const { return normals; }
  const Engine::Bounds& Bounds() const { return bounds; }
  int TriangleCount() const { return static_cast<int>(triangles.size() / 3); }
  // Throws std::out_of_range when there is no such triangle, or one of its corners is not among the vertices.
  std::array<vec3, 3> Triangle(int index) const;
  // Whoever keeps something made from the mesh makes it anew when this has changed.
  int Revision() const { return revision; }

  void SetVertices(std::vector<vec3> value);
  void SetTriangles(std::vector<std::int32_t> value);
  void SetUvs(std::vector<vec2> value);
  void RecalculateBounds();
  void RecalculateNormals();  // of the triangles around each vertex, the larger ones counting more

private:
  int revision = 0;
};

}  // namespace Engine
