/*
 * Reports this object to Navigation as a blocker while it rests. OnFrame compares its place with
 * `restingPlace`, takes the blocker back when it has moved too far and sets it again after the
 * wait.
 */
#include "engine/navigation/NavObstacle.h"

#include "engine/core/Clock.h"
#include "engine/navigation/NavMesh.h"
#include "engine/navigation/Navigation.h"

namespace Engine {

REGISTER(NavObstacle)

void NavObstacle::OnEnabled() {
  restingPlace = Transform()->Position();
  restingSince = Clock::Time();
}

void NavObstacle::OnDisabled() { Unblock(); }

void NavObstacle::OnFrame() {
  const vec3 place = Transform()->Position();
  if (!carves) return Unblock();
  // Measured from where the rest began, not from the last frame, so slow drift adds up: with a
  // threshold of 0.1, steps of 0.04 restart the wait at the third.
  if (glm::distance(place, restingPlace) > moveThreshold) {
    restingPlace = place;
    restingSince = Clock::Time();
    Unblock();
  }
  if (!isBlocking && (!carvesOnlyStationary || Clock::Time() - restingSince >= timeToStationary)) Block();
}

void NavObstacle::SetCapsule(vec3 itsCentre, float itsRadius, float itsHeight) {
  shape = ObstacleShape::Capsule;
  centre = itsCentre;
  radius = itsRadius;
  height = itsHeight;
  if (isBlocking) Block();
}

void NavObstacle::SetBox(vec3 itsCentre, vec3 itsSize) {
  shape = ObstacleShape::Box;
  centre = itsCentre;
  size = itsSize;
  if (isBlocking) Block();
}

void NavObstacle::Block() {
  const vec3 scale = Transform()->WorldScale();
  const bool isRound = shape == ObstacleShape::Capsule;
  // A cylinder has one radius, so the larger scale counts: radius 0.5 at scales 1 and 3 becomes
  // 1.5.
  const vec3 halfSize = isRound ? vec3(radius * std::max(scale.x, scale.z), height * scale.y * 0.5f, radius * std::max(scale.x, scale.z))
                                : size * scale * 0.5f;
  Navigation::Block(InstanceId(), {Transform()->PointToWorld(centre), halfSize, Transform()->Euler().y, isRound});
  isBlocking = true;
}

void NavObstacle::Unblock() {
  if (std::exchange(isBlocking, false)) Navigation::Unblock(InstanceId());
}

}  // namespace Engine
