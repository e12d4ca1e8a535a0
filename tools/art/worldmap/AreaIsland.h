#pragma once
// An area of the world map: an island of the kit (tools/art/maps/Island.h) about the origin, with the places of its quests. The
// camera aims at height 0, so the places lie a little above and below that.
//
//   area: 1101
//   firstPlace: 5                                  # its number on the road, 1 where nothing is said
//   places:                                        # by their numbers
//     - {at: [-3, -11]}
//     - {at: [4, -1], ways: [0]}                   # dots mark these of the land's ways, which lead there
//   mooring: {at: [8, -12], above: 0, turn: 30}    # of the airship
//   moving: [{parts/maps/Sails: [3, 13], turn: 10, scale: 1, above: 0}]      # templates, for what does not stand still
#include "tools/art/worldmap/Afloat.h"

namespace Radez::QV::Tools::MapKit {

struct AreaIsland {
  struct Place {
    vec2 at;
    std::vector<int> ways;
  };

  static AreaIsland Read(const Entry& file, const Kit& kit);

  MeshBuilder Build() const;
  // The template of the area's bundle, for an island that the other template shows.
  std::string WriteSettings(const std::string& name, const std::string& modelTemplate) const;

  int id;
  std::size_t firstPlace;
  Island island;
  std::vector<Place> places;
  vec3 mooring;
  float mooringTurn;
  std::string moving;  // children of the model, as a scene writes them

private:
  std::vector<vec2> StepsTo(const Place& place) const;
};

}  // namespace Radez::QV::Tools::MapKit
