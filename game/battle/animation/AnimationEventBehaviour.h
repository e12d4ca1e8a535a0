#pragma once
#include "game/battle/actors/Fwd.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Animations::Behaviours {

// Where what a clip spawns begins: at the actor, at its target (at the actor when it has none), or at a named bone.
enum class SpawnPoint : std::int32_t { Character, Target, Locator };
ENUM_NAMES(SpawnPoint, Character, Target, Locator)

// What happens at one moment of a clip. The clip's event has the method `EventMethod` and one of these as its object:
//
//   - {time: 0.12, method: AnimationEvent, with: {object: {type: SpawnCollider, Duration: 0.1, Parameter: {HitOrder: 1}}}}
//
// All who play the clip share the behaviour, so it keeps nothing of an actor. It runs on every client of a room.
class AnimationEventBehaviour : public Engine::Asset {
public:
  static constexpr std::string_view EventMethod = "AnimationEvent";
  virtual void Execute(AnimationEventBridge& bridge) const = 0;
};

}  // namespace Radez::QV::Animations::Behaviours
