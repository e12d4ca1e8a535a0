#pragma once
#include "engine/core/Time.h"

namespace Engine {

// What a member may say within one period; who says more is let go. An honest game stays far below, also with all that a broken line has
// kept back, and at several times its speed.
struct RoomLimits {
  static constexpr Seconds Period = 10s;
  static constexpr int EventsOfMember = 3'000, ObjectsOfMember = 300;  // of these he may have no more at any time
};

}  // namespace Engine
