#pragma once
#include "engine/render/Camera.h"
#include "engine/tween/Sequence.h"

namespace Radez::QV::Coop {

// A view of the arena, and the way there.
class ArenaCameraSettings : public Engine::Asset {
public:
  // With IsSpeedBase the durations are speeds.
  FIELDS(ArenaCameraSettings, (bool, IsSpeedBase), (vec3, Position), (float, PositionDuration),
         (Engine::Ease, PositionEasing, Engine::Ease::Linear), (vec3, Rotation), (float, RotationDuration),
         (Engine::Ease, RotationEasing, Engine::Ease::Linear), (float, FieldOfView), (float, FieldOfViewDuration),
         (Engine::Ease, FieldOfViewEasing, Engine::Ease::Linear))
};

// Looks at the keeper of the arena, or at the members of a room.
class ArenaCamera : public Engine::Component {
  FIELDS(ArenaCamera, (Ref<Engine::Camera>, targetCamera), (Ref<ArenaCameraSettings>, defaultModeSetting),
         (Ref<ArenaCameraSettings>, pveModeSetting))

public:
  enum class ModeType : std::uint8_t { Default, PvE, PvP };

  void OnCreated() override;
  ModeType NowMode() const { return nowMode; }
  bool IsMoving() const { return isMoving; }
  // What is asked for during a move is dropped. PvP has no view.
  void ChangeMode(ModeType modeType);

private:
  Engine::Sequence MoveCamera(const ArenaCameraSettings& setting) const;
  void OnComplete(ModeType modeType);

  ModeType nowMode = ModeType::Default;
  bool isMoving = false;
};

}  // namespace Radez::QV::Coop
