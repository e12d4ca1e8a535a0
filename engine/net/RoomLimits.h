#pragma once
#include "engine/core/Time.h"

namespace Engine {

// What a member may say within one period; who says more is let go. An honest game stays far below, also with all that a broken line has
// kept back, and at several times its speed.
struct RoomLimits {
  static constexpr Seconds Period = 10s;
  static constexpr int EventsOfMember = 3'000, ObjectsOfMember = 300;  // of these he may have no more at any time
  // Of a member, or of the room. What is more than that is not kept: who comes in is told all of it.
  static constexpr std::size_t Properties = 64, LengthOfAProperty = 256;
};

}  // namespace Engine
