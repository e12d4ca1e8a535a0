#pragma once
#include "engine/core/Transform.h"

namespace Engine {

enum class ObstacleShape : std::int32_t { Capsule, Box };
ENUM_NAMES(ObstacleShape, Capsule, Box)

// Something that agents walk around once it stands still.
class NavObstacle : public Component {
  // Agents see it only when it carves, and has stood still for so many seconds of game time, shifting by no more than the threshold.
  FIELDS(NavObstacle, (ObstacleShape, shape), (vec3, centre), (float, radius, 0.5f), (float, height, 2),  // of a capsule
         (vec3, size, 1, 1, 1),                                                                           // of a box
         (bool, carves, true), (bool, carvesOnlyStationary, true), (float, moveThreshold, 0.1f), (float, timeToStationary, 0.5f))

public:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;

  ObstacleShape Shape() const { return shape; }
  vec3 Centre() const { return centre; }
  float Radius() const { return radius; }
  float Height() const { return height; }
  vec3 Size() const { return size; }
  void SetCapsule(vec3 itsCentre, float itsRadius, float itsHeight);
  void SetBox(vec3 itsCentre, vec3 itsSize);

  // Off: it is walked around while it moves, too.
  void SetCarveOnlyStationary(bool value) { carvesOnlyStationary = value; }

private:
  void Block();
  void Unblock();

  vec3 restingPlace{};
  float restingSince = 0;
  bool isBlocking = false;
};

}  // namespace Engine
