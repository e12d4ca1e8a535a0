#pragma once
// A moving task says where to go; a navigator finds the way, on the ground or through the air.
#include <unordered_map>

#include "engine/navigation/Fwd.h"
#include "engine/physics/Physics.h"
#include "game/foundation/EngineNames.h"
#include "game/world/ai/Fwd.h"

namespace Radez::QV::AI::GambitTasks {

// How a task wants to be moved. Walkers and fliers alike go at the speed of their legs or wings.
struct Gait {
  float Speed;
  float AngularSpeed;  // degrees a second
  float StoppingDistance;
  float SpeedSmoothTime;  // seconds in which a flier takes up a new course
};

class INavigator {
public:
  virtual ~INavigator() = default;

  virtual void OnStart() = 0;
  virtual void OnEngineUpdate() = 0;
  virtual void OnEnd() = 0;  // may come several frames running
  virtual bool SetDestination(vec3 destination) = 0;
  virtual bool HasArrived() = 0;  // also when it can get no further: a task ends rather than waits
};

// While it does not walk, the enemy is an obstacle that the others plan around.
class NavMeshNavigator : public INavigator {
public:
  NavMeshNavigator(const Engine::Component& walker, const Gait& gait);

  void OnStart() override;
  void OnEngineUpdate() override;
  void OnEnd() override;
  bool SetDestination(vec3 destination) override;
  bool HasArrived() override;

private:
  bool IsAgentEnabled() const;

  Gait gait;
  Ref<Engine::NavAgent> navMeshAgent;
  Ref<Engine::NavObstacle> navMeshObstacle;
};

// Straight at the destination, and over whatever is in the way but the walls that a map raises and drops.
class FlyingActorNavigator : public INavigator {
public:
  FlyingActorNavigator(Ref<Actor> actor, const Gait& gait) : actor(std::move(actor)), gait(gait) {}

  void OnStart() override { inputDirection = vec3(0); }
  void OnEngineUpdate() override;
  void OnEnd() override {}
  bool SetDestination(vec3 value) override;
  bool HasArrived() override;

private:
  void LookAtDestination();
  bool CanFlyOver(const Engine::Collider& collider);
  vec3 Goal();

  Ref<Actor> actor;
  Gait gait;
  bool isStopped = true;
  vec3 destination{}, inputDirection{};
  std::optional<Engine::Hit> obstacle;  // between the flier and its destination
  std::unordered_map<std::int32_t, bool> canFlyOverCache;
};

}  // namespace Radez::QV::AI::GambitTasks
