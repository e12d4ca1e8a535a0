#pragma once
#include "engine/core/Transform.h"

namespace Engine {

enum class ObstacleShape : std::int32_t { Capsule, Box };
ENUM_NAMES(ObstacleShape, Capsule, Box)

// Something that agents walk around once it stands still.
class NavObstacle : public Component {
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

  // Off: agents do not see it.
  void SetCarving(bool value) { carves = value; }
  // Seconds of game time that it must stand still before it is walked around, and how far it may shift meanwhile.
  void SetStationary(float time, float threshold);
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
