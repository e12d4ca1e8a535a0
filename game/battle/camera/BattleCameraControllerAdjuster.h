#pragma once
#include "engine/core/Asset.h"

namespace Radez::QV::Battle::Adjusters {

// How far the battle's camera may turn and back away to keep the fight in view. Maps change it while the battle runs.
class BattleCameraControllerAdjuster : public Engine::Asset {
  FIELDS(BattleCameraControllerAdjuster, (bool, isYawTrackingEnabled), (bool, isDollyTrackingEnabled), (float, minDollyDistance),
         (float, maxDollyDistance), (float, dollyDistanceMargin), (float, yawLimit), (float, leadToTarget), (float, leadOfRun),
         (float, leadLimit), (float, leadSmoothTime))

public:
  static constexpr float NoYawLimit = 180;

  bool IsYawTrackingEnabled() const { return isYawTrackingEnabled; }
  bool IsDollyTrackingEnabled() const { return isDollyTrackingEnabled; }
  void SetYawTrackingEnabled(bool value) { isYawTrackingEnabled = value; }
  void SetDollyTrackingEnabled(bool value) { isDollyTrackingEnabled = value; }

  float MinDollyDistance() const { return minDollyDistance; }
  float MaxDollyDistance() const { return maxDollyDistance; }
  float DollyDistanceMargin() const { return dollyDistanceMargin; }  // added to the width that must be seen
  float YawLimit() const { return yawLimit; }                        // degrees to either side
  // How far the middle of the picture is from the hero.
  float LeadToTarget() const { return leadToTarget; }  // a share of the way
  float LeadOfRun() const { return leadOfRun; }
  float LeadLimit() const { return leadLimit; }
  float LeadSmoothTime() const { return leadSmoothTime; }
  void SetMinDollyDistance(float value) { minDollyDistance = std::clamp(value, 0.0f, maxDollyDistance); }
  void SetMaxDollyDistance(float value) { maxDollyDistance = std::max(value, minDollyDistance); }
  void SetYawLimit(float value) { yawLimit = std::clamp(value, 0.0f, NoYawLimit); }
};

}  // namespace Radez::QV::Battle::Adjusters
