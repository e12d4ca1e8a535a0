/*
 * Turns text with markup into letters that each carry the number of a look. Parse walks the text
 * and hands what stands between angle brackets to a Parser, which keeps count of the open tags and
 * finds or adds the look they amount to; what it refuses stays text. The names of sprites are
 * views into the given text, which has to live as long as they are used.
 */
#include "engine/ui/RichText.h"

#include "engine/data/Text.h"

namespace Engine::RichText {
namespace {

constexpr char32_t SpriteMark = 0xFFFC;

// Takes a beginning away from the text, if it has it.
bool Take(std::string_view& text, std::string_view beginning) {
  if (!text.starts_with(beginning)) return false;
  text.remove_prefix(beginning.size());
  return true;
}

// From "a", color=#FF0000 it gives a and leaves the rest from the comma on. Without a closing
// quote nothing is taken.
std::optional<std::string_view> TakeQuoted(std::string_view& text) {
  if (!text.starts_with('"')) return std::nullopt;
  const std::size_t end = text.find('"', 1);
  if (end == std::string_view::npos) return std::nullopt;
  const std::string_view content = text.substr(1, end - 1);
  text.remove_prefix(end + 1);
  return content;
}

std::optional<Colour> ColourOf(std::string_view text) { return text.starts_with('#') ? Colour::FromHex(text) : std::nullopt; }

class Parser {
public:
  // The plain look becomes number 0, so that look is valid before the first tag. Parse has to
  // empty the result before this.
  Parser(Text& result) : result(result) { UseLook(); }

  void Add(char32_t character) { result.Letters.push_back({character, look}); }

  // What stands between "<" and ">"; false when it is no markup.
  bool Read(std::string_view tag) {
    // A branch that fails does so before it changes the result or the open tags, since the caller
    // then shows the tag as text.
    if (tag == "br") return Add(U'\n'), true;
    if (tag == "lt") return Add(U'<'), true;
    if (tag == "b" || tag == "/b") return Count(bold, tag), true;
    if (tag == "i" || tag == "/i") return Count(italic, tag), true;
    if (tag == "/color") return Drop(colours), true;
    if (tag == "/size") return Drop(sizes), true;
    if (tag == "/link") return link = -1, UseLook(), true;
    if (Take(tag, "color=")) {
      const std::optional<Colour> colour = ColourOf(tag);
      return colour && (colours.push_back(*colour), UseLook(), true);
    }
    if (Take(tag, "size=")) {
      const std::optional<float> size = Engine::Parse<float>(tag);
      // 0 is kept out because in a Look it means the size of the label.
      return size && *size > 0 && (sizes.push_back(*size), UseLook(), true);
    }
    if (Take(tag, "link=")) {
      const std::optional<std::string_view> id = TakeQuoted(tag);
      if (!id || !tag.empty()) return false;
      link = static_cast<std::int16_t>(result.Links.size());
      result.Links.emplace_back(*id);
      return UseLook(), true;
    }
    return Take(tag, "sprite name=") && ReadSprite(tag);
  }

private:
  bool ReadSprite(std::string_view tag) {
    const std::optional<std::string_view> name = TakeQuoted(tag);
    if (!name) return false;
    Look sprite = result.Looks[look];
    // A colour around the sprite doesn't reach it, only its own does; size, bold, italic and link
    // carry over.
    sprite.Color.reset();
    if (Take(tag, ", color=")) {
      sprite.Color = ColourOf(tag);
      if (!sprite.Color) return false;
    } else if (!tag.empty()) {
      return false;
    }
    sprite.Sprite = static_cast<std::int16_t>(result.Sprites.size());
    result.Sprites.emplace_back(*name);
    result.Letters.push_back({SpriteMark, Find(sprite)});
    return true;
  }

  void Count(int& depth, std::string_view tag) {
    // An end without a beginning stays at 0, else it would cancel the next beginning.
    depth = std::max(0, depth + (tag.starts_with('/') ? -1 : 1));
    UseLook();
  }
  // The colour or size around the ended one holds again; an end too many changes nothing.
  void Drop(auto& stack) {
    if (!stack.empty()) stack.pop_back();
    UseLook();
  }
  void UseLook() {
    Look next{.IsBold = bold > 0, .IsItalic = italic > 0, .Link = link};
    if (!colours.empty()) next.Color = colours.back();
    if (!sizes.empty()) next.Size = sizes.back();
    look = Find(next);
  }
  // Equal looks share one number, so the list grows with the different looks and not with the
  // tags.
  std::uint16_t Find(const Look& wanted) {
    const auto found = std::ranges::find(result.Looks, wanted);
    if (found == result.Looks.end()) return result.Looks.push_back(wanted), static_cast<std::uint16_t>(result.Looks.size() - 1);
    return static_cast<std::uint16_t>(found - result.Looks.begin());
  }

  Text& result;
  std::uint16_t look = 0;
  std::vector<Colour> colours;
  std::vector<float> sizes;
  int bold = 0, italic = 0;
  std::int16_t link = -1;
};

}  // namespace

std::string Escape(std::string_view text) {
  std::string safe;
  for (const char letter : text) {
    if (letter == '<')
      safe += "<lt>";
    else
      safe += letter;
  }
  return safe;
}

void Parse(std::string_view text, bool isLiteral, Text& result) {
  result.Letters.clear();
  result.Looks.clear();
  result.Links.clear();
  result.Sprites.clear();
  Parser parser(result);
  while (!text.empty()) {
    if (!isLiteral && text.front() == '<') {
      const std::size_t end = text.find('>');
      if (end != std::string_view::npos && parser.Read(text.substr(1, end - 1))) {
        text.remove_prefix(end + 1);
        continue;
      }
    }
    // Up to the next "<", which may begin a tag.
    const std::string_view plain = text.substr(0, text.find('<', 1));
    // There is at least one character in it, as the search for the next "<" starts at 1. So a "<"
    // that begins no tag doesn't stop the loop: "a < b" comes as "a " and "< b".
    for (const char32_t character : CodePoints(plain)) parser.Add(character);
    text.remove_prefix(plain.size());
  }
}

}  // namespace Engine::RichText
