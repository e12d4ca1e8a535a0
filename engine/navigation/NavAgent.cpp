/*
 * Answers where an actor should go next, while the game does the moving. Nearly all queries pass
 * through CurrentRoute, which fits the cached route to nextPosition or replaces it, so even const
 * calls may plan. The game reads DesiredVelocity, moves the actor and writes the position back
 * with SetNextPosition; the next query starts from there.
 */
#include "engine/navigation/NavAgent.h"

#include "engine/core/Clock.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/Route.h"

namespace Engine {

REGISTER(NavAgent)

NavAgent::NavAgent() = default;
// Defined here because the header merely declares Route, and unique_ptr needs the full type to
// delete it.
NavAgent::~NavAgent() = default;

// nextPosition lies at mesh height, baseOffset below the object.
void NavAgent::OnEnabled() { nextPosition = Transform()->Position() - vec3(0, baseOffset, 0); }

void NavAgent::OnDisabled() {
  // Forgets the goal, so enabling the agent again does not resume the old way.
  isPlanned = false;
  route = nullptr;
}

// Brings the route to where the actor is. Knocked far off its way, or when that was blocked meanwhile, it is planned anew.
Route* NavAgent::CurrentRoute() const {
  const std::shared_ptr<NavMesh> mesh = IsActiveAndEnabled() ? Navigation::MeshFor(agentType) : nullptr;
  if (!mesh) {
    route = nullptr;
  } else if (!route || !route->Follow(mesh, nextPosition)) {
    route = Route::From(mesh, nextPosition);
    // A fresh route knows no goal; the remembered destination is planned again.
    if (route && isPlanned) route->PlanTo(destination);
  }
  return route.get();
}

bool NavAgent::SetDestination(vec3 value) {
  Route* current = CurrentRoute();
  if (!current) return false;
  // Setting the same goal every frame costs no new plan. CurrentRoute has already replaced a lost
  // route by now.
  if (isPlanned && destination == value) return true;
  destination = value;
  isPlanned = true;
  current->PlanTo(value);
  return true;
}

bool NavAgent::Warp(vec3 position) {
  const std::shared_ptr<NavMesh> mesh = IsActiveAndEnabled() ? Navigation::MeshFor(agentType) : nullptr;
  std::unique_ptr<Route> there = mesh ? Route::From(mesh, position) : nullptr;
  // Up to here nothing has changed, so a failed warp keeps the old position and way.
  if (!there) return false;
  nextPosition = there->OnMesh();
  there->Follow(mesh, nextPosition);
  isPlanned = false;
  route = std::move(there);
  return true;
}

bool NavAgent::IsOnMesh() const { return CurrentRoute(); }
bool NavAgent::HasPath() const {
  const Route* current = CurrentRoute();
  return current && current->IsPlanned();
}
PathStatus NavAgent::PathStatus() const {
  const Route* current = CurrentRoute();
  return !current ? PathStatus::Invalid : current->IsPartial() ? PathStatus::Partial : PathStatus::Complete;
}

bool NavAgent::IsOnLink() const {
  const Route* current = CurrentRoute();
  return current && current->LinkEnd();
}
// IsOnLink must run first: it refreshes route and proves that there is a link end to dereference.
vec3 NavAgent::LinkEnd() const { return IsOnLink() ? *route->LinkEnd() : nextPosition; }
void NavAgent::CompleteLink() {
  if (route) route->CompleteLink();
}

float NavAgent::RemainingDistance() const {
  constexpr float arrived = 0.05f;  // closer than that an actor would circle its goal
  const Route* current = CurrentRoute();
  return current && current->IsPlanned() && current->Remaining() > arrived ? current->Remaining() : 0;
}

vec3 NavAgent::DesiredVelocity() const {
  const float remaining = RemainingDistance();
  // Without a route remaining is 0, so this returns before route is used below. That relies on
  // stoppingDistance not being negative.
  if (isStopped || remaining <= stoppingDistance) return vec3(0);
  const vec3 way = route->NextCorner() - nextPosition;
  const float frame = Clock::FrameTime();
  // Slows down so that one frame does not overshoot: with 0.1 left and a frame of 0.05 seconds,
  // the speed is at most 2.
  return Normalized(vec3(way.x, 0, way.z)) * (frame > 0 ? std::min(speed, remaining / frame) : speed);
}

}  // namespace Engine
