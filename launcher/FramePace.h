#pragma once
#include "engine/core/Clock.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Launcher {

// The frames of a game that a player watches: they come by the wall's clock. Booting and loading take a step a frame, so while he waits for
// those, frames follow each other more quickly.
class FramePace {
public:
  // Rests until the next frame is due, and tells how long ago the last one began.
  Seconds AwaitFrame();
  // How long the coming frame is meant to be, after one that took so long. Asked once for each.
  Seconds PlanFrame(Seconds last);

private:
  Engine::Stopwatch sinceLastFrame;
  Seconds lastFrame{0}, timeLoading{0};
};

}  // namespace Radez::QV::Launcher
