#pragma once
#include "engine/render/Renderer.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::World {

// Stands on the root of an area's bundle: its island, how the camera looks at it, and where its places lie.
class AreaSettingData : public Engine::Component {
public:
  struct FocusCameraSettings {
    FIELDS(FocusCameraSettings, (Engine::Bounds, MovementRange, vec3(0), vec3(40, 5, 40)), (vec3, Offset, 0, 30, -40), (float, Angle, 35))

    // On the ground, and as near to the area's origin as the range's size asks.
    vec3 CorrectCameraPosition(vec3 cameraPosition) const;
  };

  // A place, which all levels of the area share.
  struct LocationSettingData {
    FIELDS(LocationSettingData, (int, PlaceNo), (Ref<Engine::Transform>, LocationPoint), (Ref<Engine::Transform>, StandingPoint),
           (Ref<Engine::SpriteRenderer>, LocationPointSprite),
           (std::vector<Ref<Engine::SpriteRenderer>>, PathPointSprites))  // the dots of the way that leads there

    vec3 Focus() const { return LocationPoint->LocalPosition(); }
  };

private:
  FIELDS(AreaSettingData, (Ref<SceneObject>, areaTemplate), (FocusCameraSettings, cameraSettings), (Ref<Engine::Transform>, airshipPoint),
         (std::vector<LocationSettingData>, locationSettings))

public:
  const FocusCameraSettings& CameraSettings() const { return cameraSettings; }
  const Ref<Engine::Transform>& AirshipPoint() const { return airshipPoint; }
  const std::vector<LocationSettingData>& LocationSettings() const { return locationSettings; }
  const LocationSettingData* GetLocation(int placeNo) const;  // null when the area has no such place

  void GenerateAreaModel();
};

}  // namespace Radez::QV::World
