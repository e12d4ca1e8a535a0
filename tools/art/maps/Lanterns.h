#pragma once
// The lights of an island: the halos about its lamps, and the paper lanterns in its sky.
#include "tools/art/maps/Island.h"

namespace Radez::QV::Tools::MapKit {

// A round light that fades to its rim and faces an eye that looks along z and a little down. It uses the second material, which adds.
MeshBuilder Halo(vec3 at, float radius, const Colour& colour);
// Around all that shines of a prop.
MeshBuilder HalosOf(const Placed& placed, const Kit& kit, const Theme& theme);
// Around all the lamps of an island, as a mesh of one material.
MeshBuilder BuildHalos(const Island& island);

// Flat, each in a haze of its own light, for an eye that looks along z and so many degrees down. They want a see-through material.
MeshBuilder BuildPaperLanterns(std::vector<Placed> lanterns, float eyePitch = 0);
// Behind a stage's origin, between these distances.
std::vector<Placed> ReleasedLanterns(std::uint32_t seed, int count, float nearest, float farthest);

// Lanterns come out of the cloud sea beside a map, and rise past its camera, but never before it. Each has a twin one climb below it, so
// that nobody sees the mesh begin its way anew.
MeshBuilder BuildRisingLanterns(const Island& island);
float ClimbOfLanterns(const Land& land);

}  // namespace Radez::QV::Tools::MapKit
