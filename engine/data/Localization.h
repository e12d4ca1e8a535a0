#pragma once
// The game's texts in the player's language, by terms like "Words/Start". They lie in texts/, a file for each subject:
//
//   Words/Start: {en: Start, ja: はじめる}
#include <string>
#include <string_view>

#include "engine/data/Text.h"

namespace Engine {

struct ContentNode;

namespace Localization {
inline constexpr std::string_view Languages[] = {"en", "ja"};
// By the two letters of a language. One that the game does not speak gives English.
std::string_view Spoken(std::string_view language);
// Of a text in content that stands in every language, or is the same in all. Raises a FormatError where the language is missing.
const ContentNode& TextIn(std::string_view language, const ContentNode& texts);

void Use(std::string_view language);
const std::string& Language();                   // that of the texts; empty until then
const std::string* Find(std::string_view term);  // null when there is no such text
}  // namespace Localization

// The text of this moment. A missing term gives itself, and so does every term before a language is in use.
std::string Localize(std::string_view term);
template <class... Values>
std::string Localize(std::string_view term, const Values&... values) {
  return Format(Localize(term), values...);
}

}  // namespace Engine
