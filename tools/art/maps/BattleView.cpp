#include "tools/art/maps/BattleView.h"

#include "engine/data/Text.h"

namespace Radez::QV::Tools::MapKit {
namespace {

// A field that is left out counts as `usual`; without one it must be given.
void CheckBetween(const ContentNode& fields, std::string_view key, float least, float most, std::optional<float> usual = {}) {
  const Entry entry(fields);
  const float value = usual ? entry.Get(key, *usual) : entry.Need<float>(key);
  if (value < least || value > most)
    fields.Refuse(Engine::Format("maps are made for a camera whose {0} is from {1} to {2}", key, least, most));
}

constexpr float farthestCamera = 100;

}  // namespace

bool BattleView::Meets(vec3 place, vec3 facing) {
  // The top of a long phone's picture looks upwards, and so meets what is higher than the camera ever sinks.
  constexpr float belowLowestEye = 2.5f;
  return Gaze{.flattest = place.y > belowLowestEye ? -12 : 0.5f, .steepest = 65, .aside = 0.65f}.Meets(facing);
}

void BattleView::CheckTask(const ContentNode& fields) {
  CheckBetween(fields, "pitch", LowestPitch, HighestPitch);
  CheckBetween(fields, "yawLimit", 0, WidestTurn, 0);
  for (const char* key : {"yaw", "addRigPitch", "addRigYaw"}) CheckBetween(fields, key, 0, 0, 0);
  for (const char* key : {"distance", "minDollyDistance"}) CheckBetween(fields, key, Nearest, farthestCamera);
}

void BattleView::CheckStart(const ContentNode& fields) {
  CheckBetween(fields, "initPitch", LowestPitch, HighestPitch);
  CheckBetween(fields, "yawLimit", 0, WidestTurn);
  CheckBetween(fields, "initYaw", 0, 0);
  for (const char* key : {"initAddRigPitch", "initAddRigYaw"}) CheckBetween(fields, key, 0, 0, 0);
  for (const char* key : {"initDistance", "minDollyDistance"}) CheckBetween(fields, key, Nearest, farthestCamera);
}

}  // namespace Radez::QV::Tools::MapKit
