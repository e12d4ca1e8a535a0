#pragma once
#include "engine/navigation/Fwd.h"
#include "game/foundation/EngineNames.h"
#include "game/world/ai/Fwd.h"

namespace Radez::QV::AI {

// Beside an actor's agent: the agent only plans, and this walks the actor where it wishes, by the actor's own legs.
class NavMeshAgentBridge : public Engine::Component {
public:
  void OnFrame() override;

private:
  vec3 Wish();

  Ref<Actor> actor;
  Ref<Engine::NavAgent> navMeshAgent;
};

}  // namespace Radez::QV::AI
