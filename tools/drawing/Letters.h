#pragma once
#include <string_view>

#include "tools/drawing/Forms.h"

namespace Radez::QV::Tools {

// A line of text about the origin, its letters one unit high. Lines and shadows round it reach an eighth of that.
struct Letters {
  Form Shape;
  float Width = 0;
};
Letters LettersOf(std::string_view text);

}  // namespace Radez::QV::Tools
