#pragma once
#include "engine/maths/Vectors.h"

namespace Engine {

// Where something stands in the room that it has.
enum class Align : std::uint8_t { TopLeft, Top, TopRight, Left, Centre, Right, BottomLeft, Bottom, BottomRight };
ENUM_NAMES(Align, TopLeft, Top, TopRight, Left, Centre, Right, BottomLeft, Bottom, BottomRight)

// From (0, 0) at the bottom left to (1, 1).
constexpr vec2 Share(Align align) {
  const int index = static_cast<int>(align);
  return {static_cast<float>(index % 3) * 0.5f, 1.0f - static_cast<float>(index / 3) * 0.5f};
}

}  // namespace Engine
