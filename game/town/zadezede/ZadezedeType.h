#pragma once
#include "game/foundation/objects/Tags.h"

namespace Radez::QV {

enum class ZadezedeType : std::uint8_t { ResourceZadezedeSmall, ResourceZadezedeMedium, ResourceZadezedeLarge, ItemZadezede };
ENUM_NAMES(ZadezedeType, ResourceZadezedeSmall, ResourceZadezedeMedium, ResourceZadezedeLarge, ItemZadezede)

namespace ExtensionMethods {

// Aiming and the weight of a hit go by it.
constexpr std::string_view ToTag(ZadezedeType type) {
  switch (type) {
    case ZadezedeType::ResourceZadezedeSmall: return Tags::GimmickZadezedeSmall;
    case ZadezedeType::ResourceZadezedeMedium: return Tags::GimmickZadezedeMedium;
    case ZadezedeType::ResourceZadezedeLarge: return Tags::GimmickZadezedeLarge;
    case ZadezedeType::ItemZadezede: return Tags::GimmickZadezedeItem;
  }
  return "";
}

}  // namespace ExtensionMethods
}  // namespace Radez::QV
