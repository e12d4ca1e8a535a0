#pragma once
#include "game/world/gimmicks/GimmickBehavior.h"

namespace Radez::QV::Maps::Gimmicks {

// Where a hero enters the map. It is also his first check point.
class StartGimmick : public GimmickBehavior {
public:
  bool IsOnGround() const;
  void Check(MapCheck& check) override;
};

// Every map has one: the start of who plays alone, and how the camera looks at this map.
class GimmickBehaviorPlayer : public StartGimmick {
  FIELDS(GimmickBehaviorPlayer, (float, initPitch, 28), (float, initYaw, 135), (float, initAddRigPitch), (float, initAddRigYaw),
         (float, initDistance, 20), (bool, isYawTrackingEnabled, true), (bool, isDollyTrackingEnabled, true), (float, minDollyDistance, 25),
         (float, maxDollyDistance, 35), (float, yawLimit, 22.5f))

public:
  float InitPitch() const { return initPitch; }
  float InitYaw() const { return initYaw; }
  void PublishCameramanProperty() const;

  void OnStarted() override;

private:
  void RegisterEvents() override;
  Ref<StartGimmick> StartFor(bool isSolo, std::int32_t teamCode, std::int32_t memberCode);
};

// The start of one member of a team. Who has none takes the player's.
class GimmickBehaviorMultiplayer : public StartGimmick {
  FIELDS(GimmickBehaviorMultiplayer, (std::int32_t, teamCode), (std::int32_t, memberCode))

public:
  std::int32_t TeamCode() const { return teamCode; }
  std::int32_t MemberCode() const { return memberCode; }
};

}  // namespace Radez::QV::Maps::Gimmicks
