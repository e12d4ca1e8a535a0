#pragma once
#include "game/data/Fwd.h"
#include "game/ui/icons/IconInfo.h"

namespace Radez::QV::UI {

// How materials are shown where they are spent or won.
struct MaterialIcons {
  static Icons::IconInfo Of(const Models::Item& item);
  static Icons::IconInfo Of(const Models::Item& item, std::int64_t amount);
};

}  // namespace Radez::QV::UI
