#pragma once
// Meshes as the packer writes them and bundles carry them: a file that ends in ".mesh" loads as a Mesh.
#include <string>

#include "engine/data/Bytes.h"
#include "engine/render/DrawResources.h"

namespace Engine {

// Triangles that follow each other and are drawn, or left out of a view, together.
struct SubMesh {
  std::uint32_t first = 0, count = 0;  // triangles
  std::uint32_t material = 0;          // its place among the renderer's
};

struct MeshBone {
  std::string name;  // of its object
  mat4 bindPose{1};  // from the mesh's space into the bone's, as the figure stood when it was shaped
};

struct MeshData {
  static constexpr std::size_t MostBones = 64;

  std::vector<MeshVertex> vertices;
  std::vector<std::uint32_t> triangles;  // three corners each, clockwise as seen from the front
  std::vector<SubMesh> subMeshes;        // none: all of it, with the first material
  std::vector<MeshBone> bones;           // none: it is rigid
};

Bytes WriteMesh(const MeshData& mesh);
// Raises a FormatError when the file is cut, or names a vertex, triangle or bone that it does not have.
MeshData ReadMesh(std::span<const std::byte> bytes);

}  // namespace Engine
