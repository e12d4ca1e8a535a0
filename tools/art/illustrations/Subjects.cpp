/*
 * Reads what an entry of content asks to show and answers with a recipe and a function that makes
 * the mesh later. The first key that is found decides the path: figures are sculpted and frozen in
 * a pose, places are read from their own file, and airship and prop are built directly. Names are
 * looked up and files read at once, while the heavy building waits in the returned functions.
 * These hold copies, or a share of the kit, instead of pointing into the reader.
 */
#include "tools/art/illustrations/Subjects.h"

#include "engine/data/MessagePack.h"
#include "engine/data/Text.h"
#include "tools/art/figures/Models.h"
#include "tools/art/figures/Sculptor.h"
#include "tools/art/motions/Controllers.h"
#include "tools/art/worldmap/Airship.h"
#include "tools/art/worldmap/AreaIsland.h"
#include "tools/art/worldmap/Cloudscape.h"

namespace Radez::QV::Tools {
namespace {

// Bakes a pose into the vertices, so that the result needs no bones. `bones` must hold a matrix
// for each bone of the mesh that a vertex names, in the same order.
Engine::MeshData Frozen(Engine::MeshData mesh, const std::vector<Engine::mat4>& bones) {
  if (mesh.bones.empty()) return mesh;
  // The bind pose takes a point from the mesh into the space of its bone, and the posed bone
  // carries it back out; the other order would turn it about the wrong point.
  const auto skinOf = [&](std::size_t bone) { return bones[bone] * mesh.bones[bone].bindPose; };
  for (Engine::MeshVertex& vertex : mesh.vertices) {
    // The share of the second bone is kept in a byte: 51 stands for 51 / 255 = 0.2, which leaves
    // 0.8 to the first.
    const float share = static_cast<float>(vertex.otherShare) / 255;
    const Engine::mat4 skin = skinOf(vertex.bone) * (1 - share) + skinOf(vertex.otherBone) * share;
    vertex.position = skin * Engine::vec4(vertex.position, 1);
    vertex.normal = Engine::Normalized(glm::mat3(skin) * vertex.normal);
    // The list of bones is emptied below, so no vertex may go on pointing into it.
    vertex.bone = vertex.otherBone = vertex.otherShare = 0;
  }
  mesh.bones.clear();
  return mesh;
}

// In steps so short that hardly anything is seen between them only.
std::vector<MeshBuilder::Eye> EyesOn(const Entry& entry) {
  // Measured over all four numbers, so that a tilt in degrees adds steps just as a move does. From
  // [0, 0, 0, 30] to [0, 0, 7, 30] is 7, which makes 3 steps.
  constexpr float step = 3;
  std::vector<MeshBuilder::Eye> eyes;
  std::optional<Engine::vec4> last;
  for (const Engine::vec4& next : entry.All<Engine::vec4>("seenBy")) {
    const Engine::vec4 from = last.value_or(next);
    const float steps = std::ceil(glm::distance(from, next) / step);
    // The first eye has nothing before it and is added alone, at step 0 of 0; the `max` below
    // keeps that from dividing by zero. Later stretches begin at step 1, as their start is already
    // in the list, and so an eye written twice adds nothing.
    for (float done = last ? 1 : 0; done <= steps; ++done) {
      const Engine::vec4 eye = glm::mix(from, next, done / std::max(steps, 1.0f));
      eyes.push_back({vec3(eye), eye.w});
    }
    last = next;
  }
  return eyes;
}

}  // namespace

// Members are initialised in the order in which the header declares them: `rigs` must stay ahead
// of `figures` and `motions`, which are read with it.
Subjects::Subjects(const Path& content)
    : content(content),
      kit(std::make_shared<const MapKit::Kit>(content)),
      rigs(content),
      figures(content, rigs),
      motions(Figures::ReadMotionSets(content, rigs)) {}

Subject Subjects::Read(const Entry& entry) const {
  using MapKit::Cloudscape;
  if (const std::optional<Figures::Figure> figure = FindFigure(entry)) return Posed(*figure, entry);
  if (const auto* area = entry.Find("area")) return ReadPlace("areas/" + area->text, &MapKit::AreaIsland::Build, entry);
  for (const auto& [key, build] :
       {std::pair("sky", &Cloudscape::BuildSky), {"sea", &Cloudscape::BuildClouds}, {"lanterns", &Cloudscape::BuildLanterns}})
    if (const auto* region = entry.Find(key)) return ReadPlace("regions/" + region->text, build, entry);
  if (entry.Find("airship")) return {Recipe("airship"), [] { return BuildAirship().Build(); }};
  if (!entry.Find("prop")) entry.Node().Expected("something to show");
  // The result is dropped: the name is looked up here so that this happens while the entry is at
  // hand, and not first when the mesh is made.
  Choose(kit->props, entry.At("prop"));
  const MapKit::Theme* theme = &Choose(kit->themes, entry.At("theme"));
  // `theme` points into the kit, so the function must hold its share of the kit for as long as it
  // lives.
  return {Recipe("prop").Add(kit->hash), [kit = kit, theme, prop = MapKit::Placed{entry.At("prop").text}] {
            return MapKit::PropShelf(*kit, *theme).Build(prop).Add(MapKit::HalosOf(prop, *kit, *theme)).Build();
          }};
}

std::optional<Figures::Figure> Subjects::FindFigure(const Entry& entry) const {
  for (const std::string_view role : {"person", "race", "weapon"})
    if (entry.Find(role)) return figures.Find(role, entry.Need<std::uint32_t>(role), entry.Get<std::uint32_t>("variant", 1));
  if (const auto* bundle = entry.Find("thing")) return Choose(figures.Things(), *bundle);
  return {};
}

// A figure that names no motions of its own moves as a person does.
const Figures::MotionSet& Subjects::MotionsOf(const Figures::Figure& figure) const {
  return figure.motions.text.empty() ? motions.at("person") : Figures::SetOf(motions, figure);
}

Performer Subjects::ReadPerformer(const std::string& place, const Entry& entry) const {
  const std::optional<Figures::Figure> figure = FindFigure(entry);
  if (!figure) entry.Node().Expected("somebody who moves");
  const Figures::MotionSet& set = MotionsOf(*figure);
  const Figures::Clip& clip = Choose(set.clips, entry.At("clip"));
  // For "resources/Models/drake" the parts are "resources/Models/drake/figure", while the template
  // refers to them without the first folder, as "Models/drake/figure".
  const std::string parts = place + "/figure", loaded = parts.substr(parts.find('/') + 1);
  const std::string text =
      "name: " + place.substr(place.rfind('/') + 1) +
      "\ncomponents: [Animator: {controller: {type: AnimatorController, layers: [{states: [{name: Plays, clip: {name: " +
      entry.At("clip").text + ", library: " + loaded +
      "}}]}]}}]\nchildren: [{name: Figure, components: [SkinnedMeshRenderer: {mesh: " + loaded +
      ", sharedMaterials: [Materials/Figure]}], children: " + Figures::WriteBones(figure->rig) + "}]\n";
  // The paths and the bytes made below go together by position: template, mesh, motions. The text
  // of the template is in the recipe too, so that a change to its wording above changes the
  // recipe.
  return {Recipe("performer").Add(figure->recipe.Digest()).Add(set.recipe.Digest()).Add(text),
          {place + ".yaml", parts + ".mesh", parts + ".motions"},
          [figure, text, clip, rig = set.rig] {
            const auto yaml = Engine::AsBytes(text);
            return std::vector<Bytes>{Bytes(yaml.begin(), yaml.end()), Engine::WriteMesh(Figures::Sculpt(*figure, 2)),
                                      Engine::Pack(std::vector<Engine::BoneMotion>{clip.Bake(rig)})};
          }};
}

Subject Subjects::Posed(const Figures::Figure& figure, const Entry& entry) const {
  Recipe recipe = figure.recipe;
  Figures::Pose pose;
  if (const Engine::ContentNode* names = entry.Find("pose")) {
    const Figures::MotionSet& set = MotionsOf(figure);
    // Only a figure with a pose depends on the motion set, so the others keep their recipe when
    // motions change.
    recipe.Add(set.recipe.Digest());
    std::istringstream list(names->text);
    // "waving+happy" is laid together from waving and then happy. `name` is a copy of the whole
    // node with only its text replaced, so `Choose` gets each part as a node of its own.
    for (Engine::ContentNode name = *names; std::getline(list, name.text, '+');) pose = Figures::Overlaid(pose, Choose(set.poses, name));
  }
  return {recipe, [figure, pose] {
            return Frozen(figure.delivered ? figure.delivered->PaintedOnVertices() : Figures::Sculpt(figure, 2),
                          Figures::Stance(figure.rig, pose).InFigure());
          }};
}

// Without the outline of figures: about a thousand small faces it would be a web.
template <class Thing>
Subject Subjects::ReadPlace(const std::string& file, MeshBuilder (Thing::*build)() const, const Entry& entry) const {
  const Description place = Description::Of(content, "worldmap/" + file + ".yaml");
  const Thing thing = place.Read([&] { return Thing::Read(Entry(place.node), *kit); });
  // The eyes are worked out now, since the entry is not kept. Without `seenBy` there are none, and
  // the place stays whole.
  return {Recipe("place").Add(kit->hash).Add(DigestOf(place.node)), [kit = kit, thing, build, eyes = EyesOn(entry)] {
            MeshBuilder mesh = (thing.*build)();
            if (!eyes.empty()) mesh.KeepSeen(eyes);
            return mesh.Unlined().Build();
          }};
}

}  // namespace Radez::QV::Tools
