#pragma once
// What surrounds the areas of a region, in units of the world map. The areas lie along z, the first at the origin.
//
//   number: 1                          # the SkyNo, TerrainNo and LightNo of the regions that have it
//   themes: [meadow, woods]            # of the islets about each area
//   sky: ["#ffd9a0", "#3d3284"]        # at even steps from the horizon up; the fog has the first
//   stars: 60
//   moon: {at: [200, 300], radius: 40}
//   clouds: {light: "#ffd0a0", shade: "#7c55a4", towers: 9}
//   light: {sun: "#ffc896", sky: "#8680b0", ground: "#8a5c70", angles: [30, 62], fog: [220, 1300]}
#include "tools/art/worldmap/Afloat.h"

namespace Radez::QV::Tools::MapKit {

struct Cloudscape {
  static Cloudscape Read(const Entry& file, const Kit& kit);

  MeshBuilder BuildSky() const;
  MeshBuilder BuildSea() const;
  MeshBuilder BuildClouds() const;    // with islets between them
  MeshBuilder BuildLanterns() const;  // that show the way from area to area
  std::string WriteLight() const;

  const Kit* kit;
  int number;
  std::vector<const Theme*> themes;
  std::vector<Colour> sky;
  int stars, towers;
  vec2 moon;
  float moonRadius;
  Daylight light;
  vec2 fog;

private:
  Colour SkyAt(float height) const;
  using Domes = std::vector<MeshBuilder::Dome>;
  MeshBuilder Cloud(vec3 foot, vec3 size, int puffs, int finePuffs, Chance& chance, Domes& domes) const;
  void AddIslets(MeshBuilder& sea, Chance& chance) const;
};

}  // namespace Radez::QV::Tools::MapKit
