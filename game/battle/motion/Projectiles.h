#pragma once
// The short-lived things that hit.
#include "game/battle/actors/Fwd.h"
#include "game/foundation/objects/PoolableEffect.h"

namespace Radez::QV::Battle {

// A pivot whose first child is the volume of a blow.
class PoolableCollider : public ObjectPooling::Poolable<PoolableCollider> {
  FIELDS(PoolableCollider)
};

// Makes distances of a direction and a speed, for a mover that is no actor's.
class ProjectileLocomotion : public Engine::Component {
  FIELDS(ProjectileLocomotion)

public:
  void Setup(std::shared_ptr<const TimeManagements::TimeScale> value);  // at rest, whatever its last flight left
  // After whoever paces it, and before its mover: no frame is lost between the three.
  void OnLateFrame() override;
  int LateFrameOrder() const override { return Engine::LateOrder::Movers - 1; }

  void Move(vec3 direction) { totalRequestedDirection += direction; }
  float Speed() const { return speed; }
  void SetSpeed(float value) { speed = value; }
  const std::shared_ptr<const TimeManagements::TimeScale>& TimeScale() const { return timeScale; }

private:
  Ref<CharacterLocomotion> characterLocomotion;
  std::shared_ptr<const TimeManagements::TimeScale> timeScale;
  vec3 totalRequestedDirection{0};
  float speed = 0;
};

// An arrow, a bullet, a ball of fire. Its template needs only the looks: the parts that make it fly are added where they lack.
class PoolableProjectile : public ObjectPooling::Poolable<PoolableProjectile> {
  FIELDS(PoolableProjectile)

public:
  const Ref<Battle::CharacterLocomotion>& CharacterLocomotion() const { return characterLocomotion; }
  const Ref<Battle::CharacterLocomotionPhysics>& CharacterLocomotionPhysics() const { return characterLocomotionPhysics; }
  const Ref<Battle::ProjectileLocomotion>& ProjectileLocomotion() const { return projectileLocomotion; }

  void ObserveTimeScale(std::shared_ptr<const TimeManagements::TimeScale> timeScale) { simulator->ObserveTimeScale(std::move(timeScale)); }
  Observable<Unit> CompleteParticleAsObservable() const { return simulator->CompleteParticleAsObservable(); }
  void SetParticleLoop(bool isLooping) { simulator->SetParticleLoop(isLooping); }

protected:
  void AwakeByObjectPool() override;
  void OnDisableByObjectPool() override { simulator->Clear(); }

private:
  Ref<Battle::CharacterLocomotion> characterLocomotion;
  Ref<Battle::CharacterLocomotionPhysics> characterLocomotionPhysics;
  Ref<Battle::ProjectileLocomotion> projectileLocomotion;
  std::optional<ObjectPooling::PoolableParticleSimulator> simulator;
};

}  // namespace Radez::QV::Battle
