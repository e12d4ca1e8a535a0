/*
 * Plans what the story stages need in the bundles: for each stage one scenery mesh, and a scene
 * for every daylight of the kit that shows it. The lanterns and stars are planned once and shared
 * by the stages. Scenes refer to meshes by file name, so Flock and Stars give the names both where
 * a mesh is planned and where it is shown.
 */
#include "tools/art/maps/StoryStages.h"

#include "engine/data/Files.h"
#include "engine/data/Text.h"
#include "engine/render/MeshFile.h"
#include "protocol/AssetNamingConventions.h"
#include "tools/art/maps/MapScenes.h"
#include "tools/art/maps/Maps.h"
#include "tools/art/maps/Scatter.h"

namespace Radez::QV::Tools::MapKit {

namespace {

// Flocks count from 1 to lanternFlocks in the plan as in the scenes, so that each flock shown is
// also built. Timezones count from 1 too.
constexpr int lanternFlocks = 3, night = 3;

struct Skyful {
  std::string file, prop;
  int count;
  float nearest;
};

// The three flocks have 18, 72 and 162 lanterns.
Skyful Flock(int flock) { return {FileOf("skies", Engine::Format("lanterns_{0}.mesh", flock)), "skyLantern", 18 * flock * flock, 13}; }
Skyful Stars() { return {FileOf("skies", "stars.mesh"), "star", 260, 55}; }

// Behind the stage, as far to the sides and as high as a camera that looks up can see.
void PlanSkyful(BundleBuild& bundles, const std::shared_ptr<const Kit>& kit, const Skyful& sky) {
  bundles.AddFile(sky.file, Recipe("sky").Add(kit->hash), [kit, sky] {
    PropShelf shelf(*kit, kit->themes.begin()->second);
    // With its count as the seed, a sky comes out the same at each build, and skies of different
    // counts get different seeds.
    Chance chance(static_cast<std::uint32_t>(sky.count));
    MeshBuilder all;
    for (int count = 0; count < sky.count; ++count) {
      const float away = chance.Between(sky.nearest, 60);
      // Spread and height grow with the distance: at 60 away, x lies within 20.4 to either side
      // and y between 3.7 and 47.5.
      const vec3 place(chance.Between(-0.3f, 0.3f) * (away + 8), 2.5f + chance.Between(0.02f, 0.75f) * away, away);
      all.Add(shelf.Build({sky.prop, place, chance.Between(0, 90), chance.Between(0.7f, 1.1f)}));
    }
    return Engine::WriteMesh(all.Build());
  });
}

// The scenery and flocks are the same at each hour; light, clouds, stars and footlight change. The
// footlight is 0.22 at timezone 1 and 0.66 at 3.
std::string WriteStageScene(const std::string& scenery, const Island& island, int timezone) {
  std::string text = WriteAtmosphere(island.kit->LightOf(*island.theme, timezone)) + "- {template: parts/stories/Camera}\n";
  const auto show = [&](std::string_view name, std::string_view mesh) {
    text += Engine::Format("- {name: {0}, components: [MeshRenderer: {mesh: {1}, sharedMaterials: [Materials/Scenery]}]}\n", name, mesh);
  };
  show("Scenery", scenery);
  for (int flock = 1; flock <= lanternFlocks; ++flock) show(Engine::Format("Lanterns{0}", flock), Flock(flock).file);
  if (timezone == night) show("Stars", Stars().file);
  // The darker the hour, the more the faces need it.
  text += Engine::Format("- {template: parts/stories/Footlight, set: {Light.intensity: {0:F2}}}\n", 0.22f * static_cast<float>(timezone));
  return text + WriteCloudSea(*island.theme, timezone, {-54, 10}, {54, 172});
}

void PlanStage(BundleBuild& bundles, const std::shared_ptr<const Kit>& kit, const Path& path) {
  const std::string name = path.stem(), file = "stories/stages/" + path.filename().string(), text = Engine::ReadText(path);
  Engine::InContentFile(file, [&] {
    const ContentNode node = Engine::ParseContent(text, file);
    const Entry entry(node, {"theme", "location", "seed", "floors", "ways", "banks", "ponds", "props"});
    Island island = Island::Read(entry, *kit);
    // Has to come before AddFile, whose function takes a copy of the island.
    island.clearings.push_back(Shape::Round({0, -2.5f}, {1.9f, 4}));  // so near to the camera, a tuft of grass is a thicket
    const std::string scenery = FileOf("stages", name + ".mesh");
    // kit is captured though the function never names it: the copied island points into it, so it
    // must live until the mesh is built.
    bundles.AddFile(scenery, Recipe("stage").Add(kit->hash).Add(text),
                    [kit, island] { return Engine::WriteMesh(island.BuildScenery().BuildInSquares(10)); });
    for (int timezone = 1; timezone <= std::ssize(kit->daylights); ++timezone) {
      // The name is made from theme, location and timezone, so two stages of one theme need
      // different locations.
      bundles.AddContent(AssetManagements::AssetNamingConventions::MapScene(island.theme->number, entry.Need<int>("location"), 1, timezone),
                         WriteStageScene(scenery, island, timezone));
      PlanCloudSea(bundles, *kit, *island.theme, timezone);
    }
  });
}

}  // namespace

void PlanStoryStages(BundleBuild& bundles, const Path& content) {
  const auto kit = std::make_shared<const Kit>(content);
  for (const Path& path : Engine::FilesIn(content / "stories/stages")) PlanStage(bundles, kit, path);
  for (int flock = 1; flock <= lanternFlocks; ++flock) PlanSkyful(bundles, kit, Flock(flock));
  PlanSkyful(bundles, kit, Stars());
}

}  // namespace Radez::QV::Tools::MapKit
