#pragma once
// The markup of labels: <color=#RRGGBB[AA]>, <size=n>, <b>, <i>, <link="id"> and their ends, <br>, <lt> for "<",
// <sprite name="skill_3"> and <sprite name="skill_3", color=#RRGGBB[AA]>. Anything else in angle brackets is text.
#include <optional>
#include <string>
#include <vector>

#include "engine/maths/Colour.h"

namespace Engine::RichText {

// Makes text from outside (names, comments) safe to stand inside a text with markup.
std::string Escape(std::string_view text);

struct Look {
  std::optional<Colour> Color;  // without: that of the label
  float Size = 0;               // 0: that of the label
  bool IsBold = false;
  bool IsItalic = false;
  std::int16_t Link = -1;    // place in the list of links
  std::int16_t Sprite = -1;  // place in the list of sprites: then the letter is that sprite

  bool operator==(const Look&) const = default;
};

struct Letter {
  char32_t Character;  // '\n' ends the line
  std::uint16_t Look;
};

struct Text {
  std::vector<Letter> Letters;
  std::vector<Look> Looks;
  std::vector<std::string> Links;
  std::vector<std::string_view> Sprites;  // their names, which lie in the text that was parsed
};

void Parse(std::string_view text, bool isLiteral, Text& result);

}  // namespace Engine::RichText
