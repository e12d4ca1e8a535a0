/*
 * Gathers the directions asked for during a frame into one step for the projectile's mover, and
 * fits a pooled projectile with the components it flies by. Setup has to hand over a time scale
 * first, since OnLateFrame moves nothing without one.
 */
#include "game/battle/motion/Projectiles.h"

#include "engine/maths/Vectors.h"
#include "engine/physics/Body.h"
#include "game/battle/motion/CharacterLocomotion.h"
#include "game/foundation/time/FrameRate.h"

namespace Radez::QV::Battle {

REGISTER(PoolableCollider)
REGISTER(PoolableProjectile)
REGISTER(ProjectileLocomotion)

void ProjectileLocomotion::Setup(std::shared_ptr<const TimeManagements::TimeScale> value) {
  timeScale = std::move(value);
  speed = 0;
  totalRequestedDirection = vec3(0);
  if (!characterLocomotion) characterLocomotion = GetComponent<CharacterLocomotion>();
  characterLocomotion->ResetForce();
  characterLocomotion->ResetMotion();
}

void ProjectileLocomotion::OnLateFrame() {
  if (!timeScale || !characterLocomotion->Enabled()) return;
  // Taking the sum also empties it for the next frame. Two requests of (1, 0, 0) add up to length
  // 2 and are cut to 1, while a sum of length 0.5 stays and gives half speed.
  const vec3 direction = Engine::ClampLength(std::exchange(totalRequestedDirection, vec3(0)), 1);
  characterLocomotion->Move(direction * speed * TimeManagements::DeltaTime::Unscaled() * timeScale->Value());
}

void PoolableProjectile::AwakeByObjectPool() {
  using ExtensionMethods::RequireComponent;
  RequireComponent<Engine::Body>(Host())->SetUseGravity(false);
  characterLocomotion = RequireComponent<Battle::CharacterLocomotion>(Host());
  characterLocomotionPhysics = RequireComponent<Battle::CharacterLocomotionPhysics>(Host());
  projectileLocomotion = RequireComponent<Battle::ProjectileLocomotion>(Host());
  // The simulator is empty until here, and the methods that pass calls on to it do not check.
  simulator.emplace(Host());
}

}  // namespace Radez::QV::Battle
