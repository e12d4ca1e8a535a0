#include "tools/art/Trinkets.h"

#include "tools/art/Descriptions.h"
#include "tools/drawing/Drawing.h"

namespace Radez::QV::Tools {
namespace {

using Engine::vec3;

const Colour gold = *Colour::FromHex("#f2c460");

// Of the engine's plain shapes.
class Trinket {
public:
  explicit Trinket(std::string name) : name(std::move(name)) {}

  Trinket& Add(const std::string& shape, const Colour& colour, vec3 at, vec3 size, vec3 turn = vec3(0)) {
    pieces += "  - {name: piece, position: " + Written(at) + ", scale: " + Written(size) + ", rotation: " + Written(turn) +
              ", components: [MeshRenderer: {shape: " + shape + ", colour: \"#" + colour.ToHex() + "\"}]}\n";
    return *this;
  }
  // As a copy of a template: what it can do stands there.
  std::string Write(const std::string& original) const { return "template: " + original + "\nname: " + name + "\nchildren:\n" + pieces; }

private:
  std::string name, pieces;
};

}  // namespace

std::string WriteThing(const std::string& name, std::uint32_t code) {
  const Colour colour = ColourOf(code);
  Trinket thing(name);
  thing.Add("Cone", colour, {0, 0.36f, 0}, {0.26f, 0.24f, 0.26f})
      .Add("Cone", Darker(colour, 0.25f), {0, 0.14f, 0}, {0.26f, 0.22f, 0.26f}, {180, 0, 0});
  thing.Add("Cylinder", gold, {0, 0.25f, 0}, {0.28f, 0.03f, 0.28f});
  return thing.Write("figures/Thing");
}

}  // namespace Radez::QV::Tools
