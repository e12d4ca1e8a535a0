/*
 * Names the map's classes ahead of their definitions, so that headers can pass pointers and
 * references to them without including one another.
 */
#pragma once
#include <memory>

namespace Radez::QV::World {

class AreaInfo;
class AreaLevelInfo;
class AreaSettingData;
class LocationInfo;
class RegionCamera;
class WorldController;
class WorldInitializeData;

using AreaInfoPtr = std::shared_ptr<AreaInfo>;
using AreaLevelInfoPtr = std::shared_ptr<AreaLevelInfo>;
using LocationInfoPtr = std::shared_ptr<LocationInfo>;

}  // namespace Radez::QV::World

namespace Radez::QV::UI {

struct AreaCellData;
struct UnlockQuestInfo;

}  // namespace Radez::QV::UI
