#pragma once
// The two bases of an actor's parts.
#include "game/battle/status/Fwd.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Battle {

// A plain object that is given its actor.
class ActorController {
public:
  explicit ActorController(const Ref<QV::Actor>& actor) : actor(actor) {}
  ActorController(const ActorController&) = delete;
  ActorController& operator=(const ActorController&) = delete;

  const Ref<QV::Actor>& Actor() const { return actor; }

protected:
  ~ActorController() = default;

private:
  Ref<QV::Actor> actor;
};

// A component that finds its actor on its own object or above it.
class ActorBehaviour : public Engine::Component {
public:
  const Ref<QV::Actor>& Actor() const { return cachedActor ? cachedActor : FindActor(); }
  void SetActor(const Ref<QV::Actor>& actor) { cachedActor = actor; }

private:
  const Ref<QV::Actor>& FindActor() const;
  mutable Ref<QV::Actor> cachedActor;
};

}  // namespace Radez::QV::Battle
