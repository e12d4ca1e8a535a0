#pragma once
// What happens in a frame, in order: FrameLoop.cpp has the list.
#include <functional>

#include "engine/core/Clock.h"
#include "engine/reactive/Subscription.h"

namespace Engine {

enum class Phase : std::uint8_t {
  AppEvents,    // resume and pause, low memory, incoming links
  Input,        // pointer events in the order they came, back key, clicks
  OutsideWork,  // finished web, files, bundles, scene loads; then room events and remote calls
  Starts,       // OnStarted of new components
  Physics,      // one step with game time: callbacks, then contact and trigger reports
  Frame,        // OnFrame in order of creation, then per-frame streams in order of subscription
  Posted,       // posted actions, then routines, timers and schedulers in the order they were started
  Tweens,       // in the order they were started, so that the later one wins on a shared value
  Animators,    // requests, transitions, pose, events, root motion
  Late,         // late callbacks by order number
  Drawing,      // layout, then the picture
  FrameEnd,     // waits for the frame's end, batches gathered over the frame, then the destruction sweep
};

// Late callbacks run by these numbers: without them the camera trails the hero by a frame.
namespace LateOrder {
inline constexpr int Movers = 0, CameraSettings = 10, Cameras = 20, Followers = 30;
}

// Work that goes on from frame to frame in the Posted phase: routines, timers. It is stepped from the frame after its start on.
class Stepper : public Disposable {
public:
  virtual void Step() = 0;

private:
  friend struct FrameLoop;
  std::uint64_t firstFrame = 0;
};

struct FrameLoop {
  // Runs one whole frame of the given length.
  static void Step(Seconds frame = Seconds(1.0 / 30));
  static void Steps(int frames, Seconds frame = Seconds(1.0 / 30));

  static void Start(Handle<Stepper> stepper);
  // Steps it once when the running phase has ended, still in this frame: how a routine goes on after a stream that it awaits.
  static void StepSoon(Handle<Stepper> stepper);
  static void AtFrameEnd(std::function<void()> action);

  // A part of the engine takes its place in the frame: `static const FrameLoop::Hook hook(Phase::Physics, StepPhysics);`
  struct Hook {
    Hook(Phase phase, void (*action)(), int order = 0);
  };
};

// Callable from any thread; actions run in order on the main thread, in the next frame's Posted phase.
void RunOnMain(std::function<void()> action);
// The same, but in the OutsideWork phase: for workers that hand over what they finished.
void DeliverOnMain(std::function<void()> action);

}  // namespace Engine
