/*
 * Moves a collider by hand, frame by frame, and lets rocks be pushed and carried by it. Each frame
 * adds gravity and looks for ground, takes off friction, and then sweeps the collider along its
 * way and bends or shortens the motion at what it meets. The steps share Velocity, the grounded
 * flag and one buffer of hits, so their order matters. A rock only feeds the body: one push at the
 * beginning, and the speed of the conveyors that reported since its last frame.
 */
#include "game/world/gimmicks/Rock.h"

#include <bitset>

#include "engine/render/Mesh.h"
#include "game/foundation/events/Maps.h"
#include "game/foundation/maths/CollisionUtility.h"
#include "game/foundation/objects/Layers.h"
#include "game/foundation/objects/ObjectExtensions.h"
#include "game/foundation/time/FrameRate.h"

namespace Radez::QV::Maps::Gimmicks {

REGISTER(GimmickRigidbody)
REGISTER(GimmickBehaviorRock)

namespace {

// Fences are for those who walk.
constexpr std::uint32_t rockLayers =
    Layers::Mask(Layers::MapGround, Layers::MapCliff, Layers::MapBorder, Layers::Gimmick, Layers::GimmickWalkable);
constexpr float slidingDistance = 0.1f;  // along a surface this near it slides; before one that is farther it stops
constexpr float rockSkin = 0.005f;       // so near that the two are told of their touch

// At the edge of a mesh a sweep finds a slanted normal, where the triangle has the true one.
vec3 SurfaceNormal(const Engine::Hit& hit) {
  const auto mesh = hit.Collider.As<Engine::MeshCollider>();
  // A convex collider or a hit without a triangle has nothing better to offer than the sweep's own
  // normal.
  if (!mesh || mesh->IsConvex() || hit.Triangle < 0) return hit.Normal;
  std::array<vec3, 3> corners = mesh->Mesh()->Triangle(hit.Triangle);
  // The corners go to world space before the cross product, so the turn and scale of the mesh are
  // in the normal. Its side follows from the order of the corners.
  for (vec3& corner : corners) corner = mesh->Transform()->PointToWorld(corner);
  return Engine::Normalized(glm::cross(corners[1] - corners[0], corners[2] - corners[1]));
}

}  // namespace

void GimmickRigidbody::OnStarted() { collider = GetComponent<Engine::Collider>(); }

void GimmickRigidbody::OnFrame() {
  const float seconds = TimeManagements::DeltaTime::Unscaled();
  // Fall comes first because Rub needs its fresh answer about the ground, and Move needs the speed
  // that both leave.
  Fall(seconds);
  Rub(seconds);
  Move(seconds);
}

GimmickRigidbody::GroundProbe GimmickRigidbody::Probe() const {
  const Engine::Transform& place = *Transform();
  if (const auto box = collider.As<Engine::BoxCollider>()) return {place.PointToWorld(box->Centre()), box->Size().y * 0.5f};
  if (const auto ball = collider.As<Engine::SphereCollider>()) return {place.PointToWorld(ball->Centre()), ball->Radius()};
  if (const auto capsule = collider.As<Engine::CapsuleCollider>()) {
    // The probe starts in the middle of the lower ball. Height 2 and radius 0.5 put it 0.5 below
    // the centre, and the radius covers the other 0.5 to the bottom. A lying capsule starts from
    // its centre.
    const float toLowerBall = capsule->Axis() == Engine::CapsuleAxis::Y ? std::max(capsule->Height() * 0.5f - capsule->Radius(), 0.0f) : 0;
    return {place.PointToWorld(capsule->Centre() - Engine::Axis::Up * toLowerBall), capsule->Radius()};
  }
  if (collider) return {collider->Bounds().centre, collider->Bounds().extents.y};
  return {place.Position() + Engine::Axis::Up * 0.1f, 0.1f};
}

void GimmickRigidbody::Fall(float seconds) {
  Velocity += Engine::Physics::Gravity * seconds;
  const GroundProbe probe = Probe();
  // The ray reaches 0.1 beyond the bottom, so a body just above the ground still counts as
  // grounded. With a length of 0.5, ground at 0.45 lifts it by 0.05, ground at 0.55 only grounds
  // it, and at 0.65 it is in the air.
  const int count =
      Engine::Physics::RaycastAll(probe.Origin, -Engine::Axis::Up, probe.Length + 0.1f, rockLayers, hits, Engine::Triggers::Ignore);
  const auto end = hits.begin() + count;
  const auto ground = std::find_if(hits.begin(), end, [this](const Engine::Hit& hit) { return hit.Collider != collider; });
  isGrounded = ground != end;
  if (isGrounded && ground->Distance < probe.Length)
    ExtensionMethods::AddOffset(Transform(), Engine::Axis::Up * (probe.Length - ground->Distance));
}

void GimmickRigidbody::Rub(float seconds) {
  if (Friction <= 0 || !isGrounded) return;
  // Only the level part of the speed is rubbed off, and the clamp keeps friction from turning it
  // round. At friction 10 a frame of 0.02 s takes up to 0.2: a speed of 1 becomes 0.8, and 0.1
  // becomes 0.
  Velocity -= Engine::ClampLength(Engine::ProjectOnPlane(Velocity, Engine::Axis::Up), Friction * seconds);
}

void GimmickRigidbody::Move(float seconds) {
  // The transition is emptied as it is read, so a conveyor carries for one step and leaves nothing
  // in Velocity.
  const vec3 speed = Velocity + std::exchange(transition, vec3(0));
  vec3 motion = speed * seconds, origin;
  int count = 0;
  // Below a speed of 0.01 there is no sweep, which also keeps a zero vector from being normalized.
  if (collider && glm::dot(speed, speed) >= 0.0001f)
    count =
        CollisionUtility::VolumnCastAll(collider, Transform(), hits, origin, Engine::Normalized(speed), glm::length(motion), rockLayers);
  const auto end = std::remove_if(hits.begin(), hits.begin() + count, [this](const Engine::Hit& hit) { return hit.Collider == collider; });
  if (end != hits.begin()) {
    motion = Deflect(motion, {hits.begin(), end});
    if (IsBlocked(motion)) return;
  }
  Transform()->SetPosition(Transform()->Position() + motion);
}

// The nearest surface first. One that the motion does not run into gets a second look, after the others have turned it.
vec3 GimmickRigidbody::Deflect(vec3 motion, std::span<const Engine::Hit> met) {
  const vec3 swept = Engine::Normalized(motion);
  const auto deflect = [&](const Engine::Hit& hit) {
    const vec3 normal = SurfaceNormal(hit);
    const float into = -glm::dot(motion, normal);
    if (into <= 0) return false;
    // The distance was measured along the first sweep, so it is turned into a gap along the normal
    // with that direction, not with the motion as bent since.
    const float gap = std::max(-glm::dot(swept, normal) * hit.Distance - rockSkin, 0.0f);
    // Take a motion of (0.3, 0, 0.4) against a wall with normal (-1, 0, 0). Hit at 0.05, the gap
    // is 0.6 * 0.05 - 0.005 = 0.025, and it slides on with (0.025, 0, 0.4). Hit at 0.175, the gap
    // is 0.1, and the whole motion shrinks to a third.
    if (into > gap) motion = hit.Distance <= slidingDistance ? motion + normal * (into - gap) : motion * (gap / into);
    // Only speed into the surface is taken away. This is also what stops gravity from piling up on
    // the ground.
    Velocity -= normal * std::min(glm::dot(Velocity, normal), 0.0f);
    return true;
  };
  std::bitset<std::tuple_size_v<decltype(hits)>> isDone;
  for (int look = 0; look < 2; ++look)
    for (std::size_t i = 0; i < met.size(); ++i)
      if (!isDone[i]) isDone[i] = deflect(met[i]);
  return motion;
}

bool GimmickRigidbody::IsBlocked(vec3 motion) {
  Engine::Hit hit;
  vec3 origin;
  // A sweep passes through what it begins in: its own collider need not be switched off, which would end all its touches.
  return CollisionUtility::VolumnCast(collider, Transform(), hit, origin, Engine::Normalized(motion), glm::length(motion), rockLayers) &&
         hit.Collider != collider;
}

// --- Rocks ---

void GimmickBehaviorRock::OnCreated() {
  GimmickBehavior::OnCreated();
  body = ExtensionMethods::RequireComponent<GimmickRigidbody>(Host());
  body->Friction = 10;
}

void GimmickBehaviorRock::OnEnabled() {
  // Kept by id, so a conveyor that reports twice between two frames counts once, with its latest
  // speed, while different conveyors add up.
  Postman::GetObjectBroker(Host())
      ->Receive<Events::Maps::MapBeltConveyorStay>()
      .Subscribe([this](const auto& conveyor) { conveyorVelocities[conveyor.ID()] = conveyor.Velocity(); })
      .AddTo(listening);
}

void GimmickBehaviorRock::OnDisabled() { listening.Clear(); }

void GimmickBehaviorRock::OnFrame() {
  // The flag is cleared as it is read, so the push comes once. A force of 5 adds a speed of 5 at
  // mass 1 and 2.5 at mass 2.
  if (std::exchange(applyForce, false)) body->AddForce(force);
  for (const auto& [id, velocity] : conveyorVelocities) body->AddTransition(velocity);
  conveyorVelocities.clear();
}

}  // namespace Radez::QV::Maps::Gimmicks
