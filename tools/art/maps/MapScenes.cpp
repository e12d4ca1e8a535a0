/*
 * Writes the text of a map's scenes: what is seen, what is collided with, the play template and
 * the stage of the winning hero. Small writers each return finished list items, which the scene
 * writers join, and Indented or a prefix of spaces makes children of them. PlayWriter gathers the
 * gimmicks and all that is derived from the land into one string, and hands out ids as it goes.
 * Meshes and pictures are only named here, through FileOf; Maps.cpp plans them under the same
 * names, so a name must change in both places.
 */
#include "tools/art/maps/MapScenes.h"

#include "engine/data/Text.h"
#include "game/foundation/objects/Layers.h"
#include "protocol/AssetNamingConventions.h"
#include "tools/Bundles.h"
#include "tools/art/maps/Lanterns.h"
#include "tools/art/maps/SceneText.h"

namespace Radez::QV::Tools::MapKit {
namespace {

using Engine::Format;
using Protocol::LevelType;
using AssetNames = AssetManagements::AssetNamingConventions;

// `others` are further components, with a comma before them.
std::string Shown(std::string_view mesh, std::string_view material, std::string_view others = "") {
  return Format("components: [MeshRenderer: {mesh: {0}, sharedMaterials: [Materials/{1}]}{2}]", mesh, material, others);
}

std::string WriteMovingLanterns(std::string_view mesh, vec3 way, float seconds, std::string_view loopKind, int layer) {
  const std::string tween = Format(", TweenAnimation: {kind: Move, to: {0}, duration: {1}, ease: Linear, loops: 0, loopKind: {2}}",
                                   Yaml(way), Yaml(seconds), loopKind);
  return Format("- {name: SkyLanterns, layer: {0}, {1}}\n", layer, Shown(mesh, "Paper", tween));
}

std::string WriteRisingLanterns(const Map& map) {
  constexpr float speed = 0.45f;
  // The way is exactly one climb, the gap between twins, or the restart would show as a jump. A
  // climb of 30 metres takes 30 / 0.45 = 67 seconds.
  const float climb = ClimbOfLanterns(map.island.land);
  return WriteMovingLanterns(FileOf(map.name, "lanterns.mesh"), {0, climb, 0}, climb / speed, "Restart", 0);
}

// Placed as the map itself is.
std::string WriteSky(const Mention& sky) {
  // Without a sky nothing is written. WrittenFrom has to end the line, since the format has no
  // line break of its own.
  return sky.text.empty() ? "" : Format("- {template: {0}}{1}", sky.text, WrittenFrom(sky.file, sky.line));
}

// Over every floor that is large enough for a fight.
std::string WriteWeather(const Island& island) {
  const Mention& weather = island.theme->weather;
  if (weather.text.empty()) return "";
  std::string objects;
  // Distances are negative inside, so the middle must lie more than 3.8 metres from the edge: a
  // round floor of radius 6 gets weather, one of radius 3 does not.
  for (const Land::Floor& floor : island.land.floors)
    if (floor.shape.Distance(floor.shape.Centre()) < -3.8f)
      objects += Format("- {template: {0}, position: {1}}{2}", weather.text, Yaml(island.land.At(floor.shape.Centre())),
                        WrittenFrom(weather.file, weather.line));
  return objects;
}

// Degrees from +z towards +x: [0, 1] gives 0 and [1, 0] gives 90.
float HeadingOf(vec2 direction) { return glm::degrees(std::atan2(direction.x, direction.y)); }

// Writes one map's play template. Each step appends to `objects`, so a writer serves for a single
// call of Write().
class PlayWriter {
public:
  // Gimmicks own the ids from 1 to their count, as WaveFields relies on, so derived objects count
  // on from there.
  PlayWriter(const Map& map, const Atlas& atlas)
      : map(map), atlas(atlas), land(map.island.land), lastId(static_cast<std::int32_t>(map.play.gimmicks.size())) {}

  std::string Write() {
    for (const Gimmick& gimmick : map.play.gimmicks) Write(gimmick);
    WriteMemberStarts();
    WritePits();
    WriteRamps();
    WriteAbyss();
    // Fences are written as a list item without indent. The two spaces make them a child of
    // Gimmicks, like the others.
    objects += "  " + WriteFences(land);
    return Format("name: {0}\ncomponents:\n  - {1}\nchildren:\n- name: Gimmicks\n  components: [GimmickBuilder]\n  children:\n{2}",
                  map.name, Status(), objects);
  }

private:
  std::string Status() const {
    std::vector<std::string> sources;
    for (const Play::Treasure& treasure : map.play.treasures)
      sources.push_back(Format("{GimmickId: {0}, InternalId: {1}}", treasure.gimmickId, treasure.internalId));
    // The area's centre is worked out as in DrawMinimap, and the side is the same constant. If one
    // changes alone, the picture no longer fits the ground.
    return Format(
        "MapStatus: {mapName: {0}, canContinue: {10}, minimap: {1}, minimapArea: {centre: {2}, size: {3}},\n"
        "      treasureTemplate: {template: parts/maps/Chest}, treasureIcon: {4}, woodBoxTemplate: {template: parts/maps/WoodBox},\n"
        "      woodBoxIcon: {5}, gimmickArchive: { {6}treasureSourceCollections: {7},\n"
        "      adjusters: {woodBoxEnemyID: {8}, triggerSettings: {9}}}}",
        map.name, FileOf(map.name, "minimap.png"), Yaml((land.Least() + land.Most()) / 2.0f), Yaml(MinimapSide),
        FileOf("icons", "chest.png"), FileOf("icons", "box.png"), FieldsOf(&atlas.gimmickKit.archive, GimmickKit::File), Yaml(sources),
        Play::WoodBoxEnemy, map.play.triggers, map.play.isLastStand ? "false" : "true");
  }

  // `more` is what else the object says, with a comma behind it; `others` are further components, with a comma before them.
  void Add(std::string_view name, std::int32_t id, vec3 position, std::string_view more, std::string_view component,
           std::string_view fields, std::string_view others = "") {
    objects += Format("  - {name: {0}, position: {1}, {2}components: [SceneIDHolder: {id: {3}}, {4}: { {5} }{6}]}\n", name, Yaml(position),
                      more, id, component, fields, others);
  }

  // Writes one gimmick, and for some kinds a second object. The kind's entry in the kit gives
  // template and component; `more`, `fields` and `others` gather what the chosen branch adds, and
  // Add puts them together. Position and turn are settled last, because walls and belts replace
  // the first place with their middle.
  void Write(const Gimmick& gimmick) {
    const GimmickKit::Kind& kind = atlas.gimmickKit.kinds.at(gimmick.kind);
    const Entry entry(gimmick.node);
    // Needs at least one place. With a single one, first and last are the same.
    const vec2 first = gimmick.places.front(), last = gimmick.places.back();
    vec2 place = first;
    float turn = entry.Get("turn", gimmick.spawning ? 180.0f : 0.0f);
    std::string more = kind.templateName.empty() ? "" : "template: parts/maps/" + kind.templateName + ", ", others;
    // Further fields are put straight behind this text, so it must be empty or end with a comma.
    std::string fields = FieldsOf(entry.Find("with"), map.file);
    if (gimmick.triggers != "[]") fields += "triggerSettings: " + gimmick.triggers + ", ";

    // WrittenFrom ends the line after the spawner's fields, and the spaces indent what follows.
    if (gimmick.spawning) fields += SpawnerFields(*gimmick.spawning) + WrittenFrom(map.file, gimmick.node.line) + "      ";
    if (gimmick.kind == "wave") fields += WaveFields(gimmick);
    if (gimmick.kind == "zone") {
      const auto size = entry.Need<vec2>("size");
      others = ", BoxCollider: {isTrigger: true, size: " + Yaml(vec3(size.x, 5, size.y)) + '}';
    } else if (gimmick.kind == "spring") {
      const std::string target = gimmick.name + "Target";
      // The landing is an object of its own with a derived id, 2 centimetres above the ground at
      // the last place. The spring finds it by name.
      Add(target, ++lastId, land.At(last, 0.02f), "template: parts/maps/Landing, ", "GimmickBehaviorTarget", "");
      fields += "target: " + target;
    } else if (gimmick.kind == "wall") {
      // In pieces of about the length that they were made for.
      place = (first + last) / 2.0f;
      // A wall of 5 metres gives 5 / 1.2 = 4.2, so 4 pieces of 1.25 metres and 5 points. At least
      // one piece is kept, because zero would divide by zero below.
      const float pieces = std::max(std::round(glm::distance(first, last) / 1.2f), 1.0f);
      std::vector<vec3> points;
      for (float piece = 0; piece <= pieces; ++piece) {
        // Measured from the middle, since that becomes the object's position.
        const vec2 point = glm::mix(first, last, piece / pieces) - place;
        points.emplace_back(point.x, 0, point.y);
      }
      fields += "localPoints: " + Yaml(points);
    } else if (gimmick.kind == "belt") {
      place = (first + last) / 2.0f;
      // Turns the belt's own z axis along its way, so the length belongs in the z of its scale.
      // From [0, 0] to [3, 0] it is turned by 90 and scaled by 3.
      turn = HeadingOf(last - first);
      more += "scale: " + Yaml(vec3(entry.Get("size", 2.0f), 1, glm::distance(first, last))) + ", ";
    }
    const vec3 position = land.At(place, entry.Get("above", 0.0f));
    const std::string rotation = "rotation: " + Yaml(vec3(0, turn, 0)) + ", ";
    Add(gimmick.name, gimmick.id, position, more + rotation, kind.component, fields, others);
    // The looks are a second object at the same position and rotation, tied to the gimmick by its
    // id alone.
    if (!kind.looks.empty())
      objects += Format("  - {template: parts/maps/{0}, position: {1}, {2}components: [BreakableAnimatorConnector: {gimmickID: {3}}]}\n",
                        kind.looks, Yaml(position), rotation, gimmick.id);
  }

  // Ids count from 1, hence the member - 1. Each member must be a spawner, as its `spawning` is
  // read without a check. Delays stand in the same order as the ids.
  std::string WaveFields(const Gimmick& wave) const {
    std::vector<float> delays;
    for (const std::int32_t member : wave.members) delays.push_back(map.play.gimmicks[member - 1].spawning->delay);
    return "spawnerIDs: " + Yaml(wave.members) + ", SpawnersActiveIntervals: " + Yaml(delays);
  }

  // Writes a value plainly when all three difficulties agree. Otherwise the normal one becomes the
  // default, and only those that differ from it are listed: if Hard equals Normal and Extreme does
  // not, there is one variant.
  template <class Value>
  static std::string ByDifficulty(Value value) {
    const std::string normal = value(LevelType::Normal);
    std::vector<std::string> variants;
    for (const LevelType level : {LevelType::Hard, LevelType::Extreme})
      if (const std::string other = value(level); other != normal)
        variants.push_back(Format("{Difficulty: {0}, Value: {1}}", static_cast<int>(level), other));
    return variants.empty() ? normal : Format("{Default: {0}, Variants: {1}}", normal, Yaml(variants));
  }

  std::string SpawnerFields(const Gimmick::Spawning& spawning) const {
    // An enemy of 0 means that nobody appears at this difficulty, yet the spec still needs a row.
    // The sum is then the id of whichever of the two is set, which holds only while the other is
    // 0.
    const auto rowAt = [&](LevelType level) -> const Protocol::Enemy& {
      return atlas.enemies.at(spawning.EnemyAt(level) != 0 ? spawning.EnemyAt(level) : spawning.enemy + spawning.hardEnemy);
    };
    const std::string spawnData = ByDifficulty([&](LevelType level) {
      return Format("{InactiveOnDifficulty: {0}, InactiveOnAwake: {1}, Interval: {2}, TotalCount: {3}, ConcurrentCount: {4}}",
                    spawning.EnemyAt(level) == 0 ? "true" : "false", spawning.isWaiting ? "false" : "true", Yaml(spawning.every),
                    spawning.count, spawning.atOnce);
    });
    // The level offset is negated: an enemy 3 levels below is written as -3.
    const std::string specData = ByDifficulty([&](LevelType level) {
      const Protocol::Enemy& row = rowAt(level);
      return Format("{SpecID: {0}, Rank: {1}, Model: {template: {2}}, Controller: {3}, CueSheetFile: {4}, EnemyLevelOffset: {5}}", row.Id,
                    static_cast<int>(spawning.rank), AssetNames::EnemyModel(row.RaceNo, row.EnemyNo, row.SkinCode),
                    AssetNames::EnemyAnimationController(row.RaceNo, row.EnemyNo),
                    AssetNames::EnemyBattleCueSheetFile(row.RaceNo, row.EnemyNo, row.SkinCode), -spawning.levelsBelow);
    });
    // Colours of one kind think alike, and a boss has a second phase.
    const Protocol::Enemy& row = rowAt(LevelType::Normal);
    // Only the last two digits of the id count, so 1207 and 3207 both think with 107.
    const std::string own = "parts/minds/" + std::to_string(100 + row.Id % 100);
    std::vector<std::string> minds{"parts/minds/waiting", spawning.mind.empty() ? own : "parts/minds/" + spawning.mind};
    // The rank comes from the enemy's row, not from the spawner. A boss keeps the second phase of
    // its own kind even where the map names another mind for the first.
    if (row.EnemyRank == static_cast<std::uint8_t>(Protocol::EnemyRank::Boss)) minds.push_back(own + "-rage");
    return Format("spawnData: {0},\n      specData: {1},\n      aiArchives: {2}", spawnData, specData, Yaml(minds));
  }

  // Members are numbered from 0 in the order of MemberStarts, and the number is their memberCode.
  void WriteMemberStarts() {
    int member = 0;
    for (const vec2& place : map.MemberStarts()) {
      Add(Format("member{0}", member), ++lastId, land.At(place), "", "GimmickBehaviorMultiplayer", Format("memberCode: {0}", member));
      ++member;
    }
  }

  void WritePits() {
    for (const Shape& pit : land.pits) {
      // Who falls in may drift under the rim.
      std::vector<vec2> corners;
      // Each corner moves 3 metres away from the middle, so one at 2 metres ends at 5.
      for (const vec2& point : pit.points) corners.push_back(point + Engine::Normalized(point - pit.Centre()) * 3.0f);
      // The box grows by 3 metres in all, 1.5 on each side. It is 5 high around a point 4 below
      // the ground, so its top stays 1.5 metres under the rim.
      const vec2 size = pit.most - pit.least + 3.0f;
      AddDeathArea("pit", land.At(pit.Centre(), -4), {size.x, 5, size.y}, corners);
    }
  }

  // Whoever is pressed through a fence falls off the island. An enemy who lived on down there would keep the battle from ending.
  void WriteAbyss() {
    constexpr float reach = 200;
    // The box reaches from 40 to 20 metres below zero, and 200 metres to each side of the origin.
    AddDeathArea("abyss", {0, -30, 0}, {2 * reach, 20, 2 * reach}, {{-reach, -reach}, {reach, -reach}, {reach, reach}, {-reach, reach}});
  }

  // The box lies around `centre`, but the corners are places on the map and must not be made
  // relative to it.
  void AddDeathArea(std::string_view name, vec3 centre, vec3 size, const std::vector<vec2>& corners) {
    Add(name, ++lastId, centre, Format("layer: {0}, ", +Layers::Gimmick), "GimmickBehaviorDeathArea",
        "polygon: {Contour: {Vertices: " + Yaml(corners) + "}}", ", BoxCollider: {isTrigger: true, size: " + Yaml(size) + '}');
  }

  // Marks where the ground climbs. A way that bends is two slopes and what connects them.
  void WriteRamps() {
    // A way whose ends differ by less than 0.1 metres gets no mark. Stairs, and ways of two
    // points, get one at their first point. A longer way gets a slope at either end and a
    // connector at its middle point: with three points, at 0, 2 and 1.
    for (const Land::Way& way : land.ways) {
      const std::vector<vec2>& points = way.shape.points;
      if (std::abs(land.HeightAt(points.front()) - land.HeightAt(points.back())) < 0.1f) continue;
      const auto mark = [&](std::size_t point, std::string_view component, std::string_view fields) {
        // The id makes the name unique, and the connector refers to both slopes by name.
        const std::string name = Format("ramp{0}", ++lastId);
        Add(name, lastId, land.At(points[point]), "", component, fields);
        return name;
      };
      const std::string foot = mark(0, way.kind == WayKind::Stairs ? "GimmickBehaviorStair" : "GimmickBehaviorSlope", "");
      if (way.kind == WayKind::Stairs || points.size() == 2) continue;
      const std::string head = mark(points.size() - 1, "GimmickBehaviorSlope", "");
      mark(points.size() / 2, "GimmickBehaviorSlopeConnector", Format("slope1: {0}, slope2: {1}", foot, head));
    }
  }

  // The writer keeps only references, so the map and the atlas must outlive it.
  const Map& map;
  const Atlas& atlas;
  const Land& land;
  // The highest id given so far. Raise it before use, or two objects share an id.
  std::int32_t lastId;
  std::string objects;
};

}  // namespace

std::string FileOf(std::string_view island, std::string_view file) { return Format("artassets/maps/{0}/{1}", island, file); }
// Theme 3 at timezone 1 gives "clouds_3_1.mesh", and "far_clouds_3_1.mesh" for the simpler one.
std::string CloudSeaFile(const Theme& theme, int timezone, bool isFar) {
  return FileOf("skies", Format("{2}clouds_{0}_{1}.mesh", theme.number, timezone, isFar ? "far_" : ""));
}
std::string FinishIslandName(const Theme& theme) { return Format("finish_{0}", theme.number); }
std::string PlayName(const Map& map) { return "parts/maps/plays/" + map.name; }

std::string WriteAtmosphere(const Daylight& light) {
  return Format(
      "- {name: Atmosphere, components: [Atmosphere: {sky: {top: {0}, horizon: {1}, bottom: {1}}, sunColour: {2}, sunAngles: {3}, "
      "skyLight: {4}, groundLight: {5}, fogStart: 26, fogEnd: 170}]}\n",
      Yaml(light.sky), Yaml(light.horizon), Yaml(light.sun), Yaml(light.sunAngles), Yaml(light.skyLight), Yaml(light.groundLight));
}

std::string WriteCloudSea(const Theme& theme, int timezone, vec2 least, vec2 most, int layer, float farFrom) {
  // Rounds the number of tiles up and centres them, so that they overhang both sides equally. From
  // [-130, -20] to [130, 180] that is 5 by 4 tiles, the first centred at [-108, -1].
  const vec2 count = glm::ceil((most - least) / CloudTile), first = (least + most) / 2.0f - (count - 1.0f) * CloudTile / 2.0f;
  std::string tiles;
  // A tile is far only if its near edge, half a tile before its centre, lies beyond `farFrom`.
  for (float row = 0; row < count.y; ++row)
    for (float column = 0; column < count.x; ++column)
      tiles += Format("- {name: Clouds, layer: {0}, position: {1}, {2}}\n", layer,
                      Yaml(vec3(first.x + column * CloudTile, -12, first.y + row * CloudTile)),
                      Shown(CloudSeaFile(theme, timezone, first.y + (row - 0.5f) * CloudTile > farFrom), "CloudSea"));
  return tiles;
}

std::string WriteHalos(std::string_view mesh, int layer) {
  return Format("- {name: Halos, layer: {0}, {1}}\n", layer, Shown(mesh, "Glow"));
}

std::string WriteDriftingLanterns(std::string_view mesh, float wind, int layer) {
  // These lanterns have no twins to hide a restart, so they go back the way they came.
  return WriteMovingLanterns(mesh, {wind, 6, 0}, 90, "BackAndForth", layer);
}

// Fences hold those who walk. The border a little beyond holds fliers and rocks too.
std::string WriteFences(const Land& land) {
  // Traces the outline so far beyond the fence, simplifies it, and lists each side as its two
  // ends. The last corner is joined to the first, so a loop of 4 corners gives 8 points.
  const auto sides = [&](float beyond, float tolerance) {
    std::vector<vec2> ends;
    for (const Loop& outline : land.Cut([&](vec2 point) { return land.ToFence(point) - beyond; }, 0.8f).Outlines()) {
      const Loop loop = Simplified(outline, tolerance);
      for (std::size_t index = 0; index < loop.size(); ++index) ends.insert(ends.end(), {loop[index], loop[(index + 1) % loop.size()]});
    }
    return ends;
  };
  std::vector<vec3> fences;
  // Fence ends are written as points in space, those of the border stay flat.
  for (const vec2& end : sides(0.1f, 0.15f)) fences.emplace_back(end.x, -8, end.y);
  return Format(
      "- {name: Fences, components: [GimmickBehaviorFenceman: {fencePoints: {0}, borderPoints: {1}}], children: [name: ColliderRoot]}\n",
      Yaml(fences), Yaml(sides(0.5f, 0.3f)));
}

std::string WritePlay(const Map& map, const Atlas& atlas) {
  return Engine::InContentFile(map.file, [&] { return PlayWriter(map, atlas).Write(); });
}

std::string WriteMapScene(const Map& map, int timezone) {
  const Island& island = map.island;
  constexpr float beyondCamera = 25;  // which stays behind the heroes
  // Only the light and the clouds depend on the time of day; the rest is the same for all scenes
  // of a map. The clouds reach 140 metres beyond the land along +z, where the camera looks, and 10
  // behind it.
  return WriteAtmosphere(island.kit->LightOf(*island.theme, timezone)) +
         Format("- {name: Scenery, {0}}\n- {template: {1}}\n", Shown(FileOf(map.name, "scenery.mesh"), "Scenery"), PlayName(map)) +
         WriteHalos(FileOf(map.name, "halos.mesh")) + (map.hasLanterns ? WriteRisingLanterns(map) : "") + WriteSky(map.sky) +
         WriteWeather(island) +
         WriteCloudSea(*island.theme, timezone, island.land.Least() - vec2(60, 10), island.land.Most() + vec2(60, 140), 0,
                       island.land.Most().y + beyondCamera);
}

std::string WriteCollisionScene(const Map& map) {
  const auto solid = [&](std::string_view name, int layer, std::string_view mesh) {
    return Format("- {name: {0}, layer: {1}, components: [MeshCollider: {mesh: {2}}]}\n", name, layer, FileOf(map.name, mesh));
  };
  // The obstacles are built here just to see whether there are any. If not, the object is left
  // out, though their file is planned all the same.
  return solid("Ground", Layers::MapGround, "footing.mesh") +
         (map.island.BuildObstacles().TriangleCount() > 0 ? solid("Obstacles", Layers::MapCliff, "obstacles.mesh") : "") +
         Format("- {name: WalkableMesh, components: [WalkableMesh: {baked: {0}}]}\n", FileOf(map.name, "ground.walkable"));
}

// Far from the map. The hero faces -z, as the scenery does, and the stage's camera stands before him.
std::string WriteFinishScene(const Theme& theme, int timezone) {
  const std::string island = FinishIslandName(theme);
  const std::string surroundings = WriteHalos(FileOf(island, "halos.mesh"), Layers::WorldEffect) +
                                   WriteDriftingLanterns(FileOf(island, "lanterns.mesh"), 2, Layers::WorldEffect) +
                                   WriteCloudSea(theme, timezone, {-130, -20}, {130, 180}, Layers::WorldEffect);
  // The box for the shadow is 1 high and centred at -0.5, so its top is level with the finish
  // island's floors at height 0.
  return Format(
      "- name: BattleFinishMap\n  position: [2000, 0, 0]\n  components: [BattleFinishMapManager: {locators: [Locator]}]\n  children:\n"
      "  - {name: Locator, rotation: [0, 180, 0]}\n  - {name: Scenery, layer: {0}, {1}}\n"
      "  - {name: WhereHisShadowLies, layer: {2}, position: [0, -0.5, 0], components: [BoxCollider: {size: [12, 1, 12]}]}\n{3}",
      +Layers::WorldEffect, Shown(FileOf(island, "scenery.mesh"), "Scenery"), +Layers::MapGround, Indented(surroundings));
}

}  // namespace Radez::QV::Tools::MapKit
