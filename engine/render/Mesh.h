#pragma once
#include "engine/core/Asset.h"
#include "engine/maths/Bounds.h"
#include "engine/render/MeshFile.h"

namespace Engine {

// A surface of triangles, shared by whoever shows it and the colliders that have its shape. A triangle's front is where its corners
// run clockwise: cross(b - a, c - b) points out of it.
class Mesh : public Asset {
  FIELDS(Mesh, (std::vector<vec3>, vertices), (std::vector<std::int32_t>, triangles), (std::vector<vec2>, uvs),
         (std::vector<vec3>, normals), (Engine::Bounds, bounds))

public:
  // What is drawn of one sub-mesh.
  struct Shown {
    MeshId id;
    std::uint32_t material;
  };

  ~Mesh() override;

  const std::vector<vec3>& Vertices() const { return vertices; }
  const std::vector<vec3>& Normals() const { return normals; }
  const Engine::Bounds& Bounds() const { return bounds; }
  int TriangleCount() const { return static_cast<int>(triangles.size() / 3); }
  // Throws std::out_of_range when there is no such triangle, or one of its corners is not among the vertices.
  std::array<vec3, 3> Triangle(int index) const;
  // Whoever keeps something made from the mesh makes it anew when this has changed.
  int Revision() const { return revision; }

  const std::vector<MeshBone>& Bones() const { return bones; }
  // For drawing: made when it is first shown, and anew after a change.
  std::span<const Shown> Show();

  void Set(MeshData data);  // all of it, with its bounds
  void SetVertices(std::vector<vec3> value);
  void SetTriangles(std::vector<std::int32_t> value);
  void RecalculateBounds();
  void RecalculateNormals();  // of the triangles around each vertex, the larger ones counting more

private:
  void Hide();
  MeshVertex VertexAt(std::size_t index) const;

  std::vector<MeshVertex> paintedVertices;  // of a file: their colours and bones hold, while the lists above may change
  std::vector<SubMesh> subMeshes;
  std::vector<MeshBone> bones;
  std::vector<Shown> shown;
  int revision = 0;
  int shownRevision = -1;
};

}  // namespace Engine
