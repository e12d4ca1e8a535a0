#pragma once
// What areas and regions share. All is laid out before an eye that looks along z and a little down, as the map's camera always does.
#include "tools/art/maps/Lanterns.h"
#include "tools/art/maps/Scatter.h"

namespace Radez::QV::Tools::MapKit {

constexpr float MapScale = 2.4f;  // units of the world map for one of the kit

// The rock that hangs below land: a tooth with smaller ones about it.
MeshBuilder Keel(vec3 top, float radius, const Theme& theme, Chance& chance);

// An island's scenery with its halos and keels; with `surroundings` also the islets and lanterns that float about it.
MeshBuilder BuildAfloat(const Island& island, bool surroundings, float groundSpacing = FineGround);

// Whether the map's camera ever sees a surface that faces this way. It looks down on it by `steepest` degrees at most.
bool IsEverSeen(vec3 facing, float steepest = 60);

}  // namespace Radez::QV::Tools::MapKit
