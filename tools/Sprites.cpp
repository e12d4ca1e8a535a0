#include "tools/Sprites.h"

#include "engine/core/Asset.h"
#include "engine/core/NameId.h"
#include "engine/data/Text.h"
#include "engine/data/content/ContentNode.h"
#include "engine/data/content/ContentReader.h"
#include "engine/data/content/Theme.h"
#include "tools/drawing/Drawing.h"
#include "tools/drawing/Letters.h"
#include "tools/drawing/Symbols.h"

namespace Radez::QV::Tools {

// What a number stands for, wherever it is shown.
struct Mark {
  FIELDS(Mark, (int, no), (Colour, colour, Colour::White), (std::string, shape, "circle"), (std::string, text), (std::string, name))
};

struct MarkSets : Engine::Asset {
  struct Set {
    FIELDS(Set, (std::string, name), (std::vector<Mark>, marks))
  };
  FIELDS(MarkSets, (std::vector<Set>, sets))
};
REGISTER(MarkSets)

// One piece of a picture. Lengths are in halves of its shorter side; colours are those of the theme, or "mark", "mark light", "mark dark".
struct Layer {
  FIELDS(Layer, (std::string, shape, "panel"),  // a symbol, "mark" for that of the number, "panel" for all of the picture
         (std::string, text), (vec2, at), (float, size, 1), (float, turn), (float, margin, 0.06f), (float, round, 0.24f), (float, hollow),
         (std::vector<std::string>, fill), (std::string, line), (float, lineWidth, 0.06f), (std::string, shadow),
         (float, shadowSize, 0.14f), (float, shine))
};

struct SpriteDrawings : Engine::Asset {
  FIELDS(SpriteDrawings, (vec2, size, 64, 64), (float, pixelsPerUnit, 1), (float, border), (std::string, marks), (std::vector<Mark>, own),
         (std::vector<Layer>, layers))
};
REGISTER(SpriteDrawings)

struct TextSheetDrawings : Engine::Asset {
  struct Row {
    FIELDS(Row, (std::string, name), (std::string, marks), (std::vector<Mark>, own), (std::vector<Layer>, layers))
  };
  FIELDS(TextSheetDrawings, (vec2, size, 64, 64), (std::vector<Row>, rows))
};
REGISTER(TextSheetDrawings)

// Single pictures, whose names end in those of the marks. They are resources, but for those of the web and of asset bundles.
struct PictureDrawings : Engine::Asset {
  struct Row {
    FIELDS(Row, (std::string, path), (vec2, size, 64, 64), (std::string, marks), (std::vector<Mark>, own), (std::vector<Layer>, layers))
  };
  FIELDS(PictureDrawings, (std::vector<Row>, rows))
};
REGISTER(PictureDrawings)

namespace {

Colour ReadColour(const std::string& text, const Mark& mark) {
  if (!text.starts_with("mark")) {
    if (const auto colour = Engine::Theme::FindColour(text)) return *colour;
    if (const auto colour = Colour::FromHex(text)) return *colour;
    throw Engine::NotFoundError(text, "this is no colour");
  }
  Colour colour = mark.colour;
  std::istringstream words(text.substr(4));
  for (std::string word; words >> word;) {
    if (word == "light")
      colour = Lighter(colour);
    else if (word == "dark")
      colour = Darker(colour, 0.45f);
    else if (const auto percent = Engine::Parse<float>(std::string_view(word).substr(0, word.size() - 1)); percent && word.ends_with('%'))
      colour.a *= *percent / 100;
    else
      throw Engine::NotFoundError(text, "this is no colour");
  }
  return colour;
}

void Draw(Drawing& drawing, const Layer& layer, const Mark& mark) {
  Form form;
  const std::string& shape = layer.shape == "mark" ? mark.shape : layer.shape;
  const std::string& text = layer.text == "mark" ? mark.text : layer.text;
  if (!text.empty()) {
    const Letters letters = LettersOf(text);
    form = Scaled(letters.Shape, std::min(layer.size, (drawing.Half().x - layer.margin) * 2 / std::max(letters.Width, 0.1f)));
  } else if (shape == "panel") {
    form = Box({0, 0}, drawing.Half() - layer.margin, layer.round);
  } else {
    form = Scaled(Symbol(shape), layer.size);
  }
  if (layer.hollow > 0) form = Hollow(std::move(form), layer.hollow);
  if (layer.turn != 0) form = Turned(std::move(form), layer.turn);
  if (layer.at != vec2(0)) form = Moved(std::move(form), layer.at);

  Paint paint(Colour::White);
  if (!layer.fill.empty()) paint = {ReadColour(layer.fill.front(), mark), ReadColour(layer.fill.back(), mark)};
  paint.shine = layer.shine;
  const auto shadowed = [&](Paint lowest) {
    return layer.shadow.empty() ? lowest : lowest.Glowing(ReadColour(layer.shadow, mark), layer.shadowSize);
  };
  if (layer.line.empty()) return drawing.Add(form, shadowed(paint));
  const Colour line = ReadColour(layer.line, mark);
  if (text.empty() && layer.shape != "mark") return drawing.Add(form, shadowed(paint.Lined(line, layer.lineWidth)));
  // Letters, blades and ticks are too thin to lose any of their width to the line: it lies below them.
  drawing.Add(Grown(form, text.empty() ? layer.lineWidth * 0.6f : layer.lineWidth), shadowed(line));
  drawing.Add(form, paint);
}

// Pictures of one size, side by side.
class Sheet {
public:
  Sheet(glm::ivec2 cell, std::size_t count) : cell(cell), count(static_cast<int>(count)) {
    columns = std::clamp(static_cast<int>(std::ceil(std::sqrt(static_cast<float>(count) * cell.y / cell.x))), 1, std::max(this->count, 1));
  }
  glm::ivec2 Size() const { return {columns * (cell.x + Gap), Rows() * (cell.y + Gap)}; }
  // From the bottom left, as sprites have it.
  std::string AreaOf(int index) const {
    const glm::ivec2 min(index % columns * (cell.x + Gap), Size().y - index / columns * (cell.y + Gap) - cell.y);
    return Engine::Format("{min: [{0}, {1}], max: [{2}, {3}]}", min.x, min.y, min.x + cell.x, min.y + cell.y);
  }
  Engine::Pixels Join(const std::vector<Engine::Pixels>& pictures) const {
    Engine::Pixels all{Size().x, Size().y, std::vector<std::uint8_t>(std::size_t{4} * Size().x * Size().y)};
    for (int index = 0; index < count; ++index)
      for (int y = 0; y < cell.y; ++y) {
        const std::size_t row =
            static_cast<std::size_t>(index / columns * (cell.y + Gap) + y) * all.width + index % columns * (cell.x + Gap);
        std::copy_n(pictures[index].bytes.begin() + std::ptrdiff_t{4} * y * cell.x, std::ptrdiff_t{4} * cell.x,
                    all.bytes.begin() + static_cast<std::ptrdiff_t>(4 * row));
      }
    return all;
  }

private:
  static constexpr int Gap = 2;  // so that no neighbour shines through when a sprite is drawn small
  int Rows() const { return (count + columns - 1) / columns; }
  glm::ivec2 cell;
  int count, columns;
};

struct MarkBook {
  std::map<std::string, std::vector<Mark>> sets;

  std::vector<Mark> Find(const std::string& name, const std::vector<Mark>& own) const {
    std::vector<Mark> marks;
    if (!name.empty()) {
      const auto found = sets.find(name);
      if (found == sets.end()) throw Engine::NotFoundError(name, "there are no such marks");
      marks = found->second;
    }
    marks.insert(marks.end(), own.begin(), own.end());
    return marks;
  }
};

struct Sketch {
  std::vector<Layer> layers;
  Mark mark;
};

Engine::Pixels Draw(glm::ivec2 size, const Sketch& sketch) {
  Drawing drawing(size.x, size.y);
  for (const Layer& layer : sketch.layers) Draw(drawing, layer, sketch.mark);
  return drawing.Finish();
}

Bytes DrawSheet(const Sheet& sheet, glm::ivec2 cell, const std::vector<Sketch>& sketches) {
  std::vector<Engine::Pixels> pictures;
  for (const Sketch& sketch : sketches) pictures.push_back(Draw(cell, sketch));
  return Engine::EncodePng(sheet.Join(pictures));
}

Bytes ToBytes(std::string_view text) {
  const auto bytes = Engine::AsBytes(text);
  return {bytes.begin(), bytes.end()};
}

void PlanPackage(OutputFolder& output, const Recipe& recipe, const std::string& name, const SpriteDrawings& drawings,
                 const MarkBook& book) {
  std::vector<Sketch> sketches;
  for (const Mark& mark : book.Find(drawings.marks, drawings.own)) sketches.push_back({drawings.layers, mark});
  const glm::ivec2 cell(drawings.size);
  const Sheet sheet(cell, sketches.size());
  const std::string path = "SpritePackages/" + name;
  std::string yaml = "type: SpritePackage\npackageHash: " + std::to_string(Engine::NameId(name)) + "\nsettings:\n";
  for (int index = 0; const Sketch& sketch : sketches)
    yaml += Engine::Format("  - {no: {0}, sprite: {texture: {1}, area: {2}, border: {3}, pixelsPerUnit: {4}}}\n", sketch.mark.no, path,
                           sheet.AreaOf(index++), drawings.border, drawings.pixelsPerUnit);
  output.Plan({"resources/" + path + ".yaml", "resources/" + path + ".png"}, recipe, [=] {
    return std::vector{ToBytes(yaml), DrawSheet(sheet, cell, sketches)};
  });
}

void PlanTextSheet(OutputFolder& output, const Recipe& recipe, const TextSheetDrawings& drawings, const MarkBook& book) {
  std::vector<Sketch> sketches;
  std::vector<std::string> names;
  for (const TextSheetDrawings::Row& row : drawings.rows)
    for (const Mark& mark : book.Find(row.marks, row.own)) {
      sketches.push_back({row.layers, mark});
      names.push_back(row.name + std::to_string(mark.no));
    }
  const glm::ivec2 cell(drawings.size);
  const Sheet sheet(cell, sketches.size());
  std::vector<std::string> files{"resources/TextSheet.yaml", "resources/TextSheet.png"};
  std::vector<std::string> texts{"type: TextSheet\nsprites:\n"};
  for (int index = 0; const std::string& name : names) {
    files.push_back("resources/TextSheet/" + name + ".yaml");
    texts[0] += "  - TextSheet/" + name + '\n';
    texts.push_back("type: Sprite\ntexture: TextSheet\narea: " + sheet.AreaOf(index++) + '\n');
  }
  output.Plan(files, recipe, [=] {
    std::vector<Bytes> contents;
    for (const std::string& text : texts) contents.push_back(ToBytes(text));
    contents.insert(contents.begin() + 1, DrawSheet(sheet, cell, sketches));
    return contents;
  });
}

void PlanPictures(OutputFolder& output, BundleBuild& bundles, const Recipe& recipe, const PictureDrawings& drawings, const MarkBook& book) {
  for (const PictureDrawings::Row& row : drawings.rows)
    for (const Mark& mark : book.Find(row.marks, row.own)) {
      if (mark.name.empty()) continue;
      const std::string name = row.path + mark.name + ".png";
      const auto make = [size = glm::ivec2(row.size), sketch = Sketch{row.layers, mark}] { return Engine::EncodePng(Draw(size, sketch)); };
      if (name.starts_with("artassets/"))
        bundles.AddFile(name, recipe, make);
      else
        output.Plan(name.starts_with("webassets/") ? name : "resources/" + name, recipe, make);
    }
}

}  // namespace

void PlanSprites(OutputFolder& output, BundleBuild& bundles, const Path& content) {
  Engine::AssetSet set;
  const auto read = [&](const Path& file) {
    const std::string name = "sprites/" + file.filename().string();
    return Engine::ReadSettings(Engine::ParseContent(Engine::ReadText(file), name), name, set);
  };
  const Path marks = content / "sprites/Marks.yaml";
  if (!std::filesystem::exists(marks)) return;
  MarkBook book;
  for (const MarkSets::Set& each : read(marks).As<MarkSets>()->sets) book.sets[each.name] = each.marks;

  Recipe shared("sprites");
  for (const char* file : {"sprites/Marks.yaml", "theme.yaml"}) shared.Add(Engine::ReadText(content / file));
  for (const Path& file : Engine::FilesIn(content / "sprites")) {
    const Engine::Ref<Engine::Asset> drawings = read(file);
    const Recipe recipe = Recipe(shared).Add(Engine::ReadText(file));
    if (const auto package = drawings.As<SpriteDrawings>()) PlanPackage(output, recipe, file.stem(), *package, book);
    if (const auto sheet = drawings.As<TextSheetDrawings>()) PlanTextSheet(output, recipe, *sheet, book);
    if (const auto pictures = drawings.As<PictureDrawings>()) PlanPictures(output, bundles, recipe, *pictures, book);
  }
}

}  // namespace Radez::QV::Tools
