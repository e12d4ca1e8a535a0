/*
 * Builds what surrounds the areas of a region: the light, a painted wall for a sky, and a sea of
 * clouds with islets and lanterns. The areas lie areaSpace apart along z, one for each theme, so
 * the number of themes sets how far the sea reaches. BuildSky colours its wall through SkyAt and
 * blends stars, corona and streaks into the same colours. BuildSea joins BuildClouds, which adds
 * the islets, with BuildLanterns, and then drops the triangles that the camera can't see. Sky,
 * clouds and lanterns each seed a Chance of their own from the region's number, so a change to one
 * leaves the others as they were.
 */
#include "tools/art/worldmap/Cloudscape.h"

#include "tools/art/maps/SceneText.h"
#include "tools/art/maps/Terrain.h"

namespace Radez::QV::Tools::MapKit {
namespace {

using Engine::Lerp;
using Engine::MeshVertex;

constexpr float areaSpace = 300;
constexpr float seaLevel = -62, seaBegins = -130, seaReaches = 1250;  // beyond the last area
constexpr float skyDistance = 1500, skyHeight = 560, skyHalfWidth = 1500;

// Of what the camera can see there, with some to spare.
float HalfWidthAt(float z) { return 70 + (z - seaBegins) * 0.25f; }

}  // namespace

Cloudscape Cloudscape::Read(const Entry& file, const Kit& kit) {
  Entry(file.Node(), {"number", "themes", "sky", "stars", "moon", "clouds", "light"});
  const Entry moon(file.At("moon"), {"at", "radius"}), clouds(file.At("clouds"), {"light", "shade", "towers"});
  const Entry light(file.At("light"), {"sun", "sky", "ground", "angles", "fog"});
  // The region keeps pointers to the kit and its themes, so the kit must outlive it.
  Cloudscape region{.kit = &kit,
                    .number = file.Need<int>("number"),
                    .stars = file.Need<int>("stars"),
                    .towers = clouds.Need<int>("towers"),
                    .moon = moon.Need<vec2>("at"),
                    .moonRadius = moon.Need<float>("radius"),
                    .light = {.sun = ReadHexColour(light.At("sun")),
                              .skyLight = ReadHexColour(light.At("sky")),
                              .groundLight = ReadHexColour(light.At("ground")),
                              .cloud = ReadHexColour(clouds.At("light")),
                              .cloudShade = ReadHexColour(clouds.At("shade")),
                              .sunAngles = light.Need<vec2>("angles")},
                    .fog = light.Need<vec2>("fog")};
  for (const ContentNode& name : file.List("themes")) region.themes.push_back(&Choose(kit.themes, name));
  for (const ContentNode& colour : file.List("sky")) region.sky.push_back(ReadHexColour(colour));
  // SkyAt blends two neighbouring colours, and the length of the sea is reckoned from
  // themes.size() - 1, which would wrap round at 0.
  if (region.themes.empty() || region.sky.size() < 2) file.Node().Refuse("a region needs a theme, and two colours for its sky");
  return region;
}

std::string Cloudscape::WriteLight() const {
  // The fog takes the lowest colour of the sky, so that far things fade into the horizon. The sun
  // gets the same half turn as everything that goes from the kit to the map.
  return Engine::Format(
      "- {name: Atmosphere, components: [Atmosphere: {sunColour: {0}, sunAngles: {1}, skyLight: {2}, groundLight: {3}, fogColour: {4}, "
      "fogStart: {5}, fogEnd: {6}}]}\n",
      Yaml(light.sun), Yaml(light.sunAngles + vec2(0, 180)), Yaml(light.skyLight), Yaml(light.groundLight), Yaml(sky[0]), Yaml(fog.x),
      Yaml(fog.y));
}

// --- The sky: a painted wall behind the horizon ---

Colour Cloudscape::SkyAt(float height) const {
  // With five colours there are four steps: height 350 gives place 2.5, halfway between sky[2] and
  // sky[3]. The clamp holds place just below the last step, so below + 1 stays a valid index, and
  // heights beyond either end keep the end colours.
  const float steps = static_cast<float>(sky.size() - 1), place = std::clamp(height / skyHeight * steps, 0.0f, steps - 0.001f);
  const auto below = static_cast<std::size_t>(place);
  return Lerp(sky[below], sky[below + 1], place - std::floor(place));
}

MeshBuilder Cloudscape::BuildSky() const {
  MeshBuilder wall = MeshBuilder::Sheet(16, 32, [](vec2 at) {
    // The first and last rows stretch far down and up in plain end colours. The rows between run
    // from about -5 to 572, so the whole blend up to skyHeight gets the fine ones.
    return vec3((at.x * 2 - 1) * skyHalfWidth, at.y == 0 ? -170 : at.y == 1 ? 1600 : (at.y - 0.04f) * skyHeight * 1.1f, skyDistance);
  });
  wall.Paint([&](const MeshVertex& vertex) { return SkyAt(vertex.position.y); });
  // Each thing hangs a little before those that it may cover.
  const auto disc = [](vec2 at, vec2 radii, float nearer, int sides) {
    // A lathe's disc lies flat, so it is stood up to face the eye before it is scaled in x and y.
    // A larger nearer brings it closer to the eye.
    return MeshBuilder::Lathe({{1, 0}, {0, 0}}, sides).Turn({-90, 0, 0}).Scale({radii, 1}).Move({at, skyDistance - nearer});
  };

  Chance chance(static_cast<std::uint32_t>(number));
  for (int star = 0; star < stars; ++star) {
    const vec2 at(chance.Between(-620, 620), skyHeight * (1 - 0.72f * std::pow(chance.Share(), 1.4f)));
    const float size = chance.Between(1.2f, 2.2f) * (chance.Happens(0.12f) ? 1.8f : 1);
    wall.Add(disc(at, vec2(size), 4, 4).Paint(Lerp(SkyAt(at.y), Colour{1, 0.96f, 0.85f}, at.y / skyHeight * chance.Between(0.7f, 1.6f))));
  }

  const Colour moonlight{1, 0.95f, 0.8f};
  MeshBuilder corona = MeshBuilder::Lathe({{2.6f, 0}, {2, 0}, {1.5f, 0}, {1, 0}}, 32).Turn({-90, 0, 0}).Scale(moonRadius);
  wall.Add(corona.Move({moon, skyDistance - 2}).Paint([&](const MeshVertex& vertex) {
    // Runs from 0 at the rim of the corona to 1 at the edge of the moon. Squared, it fades softly:
    // two radii out it is 0.375, which adds just 5 percent of moonlight. At the rim the colour is
    // that of the sky, so no edge shows.
    const float near = (2.6f - glm::distance(vec2(vertex.position), moon) / moonRadius) / 1.6f;
    return Lerp(SkyAt(vertex.position.y), moonlight, 0.38f * near * near);
  }));
  wall.Add(disc(moon, vec2(moonRadius), 8, 32).Paint(Lerp(moonlight, sky[0], 0.45f), moonlight));
  for (const vec3& crater : {vec3(-0.35f, 0.3f, 0.2f), vec3(0.3f, -0.05f, 0.13f), vec3(-0.1f, -0.48f, 0.16f)})
    wall.Add(disc(moon + vec2(crater) * moonRadius, vec2(crater.z * moonRadius), 12, 14).Paint(Lerp(moonlight, light.cloudShade, 0.17f)));

  // Streaks of cloud, which the sun still reaches from below.
  for (float streak = 0; streak < 26; ++streak) {
    const vec2 at(chance.Between(-620, 620), chance.Between(0.06f, 0.5f) * skyHeight), radii(chance.Between(60, 150), chance.Between(3, 8));
    // Leaves the moon free of streaks. The skip comes after the draws for place and radii, so it
    // doesn't shift the streaks that follow.
    if (std::abs(at.y - moon.y) < moonRadius * 1.2f && std::abs(at.x - moon.x) < moonRadius + radii.x) continue;
    const Colour behind = SkyAt(at.y);
    wall.Add(disc(at, radii, 20 + streak, 16).Paint(Lerp(behind, light.cloud, 0.55f), Lerp(behind, light.cloudShade, 0.2f)));
  }
  return wall;
}

// --- The sea ---

// Beyond the last area the camera never comes, so what lies there is seen from the front only.
MeshBuilder Cloudscape::BuildSea() const {
  constexpr float eyeOverSea = 150;
  const float lastArea = areaSpace * static_cast<float>(themes.size() - 1);
  return BuildClouds().Add(BuildLanterns()).KeepTriangles([&](vec3 corner, vec3 facing) {
    // The further a triangle lies beyond the last area, the flatter the camera looks at it: 300
    // beyond, atan(150 / 300) is about 27 degrees. Nearer than about 87, and anywhere before the
    // last area, the limit of 60 holds.
    return MapGaze(std::min(glm::degrees(std::atan2(eyeOverSea, corner.z - lastArea)), 60.0f)).Meets(facing);
  });
}

// A heap of puffs, the largest first; those after the fine ones are coarse. They have their colours in any light: bright on top and
// towards the sun.
MeshBuilder Cloudscape::Cloud(vec3 foot, vec3 size, int puffs, int finePuffs, Chance& chance, Domes& domes) const {
  // The way back to the sun, against the direction of its light.
  const vec3 toSun = Engine::FromEuler(vec3(light.sunAngles, 0)) * -Engine::Axis::Forward;
  const MeshBuilder fine = MeshBuilder::Lathe({{1, 0}, {0.92f, 0.4f}, {0.62f, 0.8f}, {0, 1}}, 9);
  const MeshBuilder coarse = MeshBuilder::Lathe({{1.04f, 0}, {0.74f, 0.7f}, {0, 1}}, 8);
  MeshBuilder heap;
  for (float share = 1; puffs > 0; --puffs, --finePuffs, share *= 0.72f) {
    const float angle = chance.Between(0, glm::two_pi<float>());
    // The first puff has a share of exactly 1 and stands on the foot; later ones are set size.x
    // away from it in any direction.
    const vec2 aside = vec2(std::sin(angle), std::cos(angle)) * (share == 1 ? 0 : size.x);
    const vec3 place = foot + vec3(aside.x, 0, aside.y);
    heap.Add(MeshBuilder(finePuffs > 0 ? fine : coarse).Scale(size * share).Turn({0, chance.Between(0, 36), 0}).Move(place));
    // The dome is round with the radius size.z, because the puff is turned at random. The callers
    // give an x no smaller than z, so the dome doesn't stick out along the puff's longer side.
    domes.push_back({place, vec3(size.z, size.y, size.z) * share});
  }
  return heap
      .Paint([&](const MeshVertex& vertex) {
        // Clouds lower than 13 are measured as if they were that high, so a small one doesn't get
        // as bright as a large one: the top of one 9.1 high counts as 0.7. The sun's share then
        // runs from 0.17 on the far side to 1.07 on the side that faces it.
        const float raised = (vertex.position.y - foot.y) / std::max(size.y, 13.0f);
        return Lerp(light.cloudShade, light.cloud, raised * (0.62f + 0.45f * glm::dot(vertex.normal, toSun)));
      })
      .Glow();
}

MeshBuilder Cloudscape::BuildClouds() const {
  const float seaEnds = areaSpace * static_cast<float>(themes.size() - 1) + seaReaches;
  MeshBuilder depth = MeshBuilder::Sheet(10, 24, [&](vec2 at) {
    const float z = Lerp(seaBegins, seaEnds, at.y);
    return vec3((at.x * 2 - 1) * (HalfWidthAt(z) + 60), seaLevel, z);
  });
  MeshBuilder sea;
  Domes domes;

  // Where the camera never comes near, clouds are fewer and larger.
  Chance chance(static_cast<std::uint32_t>(number) + 50);
  // 170 beyond the last area, which is z 770 for three themes. From there the spacing grows: 200
  // further on it is 33 + 28 = 61.
  const float near = seaEnds - seaReaches + 170;
  for (float z = seaBegins, spacing = 0; z < seaEnds; z += spacing) {
    spacing = 33 + std::max(z - near, 0.0f) * 0.14f;
    for (float x = -HalfWidthAt(z); x < HalfWidthAt(z); x += spacing) {
      const vec2 at = vec2(x, z) + chance.Around(spacing * 0.42f);
      const float size = spacing * (0.29f + 0.33f * Chance::Hills(at, 85, 2));
      // From a size of about 37 the second limit holds back the height, so the broad clouds far
      // out stay low: one of size 60 is 36 high instead of 51. Near clouds in the middle strip get
      // a third puff.
      sea.Add(Cloud({at.x, seaLevel, at.y}, {size * 1.15f, std::min(size * 0.85f, 24 + size * 0.2f), size},
                    z < near && std::abs(x) < 110 ? 3 : 2, z < near ? 1 : 0, chance, domes));
    }
  }
  for (int tower = 0; tower < towers; ++tower) {
    // Towers stand beyond the near sea on alternate sides, at least 0.3 of the half width out,
    // which keeps the middle of the view open.
    const float z = near + chance.Between(120, 620), x = HalfWidthAt(z) * chance.Between(0.3f, 0.8f) * (tower % 2 ? -1 : 1);
    const float size = chance.Between(36, 62);
    sea.Add(Cloud({x, seaLevel, z}, {size, size * 1.25f, size}, 4, 2, chance, domes));
  }
  // Has to wait until every cloud has left its domes, and comes before the islets and the depth,
  // which are no part of the heaps.
  sea.CutOutDomes(domes);
  AddIslets(sea, chance);
  return sea.Add(depth.Paint(light.cloudShade).Glow());  // last, so that only the gaps between the clouds are filled
}

// Left and right of the way, by turns.
void Cloudscape::AddIslets(MeshBuilder& sea, Chance& chance) const {
  float side = 1;
  for (float z = 120; z < areaSpace * static_cast<float>(themes.size()) + 200; z += chance.Between(60, 95), side = -side) {
    // Picks the theme of the nearest area: z 400 gives 1.83, so theme 1, and z 460 gives 2.03, so
    // theme 2. The loop runs on past the last area, where the index is held to the last theme.
    const Theme& theme = *themes[std::min(static_cast<std::size_t>(z / areaSpace + 0.5f), themes.size() - 1)];
    const float radius = chance.Between(1, 3);
    Land land{.seed = chance.Next() % 1000};
    land.floors.push_back({.shape = Shape::Round({0, 0}, vec2(radius)), .verge = 0.9f});
    MeshBuilder islet = BuildTerrain(land, theme, {}, 2).Add(Keel({0, -1.6f, 0}, radius + 0.6f, theme, chance));
    PropShelf shelf(*kit, theme);
    // A radius of 2 gives three trees, as 0, 1 and 2 lie below 2.8.
    for (float tree = 0; tree < radius * 1.4f; ++tree)
      islet.Add(shelf.Build(
          {Pick(theme.tall, chance), land.At(chance.Around(radius * 0.7f)), chance.Between(0, 360), chance.Between(0.7f, 1.1f)}));
    // On the verge towards the eye, just outside the radius, so that the trees don't hide it.
    const Placed lantern{theme.lantern, land.At({0, -radius - 0.4f})};
    islet.Add(shelf.Build(lantern)).Add(HalosOf(lantern, *kit, theme));
    // Scaled first, so the place is in units of the map. The distance aside grows with z as the
    // view widens: at z 300 it lies between 64 and 106.
    sea.Add(islet.Scale(MapScale).Move({side * (46 + z * chance.Between(0.06f, 0.2f)), chance.Between(-22, 18), z}));
  }
}

MeshBuilder Cloudscape::BuildLanterns() const {
  Chance chance(static_cast<std::uint32_t>(number) + 70);
  MeshBuilder swarm;
  const Theme& theme = *themes[0];
  PropShelf shelf(*kit, theme);
  const float lastArea = areaSpace * static_cast<float>(themes.size() - 1);
  for (float z = 70; z < lastArea + 550; z += 10) {
    // The swarm widens and its lanterns grow with the distance: at z 300 they spread 91 to each
    // side and are 1.5 larger in scale.
    const float spread = 40 + z * 0.17f;
    const Placed lantern{
        "skyLantern", {chance.Between(-spread, spread), chance.Between(-15, 35 + z * 0.05f), z}, 0, chance.Between(2.2f, 3) + z * 0.005f};
    // Keeps a strip 90 wide free up to the last area, so that no lantern hangs before the areas.
    // It is tested after the draws, so a lantern left out doesn't move the others.
    const bool hidesArea = z < lastArea && std::abs(lantern.at.x) < 45;
    if (!hidesArea) swarm.Add(shelf.Build(lantern)).Add(HalosOf(lantern, *kit, theme));
  }
  return swarm;
}

}  // namespace Radez::QV::Tools::MapKit
