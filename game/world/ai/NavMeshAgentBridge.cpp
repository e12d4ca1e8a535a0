#include "game/world/ai/NavMeshAgentBridge.h"

#include "engine/navigation/NavAgent.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/motion/ActorLocomotion.h"

namespace Radez::QV::AI {

REGISTER(NavMeshAgentBridge)

void NavMeshAgentBridge::OnFrame() {
  if (!actor) actor = GetComponent<Actor>();
  if (!navMeshAgent) navMeshAgent = GetComponent<Engine::NavAgent>();
  const vec3 wish = Wish();
  if (wish != vec3(0)) {
    actor->ActorLocomotion()->MoveImmediate(wish);
    // Another client's enemy is turned by what that client sends; and nobody turns while his time stands still.
    if ((actor->IsAlly() || actor->IsMine()) && actor->DeltaTime() > 0)
      Transform()->SetRotation(Engine::Slerp(Transform()->Rotation(), Engine::LookRotation(wish), 0.5f));
  }
  navMeshAgent->SetNextPosition(Transform()->Position());
}

// Level, and of length 1 for full speed.
vec3 NavMeshAgentBridge::Wish() {
  if (navMeshAgent->IsOnLink()) {
    constexpr float offMeshLinkCompleteSqrDistance = 0.5f, offMeshLinkIgnoreSqrDistance = 0.1f;
    const vec3 way = navMeshAgent->LinkEnd() - Transform()->Position(), level(way.x, 0, way.z);
    if (glm::dot(way, way) >= offMeshLinkCompleteSqrDistance)
      return glm::dot(level, level) > offMeshLinkIgnoreSqrDistance ? level : vec3(0);
    navMeshAgent->CompleteLink();
    return vec3(0);
  }
  const vec3 desired = navMeshAgent->DesiredVelocity();
  return glm::dot(desired, desired) > 0.01f ? desired / navMeshAgent->Speed() : vec3(0);
}

}  // namespace Radez::QV::AI
