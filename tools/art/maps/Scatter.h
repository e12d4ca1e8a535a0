#pragma once
#include "tools/art/maps/Chance.h"
#include "tools/art/maps/Island.h"

namespace Radez::QV::Tools::MapKit {

// The kit's props in one theme, each built in a few variations.
class PropShelf {
public:
  PropShelf(const Kit& kit, const Theme& theme) : kit(kit), theme(theme) {}

  MeshBuilder Build(const Placed& placed);
  vec2 SizeOf(const Placed& placed);  // its radius and its height

private:
  struct Built {
    std::vector<MeshBuilder> variations;
    vec2 size;
  };
  const Built& Find(const std::string& name);

  const Kit& kit;
  const Theme& theme;
  std::map<std::string, Built> built;
};

const std::string& Pick(const Theme::Picks& picks, Chance& chance);

// What was placed by hand, and all that the theme adds: along the edges, never in the way, and nothing tall between the battle's camera
// and the ground that is walked on.
std::vector<Placed> Scatter(const Island& island, PropShelf& shelf);

// Places off the island's edges where nothing hides the walkers from the battle's camera, however high it floats.
std::vector<vec2> OpenSkyBeside(const Island& island, float perSquareMetre);

}  // namespace Radez::QV::Tools::MapKit
