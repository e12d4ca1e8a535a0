/*
 * Plans the files that maps bring into the bundles. PlanMaps makes a MapPlanner, which loads the
 * atlas and checks the start template before Plan goes through gimmick looks, maps and battles.
 * Scene text is written at once and added as content, while meshes, pictures and walkable ground
 * are added as functions, with a hash of their ingredients. Those functions run later, so whatever
 * they use must be copied into them or belong to the atlas that Add keeps alive.
 */
#include "tools/art/maps/Maps.h"

#include "engine/data/Text.h"
#include "engine/navigation/Navigation.h"
#include "protocol/AssetNamingConventions.h"
#include "tools/art/maps/BattleView.h"
#include "tools/art/maps/Lanterns.h"
#include "tools/art/maps/MapScenes.h"
#include "tools/art/maps/Terrain.h"
#include "tools/drawing/Drawing.h"
#include "tools/drawing/Symbols.h"

namespace Radez::QV::Tools::MapKit {
namespace {

// A camera draws the squares that it sees.
constexpr float sceneryGrid = 10;
constexpr float battleGround = 0.92f;  // the size of its triangles: the camera keeps its distance

// All maps begin with its camera.
void CheckStartTemplate(const Path& content) {
  const Description start = Description::Of(content, "parts/maps/Start.yaml");
  start.Read([&] {
    for (const ContentNode& component : Entry(start.node).List("components"))
      if (const ContentNode* fields = component.Find("GimmickBehaviorPlayer")) BattleView::CheckStart(*fields);
  });
}

Bytes DrawMinimap(const Island& island) {
  const Land& land = island.land;
  const vec2 centre = (land.Least() + land.Most()) / 2.0f;
  // Turns a distance in metres into a form of the drawing, which runs from -1 to 1. One unit is
  // 128 / 2 = 64 metres, so the point is multiplied by 64 and the distance divided by it: 32
  // metres become 0.5.
  const auto form = [&](auto distance) -> Form {
    return [=](vec2 point) { return distance(centre + point * MinimapSide / 2.0f) * 2 / MinimapSide; };
  };
  Drawing drawing(512, 512);
  drawing.Add(form([&](vec2 point) { return island.ToOpenGround(point); }),
              Paint(Mix((*island.theme)["turf"], (*island.theme)["trail"], 0.35f)).Lined(*Colour::FromHex("#ffe9b8"), 0.009f));
  return Engine::EncodePng(drawing.Finish());
}

Bytes DrawMinimapIcon(const std::string& symbol, const Colour& colour) {
  Drawing drawing(48, 48);
  drawing.Add(Scaled(Symbol(symbol), 0.78f), Paint(Lighter(colour), colour).Lined(*Colour::FromHex("#1c1230"), 0.16f));
  return Engine::EncodePng(drawing.Finish());
}

// Slats between two rails, and an arrow that runs the way of the belt.
Bytes DrawBelt() {
  const auto paint = [](const char* colour) { return Paint(*Colour::FromHex(colour)); };
  Drawing drawing(128, 64);
  drawing.Add(Box({0, 0}, {3, 2}), paint("#2e2540"));
  for (const float y : {-0.5f, 0.5f}) drawing.Add(Box({0, y}, {1.68f, 0.44f}, 0.08f), paint(y < 0 ? "#5e4c60" : "#675466"));
  drawing.Add(Mirrored(Line({0, 0.36f}, {0.72f, -0.36f}, 0.3f)), paint("#c99d5c"));
  drawing.Add(Mirrored(Box({1.95f, 0}, {0.18f, 2})), paint("#a87f4e"));
  return Engine::EncodePng(drawing.Finish());
}

// Where the winning hero poses.
Island FinishIsland(const Kit& kit, const Theme& theme) {
  // The seed depends on the theme's number alone, so a theme gets the same island each time it is
  // planned.
  Island island{&kit, &theme, {.seed = 40u + theme.number}, {}};
  island.land.floors.push_back({.shape = Shape::Round({0, -2.5f}, {3.6f, 6.5f}), .verge = 3});
  island.land.floors.push_back({.shape = Shape::Round({0, 0}, vec2(2.4f)), .isPaved = true});
  // The hero stands at the origin and faces -z, so these two are behind him, just past the floor's
  // edge.
  for (const float side : {-1.0f, 1.0f}) island.props.push_back({theme.lantern, {side * 1.7f, 0, 3.9f}});
  island.clearings.push_back(Shape::Round({0.5f, -4}, {3.2f, 2.4f}));  // below the camera, a tuft of grass is a thicket
  return island;
}

class MapPlanner {
public:
  MapPlanner(BundleBuild& bundles, const Path& content) : bundles(bundles), atlas(std::make_shared<const Atlas>(content)) {
    CheckStartTemplate(content);
    // All templates in one string, which PlanGimmickLooks searches for the names of meshes.
    for (const Path& file : Engine::FilesIn(content / "parts/maps")) templates += Engine::ReadText(file);
  }

  void Plan() {
    using Names = AssetManagements::AssetNamingConventions;
    PlanGimmickLooks();
    for (const Map& map : atlas->maps) PlanMap(map);
    // Battles that share a theme and time plan the same clouds and finish island again, so the
    // bundles must accept a name that comes twice.
    for (const Protocol::Quest& quest : atlas->battles) {
      const Map& map = atlas->MapOf(quest);
      const Theme& theme = *map.island.theme;
      const int time = quest.TimezoneNo;
      bundles.AddContent(Names::MapScene(quest.ThemeNo, quest.GraphicNo, quest.SituationNo, time), WriteMapScene(map, time));
      bundles.AddContent(Names::MapCollisionScene(quest.ThemeNo, quest.GeographyNo, quest.SituationNo, time), WriteCollisionScene(map));
      bundles.AddContent(Names::BattleFinishScene(quest.ThemeNo, quest.SituationNo, time), WriteFinishScene(theme, time));
      for (const bool isFar : {false, true}) PlanCloudSea(bundles, atlas->kit, theme, time, isFar);
      PlanFinishIsland(theme);
    }
  }

private:
  // What is made later keeps the atlas alive.
  void Add(const std::string& name, const Engine::Hash128& ingredients, std::function<Bytes()> make) {
    bundles.AddFile(name, Recipe("map").Add(ingredients), [atlas = atlas, make = std::move(make)] { return make(); });
  }

  void PlanMap(const Map& map) {
    map.CheckGround(atlas->gimmickKit);
    const Island& island = map.island;
    const auto add = [&](std::string_view file, std::function<Bytes()> make) {
      Add(FileOf(map.name, file), map.landHash, std::move(make));
    };
    // These references lead to the map in the atlas and not to anything local, so they stay valid
    // after PlanMap returns.
    add("scenery.mesh", [&map, &island] {
      MeshBuilder scenery = island.BuildScenery(true, battleGround);
      constexpr int mostTriangles = 40'000;  // that can be drawn in a frame's time
      // Counted before KeepTriangles drops what the camera never meets, so the limit holds for the
      // whole scenery.
      if (const int count = scenery.TriangleCount(); count > mostTriangles)
        throw Engine::FormatError(map.file, Engine::Format("its scenery has {0} triangles, and may have {1}", count, mostTriangles));
      return Engine::WriteMesh(scenery.KeepTriangles(BattleView::Meets).BuildInSquares(sceneryGrid));
    });
    add("halos.mesh", [&island] { return Engine::WriteMesh(BuildHalos(island).Build()); });
    // The same condition as in WriteMapScene, which names this file only for such maps.
    if (map.hasLanterns)
      add("lanterns.mesh", [&island] { return Engine::WriteMesh(BuildRisingLanterns(island).BuildInSquares(2 * sceneryGrid)); });
    add("footing.mesh", [&island] { return Engine::WriteMesh(island.BuildFooting().Build()); });
    add("obstacles.mesh", [&island] { return Engine::WriteMesh(island.BuildObstacles().Build()); });
    add("ground.walkable", [&island] { return Engine::Navigation::BakeFile(island.Grounds()); });
    add("minimap.png", [&island] { return DrawMinimap(island); });
    bundles.AddContent(PlayName(map), WritePlay(map, *atlas));
  }

  void PlanFinishIsland(const Theme& theme) {
    // A local island, so the functions below take copies or just its seed. Its pointer to the kit
    // leads into the atlas.
    const Island island = FinishIsland(atlas->kit, theme);
    const auto add = [&](std::string_view file, std::function<MeshBuilder()> build) {
      Add(FileOf(FinishIslandName(theme), file), atlas->kit.hash,
          [build = std::move(build)] { return Engine::WriteMesh(build().Build()); });
    };
    add("scenery.mesh", [island] { return island.BuildScenery(); });
    add("halos.mesh", [island] { return BuildHalos(island); });
    add("lanterns.mesh", [seed = island.land.seed] { return BuildPaperLanterns(ReleasedLanterns(seed, 48, 9, 45)); });
  }

  void PlanGimmickLooks() {
    const Kit& kit = atlas->kit;
    // A prop gets a mesh of its own only if some template mentions the file's full name.
    for (const auto& [name, prop] : kit.props)
      if (const std::string file = FileOf("props", name + ".mesh"); templates.find(file) != std::string::npos)
        Add(file, kit.hash, [&kit, &prop = prop] { return Engine::WriteMesh(prop.Build(kit.colours).Build()); });
    // The status of a map names chest.png and box.png, so these symbols are part of file names
    // too.
    for (const auto& [symbol, colour] : {std::pair("chest", "gold"), {"box", "wood"}, {"crystal", "seal"}, {"flame", "light"}})
      Add(FileOf("icons", std::string(symbol) + ".png"), kit.hash,
          [symbol = symbol, colour = kit.colours.at(colour)] { return DrawMinimapIcon(symbol, colour); });
    // Drawn from constants alone, hence no ingredients.
    Add(FileOf("props", "belt.tile.png"), {}, DrawBelt);
  }

  BundleBuild& bundles;
  std::shared_ptr<const Atlas> atlas;
  std::string templates;
};

}  // namespace

void PlanCloudSea(BundleBuild& bundles, const Kit& kit, const Theme& theme, int timezone, bool isFar) {
  // The light is worked out now and copied, so this function needs neither kit nor atlas when it
  // runs.
  bundles.AddFile(CloudSeaFile(theme, timezone, isFar), Recipe("clouds").Add(kit.hash), [light = kit.LightOf(theme, timezone), isFar] {
    return Engine::WriteMesh(BuildCloudSea(light, CloudTile, isFar).BuildInSquares(CloudTile / 2));
  });
}

}  // namespace Radez::QV::Tools::MapKit

void Radez::QV::Tools::PlanMaps(BundleBuild& bundles, const Path& content) {
  // Content without a `maps` folder plans nothing. The planner itself is gone after this line;
  // only the atlas lives on, in the functions that it added.
  if (std::filesystem::exists(content / "maps")) MapKit::MapPlanner(bundles, content).Plan();
}
