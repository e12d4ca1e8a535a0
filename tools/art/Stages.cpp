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

// `ownKey` is what only the stages of this folder may say.
void ForStages(const Path& content, const std::string& folder, std::string_view ownKey, const std::shared_ptr<const Kit>& common,
               const std::function<void(Stage, const Entry& file)>& plan) {
  for (const Description& description : ReadDescriptions(content, folder)) {
    std::shared_ptr<const Kit> kit = common;
    if (const std::string props = folder + "/props/" + description.name + ".yaml"; std::filesystem::exists(content / props)) {
      const auto own = std::make_shared<Kit>(*common);
      own->AddProps(content, props);
      kit = own;
    }
    description.Read([&] {
      const Entry file(description.node, {"theme", "seed", "floors", "ways", "banks", "ponds", "props", "clearings", ownKey});
      Island island = Island::Read(file, *kit);
      for (const ContentNode& shape : file.List("clearings")) island.clearings.push_back(Shape::Read(Entry(shape)));
      plan({description.name, kit, std::move(island), Recipe("stage").Add(kit->hash).Add(DigestOf(description.node))}, file);
    });
  }
}

void PlanForScreens(OutputFolder& output, const Path& content) {
  const auto kit = std::make_shared<const Kit>(content);
  ForStages(content, "stages", "skyLanterns", kit, [&](const Stage& stage, const Entry& file) {
    output.Plan("resources/Stages/" + stage.name + ".mesh", stage.recipe,
                [stage] { return Engine::WriteMesh(BuildAfloat(stage.island, false).Build()); });
    if (const int count = file.Get("skyLanterns", 0); count > 0)
      output.Plan("resources/Stages/" + stage.name + "Lanterns.mesh", stage.recipe, [seed = stage.island.land.seed, count] {
        return Engine::WriteMesh(BuildPaperLanterns(ReleasedLanterns(seed, count, 16, 90)).Build());
      });
  });
  for (int time = 1; time <= std::ssize(kit->daylights); ++time)
    output.Plan(Engine::Format("resources/Stages/CloudSea{0}.mesh", time), Recipe("cloud sea").Add(kit->hash).Add(time),
                [light = kit->daylights.at(time - 1)] { return Engine::WriteMesh(BuildCloudSea(light, CloudTile).Build()); });
}

// --- Stories ---

constexpr int lanternFlocks = 3, night = 3;

std::string FlockFile(int flock) { return FileOf("skies", Engine::Format("lanterns_{0}.mesh", flock)); }
std::string SceneryFile(const std::string& stage) { return FileOf("stages", stage + ".mesh"); }
std::string HalosFile(const std::string& stage) { return FileOf("stages", stage + "_halos.mesh"); }
std::string StarsFile() { return FileOf("skies", "stars.mesh"); }

// Behind the stage, as far to the sides and as high as a camera that looks up can see.
std::vector<Placed> Skyful(const std::string& prop, int count, float nearest) {
  Chance chance(static_cast<std::uint32_t>(count));
  std::vector<Placed> all;
  for (; count > 0; --count) {
    const float away = chance.Between(nearest, 60);
    const vec3 place(chance.Between(-0.3f, 0.3f) * (away + 8), 2.5f + chance.Between(0.02f, 0.75f) * away, away);
    all.push_back({prop, place, chance.Between(-9, 9), chance.Between(0.7f, 1.1f)});
  }
  return all;
}

void PlanSkies(BundleBuild& bundles, const std::shared_ptr<const Kit>& kit) {
  for (int flock = 1; flock <= lanternFlocks; ++flock)
    bundles.AddFile(FlockFile(flock), Recipe("flock").Add(flock),
                    [flock] { return Engine::WriteMesh(BuildPaperLanterns(Skyful("skyLantern", 18 * flock * flock, 13)).Build()); });
  bundles.AddFile(StarsFile(), Recipe("stars").Add(kit->hash), [kit] {
    PropShelf shelf(*kit, kit->themes.begin()->second);
    MeshBuilder stars;
    for (const Placed& star : Skyful("star", 260, 55)) stars.Add(shelf.Build(star));
    return Engine::WriteMesh(stars.Build());
  });
}

std::string WriteStageScene(const std::string& name, const Island& island, int timezone) {
  std::string text = WriteAtmosphere(island.kit->LightOf(*island.theme, timezone)) + "- {template: parts/stories/Camera}\n";
  const auto show = [&](std::string_view object, std::string_view mesh) {
    text += Engine::Format("- {name: {0}, components: [MeshRenderer: {mesh: {1}, sharedMaterials: [Materials/Scenery]}]}\n", object, mesh);
  };
  show("Scenery", SceneryFile(name));
  text += WriteHalos(HalosFile(name));
  for (int flock = 1; flock <= lanternFlocks; ++flock)
    text += Engine::Format("- name: Lanterns{0}\n  children:\n  {1}", flock, WriteDriftingLanterns(FlockFile(flock), flock % 2 ? 1 : -1));
  if (timezone == night) show("Stars", StarsFile());
  // The darker the hour, the more the faces need it.
  text += Engine::Format("- {template: parts/stories/Footlight, set: {Light.intensity: {0:F2}}}\n", 0.22f * static_cast<float>(timezone));
  return text + WriteCloudSea(*island.theme, timezone, {-54, 10}, {54, 172});
}

void PlanForStories(BundleBuild& bundles, const Path& content) {
  const auto kit = std::make_shared<const Kit>(content);
  ForStages(content, "stories/stages", "location", kit, [&](Stage stage, const Entry& file) {
    Island& island = stage.island;
    island.clearings.push_back(Shape::Round({0, -2.5f}, {1.9f, 4}));  // so near to the camera, a tuft of grass is a thicket
    bundles.AddFile(HalosFile(stage.name), stage.recipe, [stage] { return Engine::WriteMesh(BuildHalos(stage.island).Build()); });
    bundles.AddFile(SceneryFile(stage.name), stage.recipe,
                    [stage] { return Engine::WriteMesh(stage.island.BuildScenery().BuildInSquares(10)); });
    for (int timezone = 1; timezone <= std::ssize(kit->daylights); ++timezone) {
      bundles.AddContent(AssetManagements::AssetNamingConventions::MapScene(island.theme->number, file.Need<int>("location"), 1, timezone),
                         WriteStageScene(stage.name, island, timezone));
      PlanCloudSea(bundles, *kit, *island.theme, timezone);
    }
  });
  PlanSkies(bundles, kit);
}

}  // namespace
}  // namespace Radez::QV::Tools::MapKit

void Radez::QV::Tools::PlanStages(OutputFolder& output, BundleBuild& bundles, const Path& content) {
  if (std::filesystem::exists(content / "stages")) MapKit::PlanForScreens(output, content);
  if (std::filesystem::exists(content / "stories/stages")) MapKit::PlanForStories(bundles, content);
}
