#pragma once
// Gimmicks that describe the ground.
#include "engine/render/PropertyBlock.h"
#include "game/world/gimmicks/GimmickBehavior.h"

namespace Radez::QV::Maps::Gimmicks {

// A pit, with a trigger collider. Enemies within the polygon die; a hero anywhere in it is put back at his check point.
class GimmickBehaviorDeathArea : public GimmickBehavior {
  FIELDS(GimmickBehaviorDeathArea, (GimmickPolygon, polygon))

public:
  const GimmickPolygon& Polygon() const { return polygon; }
  void OnMapStart() override;

private:
  void Swallow(const Ref<Actor>& enemy);
};

// A floor that runs forward, with a trigger collider. It carries rocks, but nobody who walks.
class GimmickBehaviorBeltConveyor : public GimmickBehavior {
  FIELDS(GimmickBehaviorBeltConveyor, (float, movingSpeed, 1))

public:
  float MovingSpeed() const { return movingSpeed; }
  void SetMovingSpeed(float value) { movingSpeed = value; }
  void ApplySpeed();    // to its looks
  void AdjustOffset();  // the pattern lies in the middle, however wide the belt is

  void OnCreated() override;
  void OnTriggerStay(Engine::Collider& other) override;

private:
  void RepeatPattern();
  void Show(std::int32_t property, float value);

  Engine::PropertyBlock block;
};

// Tells heroes when they come to its foot, which is a trigger collider.
class GimmickBehaviorLadder : public GimmickBehavior {
  FIELDS(GimmickBehaviorLadder, (Ref<Engine::Transform>, meshTrans), (Ref<Engine::Transform>, bottomTrans),
         (Ref<Engine::Transform>, topTrans))

public:
  vec3 Scale() const { return meshTrans->LocalScale(); }
  void SetScale(vec3 scale);  // foot and top follow
  vec3 TransformPoint(vec3 point) const { return meshTrans->PointToWorld(point); }

  void OnStarted() override;
};

// --- Marks of how the ground was built; in the battle they do nothing ---

class GimmickBehaviorSlope : public GimmickBehavior {};

enum class SlopeConnectorMode : std::int32_t { OneSegment, TwoSegments };
ENUM_NAMES(SlopeConnectorMode, OneSegment, TwoSegments)

class GimmickBehaviorSlopeConnector : public GimmickBehavior {
  FIELDS(GimmickBehaviorSlopeConnector, (Ref<GimmickBehaviorSlope>, slope1), (Ref<GimmickBehaviorSlope>, slope2),
         (SlopeConnectorMode, mode))

public:
  Ref<Engine::Transform> Slope1() const { return slope1 ? slope1->Transform() : nullptr; }
  Ref<Engine::Transform> Slope2() const { return slope2 ? slope2->Transform() : nullptr; }
  SlopeConnectorMode Mode() const { return mode; }
  bool IsWatching(const Ref<GimmickBehavior>& gimmick) const { return gimmick && (gimmick == slope1 || gimmick == slope2); }
};

class GimmickBehaviorStair : public GimmickBehavior {
  FIELDS(GimmickBehaviorStair, (float, maxStairHeight, 0.2f))

public:
  float MaxStairHeight() const { return maxStairHeight; }
};

}  // namespace Radez::QV::Maps::Gimmicks
