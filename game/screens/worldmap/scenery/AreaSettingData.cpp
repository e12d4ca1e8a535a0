/*
 * Holds an area's layout as data and answers two questions about it: where the camera may go, and
 * which place bears a number.
 */
#include "game/screens/worldmap/scenery/AreaSettingData.h"

#include "game/foundation/objects/ObjectExtensions.h"

namespace Radez::QV::World {

REGISTER(AreaSettingData)

vec3 AreaSettingData::FocusCameraSettings::CorrectCameraPosition(vec3 cameraPosition) const {
  // With extents of 40 on both axes, (55, 2, -10) becomes (40, 0, -10).
  const vec3 reach = MovementRange.extents;
  return {std::clamp(cameraPosition.x, -reach.x, reach.x), 0, std::clamp(cameraPosition.z, -reach.z, reach.z)};
}

const AreaSettingData::LocationSettingData* AreaSettingData::GetLocation(int placeNo) const {
  const auto found = std::ranges::find(locationSettings, placeNo, &LocationSettingData::PlaceNo);
  return found == locationSettings.end() ? nullptr : &*found;
}

void AreaSettingData::GenerateAreaModel() {
  const Ref<SceneObject> model = Engine::Instantiate(areaTemplate, Transform());
  ExtensionMethods::ResetLocal(model->Transform());
  model->SetActive(true);
}

}  // namespace Radez::QV::World
