/*
 * Declares the town's classes by name, so that headers can point to them without their
 * definitions.
 */
#pragma once
#include <memory>

namespace Radez::QV::Home {

class TownCamera;
class TownController;
class TownPlacement;
class TownPlacementSettingsViewer;
class TownPlayableCharacter;
class TownRequestZadezedeGather;
using TownPlacementPtr = std::shared_ptr<TownPlacement>;

}  // namespace Radez::QV::Home
