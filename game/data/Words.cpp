#include "game/data/Words.h"

#include "engine/data/Localization.h"

namespace Radez::QV::Models {

std::string WordOf(std::size_t member, std::initializer_list<std::string_view> terms) {
  if (member == 0 || member > terms.size()) return {};
  return Engine::Localize("Words/" + std::string(terms.begin()[member - 1]));
}

}  // namespace Radez::QV::Models
