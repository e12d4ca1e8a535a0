#pragma once
#include "engine/core/Asset.h"
#include "engine/render/Camera.h"
#include "engine/tween/Tween.h"
#include "game/foundation/EngineNames.h"
#include "game/world/input/Fwd.h"

namespace Radez::QV::Battle::Adjusters {

// Where the battle's camera wants to be. Whoever directs it writes here, and the rig follows. Angles are degrees, times seconds.
class CameramanAdjusters : public Engine::Asset {
  FIELDS(CameramanAdjusters, (float, distance), (float, pivotPitch), (float, pivotYaw), (float, addRigPitch), (float, addRigYaw),
         (float, trackingSmoothTime), (float, lookAtSmoothTime), (float, distanceSmoothTime), (float, pivotRotationSmoothTime))

public:
  // --- The orbit ---
  float Distance() const { return distance; }
  float PivotPitch() const { return pivotPitch; }
  float PivotYaw() const { return pivotYaw; }
  void SetDistance(float value) { distance = std::max(value, 0.001f); }
  void SetPivotPitch(float value) { pivotPitch = std::clamp(value, -90.0f, 90.0f); }
  void SetPivotYaw(float value) { pivotYaw = value - std::floor(value / 360) * 360; }

  // --- How far it looks past its focus ---
  float AddRigPitch() const { return addRigPitch; }
  float AddRigYaw() const { return addRigYaw; }
  void SetAddRigPitch(float value) { addRigPitch = std::clamp(value, -90.0f, 90.0f); }
  void SetAddRigYaw(float value) { addRigYaw = std::clamp(value, -180.0f, 180.0f); }

  // --- How softly it follows ---
  float TrackingSmoothTime() const { return trackingSmoothTime; }
  float LookAtSmoothTime() const { return lookAtSmoothTime; }
  float DistanceSmoothTime() const { return distanceSmoothTime; }
  float PivotRotationSmoothTime() const { return pivotRotationSmoothTime; }
  void SetTrackingSmoothTime(float value) { trackingSmoothTime = std::max(value, 0.0f); }
  void SetLookAtSmoothTime(float value) { lookAtSmoothTime = std::max(value, 0.0f); }
  void SetDistanceSmoothTime(float value) { distanceSmoothTime = std::max(value, 0.0f); }
  void SetPivotRotationSmoothTime(float value) { pivotRotationSmoothTime = std::max(value, 0.0f); }
};

}  // namespace Radez::QV::Battle::Adjusters

namespace Radez::QV::InputSystems {

// Moves the rig: its own object follows the tracked one, and below it hang pivot (the orbit) > offset (the boom) > rig (the aim) >
// controlledCamera. It rests until the battle's tuning is loaded.
class Cameraman : public Engine::Component {
  FIELDS(Cameraman, (Ref<Engine::Transform>, track), (Ref<Engine::Transform>, forcus), (Ref<Engine::Camera>, controlledCamera),
         (Ref<Engine::Transform>, pivot), (Ref<Engine::Transform>, offset), (Ref<Engine::Transform>, rig))

public:
  enum UpdateFlag : unsigned { None = 0, OffsetDistance = 1, PivotDirection = 2, TrackPosition = 4, RigDirection = 8, All = 15 };
  static bool HasFlag(unsigned value, UpdateFlag flag) { return (value & flag) == flag; }

  void OnCreated() override;
  void OnLateFrame() override;
  int LateFrameOrder() const override { return Engine::LateOrder::Cameras; }

  const Ref<Engine::Transform>& Track() const { return track; }
  void SetTrack(const Ref<Engine::Transform>& value) { track = value; }
  // The middle of the picture lies so far beside what is tracked.
  vec3 Lead() const { return lead; }
  void SetLead(vec3 value) { lead = value; }
  const Ref<Engine::Camera>& ControlledCamera() const { return controlledCamera; }
  Ref<Battle::Adjusters::CameramanAdjusters> Adjusters() const;

  // --- Without smoothing ---
  void UpdateImmediate(unsigned flags);
  void UpdateOffsetDistanceImmediate(float distance);
  void UpdateOffsetDistanceImmediate();
  void UpdatePivotDirectionImmediate();
  void UpdateTrackPositionImmediate();
  void UpdateRigDirectionImmediate();

  Engine::Tween TweenDistance(float from, float to, Seconds duration);

private:
  quat RigTarget() const;

  vec3 lead{0};
  vec3 currentTrackingVelocity{};
  vec2 currentLookAtVelocity{}, currentPivotRotationVelocity{};  // pitch and yaw
  float currentDistanceVelocity = 0;
};

// The ground as the main camera sees it: up on the screen is away from the camera.
struct ThirdPersonViewUtility {
  static vec3 Forward();
  static vec3 Right();
  static vec3 ScreenToMainCameraDirection(vec2 direction) { return Forward() * direction.y + Right() * direction.x; }
};

}  // namespace Radez::QV::InputSystems
