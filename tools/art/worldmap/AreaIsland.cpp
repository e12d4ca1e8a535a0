/*
 * Turns the description of an area into a mesh and into the text of its settings template. Read
 * checks the places and clears the ground about them, so it has to run before Build, which makes
 * the mesh from the same island. WriteSettings puts the points of the places, their marks and the
 * dots of their ways on that land, and refers to them by the names it has just given them. The
 * mesh stays in units of the kit, while the settings go through OnMap.
 */
#include "tools/art/worldmap/AreaIsland.h"

#include "tools/art/maps/SceneText.h"

namespace Radez::QV::Tools::MapKit {
namespace {

using Engine::Format;

constexpr float markRadius = 1.7f, stepLength = 1.15f;  // in units of the kit
constexpr float signHeight = 3.3f;                      // over the head of a hero who stands there

// A half turn about the upright axis, then the scale: (-3, 0, -11) becomes (7.2, 0, 26.4). The kit
// is laid out for an eye that looks along z, but the camera of the settings stands at positive z.
// Rotations need the same half turn, as airshipPoint gets with its 180.
vec3 OnMap(vec3 point) { return vec3(-point.x, point.y, -point.z) * MapScale; }

// A picture that lies on the ground.
std::string WriteMark(const std::string& name, vec3 at, std::string_view picture, float width) {
  constexpr float pixels = 128;
  // Makes a picture of 128 pixels cover the given width: 3.4 in the kit is 8.16 on the map, hence
  // 15.7 pixels per unit. The colour has alpha 0, so a mark stays invisible until that is changed.
  return Format(
      "- {name: {0}, position: {1}, rotation: [90, 0, 0], components: [SpriteRenderer: {colour: \"#ffffff00\",\n"
      "    sprite: {type: Sprite, texture: Textures/Map/{2}, pixelsPerUnit: {3}}}]}\n",
      name, Yaml(OnMap(at)), picture, Yaml(pixels / (width * MapScale)));
}

std::string WriteMoving(const ContentNode& node, const Land& land) {
  const Entry entry(node);
  // The first key is the template itself and its value the place, so the template must stand
  // before turn, scale and above.
  if (node.keys.empty()) node.Expected("a template and its place");
  Entry(node, {node.keys[0], "turn", "scale", "above"});
  return Format("{template: {0}, position: {1}, rotation: {2}, scale: {3}}", node.keys[0],
                Yaml(land.At(entry.Need<vec2>(node.keys[0]), entry.Get("above", 0.0f))), Yaml(vec3(0, entry.Get("turn", 0.0f), 0)),
                Yaml(vec3(entry.Get("scale", 1.0f))));
}

}  // namespace

AreaIsland AreaIsland::Read(const Entry& file, const Kit& kit) {
  Entry(file.Node(), {"area", "theme", "seed", "floors", "ways", "banks", "ponds", "props", "places", "firstPlace", "mooring", "moving"});
  AreaIsland area{.id = file.Need<int>("area"), .firstPlace = file.Get<std::size_t>("firstPlace", 1), .island = Island::Read(file, kit)};
  const Land& land = area.island.land;
  for (const ContentNode& node : file.List("places")) {
    const Entry entry(node, {"at", "ways"});
    const Place& place = area.places.emplace_back(Place{entry.Need<vec2>("at"), entry.All<int>("ways")});
    // ToFence is positive outside the floors.
    if (land.ToFence(place.at) > 0) node.Refuse("this place lies on no floor");
    if (std::ranges::any_of(place.ways, [&](int way) { return way < 0 || way >= std::ssize(land.ways); }))
      node.Refuse("the land has no such way");
    area.island.clearings.push_back(Shape::Round(place.at, vec2(markRadius)));
  }
  const Entry mooring(file.At("mooring"), {"at", "above", "turn"});
  area.mooring = land.At(mooring.Need<vec2>("at"), mooring.Get("above", 0.0f));
  area.mooringTurn = mooring.Get("turn", 0.0f);
  for (const ContentNode& node : file.List("moving")) area.moving += (area.moving.empty() ? "" : ", ") + WriteMoving(node, land);
  return area;
}

// Two islands and the sea are in one picture, so no triangle is spent that does not show.
MeshBuilder AreaIsland::Build() const {
  constexpr float groundSpacing = 1.05f;
  // What faces away from the map's camera is dropped, so the mesh has holes when seen from behind.
  return BuildAfloat(island, true, groundSpacing).KeepTriangles([](vec3, vec3 facing) { return MapGaze().Meets(facing); });
}

std::vector<vec2> AreaIsland::StepsTo(const Place& place) const {
  std::vector<vec2> steps;
  float ahead = 0;
  for (const int way : place.ways) {
    const std::vector<vec2>& points = island.land.ways[static_cast<std::size_t>(way)].shape.points;
    for (std::size_t index = 1; index < points.size(); ++index) {
      const vec2 line = points[index] - points[index - 1];
      for (; ahead < glm::length(line); ahead += stepLength) steps.push_back(points[index - 1] + glm::normalize(line) * ahead);
      ahead -= glm::length(line);
    }
  }
  // Dots within 2 of any place would lie under its mark, not just those near the place they lead
  // to.
  std::erase_if(steps, [&](vec2 step) {
    return std::ranges::any_of(places, [&](const Place& each) { return glm::distance(each.at, step) < markRadius + 0.3f; });
  });
  return steps;
}

std::string AreaIsland::WriteSettings(const std::string& name, const std::string& modelTemplate) const {
  const Land& land = island.land;
  std::string children =
      Format("- {name: airshipPoint, position: {0}, rotation: {1}}\n", Yaml(OnMap(mooring)), Yaml(vec3(0, mooringTurn + 180, 0)));
  std::vector<std::string> settings;
  vec3 reach(0);
  for (const Place& place : places) {
    // settings grows at the end of each round, so with firstPlace 5 the places are numbered 5, 6
    // and so on.
    const std::size_t number = firstPlace + settings.size();
    const vec3 ground = land.At(place.at);
    reach = glm::max(reach, glm::abs(OnMap(ground)));
    children += Format("- {name: place{0}, position: {1}}\n- {name: stand{0}, position: {2}}\n", number,
                       Yaml(OnMap(ground + vec3(0, signHeight, 0))), Yaml(OnMap(ground + vec3(0, 0.06f, 0))));
    children += WriteMark(Format("mark{0}", number), ground + vec3(0, 0.05f, 0), "place", markRadius * 2);
    std::vector<std::string> steps;
    // The size is read before the name is added, so the dots count from 0. The same names go into
    // PathPointSprites below.
    for (const vec2& step : StepsTo(place))
      children += WriteMark(steps.emplace_back(Format("step{0}_{1}", number, steps.size())), land.At(step, 0.3f), "step", 0.8f);
    settings.push_back(
        Format("{PlaceNo: {0}, LocationPoint: place{0}, StandingPoint: stand{0}, LocationPointSprite: mark{0},\n"
               "        PathPointSprites: {1}}",
               number, Yaml(steps)));
  }
  // The camera can be moved over every place, and a little further.
  return Format(
      "name: {0}\ncomponents:\n  - AreaSettingData:\n      areaTemplate: {template: {1}}\n"
      "      cameraSettings: {MovementRange: {extents: {2}}, Offset: [0, 87, 125], Angle: 35}\n"
      "      locationSettings: {3}\nchildren:\n{4}",
      name, modelTemplate, Yaml(reach + vec3(2)), Yaml(settings), children);
}

}  // namespace Radez::QV::Tools::MapKit
