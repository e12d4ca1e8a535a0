#include "tools/art/Stages.h"

#include "engine/data/Text.h"
#include "protocol/AssetNamingConventions.h"
#include "tools/art/maps/MapScenes.h"
#include "tools/art/maps/Maps.h"
#include "tools/art/maps/Terrain.h"
#include "tools/art/worldmap/Afloat.h"

namespace Radez::QV::Tools::MapKit {
namespace {

struct Stage {
  std::string name;
  std::shared_ptr<const Kit> kit;  // which the island points into
  Island island;
  Recipe recipe;
};

void ForStages(const Path& content, const std::string& folder, const std::shared_ptr<const Kit>& common,
               const std::function<void(Stage, const Entry& file)>& plan) {
  for (const Description& description : ReadDescriptions(content, folder)) {
    std::shared_ptr<const Kit> kit = common;
    if (const std::string props = folder + "/props/" + description.name + ".yaml"; std::filesystem::exists(content / props)) {
      const auto own = std::make_shared<Kit>(*common);
      own->AddProps(content, props);
      kit = own;
    }
    description.Read([&] {
      const Entry file(description.node,
                       {"theme", "seed", "floors", "ways", "banks", "ponds", "props", "clearings", "skyLanterns", "location"});
      Island island = Island::Read(file, *kit);
      for (const ContentNode& shape : file.List("clearings")) island.clearings.push_back(Shape::Read(Entry(shape)));
      ReleaseLanterns(island, file.Get("skyLanterns", 0), 16, 90);
      plan({description.name, kit, std::move(island), Recipe("stage").Add(kit->hash).Add(DigestOf(description.node))}, file);
    });
  }
}

void PlanForScreens(OutputFolder& output, const Path& content) {
  const auto kit = std::make_shared<const Kit>(content);
  ForStages(content, "stages", kit, [&](const Stage& stage, const Entry&) {
    output.Plan("resources/Stages/" + stage.name + ".mesh", stage.recipe,
                [stage] { return Engine::WriteMesh(BuildAfloat(stage.island, false).Build()); });
  });
  for (int time = 1; time <= std::ssize(kit->daylights); ++time)
    output.Plan(Engine::Format("resources/Stages/CloudSea{0}.mesh", time), Recipe("cloud sea").Add(kit->hash).Add(time),
                [light = kit->daylights.at(time - 1)] { return Engine::WriteMesh(BuildCloudSea(light, CloudTile).Build()); });
}

// --- Stories ---

constexpr int lanternFlocks = 3, night = 3;

struct Skyful {
  std::string file, prop;
  int count;
  float nearest;
};

Skyful Flock(int flock) { return {FileOf("skies", Engine::Format("lanterns_{0}.mesh", flock)), "skyLantern", 18 * flock * flock, 13}; }
Skyful Stars() { return {FileOf("skies", "stars.mesh"), "star", 260, 55}; }

// Behind the stage, as far to the sides and as high as a camera that looks up can see.
void PlanSkyful(BundleBuild& bundles, const std::shared_ptr<const Kit>& kit, const Skyful& sky) {
  bundles.AddFile(sky.file, Recipe("sky").Add(kit->hash), [kit, sky] {
    PropShelf shelf(*kit, kit->themes.begin()->second);
    Chance chance(static_cast<std::uint32_t>(sky.count));
    MeshBuilder all;
    for (int count = 0; count < sky.count; ++count) {
      const float away = chance.Between(sky.nearest, 60);
      const vec3 place(chance.Between(-0.3f, 0.3f) * (away + 8), 2.5f + chance.Between(0.02f, 0.75f) * away, away);
      all.Add(shelf.Build({sky.prop, place, chance.Between(0, 90), chance.Between(0.7f, 1.1f)}));
    }
    return Engine::WriteMesh(all.Build());
  });
}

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

void PlanForStories(BundleBuild& bundles, const Path& content) {
  const auto kit = std::make_shared<const Kit>(content);
  ForStages(content, "stories/stages", kit, [&](Stage stage, const Entry& file) {
    Island& island = stage.island;
    island.clearings.push_back(Shape::Round({0, -2.5f}, {1.9f, 4}));  // so near to the camera, a tuft of grass is a thicket
    const std::string scenery = FileOf("stages", stage.name + ".mesh");
    bundles.AddFile(scenery, stage.recipe, [stage] { return Engine::WriteMesh(stage.island.BuildScenery().BuildInSquares(10)); });
    for (int timezone = 1; timezone <= std::ssize(kit->daylights); ++timezone) {
      bundles.AddContent(AssetManagements::AssetNamingConventions::MapScene(island.theme->number, file.Need<int>("location"), 1, timezone),
                         WriteStageScene(scenery, island, timezone));
      PlanCloudSea(bundles, *kit, *island.theme, timezone);
    }
  });
  for (int flock = 1; flock <= lanternFlocks; ++flock) PlanSkyful(bundles, kit, Flock(flock));
  PlanSkyful(bundles, kit, Stars());
}

}  // namespace
}  // namespace Radez::QV::Tools::MapKit

void Radez::QV::Tools::PlanStages(OutputFolder& output, BundleBuild& bundles, const Path& content) {
  if (std::filesystem::exists(content / "stages")) MapKit::PlanForScreens(output, content);
  if (std::filesystem::exists(content / "stories/stages")) MapKit::PlanForStories(bundles, content);
}
