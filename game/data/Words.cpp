/*
 * Turns the small numbers of enumerations into localized words.
 */
#include "game/data/Words.h"

#include "engine/data/Localization.h"

namespace Radez::QV::Models {

std::string WordOf(std::size_t member, std::initializer_list<std::string_view> terms) {
  // With three terms, member 3 reads index 2, while 0 and 4 give the empty text.
  if (member == 0 || member > terms.size()) return {};
  return Engine::Localize("Words/" + std::string(terms.begin()[member - 1]));
}

std::string LevelName(std::uint8_t level) { return WordOf(level, {"LevelNormal", "LevelHard", "LevelExtreme"}); }
std::string ProgressName(std::uint8_t status) {
  // An opened status returns before the look-up, since its empty term would ask for the bare key
  // "Words/".
  constexpr std::uint8_t opened = 2;
  return status == opened ? "" : WordOf(status, {"StatusNew", "", "StatusClear", "StatusComplete"});
}

}  // namespace Radez::QV::Models
