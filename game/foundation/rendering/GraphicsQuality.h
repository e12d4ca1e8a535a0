#pragma once
#include <string>

#include "engine/core/Fields.h"

namespace Radez::QV {

// What the player chooses among the options. Low and Middle draw the world smaller than the screen.
enum class GraphicQuality : std::int32_t { Low, Middle, High };
ENUM_NAMES(GraphicQuality, Low, Middle, High)

// What the graphics device can do, by its name.
struct GraphicsQuality {
  struct Chip {
    bool IsAdreno = false;
    int AdrenoModelNumber = 0;
    bool IsMali = false;
    std::string MaliModelPrefix;  // "t" or "g"
    int MaliModelNumber = 0;
  };
  static const Chip& Device();
  static GraphicQuality GetDefaultQuality();  // until the player chooses
};

}  // namespace Radez::QV
