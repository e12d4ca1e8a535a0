#pragma once
// The town's island, as content/town/Island.yaml has it. It is seen from its middle outwards, so there is something on every side.
//
//   theme, seed, floors, ways, props...       # as for every island (tools/art/maps/Island.h)
//   islets: [{floors: ..., props: ...}]       # drift about it
//   skies:                                    # noon, evening, night
//     - {colours: ["#ffd9a0", "#3d3284"], stars: 60, moon: {heading: 20, height: 22, radius: 7, colour: "#fff3d0"}, shows:
//     [parts/town/Fireflies]}
#include "tools/art/maps/Island.h"

namespace Radez::QV::Tools::MapKit {

struct HomeIsland {
  struct Sky {
    std::vector<Colour> colours;  // at even steps from the horizon up; the fog has the first
    int stars;
    float moonHeading, moonHeight, moonRadius;
    Colour moonColour;
    std::vector<std::string> shows;  // templates that belong to this time of day

    MeshBuilder Build() const;
    // A round metre of still water that mirrors it, for an eye that looks along z: far off the horizon, near by the heights.
    MeshBuilder BuildWater(const Colour& depth) const;
    Colour At(float height) const;
  };
  static constexpr float SkyRadius = 180;

  static HomeIsland Read(const Entry& file, const Kit& kit);
  void AddPlot(vec3 position, float turn);  // with land below it, and a path to it

  MeshBuilder BuildScenery() const;
  MeshBuilder BuildHalos() const;  // around the lights of the scenery
  MeshBuilder BuildLanterns() const;

  Island island;
  std::vector<Island> islets;
  std::vector<Sky> skies;
};

}  // namespace Radez::QV::Tools::MapKit
