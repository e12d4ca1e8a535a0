/*
 * Hangs teeth of rock below the floors of an island and joins them with its scenery and halos in
 * one mesh. BuildAfloat draws the keels first and then the lanterns of the open sky from one
 * Chance seeded by the land, so an extra draw in Keel shifts everything after it.
 */
#include "tools/art/worldmap/Afloat.h"

namespace Radez::QV::Tools::MapKit {

MeshBuilder Keel(vec3 top, float radius, const Theme& theme, Chance& chance) {
  const auto tooth = [&](vec3 from, float wide, float deep) {
    return MeshBuilder::Lathe({{0, -deep}, {wide * 0.3f, -deep * 0.7f}, {wide * 0.68f, -deep * 0.36f}, {wide, 0}}, wide > 2 ? 8 : 5)
        .Roughen(wide * 0.11f, chance.Next())
        .Flat()
        .Paint(Toned(theme["rock"], -0.3f), Toned(theme["rock"], 0.02f))
        .Move(from);
  };
  MeshBuilder keel = tooth(top, radius, radius * chance.Between(2.2f, 2.8f));
  // Steps of 1 to 1.7 radians that stop before 6 give three to six small teeth, unevenly spaced.
  for (float angle = chance.Share(); angle < 6; angle += chance.Between(1, 1.7f))
    keel.Add(tooth(top + vec3(std::sin(angle), 0, std::cos(angle)) * radius * 0.62f, radius * 0.42f, radius * chance.Between(1.1f, 1.9f)));
  return keel;
}

MeshBuilder BuildAfloat(const Island& island, bool surroundings, float groundSpacing) {
  MeshBuilder mesh = island.BuildScenery(surroundings, groundSpacing);
  mesh.Add(BuildHalos(island).UseMaterial(1));
  // Seen from the side, an island wants more rock below it than one that is only fought on.
  Chance chance(island.land.seed);
  for (const Land::Floor& floor : island.land.floors) {
    // ToEdge is negative inside the land, so a centre 10 from the edge gives a radius of 8.2.
    const float radius = -island.land.ToEdge(floor.shape.Centre()) * 0.82f;
    mesh.Add(Keel(island.land.At(floor.shape.Centre(), -1.9f), radius, *island.theme, chance));
  }
  if (!surroundings) return mesh;
  PropShelf shelf(*island.kit, *island.theme);
  for (const vec2& place : OpenSkyBeside(island, 0.045f)) {
    const Placed lantern{"skyLantern", island.land.At(place, chance.Between(-5, 2)), 0, chance.Between(0.7f, 1.2f)};
    mesh.Add(shelf.Build(lantern)).Add(HalosOf(lantern, *island.kit, *island.theme));
  }
  return mesh;
}

}  // namespace Radez::QV::Tools::MapKit
