#pragma once
// The letters of the game: measures that are right without a window, and the sheet that they are drawn from.
//
// All measures are in parts of the font size: a label multiplies them by its own. The sheet holds distances to the edges of the letters,
// so one sheet is sharp at every size, and outlines and shadows come from it too. A letter enters the sheet when it is first asked for;
// its pixels are computed when a window shows it.
//
// A label draws each letter as one quad, for which Place writes the corners:
//
//   for (char32_t character : text) {
//     const Font::Glyph& glyph = font.Find(character);
//     font.Place(picture.canvas.Add({.texture = font.Sheet(), .view = view}, 1), glyph, pen, size, colour);
//     pen.x += glyph.advance * size;
//   }
//
// Outline and shadow are the same quads again, before those of the text: the whole label grown by the outline's width, and moved.
#include <filesystem>
#include <memory>
#include <span>
#include <string_view>

#include "engine/render/Picture.h"

namespace Engine {

class Font {
public:
  struct Glyph {
    float advance = 0;  // from this letter's origin on the baseline to the next one's
    vec2 min{0};        // what is inked, about the origin, y up
    vec2 max{0};
    vec2 uvOrigin{0};      // in the sheet
    bool isEmpty = false;  // a space: needs no quad
  };

  // Without a file: VL Gothic, wherever the system keeps it.
  explicit Font(DrawResources& resources, const std::filesystem::path& file = {});
  ~Font();
  Font(const Font&) = delete;
  Font& operator=(const Font&) = delete;

  // Exactly the characters that can be drawn.
  bool Has(char32_t character) const;
  // Others show as a box.
  const Glyph& Find(char32_t character);

  float Ascent() const;      // from the baseline up to the top of a line
  float Descent() const;     // and down to its bottom, positive
  float LineHeight() const;  // from one baseline to the next

  TextureId Sheet() const;

  // Writes the four corners of a letter whose origin is there. For bold text, outlines and shadows its edge moves out by `grow` and fades
  // over the width of `soft`, both in parts of the font size and together at most MaxEdge: 0.02 is bold, 0.06 a clear outline.
  static void Place(std::span<Picture::Vertex> quad, const Glyph& glyph, vec2 origin, float size, PackedColour colour, float grow = 0,
                    float soft = 0);
  static constexpr float MaxEdge = 0.11f;

private:
  struct Inside;
  std::unique_ptr<Inside> inside;
};

}  // namespace Engine
