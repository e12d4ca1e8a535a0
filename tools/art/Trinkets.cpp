#include "tools/art/Trinkets.h"

#include "tools/art/figures/Descriptions.h"
#include "tools/drawing/Drawing.h"

namespace Radez::QV::Tools {
namespace {

using Engine::vec3;

const Colour steel = *Colour::FromHex("#d5dfee"), gold = *Colour::FromHex("#f2c460"), wood = *Colour::FromHex("#8a5f3f"),
             stone = *Colour::FromHex("#a9a4b8"), leaves = *Colour::FromHex("#5fae6a");

// Of the engine's plain shapes.
class Trinket {
public:
  explicit Trinket(std::string name) : name(std::move(name)) {}

  Trinket& Add(const std::string& shape, const Colour& colour, vec3 at, vec3 size, vec3 turn = vec3(0)) {
    using Figures::Written;
    pieces += "  - {name: piece, position: " + Written(at) + ", scale: " + Written(size) + ", rotation: " + Written(turn) +
              ", components: [MeshRenderer: {shape: " + shape + ", colour: \"#" + colour.ToHex() + "\"}]}\n";
    return *this;
  }
  // The same on both sides.
  Trinket& AddPair(const std::string& shape, const Colour& colour, vec3 right, vec3 size, vec3 turn = vec3(0)) {
    return Add(shape, colour, right, size, turn).Add(shape, colour, right * vec3(-1, 1, 1), size, turn * vec3(1, -1, -1));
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

std::string WriteTownPiece(const std::string& name, std::uint32_t type, std::uint32_t number) {
  const Colour colour = ColourOf(number, 0.5f, 0.9f), wall = Lighter(ColourOf(number + 3, 0.16f, 1), 0.2f);
  const float high = 1 + 0.3f * static_cast<float>(number % 3);
  Trinket piece(name);
  if (type == 2) {
    if (number % 2)
      piece.Add("Capsule", wood, {0, 0.4f, 0}, {0.16f, 0.4f, 0.16f})
          .Add("Sphere", leaves, {0, 1.1f, 0}, vec3(0.9f))
          .Add("Sphere", colour, {0.24f, 1.3f, 0.2f}, vec3(0.5f));
    else
      piece.Add("Cylinder", stone, {0, 0.12f, 0}, {1.2f, 0.24f, 1.2f})
          .Add("Cylinder", stone, {0, 0.5f, 0}, {0.18f, 0.6f, 0.18f})
          .Add("Sphere", colour, {0, 0.86f, 0}, {0.5f, 0.24f, 0.5f});
    return piece.Write("figures/TownPiece");
  }
  if (type == 3) {
    piece.Add("Cylinder", stone, {0, 0.4f, 0}, {0.9f, 0.8f, 0.9f}).Add("Cylinder", colour, {0, 0.86f, 0}, {1.05f, 0.12f, 1.05f});
    piece.Add("Capsule", steel, {0.2f, 1.1f, 0}, {0.2f, 0.4f, 0.2f}).Add("Sphere", gold, {-0.2f, 1.06f, 0.1f}, vec3(0.3f));
    return piece.Write("figures/TownPiece");
  }
  piece.Add("Box", stone, {0, 0.06f, 0}, {2.1f, 0.12f, 1.9f}).Add("Box", wall, {0, high / 2, 0}, {1.7f, high, 1.5f});
  piece.AddPair("Box", colour, {0.5f, high + 0.36f, 0}, {1.3f, 0.12f, 1.8f}, {0, 0, -38})
      .Add("Cone", wall, {0, high + 0.3f, 0}, {1.6f, 0.6f, 1.4f});
  piece.Add("Box", wood, {0, 0.34f, 0.75f}, {0.36f, 0.6f, 0.06f}).Add("Sphere", gold, {0.1f, 0.34f, 0.79f}, vec3(0.05f));
  piece.AddPair("Box", *Colour::FromHex("#bfe6ff"), {0.52f, high * 0.6f, 0.755f}, {0.3f, 0.3f, 0.04f});
  piece.Add("Box", stone, {0.5f, high + 0.7f, -0.3f}, {0.22f, 0.6f, 0.22f});
  return piece.Write("figures/TownPiece");
}

}  // namespace Radez::QV::Tools
