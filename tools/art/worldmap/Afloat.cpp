#include "tools/art/worldmap/Afloat.h"

namespace Radez::QV::Tools::MapKit {

MeshBuilder Halo(vec3 at, float radius, const Colour& colour) {
  constexpr float eyePitch = 26;
  return MeshBuilder::Lathe({{1, 0}, {0.45f, 0}, {0, 0}}, 10)
      .Paint([&](const Engine::MeshVertex& vertex) {
        const float near = std::max(1 - glm::length(vertex.position), 0.0f);
        return colour.WithAlpha(colour.a * near * near);
      })
      .Move({0, 0.5f, 0})  // before what it surrounds
      .Scale(radius)
      .Turn({eyePitch - 90, 0, 0})
      .Move(at)
      .UseMaterial(1);
}

MeshBuilder HalosOf(const Placed& placed, const Kit& kit, const Theme& theme) {
  MeshBuilder halos;
  for (const Prop::Part& part : kit.props.at(placed.prop).parts) {
    const bool liesAbout = part.form == Prop::Form::Ball || part.form == Prop::Form::Gem;
    const float size = (part.size.x + part.size.y + part.size.z) / 3;
    if (part.glow < 0.85f || size < 0.33f || part.form == Prop::Form::Disc) continue;
    for (int copy = 0; copy < part.around; ++copy) {
      const float turn = placed.turn + 360.0f * static_cast<float>(copy) / static_cast<float>(part.around);
      const vec3 middle = Engine::TurnAbout(Engine::Axis::Up, turn) * (part.at + vec3(0, liesAbout ? 0 : part.size.y / 2, 0));
      const Colour colour = theme[part.colour] * Colour{1, 0.78f, 0.55f, part.form == Prop::Form::Box ? 0.25f : 0.42f};
      halos.Add(Halo(placed.at + middle * placed.scale, (0.3f + size * 1.35f) * placed.scale, colour));
    }
  }
  return halos;
}

MeshBuilder Keel(vec3 top, float radius, const Theme& theme, Chance& chance) {
  const auto tooth = [&](vec3 from, float wide, float deep) {
    return MeshBuilder::Lathe({{0, -deep}, {wide * 0.3f, -deep * 0.7f}, {wide * 0.68f, -deep * 0.36f}, {wide, 0}}, wide > 2 ? 8 : 5)
        .Roughen(wide * 0.11f, chance.Next())
        .Flat()
        .Paint(Toned(theme["rock"], -0.3f), Toned(theme["rock"], 0.02f))
        .Move(from);
  };
  MeshBuilder keel = tooth(top, radius, radius * chance.Between(2.2f, 2.8f));
  for (float angle = chance.Share(); angle < 6; angle += chance.Between(1, 1.7f))
    keel.Add(tooth(top + vec3(std::sin(angle), 0, std::cos(angle)) * radius * 0.62f, radius * 0.42f, radius * chance.Between(1.1f, 1.9f)));
  return keel;
}

MeshBuilder BuildAfloat(const Island& island, bool surroundings, float groundSpacing) {
  MeshBuilder mesh = island.BuildScenery(surroundings, groundSpacing);
  PropShelf shelf(*island.kit, *island.theme);
  for (const Placed& placed : Scatter(island, shelf, surroundings)) mesh.Add(HalosOf(placed, *island.kit, *island.theme));
  // Seen from the side, an island wants more rock below it than one that is only fought on.
  Chance chance(island.land.seed);
  for (const Land::Floor& floor : island.land.floors) {
    const float radius = -island.land.ToEdge(floor.shape.Centre()) * 0.82f;
    mesh.Add(Keel(island.land.At(floor.shape.Centre(), -1.9f), radius, *island.theme, chance));
  }
  return mesh;
}

bool IsEverSeen(vec3 facing, float steepest) {
  constexpr float flattest = -8;  // the bend of the world tips far things away
  constexpr float aside = 0.32f;  // to the edge of a wide screen
  for (const float pitch : {glm::radians(flattest), glm::radians(steepest)})
    for (const float x : {-aside, aside})
      if (glm::dot(facing, vec3(x, -std::sin(pitch), std::cos(pitch))) < 0) return true;
  return false;
}

}  // namespace Radez::QV::Tools::MapKit
