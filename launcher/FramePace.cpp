#include "launcher/FramePace.h"

#include <thread>

#include "game/app/boot/BootLoader.h"

namespace Radez::QV::Launcher {

Seconds FramePace::AwaitFrame() {
  constexpr Seconds frameLength(1.0 / Booting::BootLoader::TargetFrameRate);
  std::this_thread::sleep_for(frameLength - sinceLastFrame.Elapsed());
  const Seconds elapsed = sinceLastFrame.Elapsed();
  sinceLastFrame.Restart();
  return elapsed;
}

}  // namespace Radez::QV::Launcher
