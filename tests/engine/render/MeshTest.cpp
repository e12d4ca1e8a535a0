/*
 * Checks bounds, normals and sub-meshes of a Mesh, and the file form of MeshData. Show hands the
 * mesh to the shared DrawResources and returns one part with an id for each sub-mesh, so what
 * would be drawn is looked up there.
 */
#include "engine/render/Mesh.h"

#include <gtest/gtest.h>

#include "engine/core/Single.h"
#include "engine/data/Errors.h"

namespace Engine {
namespace {

// A roof: a wide side that looks up and a narrow one that looks along z share a ridge.
TEST(Meshes, KnowTheirBoundsAndNormals) {
  Mesh mesh;
  mesh.SetVertices({{0, 2, 0}, {1, 2, 0}, {0, 2, -3}, {0, 1, 0}});
  // The cross products of the two sides are (0, 3, 0) and (0, 0, 1). Vertices 0 and 1 belong to
  // both, so their normal is the normalised sum (0, 3, 1): the larger side weighs more.
  mesh.SetTriangles({0, 1, 2, 0, 3, 1});
  mesh.RecalculateBounds();
  mesh.RecalculateNormals();
  EXPECT_EQ(mesh.Bounds().Min(), vec3(0, 1, -3));
  EXPECT_EQ(mesh.Bounds().Max(), vec3(1, 2, 0));
  const std::vector<MeshVertex>& vertices = Single<DrawResources>().Mesh(mesh.Show().front().id)->vertices;
  EXPECT_TRUE(Same(vertices[2].normal, Axis::Up));
  EXPECT_TRUE(Same(vertices[3].normal, Axis::Forward));
  EXPECT_TRUE(Same(vertices[0].normal, Normalized(vec3(0, 3, 1))));
}

TEST(MeshFiles, KeepSubMeshesApartAndRefuseWhatPointsOutside) {
  // Sub-meshes count in triangles, not in indices: the second begins at triangle 1, which is index
  // 3.
  MeshData data{
      .vertices = {{.position = {0, 0, 0}}, {.position = {0, 1, 0}}, {.position = {1, 0, 0}}, {.position = {9, 0, 0}, .colour = 7}},
      .triangles = {0, 1, 2, 2, 1, 3},
      .subMeshes = {{.first = 0, .count = 1}, {.first = 1, .count = 1, .material = 2}}};
  const Bytes file = WriteMesh(data);
  Mesh mesh;
  mesh.Set(ReadMesh(file));
  EXPECT_EQ(mesh.Bounds().Max(), vec3(9, 1, 0));
  const auto parts = mesh.Show();
  ASSERT_EQ(parts.size(), 2u);
  // The part's bounds cover only the vertices its own triangles use; the one at x = 9 belongs to
  // the other part.
  EXPECT_EQ(Single<DrawResources>().MeshBounds(parts[0].id).Max(), vec3(1, 1, 0));
  EXPECT_EQ(Single<DrawResources>().Mesh(parts[1].id)->vertices.back().colour, 7u);
  EXPECT_EQ(parts[1].material, 2u);
  // Colliders count the triangles through all sub-meshes.
  EXPECT_EQ(mesh.TriangleCount(), 2);
  EXPECT_EQ(mesh.Triangle(1), (std::array<vec3, 3>{{{1, 0, 0}, {0, 1, 0}, {9, 0, 0}}}));
  EXPECT_THROW(mesh.Triangle(2), std::out_of_range);

  EXPECT_THROW(ReadMesh(std::span(file).first(file.size() / 2)), FormatError);
  // Each damage points one past the end: vertex 4 of four, triangles 1 and 2 of two, bone 1 where
  // there are no bones.
  const std::function<void(MeshData&)> damages[] = {[](MeshData& each) { each.triangles[5] = 4; },
                                                    [](MeshData& each) { each.subMeshes[1].count = 2; },
                                                    [](MeshData& each) { each.vertices[0].otherBone = 1; }};
  for (const auto& damage : damages) {
    // A fresh copy for each, so that one damage cannot hide behind another.
    MeshData damaged = data;
    damage(damaged);
    EXPECT_THROW(WriteMesh(damaged), FormatError);
  }
}

}  // namespace
}  // namespace Engine
