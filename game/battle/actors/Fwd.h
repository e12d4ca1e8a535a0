#pragma once
// The types of the battle's actors by name: those of this folder, and of their states, motion and animation.
#include <cstdint>

namespace Radez::QV {
class Actor;
class CharacterAnimation;
enum class AnimationName : std::uint8_t;
}  // namespace Radez::QV

namespace Radez::QV::ActorControllers {
class ActiveSkillAnimationPackage;
class ActorSynchronizer;
class HitReceiver;
struct ChangeAnimation;
struct Hit;
struct HitActual;
struct HitHistory;
struct HitResult;
}  // namespace Radez::QV::ActorControllers

namespace Radez::QV::ActorControllers::State {
class ActorState;
class ActorStateMachine;
class ActorStateTransition;
enum class TransitionEventType : std::int32_t;
}  // namespace Radez::QV::ActorControllers::State

namespace Radez::QV::Animations {
class AnimationEventBridge;
}

namespace Radez::QV::Battle {
class ActorBuilder;
class ActorLocomotion;
class CharacterLocomotion;
class CharacterLocomotionPhysics;
class PoolableCollider;
class PoolableProjectile;
class ProjectileLocomotion;
struct CheckLayerAdjusters;
}  // namespace Radez::QV::Battle
