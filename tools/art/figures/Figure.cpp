/*
 * Turns the YAML below art/figures into Figures. FigureBook sorts the descriptions into pieces and
 * figures once, and a fresh Reader then builds one figure in one variant. It collects the sheets
 * that speak of the figure, reads their traits, settles the colours and then reads the shapes,
 * which need the finished rig and palette; a delivered .glb may move the bones after that. The
 * book notes what has been read, so that CheckTheRest can go through what is left.
 */
#include "tools/art/figures/Figure.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/data/Text.h"
#include "tools/art/MeshBuilder.h"
#include "tools/drawing/Drawing.h"

namespace Radez::QV::Tools::Figures {
namespace {

using Engine::mat4;
using Palette = std::map<std::string, Colour, std::less<>>;

constexpr int deepestNesting = 12;  // deeper than this, something uses itself

// A fewestPoints of 0 marks a word whose value is a centre and not a list of points: ball and
// oval.
struct ShapeWord {
  std::string_view word;
  Shape::Kind kind;
  std::size_t numbers;  // of each point
  std::size_t fewestPoints;
};
constexpr ShapeWord shapeWords[] = {{"ball", Shape::Kind::Ball, 3, 0},   {"lathe", Shape::Kind::Lathe, 2, 2},
                                    {"tube", Shape::Kind::Tube, 4, 2},   {"lock", Shape::Kind::Lock, 4, 2},
                                    {"plate", Shape::Kind::Plate, 2, 3}, {"oval", Shape::Kind::Oval, 2, 0},
                                    {"patch", Shape::Kind::Patch, 2, 3}, {"stroke", Shape::Kind::Stroke, 3, 2}};

// "hair", "hair-20" (darker by so many percent), "hair+30" (lighter), "#e83750".
Colour ReadPaint(const ContentNode& node, const Palette& palette) {
  // "hair-20" splits into hair and 20, which gives Darker a share of 0.2. The first + or - ends
  // the name, so a colour's name cannot hold one.
  const auto sign = node.text.find_first_of("+-");
  const std::string name = node.text.substr(0, sign);
  const auto known = palette.find(name);
  const std::optional<Colour> colour = known != palette.end()  ? known->second
                                       : name.starts_with('#') ? Colour::FromHex(name)
                                                               : std::nullopt;
  const auto percent = sign == std::string::npos ? 0 : Engine::Parse<int>(node.text.substr(sign + 1));
  if (!colour || !percent) node.Expected("a colour of the figure, like hair or hair-20, or one like \"#e83750\"");
  // Must come before the sign is looked up: a text without one has no character at that position.
  if (*percent == 0) return *colour;
  const float share = static_cast<float>(*percent) / 100;
  return node.text[sign] == '+' ? Lighter(*colour, share) : Darker(*colour, share);
}

}  // namespace

class FigureBook::Reader {
public:
  Reader(const FigureBook& book, std::uint32_t variant) : book(book), variant(std::to_string(variant)) {}

  Figure Read(const Description& description) {
    figure.name = description.name;
    Gather(description, 0);
    // A variant's words go behind all plain ones, even the variants of a figure that this one is
    // like. If B is like A, the order is A, B, A's variant, B's variant, and where a value is
    // replaced the last to speak wins.
    sheets.insert(sheets.end(), variants.begin(), variants.end());
    for (const Sheet& sheet : sheets) {
      book.read.insert(sheet.node);
      sheet.description->Read([&] { ReadTraits(sheet); });
    }
    Palette palette;
    // After the traits and not during them, as a later sheet may still change a colour that others
    // are made of.
    for (const auto& [name, colour] : colours) Resolve(name, palette, 0);
    if (figure.rig.bones.empty()) description.Read([&] { description.node.Refuse("a figure has a rig"); });
    AddToRecipe(figure.recipe, figure.rig);
    for (const auto& [name, colour] : palette) figure.recipe.Add(name + colour.ToHex());
    for (const Sheet& sheet : sheets)
      sheet.description->Read([&] { ReadShapes(Entry(*sheet.node).List("shapes"), {.palette = &palette}); });
    // Last, because it moves the bones of the finished rig. The recipe took the rig as described
    // and now gets the file's bytes as well, so a new delivery changes it too.
    TakeDelivery();
    return std::move(figure);
  }

private:
  // A figure is what it is like, then its own words, then all that these say of its variant.
  struct Sheet {
    const Description* description;
    const ContentNode* node;
  };
  // What a shape takes from the pieces that it lies in.
  struct Setting {
    const Palette* palette;
    mat4 place{1};
    int bone = -1;
    bool isMirrored = false;
    int depth = 0;
  };

  void Gather(const Description& description, int depth) {
    description.Read([&, &node = description.node] {
      if (const ContentNode* like = node.Find("like")) {
        // Two figures that are like each other would recurse without end; the depth stops that.
        if (!book.figures.contains(like->text) || depth > deepestNesting) like->Expected("another figure");
        Gather(book.figures.at(like->text), depth + 1);
      }
      // Behind the figure that it is like, so that its own words override.
      sheets.push_back({&description, &node});
      Entry(node).ForEachIn("variants", [&](const std::string& numbers, const ContentNode& changes) {
        // Spaces on both sides keep variant 1 from matching inside "2 12".
        if ((' ' + numbers + ' ').find(' ' + variant + ' ') != std::string::npos) variants.push_back({&description, &changes});
      });
    });
  }

  // "Rio.2.glb" is for one variant, "Rio.glb" for all the others.
  void TakeDelivery() {
    for (const std::string& ending : {'.' + variant + ".glb", std::string(".glb")}) {
      const std::string file = "art/figures/" + figure.name + ending;
      if (!std::filesystem::exists(book.content / file)) continue;
      const Bytes bytes = Engine::ReadFile(book.content / file);
      figure.delivered = ReadDeliveredModel(bytes, file);
      FitRigTo(figure.delivered->mesh, file);
      figure.recipe.Add(Engine::Hash128::Of(bytes));
      return;
    }
  }

  // The bones go to where the artist has their joints, but stay unturned: so all motions fit his figure too.
  void FitRigTo(Engine::MeshData& mesh, const std::string& file) {
    // Turns the mesh's joint numbers into the rig's: if its joint 0 is the rig's bone 5, vertices
    // with 0 get 5. The mesh's bones are then replaced by the rig's own, in the rig's order, so
    // the vertices must be renumbered with them.
    std::vector<std::uint8_t> places;
    for (const Engine::MeshBone& joint : mesh.bones) {
      const int bone = figure.rig.Find(joint.name);
      if (bone < 0) throw Engine::FormatError(file, "expected the bones of the rig " + figure.rig.name + ", found " + joint.name);
      // The bind pose leads from the figure into the joint, so its inverse has the joint's place
      // in its last column.
      figure.rig.bones[bone].at = glm::inverse(joint.bindPose)[3];
      places.push_back(static_cast<std::uint8_t>(bone));
    }
    // A mesh without bones has nothing to renumber, and its vertices would reach past the empty
    // list.
    if (places.empty()) return;
    for (Engine::MeshVertex& vertex : mesh.vertices) vertex.bone = places[vertex.bone], vertex.otherBone = places[vertex.otherBone];
    mesh.bones = figure.rig.BindPoses();
  }

  // A colour that is made of another follows the last word on that one.
  void Resolve(const std::string& name, Palette& palette, int depth) const {
    const Sheet& said = colours.at(name);
    said.description->Read([&] {
      if (depth > deepestNesting) said.node->Refuse("the colour " + name + " is made of itself");
      // With brow made of hair-20, hair is settled first, so a variant's new hair also gives a new
      // brow.
      if (const std::string other = said.node->text.substr(0, said.node->text.find_first_of("+-")); colours.contains(other))
        Resolve(other, palette, depth + 1);
      palette[name] = ReadPaint(*said.node, palette);
    });
  }

  // Runs once a sheet, in their order. What a sheet leaves out stays as earlier ones set it. Later
  // motions, clips and colours replace earlier ones of the same name, while skills and left-out
  // pieces add up.
  void ReadTraits(const Sheet& sheet) {
    const ContentNode& node = *sheet.node;
    const Entry entry(node, {"like", "person", "race", "weapon", "bundle", "rig", "height", "bones", "colours", "shapes", "without",
                             "variants", "tall", "motions", "skills", "clips", "picture"});
    // A new rig replaces the old one whole, along with the bones that earlier sheets moved, so it
    // comes before height and bones.
    if (const ContentNode* rig = node.Find("rig")) figure.rig = book.rigs.Require(*rig);
    figure.rig.height = entry.Get("height", figure.rig.height);
    entry.ForEachIn("bones", [&](const std::string& name, const ContentNode& at) {
      figure.rig.MoveBone(figure.rig.Require(TextNode(name, at.line)), ReadPlainValue<vec3>(at));
    });
    entry.ForEachIn("colours", [&](const std::string& name, const ContentNode& colour) { colours[name] = {sheet.description, &colour}; });
    // PieceOf refuses a name that no piece has, so a misspelt one does not pass in silence.
    for (const ContentNode& piece : entry.List("without")) leftOut.insert(PieceOf(piece).name);
    figure.height = entry.Get("tall", figure.height);
    const auto mention = [&](const ContentNode& name) { return Mention{name.text, sheet.description->file, name.line}; };
    if (const ContentNode* motions = node.Find("motions")) figure.motions = mention(*motions);
    for (const ContentNode& skill : entry.List("skills")) figure.skills.push_back(mention(skill));
    if (const ContentNode* clips = node.Find("clips"))
      Entry(*clips,
            {"unique_idle", "common_appeal_start", "gacha_appeal_start", "gacha_appeal_loop", "victory_start_face", "victory_loop_face"})
          .ForEach([&](const std::string& usual, const ContentNode& own) { figure.clips[usual] = mention(own); });
    const auto picture = entry.Get("picture", Engine::vec4(figure.focus, figure.reach));
    figure.focus = picture;
    figure.reach = picture.w;
  }

  const Description& PieceOf(const ContentNode& name) const {
    const auto found = book.pieces.find(name.text);
    if (found == book.pieces.end()) name.Expected("the name of a piece");
    return found->second;
  }

  // A plain text is the name of a piece, taken as it is; a map is a shape, or a piece that `use`
  // sets in place.
  void ReadShapes(std::span<const ContentNode> nodes, const Setting& setting) {
    for (const ContentNode& node : nodes) {
      if (node.IsText()) {
        ReadPiece(node, setting);
        continue;
      }
      const Entry entry(node, {"use",   "ball",  "lathe", "tube",   "lock",   "plate",   "oval",  "patch",  "stroke", "at",    "turn",
                               "size",  "bone",  "pair",  "around", "colour", "colours", "below", "lining", "sides",  "steps", "sharp",
                               "fades", "blunt", "flat",  "across", "square", "thick",   "arc",   "hem",    "layer",  "glow",  "lined"});
      figure.recipe.Add(DigestOf(node));
      const vec2 around = entry.Get("around", vec2(1, 0));  // how many, and how many degrees apart
      // An `around` of [3, 120] gives copies at 0, 120 and 240 degrees, and with `pair` six, three
      // of them mirrored. A count of 0 gives none.
      for (const bool mirrors : {false, true})
        for (int copy = 0; copy < static_cast<int>(around.x) && (!mirrors || entry.Get("pair", false)); ++copy) {
          Setting own = setting;
          // A mirrored copy inside a mirrored piece is on its first side again, so its bones are
          // not swapped.
          own.isMirrored ^= mirrors;
          // The turn acts first and the mirror after it, so a mirrored copy lies opposite its
          // twin.
          own.place *=
              glm::scale(mat4(1), vec3(mirrors ? -1 : 1, 1, 1)) * mat4(Engine::FromEuler(0, static_cast<float>(copy) * around.y, 0));
          ReadPlaced(entry, own);
        }
    }
  }

  void ReadPlaced(const Entry& entry, Setting setting) {
    const ContentNode& node = entry.Node();
    if (const ContentNode* bone = node.Find("bone")) setting.bone = figure.rig.Require(*bone);
    // The centre of a ball or an oval is added to `at`: a ball at [0, 1, 0] with an `at` of [0,
    // 0.5, 0] has its centre at 1.5 before the outer place acts.
    vec3 at = entry.Get("at", vec3(0));
    if (const ContentNode* centre = node.Find("ball")) at += ReadPlainValue<vec3>(*centre);
    if (const ContentNode* centre = node.Find("oval")) at += vec3(ReadPlainValue<vec2>(*centre), 0);
    const vec3 size = node.Find("oval") ? vec3(entry.Get("size", vec2(1)), 1) : entry.Get("size", vec3(1));
    // Sized first, then turned, then moved, and after that put through the place of the pieces
    // around it.
    setting.place = glm::scale(glm::translate(setting.place, at) * mat4(Engine::FromEuler(entry.Get("turn", vec3(0)))), size);
    const ContentNode* piece = node.Find("use");
    if (!piece) return ReadShape(entry, setting);
    // The piece gets a palette of its own, so its changes end with it. They are read from the
    // outer one, so `hair: skin` beside `skin: hair` swaps the two.
    Palette palette = *setting.palette;
    entry.ForEachIn("colours",
                    [&](const std::string& name, const ContentNode& colour) { palette[name] = ReadPaint(colour, *setting.palette); });
    setting.palette = &palette;
    ReadPiece(*piece, setting);
  }

  void ReadPiece(const ContentNode& name, Setting setting) {
    const Description& piece = PieceOf(name);
    // The setting is a copy, so the depth counts nesting and not how many pieces were read.
    if (++setting.depth > deepestNesting) name.Refuse("the piece " + piece.name + " uses itself");
    if (!leftOut.contains(piece.name)) piece.Read([&] { ReadShapes(piece.node.items, setting); });
  }

  void ReadShape(const Entry& entry, const Setting& setting) {
    const ContentNode& node = entry.Node();
    const auto word = std::ranges::find_if(shapeWords, [&](const ShapeWord& each) { return node.Find(each.word); });
    if (word == std::end(shapeWords)) node.Refuse("a shape is a ball, lathe, tube, lock, plate, oval, patch or stroke");
    const auto colourOf = [&](std::string_view key) {
      return node.Find(key) ? std::optional(ReadPaint(*node.Find(key), *setting.palette)) : std::nullopt;
    };
    if (!node.Find("colour")) node.Refuse("a shape has a colour");
    const bool isLock = word->kind == Shape::Kind::Lock;
    Shape shape{.kind = word->kind,
                .place = setting.place,
                .below = colourOf("below"),
                .lining = colourOf("lining"),
                .sides = entry.Get<std::uint8_t>("sides", isLock ? 4 : 0),
                .steps = std::max<int>(entry.Get<std::uint8_t>("steps", isLock ? 3 : 1), 1),
                .isSharp = entry.Get("sharp", false),
                .fades = entry.Get("fades", false),
                .hasRoundEnds = !entry.Get("blunt", isLock),
                .flat = entry.Get("flat", isLock ? 0.5f : 1.0f),
                .across = entry.Get("across", vec3(0, 0, 1)),
                .square = entry.Get("square", 0.0f),
                .thickness = entry.Get("thick", 0.02f),
                .arc = entry.Get("arc", vec2(0, 360)),
                .hem = entry.Get("hem", vec2(0)),
                .layer = entry.Get("layer", 0),
                .glow = entry.Get("glow", 0.0f),
                .isLined = entry.Get("lined", true)};
    // Without a bone a shape hangs on bone 0, but a painted one keeps -1. Each point that is read
    // begins as the one before it, so a bone or a colour holds until another is named.
    Shape::Point point{.colour = *colourOf("colour"), .bone = setting.bone < 0 && !shape.IsPainted() ? 0 : setting.bone};
    const ContentNode& points = *node.Find(word->word);
    if (word->fewestPoints == 0)
      shape.points.push_back(point);
    else if (points.items.size() < word->fewestPoints)
      points.Expected(Engine::Format("at least {0} points", word->fewestPoints));
    else
      for (const ContentNode& each : points.items) shape.points.push_back(point = ReadPoint(each, *word, point, *setting.palette));
    if (shape.kind == Shape::Kind::Plate || shape.kind == Shape::Kind::Patch) {
      std::vector<vec2> outline;
      for (const Shape::Point& each : shape.points) outline.emplace_back(each.at);
      if (CrossesItself(outline)) points.Refuse("the outline crosses itself");
    }
    // Swapped after the reading: during it, a point that takes over the bone of the one before
    // would be swapped twice.
    for (Shape::Point& each : shape.points)
      if (setting.isMirrored && each.bone >= 0) each.bone = figure.rig.Opposite(each.bone);
    figure.shapes.push_back(std::move(shape));
  }

  // Numbers, then a bone or a colour where that changes. Bones begin with a capital.
  Shape::Point ReadPoint(const ContentNode& node, const ShapeWord& word, Shape::Point point, const Palette& palette) const {
    if (!node.IsList() || node.items.size() < word.numbers) node.Expected(Engine::Format("a list of {0} numbers", word.numbers));
    Engine::vec4 numbers(0);
    for (std::size_t index = 0; index < word.numbers; ++index) numbers[static_cast<int>(index)] = ReadPlainValue<float>(node.items[index]);
    for (const ContentNode& change : std::span(node.items).subspan(word.numbers)) {
      if (std::isupper(static_cast<unsigned char>(change.text[0])))
        point.bone = figure.rig.Require(change);
      else
        point.colour = ReadPaint(change, palette);
    }
    // What the numbers mean depends on the word. A lathe gives radius and height; a lock gives two
    // angles, a distance and a radius, so [0, 0, 0.2, 0.05] lies 0.2 along z. Plate and patch give
    // two numbers, so their z and radius stay 0.
    switch (word.kind) {
      case Shape::Kind::Lathe: point.at = {0, numbers.y, 0}, point.radius = numbers.x; break;
      case Shape::Kind::Lock:
        point.at = Engine::FromEuler(-numbers.y, numbers.x, 0) * vec3(0, 0, numbers.z), point.radius = numbers.w;
        break;
      case Shape::Kind::Stroke: point.at = {numbers.x, numbers.y, 0}, point.radius = numbers.z; break;
      default: point.at = numbers, point.radius = numbers.w;
    }
    return point;
  }

  const FigureBook& book;
  std::string variant;
  std::vector<Sheet> sheets, variants;
  std::map<std::string, Sheet> colours;
  std::set<std::string> leftOut;
  Figure figure;
};

FigureBook::FigureBook(const Path& content, const Rigs& rigs) : content(content), rigs(rigs) {
  for (const Description& file : ReadDescriptions(content, "art/figures", Subfolders::Too))
    file.Read([&] {
      Entry(file.node).ForEach([&](const std::string& name, const ContentNode& node) {
        // A list is a piece and a map is a figure. std::map keeps its entries in place, which the
        // pointers in Reader and in `read` rely on.
        const auto [entry, isNew] = (node.IsList() ? pieces : figures).try_emplace(name, Description{name, file.file, node});
        if (!isNew) node.Refuse(name + " stands in " + entry->second.file + " already");
      });
    });
  // The second stem cuts off a variant's number, so "Rio.2" and "Rio" both ask for Rio.
  CheckDeliveries(content, "art/figures", ".glb", "a figure",
                  [this](const std::string& stem) { return figures.contains(Path(stem).stem()); });
}

// Reads what has not been read yet, so that mistakes there come to light too. A figure that
// another is like counts as read along with that one.
void FigureBook::CheckTheRest() const {
  for (const auto& [name, description] : figures) {
    if (!read.contains(&description.node)) Reader(*this, 0).Read(description);
    description.Read([&, &description = description] {
      Entry(description.node).ForEachIn("variants", [&](const std::string& numbers, const ContentNode& changes) {
        // One number is enough to have the changes read: of "2 5 7" it takes 2.
        const auto first = ReadPlainValue<std::uint32_t>(TextNode(numbers.substr(0, numbers.find(' ')), changes.line));
        if (!read.contains(&changes)) Reader(*this, first).Read(description);
      });
    });
  }
}

Figure FigureBook::Find(std::string_view role, std::uint32_t number, std::uint32_t variant) const {
  // Searches the whole book for the number itself before it settles for a figure that says 0.
  for (const std::uint32_t wanted : {number, 0u})
    for (const auto& [name, description] : figures)
      if (const ContentNode* says = description.node.Find(role); says && says->Says(std::to_string(wanted)))
        return Reader(*this, variant).Read(description);
  throw Engine::FormatError("art/figures", Engine::Format("no figure says {0}: {1}, and none says {0}: 0", role, number));
}

// Unlike Find, does not fall back on 0.
bool FigureBook::Has(std::string_view role, std::uint32_t number) const {
  return std::ranges::any_of(figures, [&](const auto& figure) {
    const ContentNode* says = figure.second.node.Find(role);
    return says && says->Says(std::to_string(number));
  });
}

std::map<std::string, Figure> FigureBook::Things() const {
  std::map<std::string, Figure> things;
  for (const auto& [name, description] : figures)
    if (const ContentNode* bundle = description.node.Find("bundle")) things.emplace(bundle->text, Reader(*this, 0).Read(description));
  return things;
}

}  // namespace Radez::QV::Tools::Figures
