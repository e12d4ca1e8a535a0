/*
 * Puts up colliders for physics tests, each on a fresh scene object, so that a wall or fence takes
 * one line. The helpers build on each other: Stand places the object before it adds the collider,
 * and a fence is a mesh placed and stretched afterwards.
 */
#pragma once
#include "engine/core/Asset.h"
#include "engine/physics/Physics.h"
#include "engine/render/Mesh.h"

// Colliders on objects of their own, for tests.
namespace Engine {

// All 32 bits are set, so a cast with this mask leaves out no layer.
inline constexpr std::uint32_t Everything = ~0u;

template <class T>
Ref<T> Stand(const std::string& name, vec3 position = {}, int layer = 0) {
  const Ref<SceneObject> object = NewObject(name);
  object->SetLayer(layer);
  object->Transform()->SetPosition(position);
  return object->AddComponent<T>();
}

inline Ref<BoxCollider> StandBox(const std::string& name, vec3 position, vec3 size, int layer = 0) {
  const auto box = Stand<BoxCollider>(name, position, layer);
  box->SetSize(size);
  return box;
}

inline Ref<MeshCollider> StandMesh(const std::string& name, const std::vector<vec3>& vertices, const std::vector<std::int32_t>& triangles,
                                   int layer = 0) {
  const auto set = std::make_shared<AssetSet>();
  const Ref<Mesh> mesh = set->Add(std::make_unique<Mesh>());
  mesh->SetVertices(vertices);
  mesh->SetTriangles(triangles);
  const auto collider = Stand<MeshCollider>(name, {}, layer);
  // The set owns the mesh, and `set` ends with this function, so the object has to keep it alive.
  collider->Host()->Hold(set);
  collider->SetMesh(mesh);
  return collider;
}

// A standing unit square that looks to z, as walls and fences are made of.
inline Ref<MeshCollider> StandFence(const std::string& name, vec3 position, vec3 scale) {
  // The origin is the middle of the lower edge: a scale of {20, 10, 1} reaches from -10 to 10 in x
  // and from 0 to 10 in y.
  const auto fence = StandMesh(name, {{-0.5f, 0, 0}, {0.5f, 0, 0}, {0.5f, 1, 0}, {-0.5f, 1, 0}}, {0, 1, 2, 0, 2, 3});
  fence->Transform()->SetPosition(position);
  fence->Transform()->SetLocalScale(scale);
  return fence;
}

}  // namespace Engine
