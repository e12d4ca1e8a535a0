#pragma once
#include "engine/core/Asset.h"
#include "engine/maths/Bounds.h"
#include "engine/render/MeshFile.h"

namespace Engine {

// A surface of triangles, shared by whoever shows it and the colliders that have its shape. A triangle's front is where its corners
// run clockwise: cross(b - a, c - b) points out of it.
class Mesh : public Asset {
public:
  // What is drawn of one sub-mesh.
  struct Shown {
    MeshId id;
    std::uint32_t material;
  };

  ~Mesh() override;

  const Engine::Bounds& Bounds() const { return bounds; }
  int TriangleCount() const;
  // Throws std::out_of_range when there is no such triangle, or one of its corners is not among the vertices.
  std::array<vec3, 3> Triangle(int index) const;
  // Whoever keeps something made from the mesh makes it anew when this has changed.
  int Revision() const { return revision; }

  const std::vector<MeshBone>& Bones() const { return bones; }
  // For drawing. Throws std::out_of_range when a corner is not among the vertices.
  std::span<const Shown> Show();

  void Set(MeshData data);  // all of it, with its bounds
  // These and the normals make one of all sub-meshes.
  void SetVertices(const std::vector<vec3>& positions);
  void SetTriangles(const std::vector<std::int32_t>& corners);
  void RecalculateBounds();
  void RecalculateNormals();  // of the triangles around each vertex, the larger ones counting more

private:
  // A sub-mesh has only its own vertices, and so its own bounds. Pictures share them: a mesh lies in memory once.
  struct Piece {
    std::shared_ptr<const MeshShape> shape;
    std::uint32_t material = 0;
  };

  void Hide();
  MeshShape Joined() const;
  void Become(MeshShape shape);

  std::vector<Piece> pieces;
  Engine::Bounds bounds;
  std::vector<MeshBone> bones;
  std::vector<Shown> shown;
  int revision = 0;
  int shownRevision = -1;
};

}  // namespace Engine
