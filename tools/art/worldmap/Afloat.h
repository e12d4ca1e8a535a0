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

// The map's camera. The bend of the world tips far things away from it, as if it looked up.
constexpr Gaze MapGaze(float steepest = 60) { return {.flattest = -8, .steepest = steepest, .aside = 0.32f}; }

}  // namespace Radez::QV::Tools::MapKit
