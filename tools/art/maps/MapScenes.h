#pragma once
// Maps as the game loads them: the text of their scenes, and the names of the files that these use.
#include "tools/art/maps/Atlas.h"

namespace Radez::QV::Tools::MapKit {

// "artassets/maps/VillagePath/scenery.mesh"
std::string FileOf(std::string_view island, std::string_view file);
std::string CloudSeaFile(const Theme& theme, int timezone, bool isFar = false);
std::string FinishIslandName(const Theme& theme);
constexpr float CloudTile = 54;
// All minimaps have one scale.
constexpr float MinimapSide = 128;

// Objects for the list of a scene's roots or of an object's children, a line each.
std::string WriteAtmosphere(const Daylight& light);
// No camera comes near to the clouds beyond `farFrom`: they are simpler.
std::string WriteCloudSea(const Theme& theme, int timezone, vec2 least, vec2 most, int layer = 0,
                          float farFrom = std::numeric_limits<float>::infinity());
std::string WriteHalos(std::string_view mesh, int layer = 0);
// For as long as a stage is looked at they rise, with so many metres of wind to the right.
std::string WriteDriftingLanterns(std::string_view mesh, float wind, int layer = 0);
std::string WriteFences(const Land& land);

// The template that all times of day share: the map's status, and the root of its gimmicks.
std::string PlayName(const Map& map);
std::string WritePlay(const Map& map, const Atlas& atlas);

std::string WriteMapScene(const Map& map, int timezone);
std::string WriteCollisionScene(const Map& map);
std::string WriteFinishScene(const Theme& theme, int timezone);

}  // namespace Radez::QV::Tools::MapKit
