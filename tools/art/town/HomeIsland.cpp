/*
 * Shapes the town's island, its islets, lanterns and skies as meshes for an eye in the middle.
 * Read fills in the islands and a sky for each daylight, and AddPlot may then add land; the
 * builders take what is there when they run, so plots have to come first. Flat pieces such as
 * halos, stars and the moon go through one helper that turns them to the middle. A sky's wall
 * takes its colours from the height alone, and the water looks its own up on the same scale.
 */
#include "tools/art/town/HomeIsland.h"

#include "tools/art/worldmap/Afloat.h"

namespace Radez::QV::Tools::MapKit {
namespace {

constexpr float skyFoot = -14, skyReach = 38;  // the heights between which its colours change: what the camera sees of it
// The radius of a plot's land, how far short of the plot's centre its path ends, half the path's
// width, and how far from the middle paths begin.
constexpr float plotLand = 3.4f, plotGate = 3.85f, pathHalfWidth = 0.95f, squareRadius = 5.5f;

vec3 Towards(float heading) { return Engine::TurnAbout(Engine::Axis::Up, heading) * vec3(0, 0, 1); }
// The reverse of Towards: (1, 0, 0) gives 90 degrees. Height plays no part, so a piece that hangs
// high still stands upright.
float HeadingTo(vec3 place) { return glm::degrees(std::atan2(place.x, place.z)); }

// What was shaped for an eye that looks along z, before one that looks there from the middle.
MeshBuilder FacingMiddle(MeshBuilder piece, vec3 place) { return std::move(piece.Turn({0, HeadingTo(place), 0}).Move(place)); }

// FacingMiddle adds the heading to the turn, so it is taken off first: a turn of 30 at heading 90
// goes in as -60 and ends at 30. The halos so stay at the prop's lights and yet face the middle.
MeshBuilder RoundHalos(const Placed& placed, const Island& island) {
  return FacingMiddle(HalosOf({placed.prop, vec3(0), placed.turn - HeadingTo(placed.at), placed.scale}, *island.kit, *island.theme),
                      placed.at);
}

Shape FootprintOf(const Placed& placed, const Island& island) { return Shape::Round(placed.Place(), vec2(island.FootOf(placed) + 0.2f)); }

HomeIsland::Sky ReadSky(const ContentNode& node) {
  const Entry entry(node, {"colours", "stars", "moon", "shows"});
  const Entry moon(entry.At("moon"), {"heading", "height", "radius", "colour"});
  HomeIsland::Sky sky{.colours = {},
                      .stars = entry.Get("stars", 0),
                      .moonHeading = moon.Need<float>("heading"),
                      .moonHeight = moon.Need<float>("height"),
                      .moonRadius = moon.Need<float>("radius"),
                      .moonColour = ReadHexColour(moon.At("colour")),
                      .shows = entry.All<std::string>("shows")};
  for (const ContentNode& colour : entry.List("colours")) sky.colours.push_back(ReadHexColour(colour));
  // At mixes two neighbours and Build divides by the number of steps between colours, so one
  // colour isn't enough.
  if (sky.colours.size() < 2) node.Refuse("a sky needs two colours");
  return sky;
}

Island ReadSeenFromWithin(const Entry& entry, const Kit& kit) {
  Island island = Island::Read(entry, kit);
  island.isSeenFromWithin = true;
  // Covers the props read from the file; AddPlot adds the footprint of its own, as it comes later.
  for (const Placed& placed : island.props) island.clearings.push_back(FootprintOf(placed, island));
  return island;
}

}  // namespace

HomeIsland HomeIsland::Read(const Entry& file, const Kit& kit) {
  // Made for its list of keys alone and then dropped.
  Entry(file.Node(), {"theme", "seed", "floors", "ways", "banks", "ponds", "props", "islets", "skies"});
  HomeIsland home{ReadSeenFromWithin(file, kit), {}, {}};
  for (const ContentNode& node : file.List("islets"))
    home.islets.push_back(ReadSeenFromWithin(Entry(node, {"theme", "seed", "floors", "ponds", "props"}), kit));
  for (const ContentNode& node : file.List("skies")) home.skies.push_back(ReadSky(node));
  // A sky is looked up by the number of its time of day, so the counts have to agree.
  if (home.skies.size() != kit.daylights.size()) file.Node().Refuse("every time of day needs a sky");
  return home;
}

// Land and path follow from the place: a plot at (10, 0, 0) gets a round bank about (10.6, 0) and
// a path along x from 5.5 to 6.15. The very middle has no direction outwards, so a plot can't
// stand there.
void HomeIsland::AddPlot(vec3 position, float turn) {
  const vec2 place(position.x, position.z), outwards = Engine::Normalized(place);
  island.props.push_back({"plot", position, turn});
  island.land.banks.push_back(Shape::Round(place + outwards * 0.6f, vec2(plotLand)));
  island.clearings.push_back(FootprintOf(island.props.back(), island));
  const vec2 from = outwards * squareRadius, to = place - outwards * plotGate;
  // The bounds take in the path's width, here (4.55, -0.95) to (7.1, 0.95), and min and max keep
  // them in order whichever way it runs.
  island.land.ways.push_back({{.points = {from, to},
                               .halfWidth = pathHalfWidth,
                               .least = glm::min(from, to) - pathHalfWidth,
                               .most = glm::max(from, to) + pathHalfWidth},
                              WayKind::Paved});
}

MeshBuilder HomeIsland::BuildScenery() const {
  MeshBuilder scenery = island.BuildScenery(false);
  for (const Island& islet : islets) scenery.Add(islet.BuildScenery(false));
  return scenery;
}

// Each island is scattered with a shelf of its own kit and theme. The halos make up a mesh of
// their own, so they go to the first material.
MeshBuilder HomeIsland::BuildHalos() const {
  MeshBuilder halos;
  const auto add = [&](const Island& each) {
    PropShelf shelf(*each.kit, *each.theme);
    for (const Placed& placed : Scatter(each, shelf)) halos.Add(RoundHalos(placed, each));
  };
  add(island);
  std::ranges::for_each(islets, add);
  return std::move(halos.UseMaterial(0));
}

// The lanterns that hold the island up.
MeshBuilder HomeIsland::BuildLanterns() const {
  PropShelf shelf(*island.kit, *island.theme);
  // Seeded by the land, so the lanterns stay as they are until its seed or the draws below change.
  Chance chance(island.land.seed);
  MeshBuilder lanterns;
  for (int count = 0; count < 260; ++count) {
    const float away = chance.Between(19, 70);
    // Heights spread with the distance: from 3.05 to 7.8 at 19 away, but from 0.5 to 18 at 70.
    const vec3 place = Towards(chance.Between(0, 360)) * away + vec3(0, chance.Between(-0.05f, 0.2f) * away + 4, 0);
    const Placed lantern{"skyLantern", place, 0, chance.Between(0.8f, 1.4f)};
    lanterns.Add(shelf.Build(lantern)).Add(RoundHalos(lantern, island));
  }
  return lanterns;
}

// --- The sky: a painted wall all round ---

Colour HomeIsland::Sky::At(float height) const {
  // With three colours there are two steps: height 25 gives 39 / 52 * 2 = 1.5, halfway between the
  // second and the third. The clamp ends just below the last step, so that below + 1 is still a
  // colour; heights outside the range take the end colours.
  const float steps = static_cast<float>(colours.size() - 1);
  const float place = std::clamp((height - skyFoot) / (skyReach - skyFoot) * steps, 0.0f, steps - 0.001f);
  const auto below = static_cast<std::size_t>(place);
  return Engine::Lerp(colours[below], colours[below + 1], place - std::floor(place));
}

MeshBuilder HomeIsland::Sky::Build() const {
  // A ring at each colour's own height, as the paint is set at the vertices. The foot at -80 and
  // the closed top lie outside the range and repeat the first and last colour.
  std::vector<vec2> outline{{SkyRadius, -80}};
  for (std::size_t step = 0; step < colours.size(); ++step)
    outline.emplace_back(SkyRadius, glm::mix(skyFoot, skyReach, static_cast<float>(step) / static_cast<float>(colours.size() - 1)));
  outline.emplace_back(0, SkyRadius);
  MeshBuilder sky = MeshBuilder::Lathe(outline, 32).InsideOut().Paint([this](const Engine::MeshVertex& at) { return At(at.position.y); });

  // A lathe of height 0 lies flat, so it is stood up before it is turned to the middle. The last
  // number is the distance in front of the wall: stars 3, glow 5, moon 7, craters 8, so that each
  // covers what is behind it.
  const auto hang = [&](const MeshBuilder& flat, float heading, float height, float nearer) {
    sky.Add(FacingMiddle(MeshBuilder(flat).Turn({-90, 0, 0}), Towards(heading) * (SkyRadius - nearer) + vec3(0, height, 0)));
  };
  Chance chance(static_cast<std::uint32_t>(stars));
  for (int star = 0; star < stars; ++star) {
    // The root thickens the stars upwards: a draw of 0.25 becomes 0.5 and height 20, so about
    // three quarters hang above that.
    const float share = std::sqrt(chance.Share()), height = glm::mix(2.0f, skyReach, share);
    const float size = chance.Between(0.16f, 0.3f) * (chance.Happens(0.1f) ? 1.8f : 1);
    hang(MeshBuilder::Lathe({{size, 0}, {0, 0}}, 4)
             .Paint(Engine::Lerp(At(height), Colour{1, 0.96f, 0.85f}, share * chance.Between(0.6f, 1.5f))),
         chance.Between(0, 360), height, 3);
  }
  // Its glow fades into the wall.
  const float glow = moonRadius * 2.6f;
  // The rings between rim and moon carry the fade: near is squared, which gives 0 at the rim and
  // about 0.38 at the moon's edge. The disc is painted while it lies flat, and its z becomes
  // height once it hangs.
  hang(MeshBuilder::Lathe({{glow, 0}, {glow * 0.8f, 0}, {glow * 0.6f, 0}, {moonRadius, 0}, {0, 0}}, 24)
           .Paint([&](const Engine::MeshVertex& at) {
             const float near = 1 - glm::length(at.position) / glow;
             return Engine::Lerp(At(moonHeight + at.position.z), moonColour, near * near);
           }),
       moonHeading, moonHeight, 5);
  // A crater's sideways place is an arc on the wall, so it is divided by the wall's radius and
  // turned into degrees of heading.
  hang(MeshBuilder::Lathe({{moonRadius, 0}, {0, 0}}, 32).Paint(moonColour), moonHeading, moonHeight, 7);
  // Aside, up and across, in parts of its radius.
  for (const vec3& crater : {vec3(0.32f, 0.1f, 0.3f),
                             {-0.38f, 0.3f, 0.22f},
                             {-0.15f, -0.42f, 0.19f},
                             {0.42f, -0.45f, 0.12f},
                             {0.06f, 0.62f, 0.14f},
                             {-0.62f, -0.12f, 0.1f}})
    hang(MeshBuilder::Lathe({{crater.z * moonRadius, 0}, {0, 0}}, 14).Paint(Engine::Lerp(moonColour, At(moonHeight), 0.13f)),
         moonHeading + glm::degrees(crater.x * moonRadius / SkyRadius), moonHeight + crater.y * moonRadius, 8);
  return sky;
}

MeshBuilder HomeIsland::Sky::BuildWater(const Colour& depth) const {
  // Bends the unit square into a disc of radius 1: each row is as wide as the circle is there,
  // down to a point at both ends.
  const auto place = [](vec2 at) {
    const float ahead = at.y * 2 - 1;
    return vec3((at.x * 2 - 1) * std::sqrt(1 - ahead * ahead), 0, ahead);
  };
  return MeshBuilder::Sheet(10, 48, place).Paint([&](const Engine::MeshVertex& vertex) {
    const vec3 at = vertex.position;
    // Long low waves lie across, and are narrower the farther they are.
    const float waves = std::sin(at.z * (15 + 4 * at.z) + 1.6f * std::sin(at.x * 2.6f + at.z * 4));
    // Far off, at z = 1, the mix is about 0.92 and the height about -10; near by it is 0.12 and
    // about 32. Waves shift it by 0.07 at most, so it stays within the sky's range.
    const float height = glm::mix(skyReach, skyFoot, 0.52f + 0.4f * at.z + 0.07f * waves);
    const float rim = glm::smoothstep(0.72f, 1.0f, glm::length(at));
    return Engine::Lerp(Engine::Lerp(Engine::Lerp(At(height), depth, 0.3f), colours[0], 0.07f + 0.07f * waves),
                        depth * Colour{0.45f, 0.45f, 0.6f}, rim * 0.75f);
  });
}

}  // namespace Radez::QV::Tools::MapKit
