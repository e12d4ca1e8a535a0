/*
 * Plans the pictures and model files that the illustration descriptions ask for. Reading a
 * description turns each layer into a stroke, a function that draws on a page later, and adds a
 * digest of it to the recipe of the picture. The strokes run in the order they were read when the
 * planned file is made. A picture with lettering is painted once and copied for each language
 * before the words go on, while subjects made of meshes are drawn through a snapshot.
 */
#include "tools/art/illustrations/Illustrations.h"

#include "engine/data/Localization.h"
#include "tools/art/figures/Snapshot.h"
#include "tools/art/illustrations/Subjects.h"
#include "tools/art/maps/Chance.h"
#include "tools/drawing/Drawing.h"
#include "tools/drawing/Letters.h"
#include "tools/drawing/Symbols.h"

namespace Radez::QV::Tools {
namespace {

using Stroke = std::function<void(Drawing&)>;

const Colour deepInk{0.07f, 0.05f, 0.14f, 1};

// A row of puffs that reaches so far to either side, and all below it.
Form CloudBank(vec2 at, float size, float reach, std::uint32_t seed) {
  MapKit::Chance chance(seed);
  Form bank = Box({0, at.y - 2}, {reach + 2, 2});
  // Each puff moves x on by 0.9 to 1.4 sizes, so the size must be above 0 for the row to end.
  for (float x = -reach - 0.1f; x < reach + 0.2f; x += size * chance.Between(0.9f, 1.4f))
    bank = bank | Circle({x, at.y + size * chance.Between(-0.5f, 0.1f)}, size * chance.Between(0.7f, 1.2f));
  return bank;
}

// Each somewhere in the area, and up to that size.
Stroke Scattered(const Entry& layer, int count, std::function<void(Drawing&, vec2 at, float size)> draw) {
  return [=, middle = layer.Get("at", vec2(0)), over = layer.Need<vec2>("over"), size = layer.Need<float>("size")](Drawing& drawing) {
    // Seeded afresh in each run and by the count alone, so the same layer comes out the same
    // whenever it is drawn.
    MapKit::Chance chance(static_cast<std::uint32_t>(count));
    for (int each = 0; each < count; ++each) {
      const vec2 at{chance.Between(-1, 1), chance.Between(-1, 1)};
      draw(drawing, middle + at * over, size * chance.Between(0.35f, 1));
    }
  };
}

class Series {
public:
  Series(OutputFolder& output, BundleBuild& bundles, const Subjects& subjects, const ContentNode& node)
      : output(output),
        bundles(bundles),
        subjects(subjects),
        file(node, {"size", "under", "window", "over", "lettering", "pictures", "models"}) {}

  void Plan() {
    ForEach("models", [this](const std::string& name, const Entry& model) {
      // A model with a clip brings its own list of files and its own recipe; one without becomes a
      // single mesh under its name.
      if (model.Find("clip")) {
        const Performer performer = subjects.ReadPerformer(name, model);
        return output.Plan(performer.files, performer.recipe, performer.make);
      }
      Subject subject = subjects.Read(model);
      output.Plan(name, subject.recipe.Add(DigestOf(model.Node())), [make = subject.make] { return Engine::WriteMesh(make()); });
    });
    ForEach("pictures", [this](const std::string& name, const Entry& picture) { PlanPicture(name, picture); });
  }

private:
  void ForEach(std::string_view key, const std::function<void(const std::string&, const Entry&)>& visit) const {
    file.ForEachIn(key, [&](const std::string& name, const ContentNode& node) { visit(name, Entry(node)); });
  }
  glm::ivec2 Pixels() const { return glm::ivec2(file.Need<vec2>("size")); }
  float HalfWidth() const {
    const vec2 size = file.Need<vec2>("size");
    // The shorter side runs from -1 to 1, so 1600 by 900 pixels give 1.78.
    return size.x / std::min(size.x, size.y);
  }

  // The languages share all but the words.
  void PlanPicture(const std::string& name, const Entry& picture) {
    // The Read methods below add to this one shared recipe, so it starts anew for each picture and
    // is handed on only after they have run.
    recipe = Recipe("illustration").Add(Pixels().x).Add(Pixels().y).Add(DigestOf(picture.Node()));
    std::vector<Stroke> strokes;
    for (const ContentNode& layer : file.List("under")) strokes.push_back(ReadLayer(Entry(layer)));
    if (const ContentNode* window = file.Find("window")) strokes.push_back(ReadWindow(Entry(*window)));
    for (const auto& layers : {picture.List("layers"), file.List("over")})
      for (const ContentNode& layer : layers) strokes.push_back(ReadLayer(Entry(layer)));
    const auto paint = [size = Pixels(), strokes] {
      Drawing art(size.x, size.y);
      for (const Stroke& stroke : strokes) stroke(art);
      return art;
    };
    // These go into a bundle without lettering, so they leave before the languages.
    if (name.starts_with("artassets/")) return bundles.AddFile(name, recipe, [paint] { return Engine::EncodePng(paint().Finish()); });
    std::vector<std::string> names;
    std::vector<std::vector<Stroke>> wordings;
    for (const std::string_view language : Engine::Localization::Languages) {
      // Without lettering the pages would be alike, so one name, that of the first language, is
      // enough.
      if (!file.Find("lettering") && !names.empty()) break;
      names.push_back(HostedName(name, language));
      wordings.push_back(ReadWords(picture, language));
    }
    // Names and wordings grew in step, so the files come out in the order of their names.
    output.Plan(names, recipe, [paint, wordings] {
      const Drawing art = paint();
      std::vector<Bytes> files;
      for (const std::vector<Stroke>& words : wordings) {
        Drawing page = art;
        for (const Stroke& line : words) line(page);
        files.push_back(Engine::EncodePng(page.Finish()));
      }
      return files;
    });
  }

  std::vector<Stroke> ReadWords(const Entry& picture, std::string_view language) {
    std::vector<Stroke> lines;
    ForEach("lettering", [&](const std::string& key, const Entry& style) {
      recipe.Add(DigestOf(style.Node()));
      const float size = style.Need<float>("size");
      vec2 at = style.Need<vec2>("at");
      Paint paint(style.Need<Colour>("colour"));
      if (style.Get("shadowed", false)) paint = paint.Shadowed(deepInk, size * 0.07f);
      std::istringstream text(Engine::Localization::TextIn(language, picture.At(key)).text);
      // Each stroke keeps its own copy of the place before it moves down: a size of 0.1 from 0.5
      // puts the lines at 0.5, 0.355 and 0.21.
      for (std::string line; std::getline(text, line); at.y -= size * 1.45f)
        lines.push_back([=, width = style.Get("width", 1.86f)](Drawing& drawing) { drawing.Write(line, at, size, paint, width); });
    });
    return lines;
  }

  Stroke ReadWindow(const Entry& window) {
    recipe.Add(DigestOf(window.Node()));
    return [form = Box({}, window.Need<vec2>("box"), window.Get("round", 0.0f))](Drawing& drawing) { drawing.Within(form); };
  }

  Stroke ReadLayer(const Entry& layer) {
    recipe.Add(DigestOf(layer.Node()));
    const vec2 at = layer.Get("at", vec2(0));
    const float size = layer.Get("size", 1.0f);
    const Colour colour = layer.Get("colour", Colour::White);
    Paint paint = Paint(colour, layer.Get("below", colour)).Shining(layer.Get("shine", 0.0f));
    // Copies the paint as it is at the call, so a case that changes the paint must do so before.
    const auto painted = [&](const Form& form) { return [form, paint](Drawing& drawing) { drawing.Add(form, paint); }; };
    // The first key found decides what the layer is, in this order; with none of them it is a
    // subject.
    if (layer.Find("box")) return painted(Box(at, layer.Need<vec2>("box"), layer.Get("round", 0.0f)));
    if (layer.Find("clouds")) return painted(CloudBank(at, size, HalfWidth(), layer.Need<std::uint32_t>("clouds")));
    if (layer.Find("glow")) {
      // The circle has no size and a clear paint, so only its glow is seen.
      paint = Paint(Colour::Clear).Glowing(colour, size);
      return painted(Circle(at, 0));
    }
    if (const ContentNode* symbol = layer.Find("symbol")) {
      paint =
          Paint(Lighter(colour), colour).Lined(deepInk, size * 0.1f).Shadowed(deepInk.WithAlpha(0.5f), size * 0.3f, {0, -0.01f}).Shining();
      // Turned and scaled about the origin before it is moved, or its place would turn and grow as
      // well.
      return painted(Moved(Scaled(Turned(Symbol(symbol->text), layer.Get("turn", 0.0f)), size), at));
    }
    if (const ContentNode* words = layer.Find("words"))
      return [=, text = words->text, bold = layer.Get("bold", 0.0f)](Drawing& drawing) {
        drawing.Add(Moved(Scaled(Grown(LettersOf(text).Shape, bold), size), at), paint);
      };
    if (layer.Find("stars"))
      return Scattered(layer, layer.Need<int>("stars"),
                       [colour](Drawing& drawing, vec2 at, float size) { drawing.Add(Circle(at, size), colour); });
    if (layer.Find("lights"))
      return Scattered(layer, layer.Need<int>("lights"), [paint](Drawing& drawing, vec2 at, float size) {
        drawing.Add(Box(at, vec2(0.72f, 1) * size, size * 0.45f), Paint(paint).Glowing(paint.bottom.WithAlpha(0.6f), size * 3.5f));
      });
    return ReadSubject(layer, at, size);
  }

  Stroke ReadSubject(const Entry& layer, vec2 at, float size) {
    const Subject subject = subjects.Read(layer);
    recipe.Add(subject.recipe.Digest());
    const Engine::vec3 turn = layer.Get("turn", Engine::vec3(6, 0, 0));
    // The rightmost turn comes first: about the upright axis, then the tilt, and last the roll in
    // the picture.
    const Figures::SnapshotView view{.turn = Engine::FromEuler(0, 0, turn.z) * Engine::FromEuler(turn.x, 0, 0) *
                                             Engine::FromEuler(0, turn.y, 0)};
    // The shorter side is 2 units long, so a size of 0.5 in 900 pixels needs 450 for the 2 * 0.5
    // that the snapshot is placed over.
    const int pixels = static_cast<int>(std::ceil(size * static_cast<float>(std::min(Pixels().x, Pixels().y))));
    return [=, make = subject.make, shade = layer.Get("shade", Colour::White)](Drawing& drawing) {
      // Setting corners to 0 below leaves triangles without area, which the film skips, and keeps
      // the ranges of the other parts right.
      Engine::MeshData mesh = make();
      // What only adds light would come out as a patch.
      for (const Engine::SubMesh& part : mesh.subMeshes)
        if (part.material > 0) std::fill_n(mesh.triangles.begin() + 3 * part.first, 3 * part.count, 0);
      // Vertices that glow fully keep their own colour and are not shaded.
      for (Engine::MeshVertex& vertex : mesh.vertices)
        if (vertex.glow < 255) vertex.colour = Engine::Pack(Engine::Unpacked(vertex.colour) * shade);
      drawing.Place(Figures::TakeSnapshot(mesh, view, pixels), at, vec2(2 * size));
    };
  }

  OutputFolder& output;
  BundleBuild& bundles;
  const Subjects& subjects;
  const Entry file;
  Recipe recipe{""};  // of the picture that is being planned
};

}  // namespace

void PlanIllustrations(OutputFolder& output, BundleBuild& bundles, const Path& content) {
  if (!std::filesystem::exists(content / "illustrations")) return;
  const Subjects subjects(content);
  // A Series is gone once it has planned, so the functions it hands over hold copies and not the
  // Series itself.
  for (const Description& file : ReadDescriptions(content, "illustrations"))
    file.Read([&] { Series(output, bundles, subjects, file.node).Plan(); });
}

}  // namespace Radez::QV::Tools
