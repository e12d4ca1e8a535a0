#pragma once
#include "engine/core/Time.h"

namespace Engine {

// What a member may say within one period; who says more is let go. An honest game stays far below, also with all that a broken line has
// kept back, and at several times its speed. Nor do more of a member's objects stand at once than he may make in that time.
struct RoomLimits {
  static constexpr Seconds Period = 10s;
  static constexpr int EventsOfMember = 3'000, ObjectsOfMember = 300;
};

}  // namespace Engine
