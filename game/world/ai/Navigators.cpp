/*
 * Carries an enemy to a destination in one of two ways. On the ground a navigation agent plans the
 * path, and agent and obstacle take turns: starting enables the first, ending the second. In the
 * air each HasArrived call casts a ray to the destination and stores what it hits, and the next
 * OnEngineUpdate steers by that, so HasArrived has to come first in a frame. Both report arrival
 * when they cannot go on.
 */
#include "game/world/ai/Navigators.h"

#include "engine/navigation/NavAgent.h"
#include "engine/navigation/NavObstacle.h"
#include "engine/physics/Collider.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/motion/ActorLocomotion.h"
#include "game/battle/motion/CharacterLocomotion.h"
#include "game/foundation/objects/Layers.h"
#include "game/world/gimmicks/Walls.h"

namespace Radez::QV::AI::GambitTasks {

// --- On the ground ---

NavMeshNavigator::NavMeshNavigator(const Engine::Component& walker, const Gait& gait)
    : gait(gait), navMeshAgent(walker.GetComponent<Engine::NavAgent>()), navMeshObstacle(walker.GetComponent<Engine::NavObstacle>()) {}

bool NavMeshNavigator::IsAgentEnabled() const {
  return navMeshAgent && navMeshAgent->Enabled() && navMeshAgent->PathStatus() != Engine::PathStatus::Invalid;
}

void NavMeshNavigator::OnStart() {
  if (!navMeshAgent) return;
  if (navMeshObstacle) navMeshObstacle->SetEnabled(false);
  navMeshAgent->SetEnabled(true);
  navMeshAgent->SetSpeed(gait.Speed);
  navMeshAgent->SetAngularSpeed(gait.AngularSpeed);
  navMeshAgent->SetStoppingDistance(std::max(gait.StoppingDistance, 0.001f));
  // The body may have been moved while the agent was off, so the agent is put back where the body
  // stands before it plans.
  navMeshAgent->Warp(navMeshAgent->Transform()->Position());
  if (IsAgentEnabled()) navMeshAgent->SetStopped(false);
}

void NavMeshNavigator::OnEngineUpdate() { navMeshAgent->SetStopped(false); }

void NavMeshNavigator::OnEnd() {
  if (!navMeshAgent) return;
  if (navMeshAgent->HasPath()) navMeshAgent->SetStopped(true);
  navMeshAgent->SetEnabled(false);
  if (navMeshObstacle) navMeshObstacle->SetEnabled(true);
}

bool NavMeshNavigator::SetDestination(vec3 destination) { return IsAgentEnabled() && navMeshAgent->SetDestination(destination); }

// A missing or disabled agent and an invalid path count as arrived. After OnEnd this therefore
// stays true until the next start.
bool NavMeshNavigator::HasArrived() { return !IsAgentEnabled() || navMeshAgent->RemainingDistance() <= navMeshAgent->StoppingDistance(); }

// --- In the air ---

bool FlyingActorNavigator::SetDestination(vec3 value) {
  isStopped = false;
  destination = value;
  return true;
}

bool FlyingActorNavigator::HasArrived() {
  if (isStopped) return true;
  LookAtDestination();
  // Being near is not enough while something stands between. Once set, the stop holds without
  // further rays until SetDestination clears it.
  isStopped = !obstacle && glm::distance(actor->Transform()->Position(), destination) <= gait.StoppingDistance;
  return isStopped;
}

void FlyingActorNavigator::LookAtDestination() {
  const vec3 position = actor->Transform()->Position(), way = destination - position;
  const std::uint32_t layers = actor->CharacterLocomotion()->CollisionMask() & ~Layers::Mask(Layers::Ally, Layers::MapBorder);
  Engine::Hit hit;
  obstacle.reset();
  if (Engine::Physics::Raycast(position, Engine::Normalized(way), glm::length(way), layers, hit, Engine::Triggers::Ignore)) obstacle = hit;
}

bool FlyingActorNavigator::CanFlyOver(const Engine::Collider& collider) {
  // One lookup both finds and reserves the entry, so the search through the parents runs once for
  // each collider.
  const auto [known, isNew] = canFlyOverCache.try_emplace(collider.InstanceId());
  if (isNew) {
    const auto wall = collider.GetComponentInParents<Maps::Gimmicks::GimmickBehaviorWall>();
    known->second = !wall || !wall->IsDynamic();
  }
  return known->second;
}

vec3 FlyingActorNavigator::Goal() {
  // Hit at (4, 2, 0) on a collider whose top is at 5, it makes for (4, 6, 0); when the ray comes
  // free, the destination counts again.
  if (obstacle && obstacle->Collider && CanFlyOver(*obstacle->Collider))
    return {obstacle->Point.x, obstacle->Collider->Bounds().Max().y + 1, obstacle->Point.z};
  // It aims beyond the destination and stops short of that point: so it does not creep through the last bit of its way.
  const vec3 position = actor->Transform()->Position();
  const float stop = gait.StoppingDistance;
  // With a stop of 2, a destination 10 ahead on the level gives 12 here and a goal of 10. Straight
  // up, the height takes the factor twice: 14 here and a goal of 12.
  const vec3 beyond = destination + Engine::Normalized(destination - position) * stop * vec3(1, stop, 1);
  return beyond - Engine::Normalized(beyond - position) * stop;
}

void FlyingActorNavigator::OnEngineUpdate() {
  const float frame = actor->DeltaTime();
  if (isStopped || frame == 0) return;  // a hit stop is no wall
  Engine::Transform& body = *actor->Transform();
  const vec3 position = body.Position(), goal = Goal();
  // Only the smoothed velocity is used, capped at length 1 as a share of full speed; the returned
  // position is dropped, because the locomotion does the moving.
  Engine::SmoothDamp(position, goal, inputDirection, gait.SpeedSmoothTime, 1, frame);
  actor->ActorLocomotion()->MoveImmediate(inputDirection);

  const vec3 moved = actor->CharacterLocomotion()->Velocity();
  if (glm::dot(moved, moved) < 1e-7f) {
    isStopped = inputDirection != vec3(0);  // it pushes and gets nowhere
    return;
  }
  const vec3 heading = (goal - position) * vec3(1, 0, 1);
  // When the goal is almost straight above or below there is no level direction to face, so the
  // flier keeps its rotation.
  if (glm::dot(heading, heading) > 0.001f)
    body.SetRotation(Engine::RotateTowards(body.Rotation(), Engine::LookRotation(heading), frame * gait.AngularSpeed));
}

}  // namespace Radez::QV::AI::GambitTasks
