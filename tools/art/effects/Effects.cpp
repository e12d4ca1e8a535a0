/*
 * Turns the descriptions of effects into the text of game objects with particle systems, and plans
 * the meshes and sign pictures that they need. EffectBook first reads all files, since an effect
 * may use another from any of them, and then Plan writes those that name a bundle and a set for
 * each status modifier. Write makes the root, WriteLayers and WriteLayer go down through the
 * layers and the effects they use, and WriteParticles fills in the fields of one particle system.
 * A Making goes along on the way and carries the colours, the length and the drawing order.
 */
#include "tools/art/effects/Effects.h"

#include "engine/data/content/Content.h"
#include "engine/render/ParticleSystem.h"
#include "game/battle/status/StatusModifierType.h"
#include "protocol/AssetNamingConventions.h"
#include "tools/art/Descriptions.h"
#include "tools/art/effects/EffectMeshes.h"
#include "tools/drawing/Drawing.h"
#include "tools/drawing/Symbols.h"

namespace Radez::QV::Tools {
namespace {

// The complaint is made on the node that holds the name, so it points to the line where the name
// was used, not to the table. Expected must not return, as the pointer is followed right after it.
const ContentNode& Named(const ContentNode& map, const ContentNode& name, const std::string& what) {
  const ContentNode* found = map.Find(name.text);
  if (!found) name.Expected(what);
  return *found;
}

const std::string& SymbolNamed(const ContentNode& name) {
  if (!IsSymbol(name.text)) name.Expected("a symbol of tools/drawing/Symbols.cpp");
  return name.text;
}

// What one effect is made in, of the many ways in which it may be.
struct EffectVariant {
  // Gold is for effects that are neither made by colour nor name a palette, so the palettes need
  // one of that name. The sign is set for modifiers alone.
  std::string colour = "gold", sign;
};

// To be made and then asked to Plan once. It keeps references to the output and the bundles, which
// must outlive it.
class EffectBook {
public:
  EffectBook(OutputFolder& output, BundleBuild& bundles, const Path& content) : output(output), bundles(bundles) {
    for (const Description& file : ReadDescriptions(content, "effects")) {
      // Three file names are taken by tables; whatever else lies in the folder is read as a list
      // of effects. A table without a file stays empty, and looking up a name in it fails.
      if (file.name == "palettes")
        palettes = file.node;
      else if (file.name == "courses")
        courses = file.node;
      else if (file.name == "modifiers")
        modifiers = file.node;
      else
        file.Read([&] { Gather(file); });
    }
  }

  void Plan() {
    for (const auto& [name, effect] : effects)
      effect.Read([&, &name = name, &node = effect.node] {
        const ContentNode* bundle = node.Find("bundle");
        // An effect without a bundle is not put out by itself; it serves others through `use`, or
        // the modifiers.
        if (!bundle) return;
        const std::size_t gap = bundle->text.find('*');
        if (gap == std::string::npos) return Add(bundle->text, Write(name, {}));
        for (const std::string& colour : palettes.keys)
          Add(std::string(bundle->text).replace(gap, 1, colour), Write(name, {.colour = colour}));
      });
    Engine::InContentFile("effects/modifiers.yaml", [this] {
      for (std::size_t i = 0; i < modifiers.keys.size(); ++i) PlanModifier(modifiers.keys[i], modifiers.items[i]);
    });
  }

private:
  // What goes on from an effect to those that it uses.
  struct Making {
    EffectVariant variant;
    // The length and the loop are those of the effect that Write was called for. An effect that is
    // used takes them over, and its own `length`, `loops` and `order` are not read.
    std::string length;
    bool loops = false;
    int order = 0;  // of the next layer
    int depth = 0;
  };

  // Names are shared by all files, as `use` gives no file. try_emplace leaves the first holder in
  // place, so the complaint can tell which file has it.
  void Gather(const Description& file) {
    Entry(file.node).ForEach([&](const std::string& name, const ContentNode& node) {
      if (Entry(node, {"bundle", "length", "layers", "palette", "layer", "order", "loops"}).List("layers").empty())
        node.Refuse("an effect has layers");
      const auto [other, isNew] = effects.try_emplace(name, Description{name, file.file, node});
      if (!isNew) node.Refuse(name + " stands in " + other->second.file + " already");
    });
  }

  void Add(const std::string& place, const std::string& text) {
    // Three kinds of place: "resources/…" becomes a file of its own, "parts/…" goes into the
    // bundles under that very name, and anything else is taken as the short name of a quelm. The
    // text is copied into the planned work, which may run after this call is over.
    if (place.starts_with("resources/"))
      output.Plan(place + ".yaml", Recipe("effect").Add(text),
                  [text] { return Bytes(Engine::AsBytes(text).begin(), Engine::AsBytes(text).end()); });
    else
      bundles.AddContent(place.starts_with("parts/") ? place : "artassets/effects/quelms/" + place + ".quelm", text);
  }

  void PlanModifier(const std::string& name, const ContentNode& row) {
    using Names = AssetManagements::AssetNamingConventions;
    // The row's key is the name of a modifier type. It is wrapped in a node with the row's line,
    // so that an unknown name is reported there, and its number picks the packages' names.
    const auto type = static_cast<std::uint8_t>(ReadPlainValue<Battle::StatusModifiers::StatusModifierType>(TextNode(name, row.line)));
    // The result is dropped; the call is there for the check. Otherwise a wrong colour would come
    // to light in WriteColour, which would blame a line of the effect instead of this row.
    Named(palettes, Entry(row).At("colour"), "a palette");
    const std::string& sign = SymbolNamed(Entry(row).At("sign"));
    // Writes one side of a modifier: its start and its loop as parts, and a package that refers to
    // both by path. For the side "buff" it needs the effects buffStart and buffLoop, and a
    // modifier X gives parts/effects/buffStartX.
    const auto add = [&](const std::string& package, const std::string& side, const EffectVariant& variant) {
      const std::string start = "parts/effects/" + side + "Start" + name, loop = "parts/effects/" + side + "Loop" + name;
      bundles.AddContent(start, Write(side + "Start", variant));
      bundles.AddContent(loop, Write(side + "Loop", variant));
      bundles.AddContent(package,
                         "{type: ParameterModifierEffectPackage, Start: {template: " + start + "}, Loop: {template: " + loop + "}}");
    };
    add(Names::BuffParameterModifierPackage(type), "buff", {Entry(row).At("colour").text, sign});
    // Debuffs share one colour whatever the row says, so that the palettes need a purple; the sign
    // alone tells them apart.
    add(Names::DebuffParameterModifierPackage(type), "debuff", {"purple", sign});
  }

  // A root that its user places, and one child that he may move. The child's own particles are none: they tell how long all of it takes.
  std::string Write(const std::string& name, const EffectVariant& variant) {
    const Description& effect = effects.at(name);
    return effect.Read([&, &node = effect.node] {
      // Read as a number and written out again, so that a length that is none is reported here:
      // 1.5 becomes "1.500000".
      Making making{.variant = variant, .length = std::to_string(ReadPlainValue<float>(Entry(node).At("length")))};
      if (const ContentNode* loops = node.Find("loops")) making.loops = ReadPlainValue<bool>(*loops);
      if (const ContentNode* order = node.Find("order")) making.order = ReadPlainValue<int>(*order);
      // Has to be set before WriteLayers, since WriteLayer puts it on each object below. Effects
      // that are used get this layer too, not one of their own.
      layer = Entry(node).Get<std::string>("layer", "WorldEffect");
      return "{name: " + name + ", layer: " + layer + ", children: [{name: Body, layer: " + layer +
             ", components: [ParticleSystem: {rate: 0, duration: " + making.length + ", loop: " + (making.loops ? "true" : "false") +
             "}], children: [" + WriteLayers(node, making) + "]}]}\n";
    });
  }

  std::string WriteLayers(const ContentNode& effect, Making& making) {
    const EffectVariant before = making.variant;
    TakePalette(effect, making);
    std::string text;
    for (const ContentNode& each : Entry(effect).List("layers")) {
      // Compared after the palette is taken, so it is the colour in force that counts: `only:
      // gold` drops the layer from the purple copy. A dropped layer uses up no number of the
      // order.
      if (const ContentNode* only = each.Find("only"); only && only->text != making.variant.colour) continue;
      // The comma goes before each text but the first, as a layer that is left out would otherwise
      // leave a stray one.
      text += (text.empty() ? "" : ",\n") + (each.Find("template") ? WriteCopy(each) : WriteLayer(each, making));
    }
    // A palette holds for the effect that names it and what lies in it. The order is not put back,
    // for it must run on.
    making.variant = before;
    return text;
  }

  // An effect may be built in itself, so what it copies must be.
  static std::string WriteCopy(const ContentNode& node) {
    const ContentNode& name = *node.Find("template");
    if (!Engine::Content::FindFile("templates/" + name.text + ".yaml")) name.Expected("one of the templates, like battle/EffectBanner");
    return Written(node);
  }

  // Called first for the layer that uses an effect and then for that effect, so the effect's own
  // palette wins over its user's, and both win over the colour of the bundle. The sign stays as it
  // was.
  void TakePalette(const ContentNode& node, Making& making) const {
    const ContentNode* palette = node.Find("palette");
    if (!palette) return;
    Named(palettes, *palette, "a palette");
    making.variant.colour = palette->text;
  }

  std::string WriteLayer(const ContentNode& node, Making& making) {
    const auto vector = [&](const char* key, float usual) { return Written(Entry(node).Get(key, vec3(usual))); };
    // The brace stays open here; either return below closes it after its components or children.
    const std::string place = "{name: Layer, layer: " + layer + ", position: " + vector("at", 0) + ", rotation: " + vector("turn", 0) +
                              ", scale: " + vector("scale", 1);
    const ContentNode* used = node.Find("use");
    if (!used) return place + ", components: [ParticleSystem: {" + WriteParticles(node, making) + "}]}";

    if (!effects.contains(used->text)) used->Expected("an effect");
    // A circle of uses is known by its depth alone. Nine uses within one another pass, at depths 0
    // to 8, and the tenth is refused, whether or not it is a circle.
    if (making.depth > 8) used->Refuse(used->text + " uses itself");
    // A copy, so that the palette and the depth end with this layer. The order alone is handed
    // back below: if a layer numbered 0 is followed by a use of three layers, these get 1 to 3 and
    // the next one 4.
    Making inner = making;
    ++inner.depth;
    TakePalette(node, inner);
    const Description& other = effects.at(used->text);
    const std::string layers = other.Read([&] { return WriteLayers(other.node, inner); });
    making.order = inner.order;
    return place + ", children: [" + layers + "]}";
  }

  std::string WriteParticles(const ContentNode& node, Making& making) {
    // Whether a rate is given decides the kind: with one, particles stream and there is no burst;
    // without, a single particle appears, and is held for as long as a looping effect lasts.
    const bool flows = node.Find("rate") != nullptr;
    // What a layer has unless it says otherwise; the loop below overwrites these by key. As the
    // map is sorted, the text does not depend on the order of the lines in the description.
    std::map<std::string, std::string> fields{{"duration", making.length},
                                              {"loop", making.loops ? "true" : "false"},
                                              {"isHeld", making.loops && !flows ? "true" : "false"},
                                              {"rate", "0"},
                                              {"burst", flows ? "0" : "1"},
                                              {"shape", "Point"},
                                              {"speed", "{From: 0, To: 0}"},
                                              {"startAngle", "{From: 0, To: 0}"},
                                              {"shrinks", "false"},
                                              {"adds", "false"},
                                              {"staysInWorld", "false"},
                                              {"endColor", "[1, 1, 1]"},
                                              {"sortingOrder", std::to_string(making.order++)}};
    for (std::size_t i = 0; i < node.keys.size(); ++i) {
      const std::string& key = node.keys[i];
      const ContentNode& value = node.items[i];
      // These are dealt with already, by WriteLayer and WriteLayers, and are no fields of a
      // particle system.
      if (key == "at" || key == "turn" || key == "scale" || key == "only") continue;
      if (key == "mesh") {
        if (!EffectMeshes().contains(value.text)) value.Expected("the name of an effect's mesh");
        fields[key] = "Effects/" + value.text;
      } else if (key == "material") {
        if (!Engine::Content::FindFile("resources/" + value.text + ".yaml"))
          value.Expected("a material of the resources, like Materials/Figure");
        fields[key] = value.text;
      } else if (key == "sign") {
        // A star takes the sign of the modifier that the effect is being made for, which lets one
        // effect serve them all.
        fields["texture"] = PlanSign(value.Says("*") ? making.variant.sign : SymbolNamed(value));
      } else if (key == "colour") {
        if (value.IsList() && value.items.empty()) value.Expected("a colour, or two");
        // A single colour is both start and end, so the particle keeps it; of a list, the first is
        // the start and the last the end.
        fields["startColor"] = WriteColour(value.IsList() ? value.items.front() : value, making.variant);
        fields["endColor"] = WriteColour(value.IsList() ? value.items.back() : value, making.variant);
      } else {
        fields[key] = WriteField(key, value);
      }
    }
    std::string text;
    for (const auto& [key, value] : fields) text += (text.empty() ? "" : ", ") + key + ": " + value;
    return text;
  }

  // Checked here, where the line is still known.
  std::string WriteField(const std::string& key, const ContentNode& value) const {
    // The fields are looked up in the engine's own record, so a new field of ParticleSystem can be
    // used in descriptions without a change here.
    const Engine::Field* field = Engine::RecordTypeOf<Engine::ParticleSystem>().Find(key);
    if (!field) value.Refuse("particles have no " + key);
    const Engine::ValueType& type = *field->Type;
    // A record is taken to be a span: [1, 3] becomes {From: 1.000000, To: 3.000000}. A field with
    // a record of another form would need a case of its own.
    if (type.Kind == Engine::FieldKind::Record) {
      const vec2 span = ReadPlainValue<vec2>(value);
      return "{From: " + std::to_string(span.x) + ", To: " + std::to_string(span.y) + '}';
    }
    if (type.Kind == Engine::FieldKind::List) {
      // A text is the name of a shared course, a list is the course itself. The numbers are read
      // just to check them, and the list is written as it stands.
      const ContentNode& course = value.IsText() ? Named(courses, value, "a course, or a list of numbers") : value;
      for (const ContentNode& number : course.items) ReadPlainValue<float>(number);
      return Written(course);
    }
    // The value read into `room` is thrown away; reading it is the check. The room is four floats,
    // so a plain field must fit into that. References are passed on as they are.
    if (Engine::vec4 room; type.Kind != Engine::FieldKind::Reference) ReadPlainValue(type, &room, value);
    return Written(value);
  }

  // "main", "main 50%", or any colour of the theme.
  std::string WriteColour(const ContentNode& node, const EffectVariant& variant) const {
    // For "main 50%" the gap is 4, so "main" is looked up in the palette, and atof reads " 50%" as
    // 50, which sets the alpha to 0.5 in place of the tone's own. Without a space the gap is the
    // whole length.
    const std::size_t gap = std::min(node.text.find(' '), node.text.size());
    const ContentNode* tone = Named(palettes, TextNode(variant.colour, node.line), "a palette").Find(node.text.substr(0, gap));
    Colour colour = ReadPlainValue<Colour>(tone ? *tone : node);
    if (tone && gap < node.text.size()) colour.a = static_cast<float>(std::atof(node.text.c_str() + gap)) / 100;
    // The quotes are needed, as a bare # would begin a comment in YAML.
    return "\"#" + colour.ToHex() + '"';
  }

  std::string PlanSign(const std::string& symbol) {
    const std::string path = "Effects/Signs/" + symbol, file = "resources/" + path + ".png";
    // Many effects may show the same sign, but its picture is planned once. What is returned has
    // neither the folder nor the ending, as textures are named without them.
    if (!output.IsPlanned(file))
      output.Plan(file, Recipe("effect sign").Add(symbol), [symbol] {
        Drawing drawing(96, 96);
        drawing.Add(Circle({0, 0}, 0.88f), Paint(Colour(0.3f, 0.25f, 0.4f), Colour(0.12f, 0.1f, 0.2f)).Lined(Colour::White, 0.12f));
        drawing.Add(Scaled(Symbol(symbol), 0.62f), Paint(Colour::White));
        return Engine::EncodePng(drawing.Finish());
      });
    return path;
  }

  OutputFolder& output;
  BundleBuild& bundles;
  ContentNode palettes, courses, modifiers;
  std::map<std::string, Description> effects;
  std::string layer;  // of the effect that is being written
};

}  // namespace

void PlanEffects(OutputFolder& output, BundleBuild& bundles, const Path& content) {
  // Without descriptions the meshes are not planned either, since nothing would use them.
  if (!std::filesystem::exists(content / "effects")) return;
  for (const auto& [name, mesh] : EffectMeshes())
    output.Plan("resources/Effects/" + name + ".mesh", Recipe("effect mesh").Add(name), [&mesh = mesh] { return WriteMesh(mesh.Build()); });
  // The book is gone after this line, so work that it plans may not refer to it; what it hands
  // over holds copies of the text or the symbol.
  EffectBook(output, bundles, content).Plan();
}

}  // namespace Radez::QV::Tools
