/*
 * Keeps the enabled colliders in a Bullet bounding-box tree and in a plain list, and answers which
 * of them a moving box may meet. Changes are only queued; Refresh then rebuilds the queued shapes
 * and moves their leaves, so it has to run before Along or ShapeOf is relied on. Along compares
 * boxes alone, and its callers test the exact shapes.
 */
#include "engine/physics/ColliderTree.h"

#include <BulletCollision/BroadphaseCollision/btDbvt.h>

#include "engine/core/ErrorHook.h"
#include "engine/core/Single.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Shape.h"

#include "engine/physics/BulletVectors.h"

namespace Engine {
namespace {

struct Collector : btDbvt::ICollide {
  explicit Collector(std::vector<Collider*>& found) : found(found) {}
  void Process(const btDbvtNode* leaf) override { found.push_back(static_cast<Collider*>(leaf->data)); }
  std::vector<Collider*>& found;
};

}  // namespace

struct ColliderTree::Tree {
  btDbvt colliders;
  btNodeStack stack;
};

ColliderTree& ColliderTree::Get() { return Single<ColliderTree>(); }
ColliderTree::ColliderTree() : tree(std::make_unique<Tree>()) {}
ColliderTree::~ColliderTree() = default;

// Only for a collider that is switched on, since others have no shape; as current as the last
// Refresh.
const Shape& ColliderTree::ShapeOf(const Collider& collider) { return *collider.shape; }

void ColliderTree::Add(Collider& collider) {
  collider.life = ++lives;
  collider.place = all.size();
  all.push_back(&collider);
  // The real box is not known yet, so the leaf starts as a point at the origin. The call of
  // Changed below makes the next Refresh put it right.
  collider.leaf = tree->colliders.insert(btDbvtVolume::FromCR({0, 0, 0}, 0), &collider);
  Changed(collider);
}

void ColliderTree::Remove(Collider& collider) {
  if (!collider.leaf) return;
  // Clearing the leaf makes a second Remove return early and later calls of ShapeChanged do
  // nothing.
  tree->colliders.remove(static_cast<btDbvtNode*>(std::exchange(collider.leaf, nullptr)));
  // The last collider fills the gap, so removal shifts nothing: taking place 1 from A, B, C, D
  // leaves A, D, C, with D's place now 1. The order of the list is therefore not kept.
  all.back()->place = collider.place;
  all[collider.place] = all.back();
  all.pop_back();
  // A collider left in the queue would be refreshed after its shape is gone.
  if (std::exchange(collider.hasChanged, false)) std::erase(changed, &collider);
}

// The flag keeps a collider from being queued twice, however often it changes between two
// refreshes.
void ColliderTree::Changed(Collider& collider) {
  if (!std::exchange(collider.hasChanged, true)) changed.push_back(&collider);
}

void ColliderTree::Refresh() {
  for (Collider* collider : changed) {
    Shape& shape = *collider->shape;
    // MakeShape can throw, for instance for a mesh with wrong corner numbers, so each collider's
    // call is guarded by itself.
    Guarded([&] { collider->MakeShape(shape); });
    // A little room around it spares the tree the small moves.
    constexpr float room = 0.1f;
    btDbvtVolume box = btDbvtVolume::FromMM(ToBullet(shape.min), ToBullet(shape.max));
    // The leaf moves only when the new box leaves the stored one. A box from 0 to 1 is stored as
    // -0.1 to 1.1, so a shift of 0.05 leaves the tree alone.
    tree->colliders.update(static_cast<btDbvtNode*>(collider->leaf), box, room);
    collider->hasChanged = false;
  }
  changed.clear();
}

std::span<Collider* const> ColliderTree::Along(vec3 min, vec3 max, vec3 motion) {
  found.clear();
  Collector collector(found);
  const btDbvtNode* root = tree->colliders.m_root;
  // Without motion there is no direction to divide by, so this is a plain overlap test.
  if (motion == vec3(0)) {
    tree->colliders.collideTV(root, btDbvtVolume::FromMM(ToBullet(min), ToBullet(max)), collector);
    return found;
  }
  const float length = glm::length(motion);
  btVector3 inverse;
  unsigned signs[3];
  for (int axis = 0; axis < 3; ++axis) {
    // One over the unit direction. A motion of (0, 0, -2) has length 2 and gives z the inverse -1
    // and the sign 1; the still axes get Bullet's large number instead of a division by zero.
    inverse[axis] = motion[axis] == 0 ? BT_LARGE_FLOAT : length / motion[axis];
    signs[axis] = inverse[axis] < 0;
  }
  const vec3 centre = (min + max) * 0.5f;
  // The moving box is treated as a ray from its centre, with the tree's boxes grown by its half
  // size: a box from 0 to 2 has centre 1 and passes -1 and 1.
  tree->colliders.rayTestInternal(root, ToBullet(centre), ToBullet(centre + motion), inverse, signs, length, ToBullet(min - centre),
                                  ToBullet(max - centre), tree->stack, collector);
  return found;
}

}  // namespace Engine
