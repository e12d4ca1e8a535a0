/*
 * Reads the kit from its files and builds props out of plain forms. Colours and props are read
 * before themes, because a part may name only a known colour, and a theme only known colours and
 * props. Parts keep the name of a colour and not its value: Prop::Build looks it up in the palette
 * that it is given, so one prop can look different in each theme. Each file that is read also goes
 * into the kit's hash.
 */
#include "tools/art/maps/Kit.h"

#include "tools/art/maps/Chance.h"

namespace Radez::QV::Tools::MapKit {
namespace {

constexpr const char* themesFile = "maps/kit/Themes.yaml";

using Engine::Lerp;

// A new form must also join the keys in ReadPart, which refuses it otherwise, and the switch in
// UnitForm.
const std::map<std::string, Prop::Form> formsOfParts{{"ball", Prop::Form::Ball}, {"dome", Prop::Form::Dome}, {"post", Prop::Form::Post},
                                                     {"box", Prop::Form::Box},   {"gem", Prop::Form::Gem},   {"ring", Prop::Form::Ring},
                                                     {"roof", Prop::Form::Roof}, {"disc", Prop::Form::Disc}, {"blade", Prop::Form::Blade}};

// Seen from both sides, and lit like the ground that it grows on.
MeshBuilder BladeOfGrass() {
  const auto corner = [](float x, float y) { return Engine::MeshVertex{.position = {x, y, 0}, .normal = Engine::Axis::Up}; };
  return MeshBuilder()
      .AddTriangle(corner(-0.5f, 0), corner(0, 1), corner(0.5f, 0))
      .AddTriangle(corner(0.5f, 0), corner(0, 1), corner(-0.5f, 0));
}

MeshBuilder FlatDisc(int sides) {
  const auto corner = [&](int side) { return Engine::TurnAbout(Engine::Axis::Up, 360.0f * side / sides) * vec3(0, 0, 0.5f); };
  MeshBuilder disc;
  // A fan from corner 0 takes two triangles fewer than there are sides: six sides give four.
  for (int side = 1; side + 1 < sides; ++side) disc.AddTriangle(corner(0), corner(side), corner(side + 1));
  return disc;
}

// One unit each way. Balls, gems and rings lie about their place; the others stand on it.
MeshBuilder UnitForm(const Prop::Part& part) {
  switch (part.form) {
    case Prop::Form::Ball: return MeshBuilder::Ball(vec3(1), part.sides);
    case Prop::Form::Dome: return MeshBuilder::Lathe({{0.5f, 0}, {0.45f, 0.45f}, {0.28f, 0.83f}, {0, 1}}, part.sides);
    // The pairs are radius and height. With top 1 the post is straight, with 0 it ends in a point.
    case Prop::Form::Post: return MeshBuilder::Lathe({{0.5f, 0}, {part.top / 2, 1}, {part.top / 2, 1}, {0, 1}}, part.sides);
    case Prop::Form::Box: return MeshBuilder::Box(vec3(1)).Move({0, 0.5f, 0});
    case Prop::Form::Gem: return MeshBuilder::Lathe({{0, -0.5f}, {0.4f, -0.25f}, {0.5f, 0.2f}, {0, 0.5f}}, part.sides);
    case Prop::Form::Ring:
      // The outline returns to its start and so closes the tube. Here top is the width of the
      // hole: 0.8 leaves a radius of 0.4 open.
      return MeshBuilder::Lathe({{0.5f, -0.5f}, {0.5f, 0.5f}, {part.top / 2, 0.5f}, {part.top / 2, -0.5f}, {0.5f, -0.5f}}, part.sides);
    case Prop::Form::Roof: return MeshBuilder::Plate({{-0.5f, 0}, {0, 1}, {0.5f, 0}}, 1);
    case Prop::Form::Disc: return FlatDisc(part.sides);
    case Prop::Form::Blade: return BladeOfGrass();
  }
  return {};
}

Prop::Part ReadPart(const ContentNode& node, const Palette& colours) {
  const Entry entry(node, {"ball", "dome", "post", "box", "gem", "ring", "roof", "disc", "blade", "at", "size", "turn", "sides", "around",
                           "top", "rough", "glow", "tone", "smooth"});
  if (node.keys.empty() || !formsOfParts.contains(node.keys[0]))
    node.Refuse("a part begins with its form and its colour, like `ball: leaf`");
  // Called only for its refusal of an unknown colour; what it finds is not used.
  Choose(colours, node.items[0]);
  const int sides = entry.Get("sides", 6);
  // The usual 6 passes, so at this point the key was written and At finds it.
  if (sides < 3) entry.At("sides").Expected("three or more sides");
  return {.form = formsOfParts.at(node.keys[0]),
          .colour = node.items[0].text,
          .at = entry.Get("at", vec3(0)),
          .size = entry.Need<vec3>("size"),
          .turn = entry.Get("turn", vec3(0)),
          .sides = sides,
          .around = entry.Get("around", 1),
          .top = entry.Get("top", 1.0f),
          .rough = entry.Get("rough", 0.0f),
          .glow = entry.Get("glow", 0.0f),
          .tone = entry.Get("tone", 0.0f),
          .isSmooth = entry.Get("smooth", false)};
}

// A name that an earlier file gave is replaced by the later one, a prop together with all its
// parts.
void ReadProps(const Entry& file, Kit& kit) {
  file.ForEachIn("colours", [&](const std::string& name, const ContentNode& colour) { kit.colours[name] = ReadHexColour(colour); });
  file.ForEachIn("props", [&](const std::string& name, const ContentNode& node) {
    const Entry entry(node, {"foot", "light", "parts"});
    Prop& prop = kit.props[name] = {.foot = entry.Get("foot", 0.0f), .light = entry.Get("light", 0.0f)};
    for (const ContentNode& part : entry.List("parts")) prop.parts.push_back(ReadPart(part, kit.colours));
  });
}

Theme ReadTheme(const ContentNode& node, const Kit& kit) {
  const Entry entry(node, {"number", "colours", "tall", "low", "litter", "lantern", "rail", "weather"});
  const auto prop = [&](const ContentNode& name) {
    Choose(kit.props, name);
    return name.text;
  };
  Theme theme{.number = entry.Need<int>("number"), .palette = kit.colours};
  entry.ForEachIn("colours", [&](const std::string& name, const ContentNode& colour) {
    // The name is only text, so a node is made of it, with the line of its value, for Choose to
    // refuse. A theme can thus change colours of the kit but not invent any.
    Choose(kit.colours, TextNode(name, colour.line));
    theme.palette[name] = ReadHexColour(colour);
  });
  for (const auto& [key, picks] : {std::pair("tall", &theme.tall), {"low", &theme.low}, {"litter", &theme.litter}}) {
    entry.ForEachIn(key, [&, picks = picks](const std::string& name, const ContentNode& weight) {
      picks->push_back({prop(TextNode(name, weight.line)), ReadPlainValue<float>(weight)});
    });
    // At itself refuses a missing key, and Expected an empty list. After this each of the three
    // has something to pick from.
    if (picks->empty()) entry.At(key).Expected("props with their weights");
  }
  theme.lantern = prop(entry.At("lantern"));
  theme.rail = prop(entry.At("rail"));
  if (entry.Find("weather")) theme.weather = {entry.Need<std::string>("weather"), themesFile, entry.At("weather").line};
  return theme;
}

void ReadThemes(const Entry& file, Kit& kit) {
  Entry(file.At("themes")).ForEach([&](const std::string& name, const ContentNode& node) { kit.themes[name] = ReadTheme(node, kit); });
  for (const ContentNode& node : file.List("daylights")) {
    const Entry entry(node, {"sky", "horizon", "sun", "skyLight", "groundLight", "cloud", "cloudShade", "sunAngles"});
    const auto colour = [&](std::string_view key) { return ReadHexColour(entry.At(key)); };
    // Seven of these eight values are colours, so a swap would still compile: they must keep the
    // order of Daylight's fields. The order of the entries counts as well, since LightOf takes the
    // first for time zone 1.
    kit.daylights.push_back({colour("sky"), colour("horizon"), colour("sun"), colour("skyLight"), colour("groundLight"), colour("cloud"),
                             colour("cloudShade"), entry.Need<vec2>("sunAngles")});
  }
}

void ReadInto(Kit& kit, const Engine::Path& content, const std::string& file, std::initializer_list<std::string_view> keys,
              void (*reader)(const Entry&, Kit&)) {
  const Description description = Description::Of(content, file);
  description.Read([&] { reader(Entry(description.node, keys), kit); });
  // The former hash goes in too, so the result depends on all files read so far and on their
  // order.
  kit.hash = Recipe("kit").Add(kit.hash).Add(DigestOf(description.node)).Digest();
}

}  // namespace

Colour ReadHexColour(const ContentNode& node) {
  const std::optional<Colour> colour = Colour::FromHex(node.text);
  // Without the quotes, YAML takes a # after a space for the start of a comment.
  if (!colour) node.Expected("a colour like \"#e83750\", in quotes");
  return *colour;
}

Colour Toned(const Colour& colour, float tone) {
  // Red keeps 0.16 of itself and blue 0.36, which makes the shade cooler. At tone -0.5 a red of
  // 0.4 goes halfway to 0.064, which is 0.232.
  if (tone < 0) return Lerp(colour, colour * Colour{0.16f, 0.2f, 0.36f}, -tone);
  // Red gains the most: 0.4 becomes 0.8 in red but 0.52 in blue. The caps keep bright colours from
  // passing 1.
  const Colour sunlit{std::min(colour.r * 1.5f + 0.2f, 1.0f), std::min(colour.g * 1.35f + 0.16f, 1.0f),
                      std::min(colour.b * 1.1f + 0.08f, 1.0f)};
  return Lerp(colour, sunlit, tone);
}

MeshBuilder Prop::Build(const Palette& palette, std::uint32_t seed) const {
  Chance chance(seed);
  // Seed 0 leaves the tones as they are written, but rough parts are roughened with it all the
  // same.
  const float ownTone = seed == 0 ? 0 : chance.Between(-0.12f, 0.12f);
  MeshBuilder whole;
  for (const Part& part : parts)
    for (int copy = 0; copy < part.around; ++copy) {
      MeshBuilder piece = UnitForm(part).Scale(part.size);
      if (part.rough > 0) piece.Roughen(part.rough, chance.Next());
      if (!part.isSmooth && part.form != Form::Blade) piece.Flat();
      // The first turn is about the part's own place, the second, after the move, about the middle
      // of the prop. With around 4 the copies stand at 0, 90, 180 and 270 degrees.
      piece.Turn(part.turn).Move(part.at).Turn({0, 360.0f * copy / part.around, 0});
      const Colour colour = Toned(palette.at(part.colour), part.tone + ownTone);
      if (part.form == Form::Disc)
        piece.Paint(colour);
      else if (part.glow == 1)  // palest at its flame
        piece.Paint(Lerp(colour, Colour::White, 0.45f), Lerp(colour, colour * colour, 0.7f));
      else
        piece.Paint(Toned(colour, -0.3f * (1 - part.glow)), Toned(colour, 0.18f));
      whole.Add(piece.Glow(part.glow));
    }
  return whole;
}

// Sun, skyLight and groundLight stay as they are, so the haze does not change how things are lit.
Daylight Daylight::Hazed(const Colour& haze) const {
  Daylight hazed = *this;
  for (Colour* colour : {&hazed.sky, &hazed.horizon, &hazed.cloud, &hazed.cloudShade}) *colour = *colour * haze;
  return hazed;
}

Kit::Kit(const Engine::Path& content) {
  AddProps(content, "maps/kit/Props.yaml");
  ReadInto(*this, content, themesFile, {"themes", "daylights"}, ReadThemes);
}

void Kit::AddProps(const Engine::Path& content, const std::string& file) {
  ReadInto(*this, content, file, {"colours", "props"}, ReadProps);
  // A name that is already there is left alone by insert, so a theme keeps its own colours and
  // gains only new ones. During the constructor's call there are no themes yet, and the loop does
  // nothing.
  for (auto& [name, theme] : themes) theme.palette.insert(colours.begin(), colours.end());
}

}  // namespace Radez::QV::Tools::MapKit
