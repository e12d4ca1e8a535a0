/*
 * Receives a clip's events and runs the behaviour that each carries, and tells those behaviours
 * where on the model to spawn things.
 */
#include "game/battle/animation/AnimationEventBridge.h"

#include "engine/core/Methods.h"
#include "engine/data/Log.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/animation/CharacterAnimation.h"
#include "game/battle/models/CharacterSkeleton.h"

namespace Radez::QV::Animations {

REGISTER(AnimationEventBridge)
METHODS(AnimationEventBridge, AnimationEvent)

void AnimationEventBridge::AnimationEvent(const Ref<Engine::Object>& behaviour) {
  const auto event = behaviour.As<Behaviours::AnimationEventBehaviour>();
  if (!event) return Engine::Log::Warn("A clip of {0} has an event without a behaviour", Name());
  // A figure that is only shown, or sits on the bench, does nothing to the world.
  const Ref<Engine::Animator> acting = Actor() ? Actor()->CharacterAnimation()->CachedAnimator() : nullptr;
  // Only the model whose animator the actor is using may act, so an event from another of his
  // models, or from one without an actor, is dropped.
  if (acting && acting->Host() == Host()) event->Execute(*this);
}

Ref<Battle::CharacterSkeleton> AnimationEventBridge::Skeleton() {
  // Searched for on first use, inactive children included, and then kept; a failed search is tried
  // again at the next call.
  if (!skeleton) skeleton = GetComponentInChildren<Battle::CharacterSkeleton>(Engine::IncludeInactive);
  return skeleton;
}

Ref<Engine::Transform> AnimationEventBridge::GetSpawnPoint(Behaviours::SpawnPoint spawnPoint, std::int32_t locatorId) {
  // The call to Skeleton also fills the field that the next line reads. A missing bone falls
  // through to the root.
  if (spawnPoint == Behaviours::SpawnPoint::Locator && Skeleton())
    if (const Ref<Engine::Transform> bone = skeleton->GetBoneTransform(locatorId)) return bone;
  if (spawnPoint == Behaviours::SpawnPoint::Target)
    if (const Ref<Targeting::ITargetable> target = Actor()->CurrentTarget()) return target->Transform();
  return Transform();
}

}  // namespace Radez::QV::Animations
