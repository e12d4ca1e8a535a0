/*
 * Models an airship from simple solids, and its propeller as a mesh of its own. Boat and Balloon
 * are each built about their own origin, and BuildAirship then lifts the balloon by 3.9 over the
 * boat; the ropes in Boat are cut to that height.
 */
#include "tools/art/worldmap/Airship.h"

namespace Radez::QV::Tools {
namespace {

struct Livery {
  static Colour Of(std::string_view hex) { return *Colour::FromHex(hex); }
  Colour canvas = Of("#fff1d6"), red = Of("#e2553f"), wood = Of("#c98a4e"), darkWood = Of("#74452f"), gold = Of("#ffc94d"),
         light = Of("#ffdf8a");
};

// Pointed at the stern, blunt at the bow; its gores run from one to the other.
MeshBuilder Balloon(const Livery& livery) {
  constexpr int gores = 10;
  const auto radiusAt = [](float along) {
    // The max keeps a sine that rounds to just below 0 at the tip out of pow, which would give
    // NaN.
    return 2.1f * std::pow(std::max(std::sin(along * glm::pi<float>()), 0.0f), 0.62f) * (0.8f + 0.35f * along);
  };
  MeshBuilder balloon;
  for (int gore = 0; gore < gores; ++gore)
    balloon.Add(MeshBuilder::Sheet(2, 14, [&](vec2 at) {
                  // Each gore spans a tenth of the turn: gore 3 runs from 108 to 144 degrees. Its
                  // middle column, at.x 0.5, bulges by 3 percent.
                  const float angle = glm::two_pi<float>() * (static_cast<float>(gore) + at.x) / gores;
                  // The cosine packs the rows towards both tips, where the radius changes fastest:
                  // a quarter of the rows covers the first 0.15 of the length.
                  const float along = 0.5f - 0.5f * std::cos(at.y * glm::pi<float>()),
                              radius = radiusAt(along) * (at.x == 0.5f ? 1.03f : 1);
                  return vec3(radius * std::sin(angle), radius * std::cos(angle), (along - 0.5f) * 9);
                }).Paint(gore % 2 ? livery.canvas : livery.red));
  for (const float along : {0.3f, 0.72f})
    balloon.Add(MeshBuilder::Ring(radiusAt(along) * 1.02f, 0.2f, 20).Turn({90, 0, 0}).Move({0, 0, (along - 0.5f) * 9}).Paint(livery.gold));
  balloon.Add(MeshBuilder::Ball(vec3(0.7f), 8).Move({0, 0, 4.5f}).Paint(livery.gold));
  const MeshBuilder fin =
      MeshBuilder::Plate({{-2.4f, 1.3f}, {-3.9f, 2.4f}, {-4.9f, 2.3f}, {-4.3f, 0.3f}}, 0.14f).Turn({0, -90, 0}).Paint(livery.red);
  // No fin at 180 degrees, since the boat hangs there.
  for (const float roll : {0.0f, 90.0f, -90.0f}) balloon.Add(MeshBuilder(fin).Turn({0, 0, roll}));
  return balloon;
}

MeshBuilder Boat(const Livery& livery) {
  const auto shipShape = [](vec3 point) {
    // Only the bow half narrows, down to 0.65 at its tip, while both ends rise by 0.35. Hull, deck
    // and rail go through the same warp, so they keep meeting.
    const float taper = 1 - 0.35f * std::max(point.z, 0.0f);
    return vec3(point.x * 1.25f * taper, point.y + 0.35f * point.z * point.z, point.z * 2.9f);
  };
  MeshBuilder boat;
  boat.Add(
      MeshBuilder::Lathe({{0, -1.2f}, {0.55f, -1.05f}, {0.88f, -0.5f}, {1, 0.2f}}, 14).Warp(shipShape).Paint(livery.darkWood, livery.wood));
  boat.Add(MeshBuilder::Lathe({{1, 0.1f}, {0.5f, 0.05f}, {0, 0.05f}}, 14).Warp(shipShape).Paint(livery.wood));
  boat.Add(MeshBuilder::Ring(1, 0.13f, 14).Move({0, 0.22f, 0}).Warp(shipShape).Paint(livery.gold));
  boat.Add(MeshBuilder::Box({1.3f, 1, 1.3f}, 0.12f).Move({0, 0.65f, -1.4f}).Paint(livery.canvas));
  // Slightly wider than the cabin, so it shows as a lit window on both sides.
  boat.Add(MeshBuilder::Box({1.36f, 0.4f, 0.6f}).Move({0, 0.75f, -1.4f}).Paint(livery.light).Glow());
  boat.Add(MeshBuilder::Tube({{{0, 0.3f, 2.6f}, 0.12f}, {{0, 1, 4}, 0.06f}}, 5).Paint(livery.darkWood));
  boat.Add(MeshBuilder::Ball({0.6f, 0.75f, 0.6f}, 8).Move({0, 0.45f, 3.9f}).Paint(livery.light).Glow());
  for (const float side : {-1.0f, 1.0f}) {
    for (const float z : {-1.8f, 1.9f})
      boat.Add(MeshBuilder::Tube({{{side * 0.85f, 0.3f, z}, 0.06f}, {{side * 1.5f, 2.7f, z}, 0.06f}}, 4).Paint(livery.darkWood).Unlined());
    for (const float z : {-1.0f, 0.0f, 1.0f})
      boat.Add(MeshBuilder::Ball(vec3(0.34f), 6).Move({side * (1.13f - 0.17f * std::max(z, 0.0f)), -0.25f, z}).Paint(livery.light).Glow());
  }
  return boat;
}

}  // namespace

MeshBuilder BuildAirship() {
  const Livery livery;
  return Boat(livery).Add(Balloon(livery).Move({0, 3.9f, 0}));
}

MeshBuilder BuildPropeller() {
  const Livery livery;
  MeshBuilder propeller = MeshBuilder::Ball({0.4f, 0.4f, 0.9f}, 6).Paint(livery.gold);
  // The last turn must follow the move: it carries the blades round the hub, and before the move
  // it would leave all three above it.
  for (const float roll : {0.0f, 120.0f, 240.0f})
    propeller.Add(MeshBuilder::Ball({0.45f, 1.1f, 0.12f}, 6).Turn({0, 30, 0}).Move({0, 0.6f, 0}).Turn({0, 0, roll}).Paint(livery.canvas));
  return propeller;
}

}  // namespace Radez::QV::Tools
