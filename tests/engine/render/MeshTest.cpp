#include "engine/render/Mesh.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

// A roof: a wide side that looks up and a narrow one that looks along z share a ridge.
TEST(Meshes, KnowTheirBoundsAndNormals) {
  Mesh mesh;
  mesh.SetVertices({{0, 2, 0}, {1, 2, 0}, {0, 2, -3}, {0, 1, 0}});
  mesh.SetTriangles({0, 1, 2, 0, 3, 1});
  mesh.RecalculateBounds();
  mesh.RecalculateNormals();
  EXPECT_EQ(mesh.Bounds().Min(), vec3(0, 1, -3));
  EXPECT_EQ(mesh.Bounds().Max(), vec3(1, 2, 0));
  EXPECT_TRUE(Same(mesh.Normals()[2], Axis::Up));
  EXPECT_TRUE(Same(mesh.Normals()[3], Axis::Forward));
  EXPECT_TRUE(Same(mesh.Normals()[0], Normalized(vec3(0, 3, 1))));
}

}  // namespace
}  // namespace Engine
