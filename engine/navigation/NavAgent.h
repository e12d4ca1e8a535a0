#pragma once
#include "engine/core/Transform.h"

namespace Engine {

class Route;

enum class PathStatus : std::int32_t { Complete, Partial, Invalid };
enum class AvoidanceQuality : std::int32_t { None, Low, Medium, Good, High };
ENUM_NAMES(AvoidanceQuality, None, Low, Medium, Good, High)

// Plans the way of an actor over the baked mesh, and only that: the game reads the wish, moves the actor, and writes where it really
// went. Every call is allowed at any time; a disabled agent, or one off the mesh, has no way and no wish.
class NavAgent : public Component {
  FIELDS(NavAgent, (float, radius, 0.5f), (float, height, 2), (std::int32_t, agentType), (float, baseOffset), (float, speed, 3.5f),
         (float, angularSpeed, 120), (float, stoppingDistance),
         (Engine::AvoidanceQuality, avoidanceQuality, Engine::AvoidanceQuality::High), (std::int32_t, avoidancePriority, 50))

public:
  NavAgent();
  ~NavAgent() override;
  void OnEnabled() override;
  void OnDisabled() override;

  // --- The way ---
  // Plans at once. An unreachable point gives the way to the nearest one that can be reached. False when disabled or off the mesh.
  bool SetDestination(vec3 value);
  vec3 Destination() const { return destination; }  // exactly what was set
  // Onto the mesh at its nearest point, without a way. False when disabled or far from the mesh.
  bool Warp(vec3 position);
  bool IsOnMesh() const;
  bool HasPath() const;
  bool PathPending() const { return false; }
  Engine::PathStatus PathStatus() const;
  float RemainingDistance() const;  // along the way; 0 without one, and within 5 cm of the end

  // --- On a link the game steers the actor to its end, and says when he is there ---
  bool IsOnLink() const;
  vec3 LinkEnd() const;  // where it stands, while it is on none
  void CompleteLink();

  // --- Each frame: read the wish, move the actor, write its position ---
  vec3 DesiredVelocity() const;  // level, towards the next corner
  vec3 NextPosition() const { return nextPosition; }
  void SetNextPosition(vec3 value) { nextPosition = value; }
  vec3 Velocity() const { return velocity; }  // as the game last wrote it
  void SetVelocity(vec3 value) { velocity = value; }
  bool IsStopped() const { return isStopped; }
  void SetStopped(bool value) { isStopped = value; }

  // --- Settings ---
  float Radius() const { return radius; }
  float Height() const { return height; }
  std::int32_t AgentType() const { return agentType; }  // Navigation::AgentTypes
  float BaseOffset() const { return baseOffset; }       // how high the object stands above the mesh
  float Speed() const { return speed; }
  float AngularSpeed() const { return angularSpeed; }  // degrees a second
  float StoppingDistance() const { return stoppingDistance; }
  void SetRadius(float value) { radius = value; }
  void SetHeight(float value) { height = value; }
  void SetAgentType(std::int32_t value) { agentType = value; }
  void SetBaseOffset(float value) { baseOffset = value; }
  void SetSpeed(float value) { speed = value; }
  void SetAngularSpeed(float value) { angularSpeed = value; }
  void SetStoppingDistance(float value) { stoppingDistance = value; }
  // Agents do not avoid one another yet: the movers keep them apart.
  Engine::AvoidanceQuality AvoidanceQuality() const { return avoidanceQuality; }
  std::int32_t AvoidancePriority() const { return avoidancePriority; }
  void SetAvoidanceQuality(Engine::AvoidanceQuality value) { avoidanceQuality = value; }

private:
  Route* CurrentRoute() const;

  vec3 destination{}, nextPosition{}, velocity{};
  bool isPlanned = false;  // there is a destination to go to
  bool isStopped = false;
  mutable std::unique_ptr<Route> route;  // while enabled and on the mesh
};

}  // namespace Engine
