/*
 * Compares the touches of this step with those of the step before and tells both objects what
 * began, goes on or ended. Step refreshes the collider tree, lets the colliders that have a body
 * search for neighbours, sorts what they found and has Compare turn it into reports. Receivers are
 * called only after that, so they cannot disturb the search. Both lists must be sorted for the
 * lookups.
 */
#include "engine/physics/TouchReports.h"

#include "engine/core/Clock.h"
#include "engine/core/ErrorHook.h"
#include "engine/core/SceneObjectStreams.h"
#include "engine/core/Single.h"
#include "engine/physics/Body.h"
#include "engine/physics/ColliderTree.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Shape.h"

namespace Engine {
namespace {

const FrameLoop::Hook stepHook(Phase::Physics, [] {
  if (Clock::FrameScale() > 0) Single<TouchReports>().Step();
});

// Solid colliders that come as near as this have met.
constexpr float contactDistance = 0.02f;

bool HearsOfContacts(const SceneObject& object) {
  bool hears = false;
  object.ForEachComponent([&](const Component& component) { hears |= component.Class().HasCollisionEnter; });
  return hears;
}

}  // namespace

void TouchReports::Step() {
  std::swap(before, now);
  now.clear();
  ColliderTree& tree = ColliderTree::Get();
  tree.Refresh();
  for (Collider* collider : tree.All())
    if (const SceneObject* body = Body::ObjectOf(*collider->Host()); body && collider->CanBeMet()) FindTouchesOf(*collider, *body);
  std::sort(now.begin(), now.end());
  Compare();
  for (std::size_t i = 0; i < reports.size(); ++i) {
    const auto [kind, touch] = reports[i];
    // A receiver that went to its pool meanwhile hears no more; what it touched still hears of it.
    if (touch.first.CanHear() && touch.second.IsSame()) Tell(*touch.first.collider->Host(), kind, *touch.second.collider, touch.normal);
    // Asked again here, because the receivers of the first side may have switched off either
    // collider. Each side hears a normal that leads towards itself.
    if (touch.second.CanHear() && touch.first.IsSame()) Tell(*touch.second.collider->Host(), kind, *touch.first.collider, -touch.normal);
  }
  reports.clear();
}

void TouchReports::FindTouchesOf(Collider& moving, const SceneObject& body) {
  const SceneObject& host = *moving.Host();
  const Shape& shape = *moving.shape;
  for (Collider* other : ColliderTree::Get().Along(shape.min - contactDistance, shape.max + contactDistance, vec3(0))) {
    const SceneObject& otherHost = *other->Host();
    if (other == &moving || Physics::IsIgnored(host.Layer(), otherHost.Layer()) || !other->CanBeMet()) continue;
    // Two moving colliders come up twice, once from each side: with ids 7 and 9 only the search
    // from 7 goes on. Colliders of one body do not touch each other.
    const SceneObject* otherBody = Body::ObjectOf(otherHost);
    // Of two that move, the older one finds the pair.
    if (otherBody == &body || (otherBody && other->InstanceId() < moving.InstanceId())) continue;
    const bool isSolid = !moving.IsTrigger() && !other->IsTrigger();
    if (isSolid && !HearsOfContacts(host) && !HearsOfContacts(otherHost)) continue;
    // Solids count when nearer than 0.02, while a trigger must be entered by more than
    // TouchingDepth.
    const std::optional<Gap> gap = Nearness(shape, *other->shape, isSolid ? contactDistance : -TouchingDepth);
    if (!gap) continue;
    // The lower id comes first whichever side found the pair, so the pair compares equal in the
    // next step. The normal is reversed along with the order.
    if (moving.InstanceId() < other->InstanceId())
      now.push_back({moving, *other, isSolid, gap->normal});
    else
      now.push_back({*other, moving, isSolid, -gap->normal});
  }
}

// A trigger pair gets Enter in its first step, Stay in the following ones and Exit once it is
// gone; a solid pair gets one Contact when it is new. The normal is no part of the comparison, so
// a change in it does not make a pair new.
void TouchReports::Compare() {
  for (const Touch& touch : before)
    if (!touch.isSolid && !std::binary_search(now.begin(), now.end(), touch) && touch.first.CanHear() && touch.second.CanHear())
      reports.push_back({Kind::Exit, touch});
  for (const Touch& touch : now) {
    const bool isNew = !std::binary_search(before.begin(), before.end(), touch);
    if (isNew || !touch.isSolid) reports.push_back({touch.isSolid ? Kind::Contact : isNew ? Kind::Enter : Kind::Stay, touch});
  }
  const auto order = [](const Report& report) { return std::pair(report.kind, report.touch.Order()); };
  std::sort(reports.begin(), reports.end(), [&](const Report& a, const Report& b) { return order(a) < order(b); });
}

void TouchReports::Tell(SceneObject& object, Kind kind, Collider& other, vec3 normal) {
  // Asked anew before each component, as the one before may have switched off the object or made
  // the other collider leave.
  const auto goesOn = [&] { return object.ActiveInHierarchy() && !object.IsLeaving() && !other.IsLeaving() && !other.Host()->IsLeaving(); };
  object.ForEachComponent([&](Component& component) {
    if (!goesOn() || component.IsLeaving()) return;
    Guarded([&] {
      switch (kind) {
        case Kind::Contact: return component.OnCollisionEnter(other, normal);
        case Kind::Exit: return component.OnTriggerExit(other);
        case Kind::Enter: return component.OnTriggerEnter(other);
        case Kind::Stay: return component.OnTriggerStay(other);
      }
    });
  });
  if (kind == Kind::Contact || !goesOn() || !object.streams || !object.streams->touches) return;
  auto& touches = *object.streams->touches;
  (kind == Kind::Exit ? touches.exit : kind == Kind::Enter ? touches.enter : touches.stay).OnNext(Ref<Collider>(&other));
}

}  // namespace Engine
