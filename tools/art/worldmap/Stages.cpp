/*
 * Plans one mesh for each file of content/stages and one sea of clouds for each daylight of the
 * kit. A description is parsed and its island read while planning, so a mistake in it shows at
 * once; the geometry is built later, in the lambdas given to the OutputFolder. These hold the kit
 * or a copy of the daylight, since they may run after planning has returned.
 */
#include "tools/art/worldmap/Stages.h"

#include "tools/art/maps/MapScenes.h"
#include "tools/art/maps/Terrain.h"
#include "tools/art/worldmap/Afloat.h"

namespace Radez::QV::Tools::MapKit {
namespace {

Island ReadStage(const ContentNode& node, const Kit& kit) {
  const Entry file(node, {"theme", "seed", "floors", "ways", "banks", "ponds", "props", "clearings", "skyLanterns"});
  Island island = Island::Read(file, kit);
  for (const ContentNode& shape : file.List("clearings")) island.clearings.push_back(Shape::Read(Entry(shape)));
  ReleaseLanterns(island, file.Get("skyLanterns", 0), 16, 90);
  return island;
}

// A stage may have props of its own, in a file of its name.
std::shared_ptr<const Kit> KitFor(const Path& stage, const Path& content, const std::shared_ptr<const Kit>& common) {
  const std::string own = "stages/props/" + stage.filename().string();
  if (!std::filesystem::exists(content / own)) return common;
  // The stage's props go into a copy, so that other stages which share the common kit do not get
  // them.
  const auto kit = std::make_shared<Kit>(*common);
  kit->AddProps(content, own);
  return kit;
}

void PlanStagesWith(OutputFolder& output, const Path& content, const std::shared_ptr<const Kit>& common) {
  for (const Path& path : Engine::FilesIn(content / "stages")) {
    const std::shared_ptr<const Kit> kit = KitFor(path, content, common);
    const std::string name = "stages/" + path.filename().string(), text = Engine::ReadText(path);
    const ContentNode node = Engine::ParseContent(text, name);
    Engine::InContentFile(name, [&] {
      // The capture runs ReadStage here, inside InContentFile, and not when the mesh is made.
      output.Plan("resources/Stages/" + path.stem().string() + ".mesh", Recipe("stage").Add(kit->hash).Add(text),
                  [kit, island = ReadStage(node, *kit)] { return Engine::WriteMesh(BuildAfloat(island, false).Build()); });
    });
  }
  // Names count from 1 and the daylights from 0: CloudSea1 is made from daylights.at(0).
  for (int time = 1; time <= std::ssize(common->daylights); ++time)
    output.Plan(Engine::Format("resources/Stages/CloudSea{0}.mesh", time), Recipe("cloud sea").Add(common->hash).Add(time),
                [light = common->daylights.at(time - 1)] { return Engine::WriteMesh(BuildCloudSea(light, CloudTile).Build()); });
}

}  // namespace
}  // namespace Radez::QV::Tools::MapKit

void Radez::QV::Tools::PlanStages(OutputFolder& output, const Path& content) {
  if (std::filesystem::exists(content / "stages"))
    MapKit::PlanStagesWith(output, content, std::make_shared<const MapKit::Kit>(content));
}
