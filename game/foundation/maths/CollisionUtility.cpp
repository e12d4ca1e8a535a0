/*
 * Finds where a line crosses an axis-aligned box, and sweeps a collider's shape through the
 * physics world. For the sweeps, VolumeOf first reduces the collider to a ball, capsule or box
 * placed by the given transform, and the form then picks the matching physics cast. Triggers are
 * ignored in all of these casts.
 */
#include "game/foundation/maths/CollisionUtility.h"

#include "engine/physics/Physics.h"
#include "engine/render/Mesh.h"

namespace Radez::QV {

using Engine::Physics;
using Engine::Ref;
using Engine::Triggers;
using Engine::vec3;

namespace {

enum class Form { None, Ball, Capsule, Box };
// The form tells which fields count: a ball uses radius, a capsule radius and both ends, a box
// halfSize. The centre is set for each form but None.
struct Volume {
  Form form = Form::None;
  vec3 centre{0};
  float radius = 0;
  vec3 end1{0}, end2{0};
  vec3 halfSize{0};
};

// The ends are the centres of the round caps, so they lie half the height less the radius from the
// middle: height 2 and radius 0.5 give 0.5 each way. At height 1 nothing is left between the caps,
// and the capsule becomes a ball.
Volume VolumeOf(const Engine::CapsuleCollider& capsule, const Engine::Transform& trans) {
  const float toEnd = capsule.Height() * 0.5f - capsule.Radius();
  if (toEnd <= 0) return {.form = Form::Ball, .centre = trans.PointToWorld(capsule.Centre()), .radius = capsule.Radius()};
  vec3 axis(0);
  axis[static_cast<int>(capsule.Axis())] = toEnd;
  const vec3 end1 = trans.PointToWorld(capsule.Centre() - axis), end2 = trans.PointToWorld(capsule.Centre() + axis);
  return {.form = Form::Capsule, .centre = (end1 + end2) * 0.5f, .radius = capsule.Radius(), .end1 = end1, .end2 = end2};
}

Volume VolumeOf(const Ref<Engine::Collider>& collider, const Engine::Transform& trans) {
  const auto box = [&](vec3 centre, vec3 size) -> Volume {
    return {.form = Form::Box, .centre = trans.PointToWorld(centre), .halfSize = size * 0.5f};
  };
  if (const auto block = collider.As<Engine::BoxCollider>()) return box(block->Centre(), block->Size());
  if (const auto ball = collider.As<Engine::SphereCollider>())
    return {.form = Form::Ball, .centre = trans.PointToWorld(ball->Centre()), .radius = ball->Radius()};
  if (const auto capsule = collider.As<Engine::CapsuleCollider>()) return VolumeOf(*capsule, trans);
  // A mesh is swept as the box of its bounds, not by its triangles. A mesh collider without a mesh
  // falls through to None.
  if (const auto solid = collider.As<Engine::MeshCollider>(); solid && solid->Mesh())
    return box(solid->Mesh()->Bounds().centre, solid->Mesh()->Bounds().Size());
  return {};
}

}  // namespace

// Cuts the line against the box's three pairs of faces and keeps the overlap. From (0,0,0) to
// (10,0,0) with a box of size 2 at (5,0,0), x gives the shares 0.4 and 0.6, so the points are
// (4,0,0) and (6,0,0). A line that starts inside yields only its exit, one that merely grazes an
// edge may yield the same point twice, and one of no length yields nothing.
std::vector<vec3> CollisionUtility::IntersectLineBox(vec3 lineBegin, vec3 lineEnd, vec3 boxCenter, vec3 boxSize) {
  const vec3 direction = lineEnd - lineBegin;
  const vec3 low = boxCenter - boxSize / 2.0f - lineBegin, high = boxCenter + boxSize / 2.0f - lineBegin;
  // The line is inside between these two, as shares of its length.
  float enter = std::numeric_limits<float>::lowest(), leave = std::numeric_limits<float>::max();
  for (int axis = 0; axis < 3; ++axis) {
    // Parallel to these faces there is nothing to divide by: the line either misses the box
    // altogether or this axis sets no limit.
    if (direction[axis] == 0) {
      if (low[axis] > 0 || high[axis] < 0) return {};
      continue;
    }
    const float a = low[axis] / direction[axis], b = high[axis] / direction[axis];
    // A negative direction swaps the near and far face, hence min and max.
    enter = std::max(enter, std::min(a, b));
    leave = std::min(leave, std::max(a, b));
    if (enter > leave || leave < 0) return {};
  }
  std::vector<vec3> intersections;
  for (const float share : {enter, leave})
    if (share >= 0 && share <= 1) intersections.push_back(lineBegin + direction * share);
  return intersections;
}

// Returns 0 and leaves volumnCenter as it was when the collider has no usable form. The transform
// is dereferenced at once, so it must be set.
int CollisionUtility::VolumnCastAll(const Ref<Engine::Collider>& collider, const Ref<Engine::Transform>& trans, std::span<Engine::Hit> hits,
                                    vec3& volumnCenter, vec3 volumnDirection, float maxDistance, std::uint32_t layerMask) {
  const Volume volume = VolumeOf(collider, *trans);
  if (volume.form != Form::None) volumnCenter = volume.centre;
  switch (volume.form) {
    case Form::None: return 0;
    case Form::Ball:
      return Physics::SphereCastAll(volume.centre, volume.radius, volumnDirection, maxDistance, layerMask, hits, Triggers::Ignore);
    case Form::Capsule:
      return Physics::CapsuleCastAll(volume.end1, volume.end2, volume.radius, volumnDirection, maxDistance, layerMask, hits,
                                     Triggers::Ignore);
    case Form::Box:
      return Physics::BoxCastAll(volume.centre, volume.halfSize, trans->Rotation(), volumnDirection, maxDistance, layerMask, hits,
                                 Triggers::Ignore);
  }
  return 0;
}

// Same choice of cast as VolumnCastAll, but for a single hit. With no usable form it returns false
// and touches neither hit nor volumnCenter.
bool CollisionUtility::VolumnCast(const Ref<Engine::Collider>& collider, const Ref<Engine::Transform>& trans, Engine::Hit& hit,
                                  vec3& volumnCenter, vec3 volumnDirection, float maxDistance, std::uint32_t layerMask) {
  const Volume volume = VolumeOf(collider, *trans);
  if (volume.form != Form::None) volumnCenter = volume.centre;
  switch (volume.form) {
    case Form::None: return false;
    case Form::Ball:
      return Physics::SphereCast(volume.centre, volume.radius, volumnDirection, maxDistance, layerMask, hit, Triggers::Ignore);
    case Form::Capsule:
      return Physics::CapsuleCast(volume.end1, volume.end2, volume.radius, volumnDirection, maxDistance, layerMask, hit, Triggers::Ignore);
    case Form::Box:
      return Physics::BoxCast(volume.centre, volume.halfSize, trans->Rotation(), volumnDirection, maxDistance, layerMask, hit,
                              Triggers::Ignore);
  }
  return false;
}

}  // namespace Radez::QV
