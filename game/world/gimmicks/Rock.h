#pragma once
#include "engine/physics/Physics.h"
#include "game/world/gimmicks/GimmickBehavior.h"

namespace Radez::QV::Maps::Gimmicks {

// Makes the collider beside it fall, slide and stop. It never turns, and no time scale slows it. Every player moves his own copy.
class GimmickRigidbody : public Engine::Component {
public:
  FIELDS(GimmickRigidbody, (vec3, Velocity), (float, Mass, 1), (float, Friction, 1))  // the speed that the ground takes from it in a second

  bool IsGrounded() const { return isGrounded; }
  void AddForce(vec3 force) { Velocity += force / std::max(Mass, 1.0f); }
  void AddVelocity(vec3 velocity) { Velocity += velocity; }
  void AddTransition(vec3 velocity) { transition += velocity; }  // for the next step only

  void OnStarted() override;
  void OnFrame() override;

private:
  struct GroundProbe {
    vec3 Origin;
    float Length;  // to its bottom
  };
  GroundProbe Probe() const;
  void Fall(float seconds);
  void Rub(float seconds);
  void Move(float seconds);
  vec3 Deflect(vec3 motion, std::span<const Engine::Hit> met);
  bool IsBlocked(vec3 motion);

  Ref<Engine::Collider> collider;
  std::array<Engine::Hit, 10> hits;
  vec3 transition{};
  bool isGrounded = false;
};

// Conveyors carry it. Beside it stand a collider, a Body and a GimmickRigidbody.
class GimmickBehaviorRock : public GimmickBehavior {
  FIELDS(GimmickBehaviorRock, (vec3, force), (bool, applyForce))  // one push, in its first frame

public:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;

private:
  Ref<GimmickRigidbody> body;
  std::map<std::int32_t, vec3> conveyorVelocities;  // since the last frame, by the conveyor's id
  SubscriptionSlot listening;
};

}  // namespace Radez::QV::Maps::Gimmicks
