/*
 * Plans the town's files: the island with its times of day, the props that templates use, and a
 * model and an icon for each skin of a placement. Planning writes the templates' text at once but
 * hands over meshes and icons as functions, so these hold what they need by copy or shared
 * pointer. One recipe grows as files are read and goes along with each mesh. The island comes
 * first, because it sets the theme that props and placements are painted with.
 */
#include "tools/art/town/Town.h"

#include "game/app/bundles/AssetBundleDescriptor.h"
#include "game/foundation/objects/Layers.h"
#include "protocol/tables/Town.h"
#include "tools/Tables.h"
#include "tools/art/figures/Snapshot.h"
#include "tools/art/maps/MapScenes.h"
#include "tools/art/maps/Maps.h"
#include "tools/art/maps/SceneText.h"
#include "tools/art/town/HomeIsland.h"
#include "tools/art/worldmap/Afloat.h"

namespace Radez::QV::Tools::MapKit {
namespace {

using Engine::Format;

std::string TownFile(std::string_view file) { return Format("artassets/town/{0}", file); }
// Text for further components goes in more, and has to begin with its own comma.
std::string Drawn(std::string_view name, const std::string& mesh, std::string_view materials, std::string_view more = "") {
  return Format("- {name: {0}, components: [MeshRenderer: {mesh: {1}, sharedMaterials: [{2}]}{3}]}\n", name, mesh, materials, more);
}

// One level of a placement, of its entry in content/town/Placements.yaml.
struct PlacementLook {
  // The theme comes by value, so a placement's own colours change only this copy.
  PlacementLook(const Entry& entry, int level, const Kit& kit, Theme theme) {
    entry.ForEachIn("colours", [&](const std::string& name, const ContentNode& colour) { theme.palette[name] = ReadHexColour(colour); });
    for (const ContentNode& node : entry.List("pieces")) {
      if (node.keys.empty()) node.Refuse("expected a prop or a template and its place, like `oak: [0, 0.3, 1]`");
      // The first key is the name of the prop or template, so it has to stand before turn, scale
      // and the rest.
      const std::string& name = node.keys[0];
      const Entry piece(node, {name, "turn", "scale", "from", "until"});
      // Without until the level is compared with itself, so there is no upper end. A piece with
      // from 2 and until 3 shows at levels 2 and 3 only.
      if (level < piece.Get("from", 1) || level > piece.Get("until", level)) continue;
      const auto at = piece.Need<vec3>(name), scale = piece.Get("scale", vec3(1));
      const float turn = piece.Get("turn", 0.0f);
      // Templates can't be baked into the mesh: they become children of the placement's own
      // template.
      if (name.starts_with("parts/")) {
        children +=
            Format("{template: {0}, position: {1}, rotation: {2}, scale: {3}}, ", name, Yaml(at), Yaml(vec3(0, turn, 0)), Yaml(scale));
        continue;
      }
      if (!kit.props.contains(name)) node.Refuse("there is no prop " + name);
      // Scaled and turned about its own origin first; moved earlier, it would swing about the
      // placement's middle.
      body.Add(kit.props.at(name).Build(theme.palette).Scale(scale).Turn({0, turn, 0}).Move(at));
      // HalosOf takes a single scale, so a piece that is stretched unevenly gets no halos.
      if (scale.x == scale.y && scale.y == scale.z) halos.Add(HalosOf({name, at, turn, scale.x}, kit, theme));
    }
  }

  // Kept apart because the icon shows the body alone, while the model has all three.
  MeshBuilder body, halos;
  std::string children;
};

// Holds the kit, theme and recipe that the steps share. PlanIsland has to run before the other
// two, which follow the theme pointer that it sets.
class TownPlanner {
public:
  TownPlanner(OutputFolder& output, BundleBuild& bundles, const Path& content)
      : output(output), bundles(bundles), content(content), kit(std::make_shared<Kit>(content)) {
    kit->AddProps(content, "town/Props.yaml");
    // Added once the town's own props are in the kit.
    recipe.Add(kit->hash);
  }

  void PlanIsland() {
    // Shared, because the mesh functions below run later and each keeps the home alive.
    const auto home =
        std::make_shared<HomeIsland>(Read("town/Island.yaml", [&](const Entry& file) { return HomeIsland::Read(file, *kit); }));
    // The plots stand where the game's points are. They are added before any mesh is planned, so
    // that scenery, footing and obstacles all have them, and the recipe has both files.
    for (const char* points : {"parts/town/Buildings.yaml", "parts/town/Decorations.yaml"})
      Read(points, [&](const Entry& file) {
        for (const ContentNode& point : file.List("points"))
          home->AddPlot(Entry(point).Need<vec3>("position"), Entry(point).Need<vec3>("rotation").y);
      });
    // WriteTimeOfDay reads this too, so it is set before the loop over the skies.
    theme = home->island.theme;

    std::string objects = Drawn("Scenery", Add("scenery", [home] { return home->BuildScenery().BuildInSquares(12); }), "Materials/Scenery");
    // Planned once; each time of day draws this same mesh by its file name.
    Add("lanterns", [home] { return home->BuildLanterns().Build(); });
    const auto solid = [&](std::string_view name, int layer, const std::string& mesh) {
      objects += Format("- {name: {0}, layer: {1}, components: [MeshCollider: {mesh: {2}}]}\n", name, layer, mesh);
    };
    solid("Ground", Layers::MapGround, Add("footing", [home] { return home->island.BuildFooting().Build(); }));
    solid("Obstacles", Layers::MapCliff, Add("obstacles", [home] { return home->island.BuildObstacles().Build(); }));
    Add("halos", [home] { return home->BuildHalos().Build(); });
    objects += WriteFences(home->island.land);
    // Times count from 1 and start switched off.
    for (int time = 1; time <= std::ssize(home->skies); ++time)
      objects += Format("- name: time{0}\n  active: false\n  children:\n{1}", time, Indented(WriteTimeOfDay(home, time)));
    // The switch lists its three objects by name, so another time of day needs its name here as
    // well.
    bundles.AddContent("parts/town/Island",
                       "name: Island\ncomponents: [TimeSlotSwitch: {objects: [time1, time2, time3]}]\nchildren:\n" + objects);
  }

  // Only props whose mesh path appears in some file of parts/town get a mesh of their own: for a
  // prop oak that is artassets/town/props/oak.mesh. The reference to the prop holds because Add
  // keeps the kit alive.
  void PlanProps() {
    std::string templates;
    for (const Path& file : Engine::FilesIn(content / "parts/town")) templates += Engine::ReadText(file);
    for (const auto& [name, prop] : kit->props)
      if (templates.find(TownFile("props/" + name + ".mesh")) != std::string::npos)
        Add("props/" + name, [&prop = prop, theme = theme] { return prop.Build(theme->palette).Build(); });
  }

  void PlanPlacements(int iconPixels) {
    const auto placements = PackedRows<Protocol::Placement>(output);
    Read("town/Placements.yaml", [&](const Entry& file) {
      for (const Protocol::PlacementSkin& skin : PackedRows<Protocol::PlacementSkin>(output)) {
        const auto placement = std::ranges::find(placements, skin.PlacementId, &Protocol::Placement::Id);
        if (placement == placements.end()) continue;  // the check of the tables tells of it
        const Entry entry(file.At(std::to_string(skin.PlacementId)), {"colours", "pieces"});
        // This stays in the shared recipe, so a skin's files also hang on the placements that come
        // before it.
        recipe.Add(skin.PlacementId);
        // The last two digits of the code are the level: 10203 is level 3.
        PlanSkin(placement->PlacementType, skin.SkinCode, PlacementLook(entry, static_cast<int>(skin.SkinCode % 100), *kit, *theme),
                 iconPixels);
      }
    });
  }

private:
  // All that is planned afterwards hangs on the file.
  template <class Reader>
  std::invoke_result_t<Reader, Entry> Read(const std::string& file, Reader reader) {
    // The digest goes in before the reader runs, so files that the reader itself plans, such as
    // those of the placements, hang on it too.
    const Description description = Description::Of(content, file);
    recipe.Add(DigestOf(description.node));
    return description.Read([&] { return reader(Entry(description.node)); });
  }

  // What is made later keeps the kit alive.
  std::string Add(const std::string& name, std::function<Engine::MeshData()> make) {
    const std::string file = TownFile(name + ".mesh");
    // The path is given back at once, while the mesh is made later: make must not hold references
    // to locals of its caller.
    bundles.AddFile(file, recipe, [kit = kit, make = std::move(make)] { return Engine::WriteMesh(make()); });
    return file;
  }

  std::string WriteTimeOfDay(const std::shared_ptr<HomeIsland>& home, int time) {
    const HomeIsland::Sky& sky = home->skies[time - 1];
    const Daylight light = kit->LightOf(*theme, time);
    // Plans the files of the cloud sea, whose objects WriteCloudSea adds at the end for the same
    // theme and time.
    PlanCloudSea(bundles, *kit, *theme, time);
    // The fog takes the sky's lowest colour, so what fades in the distance blends into the foot of
    // the wall.
    std::string objects = Format(
        "- {name: Atmosphere, components: [Atmosphere: {sunColour: {0}, sunAngles: {1}, skyLight: {2}, groundLight: {3}, fogColour: {4}, "
        "fogStart: 32, fogEnd: 135}]}\n",
        Yaml(light.sun), Yaml(light.sunAngles), Yaml(light.skyLight), Yaml(light.groundLight), Yaml(sky.colours[0]));
    objects += Drawn("Sky", Add(Format("sky{0}", time), [sky] { return sky.Build().Build(); }), "Materials/Far");
    // A sky without stars counts as day here and swaps the glow's material; the mesh stays the
    // same.
    objects +=
        Drawn("Lanterns", TownFile("lanterns.mesh"), sky.stars > 0 ? "Materials/Far, Materials/Glow" : "Materials/Far, Materials/GlowByDay",
              ", TweenAnimation: {kind: Turn, to: [0, 360, 0], duration: 900, ease: Linear, loops: 0}");
    // The water's depth colour is worked out now from this time's light and copied, as is the sky
    // that it mirrors.
    objects += Format(
        "- {template: parts/town/Water, set: {ParticleSystem.mesh: {0}}}\n",
        Add(Format("water{0}", time), [sky, depth = (*theme)["water"] * light.skyLight * 1.6f] { return sky.BuildWater(depth).Build(); }));
    for (const std::string& shown : sky.shows) objects += Format("- {template: {0}}\n", shown);
    return objects + WriteCloudSea(*theme, time, vec2(-CloudTile * 2.5f), vec2(CloudTile * 2.5f));
  }

  void PlanSkin(std::uint8_t type, std::uint32_t skinCode, const PlacementLook& look, int iconPixels) {
    // Copies the look, which is a temporary of the caller and gone by the time the mesh is made.
    const std::string mesh = Add(Format("placements/{0}", skinCode), [look] { return MeshBuilder(look.body).Add(look.halos).Build(); });
    bundles.AddContent(
        AssetManagements::TownModelAssetBundleDescriptor(type, skinCode).Path(),
        Format("name: placement{0}\ncomponents: [MeshRenderer: {mesh: {1}, sharedMaterials: [Materials/Scenery, Materials/Glow]}]\n"
               "children: [{2}]\n",
               skinCode, mesh, look.children));
    // The size of the icon goes into a copy of the recipe, so that it doesn't touch the files
    // planned after it. The picture leaves out halos and child templates.
    bundles.AddFile(AssetManagements::TownIconAssetBundleDescriptor(type, skinCode).Path(), Recipe(recipe).Add(iconPixels),
                    [body = look.body, iconPixels] {
                      const Figures::SnapshotView view{.turn = Engine::FromEuler(16, 0, 0) * Engine::FromEuler(0, 204, 0), .bones = {}};
                      return Engine::EncodePng(Figures::TakeSnapshot(body.Build(), view, iconPixels));
                    });
  }

  OutputFolder& output;
  BundleBuild& bundles;
  Path content;
  std::shared_ptr<Kit> kit;
  // Null until PlanIsland has run.
  const Theme* theme = nullptr;
  Recipe recipe{"town"};
};

}  // namespace
}  // namespace Radez::QV::Tools::MapKit

void Radez::QV::Tools::PlanTown(OutputFolder& output, BundleBuild& bundles, const Path& content) {
  // Content without a town is no error: nothing is planned.
  if (!std::filesystem::exists(content / "town")) return;
  MapKit::TownPlanner planner(output, bundles, content);
  // The order matters: the theme is set here, and each step adds to the recipe of those after it.
  planner.PlanIsland();
  planner.PlanProps();
  planner.PlanPlacements(192);
}
