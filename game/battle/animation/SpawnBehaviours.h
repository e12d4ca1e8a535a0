#pragma once
// The moments of a clip that put something into the world: what hits, and what shows it. All of it is rented from the pools.
#include "engine/maths/Ease.h"
#include "game/battle/animation/AnimationEventBehaviour.h"

namespace Radez::QV::Animations::Behaviours {

// How a collider or an effect swings: its root is a pivot that turns, and carries its first child along.
struct SwingParameter {
  FIELDS(SwingParameter, (Behaviours::SpawnPoint, SpawnPoint), (std::string, Locator), (Engine::Ease, Easing, Engine::Ease::Linear),
         (bool, HasUnstoppable),  // outlasts a change of animation
         (bool, IsSyncPosition),  // the pivot goes with the actor
         (bool, IsSyncRotation),  // and turns with it
         (bool, IsTraversal),     // a sweep about the upright axis; else a chop
         (bool, IsClockwise))     // else the end angle counts negative
};

struct ColliderParameter : SwingParameter {
  FIELDS(ColliderParameter, (Ref<SceneObject>, Collider),  // none: the built-in box of size 1
         (std::int32_t, HitOrder, 1))                      // which hit of the action it deals
};

struct ColliderTransformableParameter {
  FIELDS(ColliderTransformableParameter, (vec3, Offset), (float, Rotation), (vec3, Scale, 1, 1, 1))
};

// The volume of one blow. Nothing comes of it outside an attack.
class SpawnCollider : public AnimationEventBehaviour {
public:
  static constexpr std::string_view BoxTemplate = "Battle/HitBox", SphereTemplate = "Battle/HitSphere";  // built in, both 1 across

  FIELDS(SpawnCollider, (ColliderParameter, Parameter), (ColliderTransformableParameter, From), (ColliderTransformableParameter, To),
         (float, Duration))
  void Execute(AnimationEventBridge& bridge) const override;
};

class SpawnPooledEffect : public AnimationEventBehaviour {
public:
  struct EffectParameter : SwingParameter {
    FIELDS(EffectParameter, (bool, SetParent),  // rides on its spawn point instead of swinging
           (Ref<SceneObject>, Effect), (vec3, EffectSize, 1, 1, 1))
  };
  struct TransformableParameter {
    FIELDS(TransformableParameter, (vec3, Offset), (float, Rotation))
  };
  FIELDS(SpawnPooledEffect, (EffectParameter, Parameter), (TransformableParameter, From), (TransformableParameter, To), (float, Duration))
  void Execute(AnimationEventBridge& bridge) const override;
};

struct ProjectileParameter {
  FIELDS(ProjectileParameter, (Behaviours::SpawnPoint, SpawnPoint), (std::string, Locator), (vec3, Offset),
         (Engine::Ease, Easing, Engine::Ease::Linear), (float, XRotation), (float, YRotation),
         (vec3, ColliderScale, 1, 1, 1),              // in the world, whatever the effect's size
         (float, Range), (Ref<SceneObject>, Effect),  // any template: it is given what a projectile needs. None flies unseen
         (vec3, EffectSize, 1, 1, 1), (std::int32_t, HitOrder, 1), (bool, IsPenetratable, true))
};

// A shot: aimed once, up or down to the middle of the target, and then straight on for `Range` in `Duration`.
class SpawnProjectile : public AnimationEventBehaviour {
public:
  static constexpr std::string_view BareTemplate = "Battle/Projectile", DetectorTemplate = "Battle/ObstacleHitDetector";

  FIELDS(SpawnProjectile, (ProjectileParameter, Parameter), (float, Duration))
  void Execute(AnimationEventBridge& bridge) const override;
};

}  // namespace Radez::QV::Animations::Behaviours
