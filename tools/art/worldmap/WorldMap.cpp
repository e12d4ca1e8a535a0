/*
 * Turns the descriptions below content/worldmap into meshes, models, settings and light for the
 * bundles, and adds the airship and its propeller to the resources. The planner goes through the
 * areas, then the regions; for each file it sets the recipe, reads the description, and registers
 * lambdas that build the meshes later. Models are written at once as text that names the mesh by
 * its path, so AddMesh comes before WriteModel.
 */
#include "tools/art/worldmap/WorldMap.h"

#include "protocol/AssetNamingConventions.h"
#include "tools/art/maps/SceneText.h"
#include "tools/art/worldmap/Airship.h"
#include "tools/art/worldmap/AreaIsland.h"
#include "tools/art/worldmap/Cloudscape.h"

namespace Radez::QV::Tools::MapKit {
namespace {

using Engine::Format;
using Names = AssetManagements::AssetNamingConventions;

// The map's camera looks along -z, so all that was laid out before an eye that looks along z is turned about.
std::string WriteModel(const std::string& name, const std::string& mesh, std::string_view material, float scale = 1,
                       std::string_view children = "") {
  // The children are pasted into a list below the turned model, so they turn and scale with it;
  // without any, the list is empty.
  return Format(
      "name: {0}\nchildren:\n- name: model\n  rotation: [0, 180, 0]\n  scale: {1}\n"
      "  components: [MeshRenderer: {mesh: {2}, sharedMaterials: [Materials/{3}, Materials/Glow]}]\n  children: [{4}]\n",
      name, Yaml(vec3(scale)), mesh, material, children);
}

class WorldMapPlanner {
public:
  WorldMapPlanner(BundleBuild& bundles, const Path& content)
      : bundles(bundles), content(content), kit(std::make_shared<const Kit>(content)) {}

  void Plan() {
    ForFiles("worldmap/areas", [this](const Entry& file) { PlanArea(AreaIsland::Read(file, *kit)); });
    ForFiles("worldmap/regions", [this](const Entry& file) { PlanRegion(Cloudscape::Read(file, *kit)); });
  }

private:
  void ForFiles(const std::string& folder, const std::function<void(const Entry&)>& plan) {
    for (const Description& file : ReadDescriptions(content, folder)) {
      // AddMesh takes the recipe from this member, so it has to be set before plan runs. A mesh
      // added from outside ForFiles would get the recipe of the file before, or the blank one.
      recipe = Recipe("world map").Add(kit->hash).Add(DigestOf(file.node));
      file.Read([&] { plan(Entry(file.node)); });
    }
  }

  // What is made later keeps the kit alive.
  std::string AddMesh(const std::string& name, std::function<Engine::MeshData()> make) {
    const std::string file = "artassets/meshes/worldmap/" + name + ".mesh";
    // A Cloudscape has a plain pointer to its kit, and the planner is gone once PlanWorldMap has
    // returned. Without this shared pointer, the copy inside make would point at nothing.
    bundles.AddFile(file, recipe, [kit = kit, make = std::move(make)] { return Engine::WriteMesh(make()); });
    return file;
  }

  // Area 3 gives the mesh artassets/meshes/worldmap/area_3.mesh, the model parts/worldmap/area_3,
  // and settings that are written with both names.
  void PlanArea(const AreaIsland& area) {
    const std::string name = Format("area_{0}", area.id), model = "parts/worldmap/" + name;
    const std::string mesh = AddMesh(name, [area] { return area.Build().Build(); });
    bundles.AddContent(model, WriteModel("island", mesh, "Scenery", MapScale, area.moving));
    bundles.AddContent(Names::AreaSettingData(area.id, 1), area.WriteSettings(name, model));
  }

  void PlanRegion(const Cloudscape& region) {
    constexpr float square = 200;  // a camera draws those that it sees
    const std::string sky = AddMesh(Format("sky_{0}", region.number), [region] { return region.BuildSky().Build(); });
    const std::string sea = AddMesh(Format("sea_{0}", region.number), [region] { return region.BuildSea().BuildInSquares(square); });
    bundles.AddContent(Names::RegionSkyModel(region.number), WriteModel("sky", sky, "Far"));
    bundles.AddContent(Names::RegionTerrainModel(region.number), WriteModel("sea", sea, "Scenery"));
    bundles.AddContent(Names::WorldScene(region.number), region.WriteLight());
  }

  BundleBuild& bundles;
  Path content;
  std::shared_ptr<const Kit> kit;
  Recipe recipe{""};  // of the file that is being planned
};

}  // namespace
}  // namespace Radez::QV::Tools::MapKit

void Radez::QV::Tools::PlanWorldMap(OutputFolder& output, BundleBuild& bundles, const Path& content) {
  // Without this folder, the airship and the propeller are not planned either.
  if (!std::filesystem::exists(content / "worldmap")) return;
  MapKit::WorldMapPlanner(bundles, content).Plan();
  // These two are shaped by code alone, so their recipes hold nothing of the content.
  output.Plan("resources/Models/airship.mesh", Recipe("airship"), [] { return Engine::WriteMesh(BuildAirship().Build()); });
  output.Plan("resources/Models/propeller.mesh", Recipe("propeller"), [] { return Engine::WriteMesh(BuildPropeller().Build()); });
}
