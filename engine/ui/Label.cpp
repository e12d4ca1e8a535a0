#include "engine/ui/Label.h"

#include "engine/ui/RectTransform.h"

namespace Engine {

REGISTER(TextStyle)
REGISTER(Label)

struct Label::Laid {
  RichText::Text text;
  bool isParsed = false;
};

Label::Label() : laid(std::make_unique<Laid>()) { SetTakesTouches(false); }
Label::~Label() = default;

Label::Laid& Label::LaidOut(float) const {
  if (!std::exchange(laid->isParsed, true)) RichText::Parse(text, literal, laid->text);
  return *laid;
}

template <class T>
void Label::Write(T& field, T value) {
  if (field == value) return;
  field = std::move(value);
  laid->isParsed = false;
  Refresh();
  if (Host()) Rectangle()->MarkWantedSize();
}

void Label::SetText(std::string value) { Write(text, std::move(value)); }
void Label::SetLiteral(bool value) { Write(literal, value); }
void Label::SetFontSize(float value) { Write(fontSize, value); }
void Label::SetLineSpacing(float value) { Write(lineSpacing, value); }
void Label::SetMargins(vec4 value) { Write(margins, value); }
void Label::SetAlignment(Align value) { Write(alignment, value); }
void Label::SetWrap(bool value) { Write(wrap, value); }

int Label::CharacterCount() const { return static_cast<int>(LaidOut(0).text.Letters.size()); }
void Label::SetMaxVisibleCharacters(int value) {
  if (std::exchange(maxVisibleCharacters, value) != value) Refresh();
}
void Label::SetCorners(const CornerColors& value) {
  cornerColors = value;
  Refresh();
}

void Label::SetStyle(const Ref<TextStyle>& value) {
  style = value;
  outlineColor.reset();
  underlayColor.reset();
  Refresh();
}
Colour Label::OutlineColor() const { return outlineColor ? *outlineColor : style ? style->OutlineColor() : Colour::Clear; }
Colour Label::UnderlayColor() const { return underlayColor ? *underlayColor : style ? style->UnderlayColor() : Colour::Clear; }
void Label::SetOutlineColor(const Colour& value) {
  outlineColor = value;
  Refresh();
}
void Label::SetUnderlayColor(const Colour& value) {
  underlayColor = value;
  Refresh();
}

vec2 Label::PreferredSize(float) const { return {0, 0}; }
std::optional<std::string> Label::LinkAt(vec2, const Ref<Component>&) const { return std::nullopt; }
WantedSize Label::WantedWidth() const { return {0, PreferredSize().x}; }
WantedSize Label::WantedHeight(float width) const { return {0, PreferredSize(width).y}; }
void Label::BuildMesh(CanvasMesh&) {}

}  // namespace Engine
