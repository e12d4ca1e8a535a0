#pragma once
// The looks that the whole game shares, from theme.yaml: colours, and numbers in groups (text sizes, spacing, times). Content uses the
// names in place of values, `colour: gold` and `size: text.title`; code asks here.
#include <optional>
#include <string_view>

#include "engine/maths/Colour.h"

namespace Engine {

namespace Theme {

// "gold", or with its own opacity "gold 60%". Raise a NotFoundError.
Colour ColourOf(std::string_view name);
double NumberOf(std::string_view name);  // "time.quick"

std::optional<Colour> FindColour(std::string_view name);
std::optional<double> FindNumber(std::string_view name);

}  // namespace Theme

}  // namespace Engine
