#pragma once
#include "engine/ui/Align.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/quads/TextLayout.h"

namespace Engine {

// How letters are drawn; shared by many labels. Widths and offsets are in parts of the font size.
class TextStyle : public Asset {
  FIELDS(TextStyle, (bool, hasOutline), (Colour, outlineColor, Colour::Black), (float, outlineWidth, 0.06f), (bool, hasUnderlay),
         (Colour, underlayColor, 0, 0, 0, 0.5f), (vec2, underlayOffset, 0.03f, -0.05f), (float, underlaySoftness, 0.06f))

public:
  bool HasOutline() const { return hasOutline; }
  const Colour& OutlineColor() const { return outlineColor; }
  float OutlineWidth() const { return outlineWidth; }
  bool HasUnderlay() const { return hasUnderlay; }  // a shadow behind the letters
  const Colour& UnderlayColor() const { return underlayColor; }
  vec2 UnderlayOffset() const { return underlayOffset; }
  float UnderlaySoftness() const { return underlaySoftness; }
};

struct CornerColors {
  FIELDS(CornerColors, (Colour, topLeft, Colour::White), (Colour, topRight, Colour::White), (Colour, bottomLeft, Colour::White),
         (Colour, bottomRight, Colour::White))
  bool operator==(const CornerColors& other) const {
    return topLeft == other.topLeft && topRight == other.topRight && bottomLeft == other.bottomLeft && bottomRight == other.bottomRight;
  }
};

// A text with markup (RichText). It is laid out when somebody asks, so counts and sizes always belong to the present text.
class Label : public Graphic {
  FIELDS(Label, (std::string, text), (float, fontSize, 24), (float, lineSpacing), (vec4, margins), (Align, alignment), (bool, wrap, true),
         (int, maxVisibleCharacters, std::numeric_limits<int>::max()), (CornerColors, cornerColors), (bool, literal),
         (Ref<TextStyle>, style), (std::optional<Colour>, outlineColor), (std::optional<Colour>, underlayColor), (float, smallestFontSize))

public:
  Label();
  ~Label() override;
  // Content may write a term of the game's texts ("Words/Start"): the label then shows that text.
  void OnCreated() override;

  const std::string& Text() const { return text; }  // as it was set, markup included
  void SetText(std::string_view value);
  bool Literal() const { return literal; }  // markup shows as it is
  void SetLiteral(bool value);

  float FontSize() const { return fontSize; }
  void SetFontSize(float value);
  // Above 0: a text that does not fit its rectangle is drawn smaller, down to this.
  void SetSmallestFontSize(float value);
  float LineSpacing() const { return lineSpacing; }  // canvas units more between lines
  void SetLineSpacing(float value);
  vec4 Margins() const { return margins; }  // left, top, right, bottom
  void SetMargins(vec4 value);
  Align Alignment() const { return alignment; }
  void SetAlignment(Align value);
  bool Wrap() const { return wrap; }
  void SetWrap(bool value);

  // Letters, spaces, line breaks and sprites; no markup.
  int CharacterCount() const;
  // Further ones have their place but are not drawn.
  int MaxVisibleCharacters() const { return maxVisibleCharacters; }
  void SetMaxVisibleCharacters(int value);
  // With margins. Lines are broken at the width, if the label wraps.
  vec2 PreferredSize(float width = std::numeric_limits<float>::infinity()) const;

  const CornerColors& Corners() const { return cornerColors; }  // over each letter, multiplied with its colour
  void SetCorners(const CornerColors& value);
  // The style says whether there is an outline and an underlay; their colours may be the label's own until it gets another style.
  const Ref<TextStyle>& Style() const { return style; }
  void SetStyle(const Ref<TextStyle>& value);
  Colour OutlineColor() const;
  Colour UnderlayColor() const;
  void SetOutlineColor(const Colour& value);
  void SetUnderlayColor(const Colour& value);

  static Font& Letters();  // those of all labels

  // The id of the link at a point of the screen.
  std::optional<std::string> LinkAt(vec2 screenPoint, const Ref<Component>& camera = {}) const;

  WantedSize WantedWidth() const override;
  WantedSize WantedHeight(float width) const override;

protected:
  void BuildMesh(CanvasMesh& mesh) override;

private:
  struct Cache;
  template <class T, class Value>
  void Write(T& field, const Value& value);
  const RichText::Text& Parsed() const;
  const TextLayout& LaidOut(float width, float scale = 1) const;
  const TextLayout& Fitted() const;  // into the rectangle
  vec2 CornerOf(const TextLayout& layout, const TextLayout::Line& line) const;
  void DrawLetters(CanvasMesh& mesh, const TextLayout& layout, int count, const std::optional<Colour>& only, vec2 offset, float grow,
                   float soft) const;
  void DrawSprites(CanvasMesh& mesh, const TextLayout& layout, int count) const;

  std::unique_ptr<Cache> cache;
};

}  // namespace Engine
