#pragma once
#include <memory>
#include <span>
#include <vector>

#include "engine/maths/Vectors.h"

namespace Engine {

class Collider;
struct Shape;

// The engine's book of the colliders that are switched on, found by place.
struct ColliderTree {
  static ColliderTree& Get();
  ColliderTree();
  ~ColliderTree();

  void Add(Collider& collider);
  void Remove(Collider& collider);
  void Changed(Collider& collider);
  // Brings the changed ones up to date. Each query and each step begins with it.
  void Refresh();
  // Those that a box may meet while it moves that far, in no order. The list stands until the next call.
  std::span<Collider* const> Along(vec3 min, vec3 max, vec3 motion);
  const std::vector<Collider*>& All() const { return all; }
  static const Shape& ShapeOf(const Collider& collider);

private:
  struct Tree;
  std::unique_ptr<Tree> tree;
  std::vector<Collider*> all, changed, found;
  std::uint32_t lives = 0;
};

}  // namespace Engine
