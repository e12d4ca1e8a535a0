/*
 * Measures letters with FreeType and gathers them in one sheet of distances. Find measures a
 * character at its first use, reserves its place in the sheet, queues it and touches the texture;
 * Paint computes the queued letters when the texture is next read. Place then turns a measured
 * letter into four corners for any font size. The face holds one loaded glyph at a time, so what
 * is read from it must belong to the latest Outline.
 */
#include "engine/render/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include "engine/data/Errors.h"
#include "engine/data/Log.h"
#include "engine/render/GlyphShape.h"

namespace Engine {
namespace {

constexpr int SheetSide = 4096;  // some five thousand letters
constexpr int LetterSize = 48;   // texels of the font size
constexpr int Spread = 6;        // texels on both sides of an edge in which its distance is known
// 6 / 48 = 0.125 of the font size. It exceeds MaxEdge, which leaves Place some room for the pixel
// in which an edge fades.
constexpr float SpreadSize = static_cast<float>(Spread) / LetterSize;
constexpr float LineGap = 0.1f;  // Japanese letters fill their squares: lines need some air

constexpr const char* UsualFont = "/usr/share/fonts/truetype/vlgothic/VL-PGothic-Regular.ttf";

}  // namespace

struct Font::Inside {
  struct Letter : Glyph {
    std::uint32_t index = 0;
    glm::ivec2 place{0};   // of the first texel in the sheet, from the top left
    glm::ivec2 corner{0};  // the same texel in the letter, from its origin, y up
    glm::ivec2 size{0};
  };
  // The row that letters of this height are being added to. When it is full, the same entry moves
  // on to a new row.
  struct Shelf {
    int height;
    glm::ivec2 free;
  };

  Inside(DrawResources& resources, const std::filesystem::path& file);
  ~Inside();

  Letter Measure(std::uint32_t index, float advance, const GlyphShape& shape);
  std::optional<glm::ivec2> Reserve(glm::ivec2 size);
  GlyphShape Outline(std::uint32_t index);
  GlyphShape Box() const;
  TextureSource::Rows Paint(bool all);

  DrawResources& resources;
  FT_Library library = nullptr;
  FT_Face face = nullptr;
  float scale = 0;  // texels of one font unit
  std::unordered_map<char32_t, Letter> letters;
  Letter box;
  std::vector<Shelf> shelves;
  int usedHeight = 0;
  bool isFull = false;
  // These point into the map and at the box. Both stay put: an unordered_map does not move its
  // elements when it grows, and letters are not erased.
  std::vector<const Letter*> unpainted;
  // Paint hands out views of this without a keeper, so it has to outlive the call.
  std::vector<std::uint8_t> texels;
  TextureId texture = 0;
};

Font::Font(DrawResources& resources, const std::filesystem::path& file)
    : inside(std::make_unique<Inside>(resources, file.empty() ? UsualFont : file)) {}
Font::~Font() = default;

Font::Inside::Inside(DrawResources& resources, const std::filesystem::path& file) : resources(resources) {
  if (FT_Init_FreeType(&library) != 0 || FT_New_Face(library, file.c_str(), 0, &face) != 0 || !FT_IS_SCALABLE(face)) {
    // The destructor does not run when the constructor throws, so the library is released here,
    // and with it a face that was already open.
    FT_Done_FreeType(library);
    throw FileError(file, "This is no font that the game can use.");
  }
  scale = static_cast<float>(LetterSize) / face->units_per_EM;
  texture = resources.AddTexture(
      {.width = SheetSide, .height = SheetSide, .kind = TextureSource::Kind::Glyphs, .spread = Spread, .read = [this](bool all) {
         return Paint(all);
       }});
  // The box must be measured before any letter, because Measure falls back on it when the sheet is
  // full. Index 0 marks it from here on.
  box = Measure(0, 1, Box());
  unpainted.push_back(&box);
}

Font::Inside::~Inside() {
  // The source of the texture calls back into this object, so it goes first. Closing the library
  // closes the face as well.
  resources.RemoveTexture(texture);
  FT_Done_FreeType(library);
}

// FreeType gives index 0 to characters that the font lacks. Control characters are left out even
// if the font maps them.
bool Font::Has(char32_t character) const { return character >= U' ' && FT_Get_Char_Index(inside->face, character) != 0; }

const Font::Glyph& Font::Find(char32_t character) {
  const auto found = inside->letters.find(character);
  if (found != inside->letters.end()) return found->second;
  // The copy shares the box's place in the sheet, and the next search finds it at once.
  if (!Has(character)) return inside->letters[character] = inside->box;

  const std::uint32_t index = FT_Get_Char_Index(inside->face, character);
  const GlyphShape shape = inside->Outline(index);
  // Outline has just loaded this glyph without scaling, so its advance is in font units.
  const float advance = static_cast<float>(inside->face->glyph->metrics.horiAdvance) / inside->face->units_per_EM;
  Inside::Letter& letter = inside->letters[character] = inside->Measure(index, advance, shape);
  // Index 0 means that Measure returned the box for want of room, and the box is queued already.
  // Empty letters such as spaces have no place to paint.
  if (letter.index != 0 && !letter.isEmpty) {
    inside->unpainted.push_back(&letter);
    inside->resources.TouchTexture(inside->texture);
  }
  return letter;
}

float Font::Ascent() const { return static_cast<float>(inside->face->ascender) / inside->face->units_per_EM; }
// FreeType counts the descender as negative below the baseline.
float Font::Descent() const { return -static_cast<float>(inside->face->descender) / inside->face->units_per_EM; }
float Font::LineHeight() const { return Ascent() + Descent() + LineGap; }
TextureId Font::Sheet() const { return inside->texture; }

Font::Inside::Letter Font::Inside::Measure(std::uint32_t index, float advance, const GlyphShape& shape) {
  Letter letter;
  letter.index = index;
  letter.advance = advance;
  letter.min = shape.Ink().min / static_cast<float>(LetterSize);
  letter.max = shape.Ink().max / static_cast<float>(LetterSize);
  letter.isEmpty = letter.min == letter.max;
  if (letter.isEmpty) return letter;

  // The ink is widened to whole texels and then by the spread on every side. Ink from (4.8, -2.9)
  // to (43.2, 37.4) gives the corner (-2, -9) and the size (52, 53).
  letter.corner = glm::ivec2(glm::floor(shape.Ink().min)) - Spread;
  letter.size = glm::ivec2(glm::ceil(shape.Ink().max)) + Spread - letter.corner;
  const std::optional<glm::ivec2> place = Reserve(letter.size);
  if (!place) {
    if (!std::exchange(isFull, true)) Log::Warn("The sheet of letters is full: further ones show as boxes.");
    return box;
  }
  letter.place = *place;
  // Rows of the sheet count downwards while letters measure upwards. With the numbers above and
  // the place (0, 0), the origin lies at (2, 44) from the top left; the next line turns its height
  // over, as v runs up.
  const vec2 origin(letter.place.x - letter.corner.x, letter.place.y + letter.size.y + letter.corner.y);
  letter.uvOrigin = vec2(origin.x, SheetSide - origin.y) / static_cast<float>(SheetSide);
  return letter;
}

// Letters stand on shelves of few different heights.
std::optional<glm::ivec2> Font::Inside::Reserve(glm::ivec2 size) {
  // Rounds up to a multiple of 32: 53 becomes 64, and 65 becomes 96. Fewer heights mean fewer rows
  // that stay half empty.
  const int height = (size.y + 31) / 32 * 32;
  auto shelf = std::ranges::find(shelves, height, &Shelf::height);
  // A new shelf starts out as if its row were full, so the check below opens the first row in the
  // same way as later ones.
  if (shelf == shelves.end()) shelf = shelves.insert(shelf, {height, {SheetSide, 0}});
  if (shelf->free.x + size.x > SheetSide) {
    if (usedHeight + height > SheetSide) return std::nullopt;
    shelf->free = {0, usedHeight};
    usedHeight += height;
  }
  const glm::ivec2 place = shelf->free;
  shelf->free.x += size.x;
  return place;
}

GlyphShape Font::Inside::Outline(std::uint32_t index) {
  GlyphShape shape;
  if (FT_Load_Glyph(face, index, FT_LOAD_NO_SCALE) != 0) return shape;
  struct Pen {
    GlyphShape& shape;
    float scale;
    vec2 at{0};
    // In a font of 2048 units, 1024 units become 24 texels.
    vec2 Texels(const FT_Vector* point) const { return vec2(point->x, point->y) * scale; }
    void Line(vec2 to) { shape.AddLine(std::exchange(at, to), to); }
    void Curve(vec2 bend, vec2 to) { shape.AddCurve(std::exchange(at, to), bend, to); }
  } pen{shape, scale};
  FT_Outline_Funcs steps{};
  // The steps return 0 through the comma, as FreeType stops at any other value. Moving only sets
  // the pen down; FreeType itself closes each contour with a line.
  steps.move_to = [](const FT_Vector* to, void* pen) { return static_cast<Pen*>(pen)->at = static_cast<Pen*>(pen)->Texels(to), 0; };
  steps.line_to = [](const FT_Vector* to, void* pen) { return static_cast<Pen*>(pen)->Line(static_cast<Pen*>(pen)->Texels(to)), 0; };
  steps.conic_to = [](const FT_Vector* bend, const FT_Vector* to, void* pen) {
    return static_cast<Pen*>(pen)->Curve(static_cast<Pen*>(pen)->Texels(bend), static_cast<Pen*>(pen)->Texels(to)), 0;
  };
  // Fonts with cubic curves: one quadratic curve comes near enough at this size.
  steps.cubic_to = [](const FT_Vector* a, const FT_Vector* b, const FT_Vector* to, void* user) {
    Pen& pen = *static_cast<Pen*>(user);
    const vec2 end = pen.Texels(to);
    // This undoes the raising of a quadratic curve to a cubic one: from 0 to 6 with the controls 2
    // and 4, the bend is (18 - 0 - 6) / 4 = 3. Curves that were never quadratic are approximated.
    return pen.Curve((3.0f * (pen.Texels(a) + pen.Texels(b)) - pen.at - end) * 0.25f, end), 0;
  };
  FT_Outline_Decompose(&face->glyph->outline, &steps, &pen);
  return shape;
}

GlyphShape Font::Inside::Box() const {
  GlyphShape shape;
  const Rect outer{vec2(0.1f, -0.06f) * float(LetterSize), vec2(0.9f, 0.78f) * float(LetterSize)};
  const vec2 line(0.05f * LetterSize);
  shape.AddBox(outer, false);
  shape.AddBox({outer.min + line, outer.max - line}, true);
  return shape;
}

TextureSource::Rows Font::Inside::Paint(bool all) {
  // Only the shelves are kept, and the row beyond a letter that its edge is blended with: most of the sheet stays empty for good.
  const int rows = std::min(usedHeight + 1, SheetSide);
  // Rows keep their full width and are added at the end, so letters painted earlier stay where
  // they are.
  texels.resize(rows * SheetSide);
  int first = SheetSide, end = 0;
  for (const Letter* letter : unpainted) {
    // The box has no outline in the font under its index and is drawn by hand.
    GlyphShape shape = letter->index == 0 ? Box() : Outline(letter->index);
    shape.WriteDistances(&texels[letter->place.y * SheetSide + letter->place.x], SheetSide, letter->corner, letter->size, Spread);
    // One more row on either side is passed on, because smoothing reads it. A letter at row 64
    // that is 53 high gives rows 63 up to, but not including, 118, if the sheet reaches that far.
    first = std::min(first, std::max(letter->place.y - 1, 0));
    end = std::max(end, std::min(letter->place.y + letter->size.y + 1, rows));
  }
  unpainted.clear();
  if (all) return {texels, 0};
  // No letter was waiting, so the end never moved from 0.
  if (end == 0) return {};
  return {std::span(texels).subspan(first * SheetSide, (end - first) * SheetSide), first};
}

void Font::Place(std::span<Picture::Vertex> quad, const Glyph& glyph, vec2 origin, float size, PackedColour colour, float grow,
                 float soft) {
  // As much about the ink as shows of the edge, and a pixel in which it fades.
  const float margin = std::min(grow + soft + 1 / std::max(size, 1.0f), SpreadSize);
  const vec2 min = glyph.min - margin, max = glyph.max + margin;
  // Bottom left, top left, top right, bottom right. The same corners serve position and uv, so the
  // two cannot drift apart.
  const std::array corners{min, vec2(min.x, max.y), max, vec2(max.x, min.y)};
  for (int i = 0; i < 4; ++i)
    quad[i] = {.position = vec3(origin + corners[i] * size, 0),
               .uv = glyph.uvOrigin + corners[i] * (static_cast<float>(LetterSize) / SheetSide),
               .colour = colour,
               .grow = grow / SpreadSize,
               .soft = soft / SpreadSize};
}

}  // namespace Engine
