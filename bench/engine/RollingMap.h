/*
 * Builds a grid of vertices with HeightAt and joins them into a mesh collider on a new object,
 * whose asset set also holds the mesh.
 */
#pragma once
#include "engine/core/Asset.h"
#include "engine/physics/Collider.h"
#include "engine/render/Mesh.h"

namespace Engine {

inline float HeightAt(float x, float z) { return 0.5f * std::sin(x * 0.3f) * std::cos(z * 0.2f); }

// Solid ground of 100 by 100 metres in 20,000 triangles.
inline void BuildRollingMap() {
  constexpr int cells = 100;
  std::vector<vec3> vertices;
  std::vector<std::int32_t> triangles;
  for (int x = 0; x <= cells; ++x)
    for (int z = 0; z <= cells; ++z) vertices.emplace_back(x, HeightAt(static_cast<float>(x), static_cast<float>(z)), z);
  for (int x = 0; x < cells; ++x)
    for (int z = 0; z < cells; ++z) {
      // Corners lie 101 to a row: for x = 2, z = 3 they are a = 205, b = 206, c = 306, d = 307.
      // Both triangles run so that the cross product of their sides points up.
      const int a = x * (cells + 1) + z, b = a + 1, c = a + cells + 1, d = c + 1;
      triangles.insert(triangles.end(), {a, b, d, a, d, c});
    }
  auto set = std::make_shared<AssetSet>();
  const Ref<Mesh> mesh = set->Add(std::make_unique<Mesh>());
  mesh->SetVertices(vertices);
  mesh->SetTriangles(triangles);
  const Ref<SceneObject> map = NewObject("map");
  map->Hold(set);
  map->AddComponent<MeshCollider>()->SetMesh(mesh);
}

}  // namespace Engine
