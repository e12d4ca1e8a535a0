/*
 * Lays out and draws text with markup. Setters that alter the text or its measures go through
 * Write, which drops the parsed state; Parsed and LaidOut then rebuild the cache when asked, and
 * Parsed must run before a cached layout is compared. Fitted picks the layout for the rectangle,
 * shrinking or cutting the text where allowed, and both BuildMesh and LinkAt take it, so links are
 * found where letters are drawn. Setters for colours, style and alignment only ask for redrawing.
 */
#include "engine/ui/Label.h"

#include "engine/core/Single.h"
#include "engine/data/Localization.h"
#include "engine/data/Log.h"
#include "engine/data/Text.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Screen.h"

namespace Engine {

REGISTER(TextStyle)
REGISTER(Label)

namespace {

constexpr float Slant = 0.2f;

struct SharedFont {
  Font font{Single<DrawResources>()};
};

// Rounds each channel to a step of 1/255: 0.5 becomes 127.5, then 128 / 255, about 0.502.
Colour EightBit(const Colour& colour) {
  const auto channel = [](float value) { return std::round(std::clamp(value, 0.0f, 1.0f) * 255) / 255; };
  return {channel(colour.r), channel(colour.g), channel(colour.b), channel(colour.a)};
}

}  // namespace

// What has been worked out of the present text.
struct Label::Cache {
  struct Entry {
    TextLayout layout;
    // A width of -1 means that nothing valid is laid out; LaidOut asks only for infinity or limits
    // of at least 0, which never match it.
    float width = -1, scale = 0;
  };
  RichText::Text text;
  std::vector<Ref<Sprite>> sprites;
  Entry whole, broken;  // without a limit, and for the width asked for last
  Entry cut;
  bool isParsed = false;

  const TextLayout& CutOff(std::string_view literalText, float width, const TextLayout::Settings& settings);
};

// As much of its beginning as there is room for, and "…".
const TextLayout& Label::Cache::CutOff(std::string_view literalText, float width, const TextLayout::Settings& settings) {
  if (cut.width == width && cut.scale == settings.Scale) return cut.layout;
  cut.width = width;
  cut.scale = settings.Scale;
  RichText::Text shorter;
  // Tries one letter fewer each time: "abcd" is tried as "abc…", "ab…", "a…" and "…", the last
  // being kept even if it is too wide. Each try parses and lays out anew; the test at the top
  // spares that while width and scale stay the same.
  for (std::size_t letters = CountCodePoints(literalText); letters > 0; --letters) {
    RichText::Parse(std::string(FirstCodePoints(literalText, letters - 1)) + "…", true, shorter);
    cut.layout.Make(shorter, {}, Letters(), settings);
    if (cut.layout.Size().x <= width) break;
  }
  return cut.layout;
}

Label::Label() : cache(std::make_unique<Cache>()) { SetTakesTouches(false); }
Label::~Label() = default;

Font& Label::Letters() { return Single<SharedFont>().font; }

// --- What is set ---

template <class T, class Value>
void Label::Write(T& field, const Value& value) {
  if (field == value) return;
  field = value;
  cache->isParsed = false;
  Refresh();
  if (Host()) Rectangle()->MarkWantedSize();
}

void Label::OnCreated() {
  Graphic::OnCreated();
  // The text itself is the key. Literal text is not looked up, so a player's words that happen to
  // equal a term stay as they are.
  const std::string* said = literal ? nullptr : Localization::Find(text);
  if (said) SetText(*said);
}

void Label::SetText(std::string_view value) { Write(text, value); }
void Label::SetLiteral(bool value) { Write(literal, value); }
void Label::SetFontSize(float value) { Write(fontSize, value); }
void Label::SetSmallestFontSize(float value) { Write(smallestFontSize, value); }
void Label::SetLineSpacing(float value) { Write(lineSpacing, value); }
void Label::SetMargins(vec4 value) { Write(margins, value); }
void Label::SetWrap(bool value) { Write(wrap, value); }

void Label::SetAlignment(Align value) {
  alignment = value;
  Refresh();
}
void Label::SetMaxVisibleCharacters(int value) {
  if (std::exchange(maxVisibleCharacters, value) != value) Refresh();
}
void Label::SetCorners(const CornerColors& value) {
  if (cornerColors == value) return;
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
  outlineColor = EightBit(value);
  Refresh();
}
void Label::SetUnderlayColor(const Colour& value) {
  underlayColor = EightBit(value);
  Refresh();
}

// --- What follows from it ---

const RichText::Text& Label::Parsed() const {
  if (std::exchange(cache->isParsed, true)) return cache->text;
  RichText::Parse(text, literal, cache->text);
  // Layouts remember only width and scale, so a change of text, font size or line spacing has to
  // void them here.
  cache->whole.width = cache->broken.width = cache->cut.width = -1;
  cache->sprites.clear();
  const Ref<TextSheet> sheet = cache->text.Sprites.empty() ? Ref<TextSheet>() : TextSheet::Main();
  for (const std::string_view name : cache->text.Sprites) {
    // A missing sprite still takes a slot, as looks refer to sprites by index.
    cache->sprites.push_back(sheet ? sheet->Find(name) : Ref<Sprite>());
    if (!cache->sprites.back()) Log::Warn("The text sheet has no sprite {}, for which {} asks", name, Name());
  }
  return cache->text;
}

// The result lives in the cache: a later call with another width or scale may overwrite it, so a
// reference must not be kept across such calls.
const TextLayout& Label::LaidOut(float width, float scale) const {
  const RichText::Text& parsed = Parsed();
  const auto make = [&](Cache::Entry& entry, float limit) -> const TextLayout& {
    if (entry.width == limit && entry.scale == scale) return entry.layout;
    entry.width = limit;
    entry.scale = scale;
    entry.layout.Make(parsed, cache->sprites, Letters(), {fontSize, scale, lineSpacing, limit});
    return entry.layout;
  };
  // Most texts are short: those that fit need no second layout.
  const TextLayout& whole = make(cache->whole, std::numeric_limits<float>::infinity());
  return !wrap || whole.Size().x <= width ? whole : make(cache->broken, std::max(width, 0.0f));
}

const TextLayout& Label::Fitted() const {
  const vec2 room = Rectangle()->Size() - vec2(margins.x + margins.z, margins.y + margins.w);
  const auto fits = [&](float scale) {
    const vec2 size = LaidOut(room.x, scale).Size();
    return size.x <= room.x + 0.01f && size.y <= room.y + 0.01f;
  };
  if (smallestFontSize <= 0 || smallestFontSize >= fontSize || fits(1)) return LaidOut(room.x);
  // With sizes 12 and 24 the search starts between 0.5 and 1 and tries 0.75 first. Five halvings
  // leave a gap of 0.5 / 32, about 0.016. The smallest scale itself is never tested, so the text
  // may still be too large there.
  float fitting = smallestFontSize / fontSize, tooLarge = 1;
  for (int i = 0; i < 5; ++i) {
    const float between = (fitting + tooLarge) / 2;
    (fits(between) ? fitting : tooLarge) = between;
  }
  // The last try may have been a scale that was too large, so the layout is asked for again.
  const TextLayout& fitted = LaidOut(room.x, fitting);
  // What a player has written may be wider than any place.
  if (!literal || wrap || fitted.Size().x <= room.x + 0.01f) return fitted;
  return cache->CutOff(text, room.x, {.FontSize = fontSize, .Scale = fitting, .LineSpacing = lineSpacing});
}

int Label::CharacterCount() const { return static_cast<int>(Parsed().Letters.size()); }

vec2 Label::PreferredSize(float width) const {
  const vec2 around(margins.x + margins.z, margins.y + margins.w);
  // Margins are taken off before lines are broken and added back after: a width of 200 with 10 on
  // each side breaks at 180. This is measured at full size, never at the shrunk one.
  return LaidOut(width - around.x).Size() + around;
}

// A minimum of 0 lets a layout group squeeze the label below its unbroken width; its height is
// then asked for at the width it got.
WantedSize Label::WantedWidth() const { return {0, PreferredSize().x}; }
WantedSize Label::WantedHeight(float width) const { return {0, PreferredSize(width).y}; }

// The top left corner of a line in the rectangle.
vec2 Label::CornerOf(const TextLayout& layout, const TextLayout::Line& line) const {
  const Rect place = Rectangle()->Rect(), room{place.min + vec2(margins.x, margins.w), place.max - vec2(margins.z, margins.y)};
  const vec2 share = Share(alignment);
  // Here y points up, so lines hang from the top of the room. With a room 100 high, a layout of 40
  // and a share of 0.5, the text begins 30 below the top.
  return {room.min.x + (room.Size().x - line.Width) * share.x, room.max.y - (room.Size().y - layout.Size().y) * (1 - share.y) - line.Top};
}

std::optional<std::string> Label::LinkAt(vec2 screenPoint, const Ref<Component>& camera) const {
  const std::optional<vec2> point = Ui::ScreenPointToLocal(*Rectangle(), screenPoint, camera);
  if (!point) return std::nullopt;
  const TextLayout& layout = Fitted();
  for (const TextLayout::Line& line : layout.Lines()) {
    const vec2 away = *point - CornerOf(layout, line);
    if (away.y > 0 || away.y < -line.Height) continue;
    for (int i = line.Begin; i < line.End; ++i) {
      const TextLayout::Letter& letter = layout.Letters()[i];
      const int link = Parsed().Looks[letter.Look].Link;
      if (link >= 0 && away.x >= letter.X && away.x < letter.X + letter.Advance) return Parsed().Links[link];
    }
  }
  return std::nullopt;
}

// --- Drawing ---

void Label::BuildMesh(CanvasMesh& mesh) {
  const int count = std::min(maxVisibleCharacters, CharacterCount());
  if (count <= 0) return;
  const TextLayout& layout = Fitted();
  const bool hasOutline = style && style->HasOutline() && OutlineColor().a > 0;
  const float outline = hasOutline ? style->OutlineWidth() : 0;
  // The order matters: underlay, outline, then letters, each laid over the one before. The
  // underlay grows with the outline, so the shadow fits the outlined shape.
  if (style && style->HasUnderlay() && UnderlayColor().a > 0)
    DrawLetters(mesh, layout, count, UnderlayColor(), style->UnderlayOffset(), outline, style->UnderlaySoftness());
  if (hasOutline) DrawLetters(mesh, layout, count, OutlineColor(), vec2(0), outline, 0);
  DrawLetters(mesh, layout, count, std::nullopt, vec2(0), 0, 0);
  if (!cache->sprites.empty()) DrawSprites(mesh, layout, count);
}

// Once for the letters themselves, and before that in one colour for what lies behind them.
void Label::DrawLetters(CanvasMesh& mesh, const TextLayout& layout, int count, const std::optional<Colour>& only, vec2 offset, float grow,
                        float soft) const {
  const bool isPlain = only || cornerColors == CornerColors{};
  for (const TextLayout::Line& line : layout.Lines()) {
    const vec2 corner = CornerOf(layout, line);
    for (int i = line.Begin; i < std::min(line.End, count); ++i) {
      const TextLayout::Letter& letter = layout.Letters()[i];
      if (!letter.Glyph || letter.Glyph->isEmpty) continue;
      const RichText::Look& look = Parsed().Looks[letter.Look];
      Colour colour = only ? *only : look.Color ? *look.Color : Color();
      // Color() already carries its own alpha; other colours are multiplied with it, so fading the
      // label fades markup colours, outline and underlay too.
      if (only || look.Color) colour.a *= Color().a;
      const vec2 pen = corner + vec2(letter.X, line.Top - line.Baseline) + offset * letter.Size;
      const std::span<Picture::Vertex> quad = mesh.Add(Letters().Sheet(), 1);
      Font::Place(quad, *letter.Glyph, pen, letter.Size, Pack(colour), grow + (look.IsBold ? TextLayout::BoldGrow : 0), soft);
      // The slant turns about the baseline: a corner 10 above the pen moves 2 to the right, one
      // below it moves to the left.
      if (look.IsItalic)
        for (Picture::Vertex& vertex : quad) vertex.position.x += (vertex.position.y - pen.y) * Slant;
      if (isPlain) continue;
      const CornerColors& corners = cornerColors;
      // The quad's corners run clockwise from the bottom left.
      quad[0].colour = Pack(colour * corners.bottomLeft);
      quad[1].colour = Pack(colour * corners.topLeft);
      quad[2].colour = Pack(colour * corners.topRight);
      quad[3].colour = Pack(colour * corners.bottomRight);
    }
  }
}

void Label::DrawSprites(CanvasMesh& mesh, const TextLayout& layout, int count) const {
  for (const TextLayout::Line& line : layout.Lines()) {
    const vec2 corner = CornerOf(layout, line);
    for (int i = line.Begin; i < std::min(line.End, count); ++i) {
      const TextLayout::Letter& letter = layout.Letters()[i];
      const RichText::Look& look = Parsed().Looks[letter.Look];
      const Ref<Sprite> sprite = look.Sprite >= 0 ? cache->sprites[look.Sprite] : Ref<Sprite>();
      if (!sprite || !sprite->Texture()) continue;
      // Sprites keep their own colours unless markup tints them; from the label they take only its
      // alpha.
      Colour colour = look.Color.value_or(Colour::White);
      colour.a *= Color().a;
      const vec2 size(letter.Advance, (Letters().Ascent() + Letters().Descent()) * letter.Size);
      const vec2 low = corner + vec2(letter.X, line.Top - line.Baseline - Letters().Descent() * letter.Size);
      mesh.AddQuad(sprite->Texture()->Id(), Rect::Sized(low, size), sprite->UvArea(), Pack(colour));
    }
  }
}

}  // namespace Engine
