#pragma once
// The game's texts in the player's language, by terms like "Words/Start": texts/en.yaml, texts/ja.yaml.
#include <string>
#include <string_view>

#include "engine/data/Text.h"

namespace Engine {

namespace Localization {
// By the two letters of a language. One that the game does not speak gives English.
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
