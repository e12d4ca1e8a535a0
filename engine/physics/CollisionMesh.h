#pragma once
#include <memory>
#include <vector>

#include "engine/physics/Solid.h"

namespace Engine {

class Mesh;

// What the colliders of one mesh share: its triangles, found by place, and the convex hull around them.
class CollisionMesh {
public:
  // Throws std::out_of_range when the mesh names corners that it does not have.
  static std::shared_ptr<const CollisionMesh> Of(const Mesh& mesh);
  explicit CollisionMesh(const Mesh& mesh);
  ~CollisionMesh();

  vec3 Min() const { return min; }
  vec3 Max() const { return max; }
  const std::array<vec3, 3>& Triangle(int index) const { return triangles[static_cast<std::size_t>(index)]; }
  // Adds those that a box may meet while it moves that far.
  void FindAlong(vec3 boxMin, vec3 boxMax, vec3 motion, std::vector<int>& found) const;

  struct Hull {
    std::vector<vec3> points;
    std::vector<std::array<vec3, 3>> faces;  // three corners of each, clockwise from outside
  };
  const Hull& ConvexHull() const;  // without faces when the mesh is flat

private:
  struct Tree;
  std::vector<std::array<vec3, 3>> triangles;
  vec3 min, max;
  std::unique_ptr<Tree> tree;
  mutable std::unique_ptr<Hull> hull;
};

}  // namespace Engine
