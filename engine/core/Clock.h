#pragma once
#include <cstdint>

#include "engine/core/Time.h"

namespace Engine {

// The frame's times. They are fixed while a frame runs. Real time drives tweens, default timers, waits and the interface; game time
// stands still while the scale is 0 and drives physics, animators and ordinary particles.
struct Clock {
  static float FrameTime();      // duration of this frame x the scale that it began with; a stall counts a third of a second at most
  static float FrameScale();     // the scale that this frame began with
  static float RealFrameTime();  // true duration, whatever the scale
  static float Time();           // sum of FrameTime since the start
  static double RealTime();      // seconds since the start, goes on while the app is paused
  static std::uint64_t FrameCount();
  static float Scale();
  static void SetScale(float scale);  // read back at once; counts from the next frame on
};

// Monotonic and restartable; runs by itself, not by frames.
class Stopwatch {
public:
  Stopwatch() { Restart(); }
  void Restart();
  Seconds Elapsed() const;

private:
  Seconds start;
};

}  // namespace Engine
