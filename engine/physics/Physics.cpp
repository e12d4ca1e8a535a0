/*
 * Answers ray and shape queries in two stages: the collider tree names candidates by their boxes,
 * then each one that passes the layer, trigger and activity tests is met exactly. Each public
 * query packs its arguments into a Cast and asks it for the nearest hit or for a sorted list.
 * Shape casts share one Shape, so a query has to finish before the next is set up. The file also
 * keeps the table of layers that ignore one another, which the queries here do not consult.
 */
#include "engine/physics/Physics.h"

#include "engine/core/Single.h"
#include "engine/physics/Body.h"
#include "engine/physics/ColliderTree.h"
#include "engine/physics/Shape.h"
#include "engine/physics/TouchReports.h"

namespace Engine {
namespace {

// Far enough for every map; an infinite way has no end to reckon with.
constexpr float farthest = 1e5f;

// One question: a ray, or a shape that is moved.
struct Cast {
  Way way;
  std::uint32_t mask;
  Triggers triggers;
  // Used only while moving is null; that pointer decides which of the two kinds of question this
  // is.
  vec3 origin{};                  // of a ray
  const Shape* moving = nullptr;  // of the others

  // Calls the action once for each collider that is met, in the tree's order. The action must not
  // start another query, which would overwrite the list being walked. withInside asks for shapes
  // that a moved shape begins in, and does not matter to rays.
  template <class Action>
  void ForEachHit(bool withInside, Action action) const {
    // Written with negations so that NaN is turned away too, along with a zero direction and a
    // reach of zero or less.
    if (!(glm::dot(way.direction, way.direction) > 0) || !(way.reach > 0)) return;
    ColliderTree& tree = ColliderTree::Get();
    tree.Refresh();
    // A ray counts as a box without size. The last argument is the whole motion, not its end
    // point.
    for (Collider* collider : tree.Along(moving ? moving->min : origin, moving ? moving->max : origin, way.At(way.reach))) {
      // The layer's bit is shifted down to the lowest place: for layer 3, a mask of 8 gives 1.
      // CanBeMet is still needed, as a collider in the tree may be on an inactive object or about
      // to leave.
      if (!(mask >> collider->Host()->Layer() & 1) || (collider->IsTrigger() && triggers == Triggers::Ignore) || !collider->CanBeMet())
        continue;
      const Shape& shape = ColliderTree::ShapeOf(*collider);
      const std::optional<Contact> contact = moving ? Meet(moving->AsSolid(), way, shape, withInside) : MeetRay(origin, way, shape);
      if (contact) action(Hit{contact->point, contact->normal, contact->distance, Ref<Collider>(collider), contact->triangle});
    }
  }

  // The same whatever the order in which the colliders are found.
  bool IsBefore(const Hit& a, const Hit& b) const {
    const auto rank = [this](const Hit& hit) {
      // At equal distance the surface met more squarely comes first: a normal straight against the
      // direction gives -1, a slanted one perhaps -0.5. The instance number settles what is still
      // equal.
      return std::tuple(hit.Distance, glm::dot(hit.Normal, way.direction), hit.Collider.InstanceId());
    };
    return rank(a) < rank(b);
  }

  bool Nearest(Hit& hit) const {
    // Cleared first, so a miss leaves no collider from an earlier query behind.
    hit = {};
    ForEachHit(false, [&](const Hit& found) {
      if (!hit.Collider || IsBefore(found, hit)) hit = found;
    });
    return static_cast<bool>(hit.Collider);
  }

  // Sorts each hit into place as it comes and keeps only the first ones that fit, so the result
  // does not depend on which collider was found first.
  int All(std::span<Hit> hits) const {
    std::size_t count = 0;
    ForEachHit(true, [&](const Hit& found) {
      std::size_t place = count;
      while (place > 0 && IsBefore(found, hits[place - 1])) --place;
      // Full, and behind all that are kept; this also covers an empty span.
      if (place == hits.size()) return;
      count = std::min(count + 1, hits.size());
      // Makes room at the place. With distances 1 and 3 in a span of three, a new 2 moves the 3 to
      // the last slot; in a span of two nothing moves and the 2 overwrites the 3.
      std::move_backward(hits.begin() + place, hits.begin() + count - 1, hits.begin() + count);
      hits[place] = found;
    });
    return static_cast<int>(count);
  }
};

// The reach is capped because infinity times a zero component of the direction would be NaN.
Cast CastRay(vec3 origin, vec3 direction, float reach, std::uint32_t mask, Triggers triggers) {
  return {.way = {direction, std::min(reach, farthest)}, .mask = mask, .triggers = triggers, .origin = origin};
}

// Keeps only a pointer to the shape, which therefore has to outlive the query.
Cast CastShape(const Shape& shape, vec3 direction, float reach, std::uint32_t mask, Triggers triggers) {
  return {.way = {direction, std::min(reach, farthest)}, .mask = mask, .triggers = triggers, .moving = &shape};
}

// The shape that is being cast. There is one, so that a query allocates nothing.
struct CastedShape {
  Shape shape;
};
// Returns the shared shape; the next call of Capsule or Box overwrites it.
const Shape& Capsule(vec3 end1, vec3 end2, float radius) {
  Shape& shape = Single<CastedShape>().shape;
  shape.MakeCapsule(end1, end2, radius);
  return shape;
}
const Shape& Box(vec3 centre, vec3 halfSize, quat rotation) {
  Shape& shape = Single<CastedShape>().shape;
  shape.MakeBox(centre, halfSize, rotation, BlockingDepth);
  return shape;
}

// One row per layer, with a bit for each layer it ignores. At first every row has bit 30, and row
// 30 has all bits, so the table reads the same from both sides.
struct LayerTable {
  std::array<std::uint32_t, 32> ignored;
  LayerTable() {
    constexpr std::size_t queriesOnly = 30;
    ignored.fill(1u << queriesOnly);
    ignored[queriesOnly] = ~0u;
  }
};

}  // namespace

// Only for a hit that has a collider. A collider on a child of a body yields the body, so several
// colliders can have one owner.
Ref<Transform> Hit::Owner() const {
  const SceneObject* object = Collider->Host();
  const SceneObject* body = Body::ObjectOf(*object);
  return (body ? body : object)->Transform();
}

bool Physics::Raycast(vec3 origin, vec3 direction, float reach, std::uint32_t mask, Hit& hit, Triggers triggers) {
  return CastRay(origin, direction, reach, mask, triggers).Nearest(hit);
}
bool Physics::SphereCast(vec3 centre, float radius, vec3 direction, float reach, std::uint32_t mask, Hit& hit, Triggers triggers) {
  return CastShape(Capsule(centre, centre, radius), direction, reach, mask, triggers).Nearest(hit);
}
bool Physics::CapsuleCast(vec3 end1, vec3 end2, float radius, vec3 direction, float reach, std::uint32_t mask, Hit& hit,
                          Triggers triggers) {
  return CastShape(Capsule(end1, end2, radius), direction, reach, mask, triggers).Nearest(hit);
}
bool Physics::BoxCast(vec3 centre, vec3 halfSize, quat rotation, vec3 direction, float reach, std::uint32_t mask, Hit& hit,
                      Triggers triggers) {
  return CastShape(Box(centre, halfSize, rotation), direction, reach, mask, triggers).Nearest(hit);
}

int Physics::RaycastAll(vec3 origin, vec3 direction, float reach, std::uint32_t mask, std::span<Hit> hits, Triggers triggers) {
  return CastRay(origin, direction, reach, mask, triggers).All(hits);
}
int Physics::SphereCastAll(vec3 centre, float radius, vec3 direction, float reach, std::uint32_t mask, std::span<Hit> hits,
                           Triggers triggers) {
  return CastShape(Capsule(centre, centre, radius), direction, reach, mask, triggers).All(hits);
}
int Physics::CapsuleCastAll(vec3 end1, vec3 end2, float radius, vec3 direction, float reach, std::uint32_t mask, std::span<Hit> hits,
                            Triggers triggers) {
  return CastShape(Capsule(end1, end2, radius), direction, reach, mask, triggers).All(hits);
}
int Physics::BoxCastAll(vec3 centre, vec3 halfSize, quat rotation, vec3 direction, float reach, std::uint32_t mask, std::span<Hit> hits,
                        Triggers triggers) {
  return CastShape(Box(centre, halfSize, rotation), direction, reach, mask, triggers).All(hits);
}

// Looks only as far as the second point. When both points are the same the reach is 0 and nothing
// blocks.
bool Physics::IsBlocked(vec3 from, vec3 to, std::uint32_t mask, Triggers triggers) {
  Hit hit;
  return Raycast(from, Normalized(to - from), glm::distance(from, to), mask, hit, triggers);
}

bool Collider::Raycast(vec3 origin, vec3 direction, float reach, Hit& hit) const {
  hit = {};
  // Brings the stored shape up to date, as this query goes straight to it without searching the
  // tree.
  ColliderTree::Get().Refresh();
  // The leaf is tested because a collider that is switched off has no shape to read.
  if (!leaf || !CanBeMet() || direction == vec3(0)) return false;
  const std::optional<Contact> contact = MeetRay(origin, {direction, std::min(reach, farthest)}, *shape);
  if (contact) hit = {contact->point, contact->normal, contact->distance, const_cast<Collider*>(this), contact->triangle};
  return contact.has_value();
}

// Writes both directions, so that IsIgnored needs to read only one: ignoring 3 and 5 sets bit 5 in
// row 3 and bit 3 in row 5, and passing false clears both.
void Physics::IgnoreLayers(int a, int b, bool ignored) {
  auto& table = Single<LayerTable>().ignored;
  const auto set = [&](int layer, int other) {
    // A row outside 0 to 31 throws std::out_of_range; a negative number becomes a huge index and
    // throws as well.
    std::uint32_t& others = table.at(static_cast<std::size_t>(layer));
    others = ignored ? others | 1u << other : others & ~(1u << other);
  };
  set(a, b);
  set(b, a);
}

bool Physics::IsIgnored(int a, int b) { return Single<LayerTable>().ignored.at(static_cast<std::size_t>(a)) >> b & 1; }

// An empty reference is passed over. The layer table is not asked here.
void Physics::DeliverTriggerEnter(Ref<SceneObject> object, Engine::Collider& other) {
  if (object) TouchReports::Tell(*object, TouchReports::Kind::Enter, other);
}

}  // namespace Engine
