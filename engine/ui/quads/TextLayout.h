#pragma once
#include "engine/render/Font.h"
#include "engine/ui/RichText.h"
#include "engine/ui/Sprite.h"

namespace Engine {

// Where the letters of a text stand. Japanese text breaks before a phrase, or between any two letters where none begins near the line's
// end; no line begins with a closing mark or a small kana, or ends with an opening bracket. Other words stay whole where they can.
class TextLayout {
public:
  struct Letter {
    const Font::Glyph* Glyph = nullptr;  // none for sprites and line breaks
    float X = 0;                         // from the beginning of its line
    float Advance = 0;
    float Size = 0;
    std::uint16_t Look = 0;
  };
  struct Line {
    int Begin = 0;
    int End = 0;
    float Width = 0;  // without the spaces at its end
    float Top = 0;    // both from the top of the text downwards
    float Baseline = 0;
    float Height = 0;
  };

  struct Settings {
    float FontSize = 0;
    float Scale = 1;  // of all sizes, also those in the markup
    float LineSpacing = 0;
    float Width = std::numeric_limits<float>::infinity();
  };
  void Make(const RichText::Text& text, std::span<const Ref<Sprite>> sprites, Font& font, const Settings& settings);

  const std::vector<Letter>& Letters() const { return letters; }
  const std::vector<Line>& Lines() const { return lines; }
  vec2 Size() const { return size; }

  static constexpr float BoldGrow = 0.02f;  // in parts of the font size

private:
  void Measure(const RichText::Text& text, std::span<const Ref<Sprite>> sprites, Font& font, const Settings& settings);
  void Break(const RichText::Text& text, float width);
  void AddLine(const RichText::Text& text, int begin, int end);
  void Stack(Font& font, const Settings& settings);

  std::vector<Letter> letters;
  std::vector<Line> lines;
  vec2 size{0};
};

}  // namespace Engine
