#pragma once
// Plain shapes, one unit large about their middle, smooth to the light. Figures and places are put together from them.
#include <memory>

#include "engine/render/DrawResources.h"

namespace Engine::Shapes {

std::shared_ptr<const MeshShape> Box();  // with slightly rounded edges
std::shared_ptr<const MeshShape> Sphere();
std::shared_ptr<const MeshShape> Capsule();   // two units high, one wide
std::shared_ptr<const MeshShape> Cylinder();  // one unit high and wide
std::shared_ptr<const MeshShape> Cone();
std::shared_ptr<const MeshShape> Plane();  // flat on the ground, facing up
std::shared_ptr<const MeshShape> Quad();   // upright, facing the camera that looks along z

// What is grown to draw a shape's outline: one skin without edges, which does not tear where facets meet, and without what glows.
MeshShape HullOf(const MeshShape& shape);

// From the triangles around each vertex, the larger ones counting more. Throws std::out_of_range when a corner is not among the vertices.
void FindNormals(std::span<MeshVertex> vertices, std::span<const std::uint32_t> corners);

}  // namespace Engine::Shapes
