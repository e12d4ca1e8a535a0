#include "engine/ui/quads/TextLayout.h"

namespace Engine {
namespace {

bool IsSpace(char32_t letter) { return letter == U' ' || letter == U'\u3000' || letter == U'\t'; }

// Letters of languages that are written without spaces, with their marks; also sprites.
bool IsWide(char32_t letter) {
  return (letter >= 0x2E80 && letter <= 0xD7FF) || (letter >= 0xF900 && letter <= 0xFAFF) || (letter >= 0xFE30 && letter <= 0xFE4F) ||
         (letter >= 0xFF00 && letter <= 0xFFFF) || letter >= 0x1F000 || (letter >= 0x2190 && letter <= 0x27BF);
}

bool BeginsNoLine(char32_t letter) {
  static constexpr std::u32string_view marks =
      U")]}>,.:;?!%\u2019\u201D\u2026\u2025\u2013\u2014\u2015"
      U"、。，．・：；？！」』）】〉》〕｝］〗〙ー～〜゛゜ヽヾゝゞ々〻％"
      U"ぁぃぅぇぉっゃゅょゎゕゖァィゥェォッャュョヮヵヶ"
      U"｡｣､･ｧｨｩｪｫｬｭｮｯｰﾞﾟ";
  return marks.find(letter) != marks.npos;
}

bool EndsNoLine(char32_t letter) {
  static constexpr std::u32string_view marks = U"([{<\u2018\u201C「『（【〈《〔｛［〖〘｢＃＄￥";
  return marks.find(letter) != marks.npos;
}

bool MayBreakBetween(char32_t left, char32_t right) {
  if (IsSpace(right)) return false;  // spaces stay at the end of a line
  if (IsSpace(left)) return true;
  if (BeginsNoLine(right) || EndsNoLine(left)) return false;
  return IsWide(left) || IsWide(right) || left == U'-';
}

// Where a reader would take a breath: behind a space or a mark, or where the next word follows a particle.
bool BeginsPhrase(char32_t left, char32_t right) {
  const auto isHiragana = [](char32_t letter) { return letter >= U'ぁ' && letter <= U'ゖ'; };
  constexpr std::u32string_view marks = U"、。！？", honorifics = U"おご";
  if (!MayBreakBetween(left, right)) return false;
  if (IsSpace(left) || marks.find(left) != marks.npos) return true;
  return isHiragana(left) && !isHiragana(right) && honorifics.find(left) == honorifics.npos;
}

}  // namespace

void TextLayout::Make(const RichText::Text& text, std::span<const Ref<Sprite>> sprites, Font& font, const Settings& settings) {
  Measure(text, sprites, font, settings);
  Break(text, settings.Width);
  Stack(font, settings);
}

void TextLayout::Measure(const RichText::Text& text, std::span<const Ref<Sprite>> sprites, Font& font, const Settings& settings) {
  letters.clear();
  for (const RichText::Letter& from : text.Letters) {
    const RichText::Look& look = text.Looks[from.Look];
    Letter& letter = letters.emplace_back();
    letter.Look = from.Look;
    letter.Size = (look.Size > 0 ? look.Size : settings.FontSize) * settings.Scale;
    if (from.Character == U'\n') continue;
    if (look.Sprite >= 0) {
      // As high as the line.
      const Ref<Sprite>& sprite = sprites[look.Sprite];
      const vec2 shape = sprite ? sprite->Size() : vec2(1);
      letter.Advance = (font.Ascent() + font.Descent()) * letter.Size * (shape.y > 0 ? shape.x / shape.y : 1);
      continue;
    }
    letter.Glyph = &font.Find(from.Character == U'\t' ? U' ' : from.Character);
    letter.Advance = (letter.Glyph->advance + (look.IsBold ? BoldGrow : 0)) * letter.Size;
  }
}

void TextLayout::Break(const RichText::Text& text, float width) {
  // A last line of two or three letters looks forgotten: the phrase before it comes along.
  const auto endParagraph = [&](int begin, int end) {
    constexpr int forgotten = 3;
    AddLine(text, begin, end);
    const auto isBreak = [&text](int index) { return text.Letters[index].Character == U'\n'; };
    if (begin == end || begin == 0 || isBreak(begin - 1) || end - begin - isBreak(end - 1) > forgotten) return;
    const Line last = lines.back(), before = lines[lines.size() - 2];
    for (int at = begin - 1; at > (before.Begin + before.End) / 2; --at) {
      if (!BeginsPhrase(text.Letters[at - 1].Character, text.Letters[at].Character)) continue;
      if (last.Width > letters[at].X) return;  // there would not be room
      lines.resize(lines.size() - 2);
      AddLine(text, before.Begin, at);
      return AddLine(text, at, end);
    }
  };

  lines.clear();
  const int count = static_cast<int>(letters.size());
  int begin = 0, opportunity = -1, phrase = -1;
  float x = 0;
  for (int i = 0; i < count; ++i) {
    const char32_t character = text.Letters[i].Character;
    if (i > begin && MayBreakBetween(text.Letters[i - 1].Character, character)) opportunity = i;
    if (i > begin && BeginsPhrase(text.Letters[i - 1].Character, character)) phrase = i;
    if (character == U'\n') {
      endParagraph(begin, i + 1);
      begin = i + 1;
      opportunity = -1;
      x = 0;
      continue;
    }
    x += letters[i].Advance;
    if (x <= width + 0.01f || i == begin || IsSpace(character)) continue;
    // A word that is longer than the line is broken where the line ends. A line gives up to two thirds to the next to keep a phrase whole.
    int next = opportunity > begin ? opportunity : i;
    if (phrase > begin && next - phrase <= (next - begin) * 2 / 3) next = phrase;
    AddLine(text, begin, next);
    begin = next;
    opportunity = -1;
    x = 0;
    i = next - 1;
  }
  endParagraph(begin, count);
}

void TextLayout::AddLine(const RichText::Text& text, int begin, int end) {
  Line& line = lines.emplace_back(Line{.Begin = begin, .End = end});
  float x = 0;
  for (int i = begin; i < end; ++i) {
    letters[i].X = x;
    x += letters[i].Advance;
    if (!IsSpace(text.Letters[i].Character)) line.Width = x;
  }
}

void TextLayout::Stack(Font& font, const Settings& settings) {
  size = vec2(0);
  for (Line& line : lines) {
    // The last line of a text that ends with a break, or an empty text, is as high as the letters that may come.
    float tallest = line.Begin == line.End ? settings.FontSize * settings.Scale : 0;
    for (int i = line.Begin; i < line.End; ++i) tallest = std::max(tallest, letters[i].Size);
    line.Height = font.LineHeight() * tallest;
    line.Top = size.y;
    line.Baseline = line.Top + (line.Height + (font.Ascent() - font.Descent()) * tallest) / 2;
    size = vec2(std::max(size.x, line.Width), line.Top + line.Height + settings.LineSpacing);
  }
  size.y -= settings.LineSpacing;
}

}  // namespace Engine
