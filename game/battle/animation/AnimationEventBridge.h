#pragma once
#include "game/battle/animation/AnimationEventBehaviour.h"
#include "game/battle/models/Fwd.h"
#include "game/battle/status/ActorController.h"

namespace Radez::QV::Animations {

// Beside the animator of a battle model: runs what its clips' events carry, for the actor above it. An actor gives one to each model that
// lacks it.
class AnimationEventBridge : public Battle::ActorBehaviour {
  FIELDS(AnimationEventBridge)

public:
  void AnimationEvent(const Ref<Engine::Object>& behaviour);

  Ref<Battle::CharacterSkeleton> Skeleton();
  // The model's root where the bone or the target is missing.
  Ref<Engine::Transform> GetSpawnPoint(Behaviours::SpawnPoint spawnPoint, std::int32_t locatorId);
  SubscriptionSlot& CurrentMove() { return currentMove; }

private:
  Ref<Battle::CharacterSkeleton> skeleton;
  SubscriptionSlot currentMove;
};

}  // namespace Radez::QV::Animations
