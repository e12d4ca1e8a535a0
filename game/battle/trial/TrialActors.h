#pragma once
// The test scene "Arena": ./play --scene Arena
//
// A finger that drags leads the hero, a tap strikes. Blows send boxes flying and foes to the ground.
#include "engine/animation/Animator.h"
#include "engine/maths/Colour.h"
#include "engine/navigation/NavAgent.h"
#include "engine/physics/Collider.h"

namespace Radez::QV::Battle::Trial {

using namespace Engine;

// Walks on what is solid, slides along walls, and falls.
class Walker : public Component {
  FIELDS(Walker, (float, speed, 4), (Colour, clothes, Colour::White), (Colour, hair, Colour::Black))

public:
  void OnCreated() override;
  void Step();              // of a foot
  void Strike();            // the blow of an attack
  void Throw(float speed);  // upwards, by a spring
  bool IsFree() const;      // not striking, and on its feet

protected:
  // Moves as far as the way is free, for one frame.
  void Walk(vec3 velocity);
  float Speed() const { return speed; }
  Ref<Animator> animator;

private:
  void Fall();
  float falling = 0;
};

class TrialHero : public Walker {
public:
  void OnFrame() override;

private:
  vec2 pressed{0};
  double pressedAt = 0;
  bool isLed = false;
};

class TrialFoe : public Walker {
public:
  void OnStarted() override;
  void OnFrame() override;
  void OnTriggerEnter(Collider& other) override;

private:
  Ref<NavAgent> agent;
};

// Flies when it is struck, and comes to rest.
class TrialBox : public Component {
public:
  void OnFrame() override;
  void OnTriggerEnter(Collider& other) override;
  bool IsFlying() const { return velocity != vec3(0); }

private:
  vec3 velocity{0}, spin{0};
};

class TrialSpring : public Component {
  FIELDS(TrialSpring, (float, force, 8))

public:
  void OnTriggerEnter(Collider& other) override;
};

// Stands behind the hero, and bakes the ground when the scene begins.
class TrialCamera : public Component {
public:
  void OnStarted() override;
  void OnDestroyed() override;
  void OnLateFrame() override;
  int LateFrameOrder() const override { return LateOrder::Cameras; }
};

}  // namespace Radez::QV::Battle::Trial
