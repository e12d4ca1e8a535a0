/*
 * Builds the glow about bright prop parts and the flat paper lanterns of the sky. BuildHalos
 * scatters an island's props and lets HalosOf put a Halo around what shines of each. Lists of
 * lanterns come from ReleasedLanterns or BuildRisingLanterns, and BuildPaperLanterns joins them
 * into one mesh, farthest first. ClimbOfLanterns sets both the gap between twins here and the way
 * that the scene moves their mesh, so both must go on using it.
 */
#include "tools/art/maps/Lanterns.h"

#include "tools/art/effects/EffectMeshes.h"
#include "tools/art/maps/BattleView.h"
#include "tools/art/maps/Scatter.h"

namespace Radez::QV::Tools::MapKit {
namespace {

constexpr float withinCloudSea = -16, aboveBattleCamera = 14;

// Between the battle's camera and whoever fights, a lantern would be as large as a boss.
bool IsBeforeBattle(const Land& land, vec2 place) {
  constexpr float farthestCamera = 26, halfPicture = 13;  // metres, degrees
  // Samples a fan around +z, 6 degrees and 1.5 metres apart, and stops at the first point inside a
  // fence.
  for (float aside = -BattleView::WidestTurn - halfPicture; aside <= BattleView::WidestTurn + halfPicture; aside += 6)
    for (float away = 0; away < farthestCamera; away += 1.5f) {
      const float angle = glm::radians(aside);
      if (land.ToFence(place + vec2(std::sin(angle), std::cos(angle)) * away) < 0) return true;
    }
  return false;
}

}  // namespace

MeshBuilder Halo(vec3 at, float radius, const Colour& colour) {
  constexpr float eyePitch = 26;
  return MeshBuilder::Lathe({{1, 0}, {0.45f, 0}, {0, 0}}, 10)
      .Paint([&](const Engine::MeshVertex& vertex) {
        // Measured while the rim still lies at 1, so before Scale: the middle ring keeps 0.55 *
        // 0.55 = 0.30 of the alpha, the rim none.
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
      // Balls and gems are lit around `at` itself, other forms half their height above it.
      const vec3 middle = Engine::TurnAbout(Engine::Axis::Up, turn) * (part.at + vec3(0, liesAbout ? 0 : part.size.y / 2, 0));
      const Colour colour = theme[part.colour] * Colour{1, 0.78f, 0.55f, part.form == Prop::Form::Box ? 0.25f : 0.42f};
      halos.Add(Halo(placed.at + middle * placed.scale, (0.3f + size * 1.35f) * placed.scale, colour));
    }
  }
  return halos;
}

MeshBuilder BuildHalos(const Island& island) {
  PropShelf shelf(*island.kit, *island.theme);
  MeshBuilder halos;
  for (const Placed& placed : Scatter(island, shelf)) halos.Add(HalosOf(placed, *island.kit, *island.theme));
  // Halo chose the second material. Here halos are the whole mesh, so they move to the first.
  return std::move(halos.UseMaterial(0));
}

MeshBuilder BuildPaperLanterns(std::vector<Placed> lanterns, float eyePitch) {
  constexpr float halfHeight = 0.3f;
  // The nearer one lies over the farther.
  std::ranges::stable_sort(lanterns, std::greater(), [](const Placed& lantern) { return lantern.at.z; });
  MeshBuilder all;
  for (const Placed& lantern : lanterns) {
    MeshBuilder paper = EffectMeshes().at("lantern");
    all.Add(paper.Scale(halfHeight * lantern.scale).Turn({0, 0, lantern.turn}).Turn({eyePitch, 0, 0}).Move(lantern.at));
  }
  return all;
}

std::vector<Placed> ReleasedLanterns(std::uint32_t seed, int count, float nearest, float farthest) {
  Chance chance(seed);
  std::vector<Placed> lanterns;
  for (; count > 0; --count) {
    const float away = chance.Between(nearest, farthest);
    // Spread and height grow with the distance: 10 metres away, a lantern is up to 7 aside and 0.5
    // to 4 up.
    lanterns.push_back({"skyLantern", {chance.Between(-0.7f, 0.7f) * away, chance.Between(0.05f, 0.4f) * away, away}});
  }
  return lanterns;
}

MeshBuilder BuildRisingLanterns(const Island& island) {
  const float climb = ClimbOfLanterns(island.land);
  Chance chance(island.land.seed + 17);
  std::vector<Placed> lanterns;
  for (const vec2& place : OpenSkyBeside(island, 0.18f)) {
    if (IsBeforeBattle(island.land, place)) continue;
    Placed lantern{
        "skyLantern", {place.x, withinCloudSea + climb * chance.Share(), place.y}, chance.Between(-9, 9), chance.Between(0.85f, 1.3f)};
    lanterns.push_back(lantern);
    // Once the mesh has risen by one climb, this twin hangs where the first one began.
    lantern.at.y -= climb;
    lanterns.push_back(lantern);
  }
  return BuildPaperLanterns(std::move(lanterns), 30);
}

float ClimbOfLanterns(const Land& land) {
  // Needs at least one floor. With the highest at 2, the climb is 2 + 14 + 16 = 32 metres.
  return std::ranges::max(land.floors, {}, &Land::Floor::height).height + aboveBattleCamera - withinCloudSea;
}

}  // namespace Radez::QV::Tools::MapKit
