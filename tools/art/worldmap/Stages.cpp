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

void PlanStagesWith(OutputFolder& output, const Path& folder, const std::shared_ptr<const Kit>& kit) {
  for (const Path& path : Engine::FilesIn(folder)) {
    const std::string name = "stages/" + path.filename().string(), text = Engine::ReadText(path);
    const ContentNode node = Engine::ParseContent(text, name);
    Engine::InContentFile(name, [&] {
      output.Plan("resources/Stages/" + path.stem().string() + ".mesh", Recipe("stage").Add(kit->hash).Add(text),
                  [kit, island = ReadStage(node, *kit)] { return Engine::WriteMesh(BuildAfloat(island, false).Build()); });
    });
  }
  for (int time = 1; time <= std::ssize(kit->daylights); ++time)
    output.Plan(Engine::Format("resources/Stages/CloudSea{0}.mesh", time), Recipe("cloud sea").Add(kit->hash).Add(time),
                [light = kit->daylights.at(time - 1)] { return Engine::WriteMesh(BuildCloudSea(light, CloudTile).Build()); });
}

}  // namespace
}  // namespace Radez::QV::Tools::MapKit

void Radez::QV::Tools::PlanStages(OutputFolder& output, const Path& content) {
  if (std::filesystem::exists(content / "stages"))
    MapKit::PlanStagesWith(output, content / "stages", std::make_shared<const MapKit::Kit>(content));
}
