/*
 * Runs the game frame by frame: Step moves the clocks on and calls the registered hooks phase by
 * phase, with work from other threads and the steppers in their places between. RunPhase ends with
 * ResumeWaiting, so whatever was handed to StepSoon goes on before the next phase begins. Hooks
 * and inboxes last for the whole run, while clocks and loop lists sit in Single. Only the inboxes
 * take a lock; the loop lists and clocks have none and need the main thread.
 */
#include "engine/core/FrameLoop.h"

#include <mutex>

#include "engine/core/Background.h"
#include "engine/core/ErrorHook.h"
#include "engine/core/Single.h"

namespace Engine {
namespace {

struct HookEntry {
  Phase phase;
  int order;
  void (*action)();
};
// Built on first use, since static Hook objects in other source files may register before this
// file's own statics exist.
std::vector<HookEntry>& Hooks() {
  static auto* hooks = new std::vector<HookEntry>();
  return *hooks;
}

struct ClockState {
  float frameTime = 0, frameScale = 1, realFrameTime = 0, time = 0;
  double realTime = 0;
  float scale = 1;
  std::uint64_t frames = 0;
};

struct LoopState {
  ~LoopState() {
    // Planned work may hold the subscription that would end it.
    for (const Handle<Stepper>& stepper : std::exchange(steppers, {})) stepper->Dispose();
  }
  std::vector<Handle<Stepper>> steppers;
  std::vector<Handle<Stepper>> soon;
  std::vector<std::function<void()>> atFrameEnd;
};

// What other threads hand over. Kept apart from what tests reset, since a worker may still be running then.
struct Inbox {
  std::mutex mutex;
  std::vector<std::function<void()>> actions;

  void Put(std::function<void()> action) {
    const std::lock_guard lock(mutex);
    actions.push_back(std::move(action));
  }
  void RunAll() {
    std::vector<std::function<void()>> taken;
    {
      const std::lock_guard lock(mutex);
      // Swapped out under the lock but run without it, so an action may Put another one: that
      // waits for the next RunAll.
      taken.swap(actions);
    }
    for (std::function<void()>& action : taken) {
      Guarded(action);
      // Frees what the action captured before the next one runs.
      action = nullptr;
    }
  }
};
Inbox& Posted() {
  static auto* inbox = new Inbox();
  return *inbox;
}
Inbox& Delivered() {
  static auto* inbox = new Inbox();
  return *inbox;
}

void ReadClocks(Seconds frame) {
  // A stall counts a third of a second of game time at most: bodies would else fly through walls.
  constexpr float longest = 1.0f / 3.0f;
  auto& clock = Single<ClockState>();
  clock.realFrameTime = static_cast<float>(frame.count());
  clock.realTime += frame.count();
  clock.frameScale = clock.scale;
  // The cap comes before the scale: a frame of 1 s at scale 0.5 gives 1/6 s of game time, while
  // realTime grows by the full second.
  clock.frameTime = std::min(clock.realFrameTime, longest) * clock.scale;
  clock.time += clock.frameTime;
  ++clock.frames;
}

void ResumeWaiting() {
  // Whoever goes on may end what others wait for: in a loop, so that long chains of finished work do not grow the stack.
  auto& loop = Single<LoopState>();
  for (std::size_t i = 0; i < loop.soon.size(); ++i) {
    // A copy, because a step may call StepSoon, and the growing vector would leave a reference
    // dangling.
    const Handle<Stepper> stepper = loop.soon[i];
    if (!stepper->HasEnded()) Guarded([&] { stepper->Step(); });
  }
  loop.soon.clear();
}

void RunPhase(Phase phase) {
  for (const HookEntry& hook : Hooks())
    if (hook.phase == phase) Guarded(hook.action);
  ResumeWaiting();
}

// firstFrame is private to Stepper and its friend FrameLoop, so the caller passes in the member
// pointers.
void StepSteppers(std::uint64_t frame, void (Stepper::*step)(), std::uint64_t Stepper::*firstFrame) {
  auto& steppers = Single<LoopState>().steppers;
  // Steppers started during the loop land behind this count and are left for a later frame.
  const std::size_t present = steppers.size();
  for (std::size_t i = 0; i < present; ++i) {
    const Handle<Stepper> stepper = steppers[i];
    if (stepper->HasEnded() || (*stepper).*firstFrame > frame) continue;
    Guarded([&] { ((*stepper).*step)(); });
    ResumeWaiting();
  }
  // Erased only after the loop, so that the indexes hold while steps run.
  std::erase_if(steppers, [](const Handle<Stepper>& stepper) { return stepper->HasEnded(); });
}

}  // namespace

void Detail::TakeOutsideWork() {
  Delivered().RunAll();
  RunPhase(Phase::OutsideWork);
}

void FrameLoop::Step(Seconds frame) {
  // Runs before ReadClocks, so these hooks still see the times and count of the previous frame.
  RunPhase(Phase::AppEvents);
  ReadClocks(frame);
  RunPhase(Phase::Input);
  Detail::TakeOutsideWork();
  RunPhase(Phase::Starts);
  RunPhase(Phase::Physics);
  RunPhase(Phase::Frame);
  Posted().RunAll();
  RunPhase(Phase::Posted);
  StepSteppers(Clock::FrameCount(), &Stepper::Step, &Stepper::firstFrame);
  RunPhase(Phase::Tweens);
  RunPhase(Phase::Animators);
  RunPhase(Phase::Late);
  RunPhase(Phase::Drawing);
  // The list is emptied first: an action that calls AtFrameEnd again is heard in the next frame,
  // not in this loop.
  for (const auto& action : std::exchange(Single<LoopState>().atFrameEnd, {})) Guarded(action);
  RunPhase(Phase::FrameEnd);
}

void FrameLoop::Steps(int frames, Seconds frame) {
  for (int i = 0; i < frames; ++i) Step(frame);
}

void FrameLoop::Start(Handle<Stepper> stepper) {
  // Started while the count is 7, it gets 8 and is passed over until the count reaches 8.
  stepper->firstFrame = Clock::FrameCount() + 1;
  Single<LoopState>().steppers.push_back(std::move(stepper));
}

void FrameLoop::StepSoon(Handle<Stepper> stepper) { Single<LoopState>().soon.push_back(std::move(stepper)); }
void FrameLoop::AtFrameEnd(std::function<void()> action) { Single<LoopState>().atFrameEnd.push_back(std::move(action)); }

FrameLoop::Hook::Hook(Phase phase, void (*action)(), int order) {
  auto& hooks = Hooks();
  // Goes before the first higher number, so equal orders keep their order of registration: a new
  // 10 among 0, 10, 20 lands just before 20.
  const auto later = std::find_if(hooks.begin(), hooks.end(), [order](const HookEntry& hook) { return hook.order > order; });
  hooks.insert(later, {phase, order, action});
}

void RunOnMain(std::function<void()> action) { Posted().Put(std::move(action)); }
void DeliverOnMain(std::function<void()> action) { Delivered().Put(std::move(action)); }

float Clock::FrameTime() { return Single<ClockState>().frameTime; }
float Clock::FrameScale() { return Single<ClockState>().frameScale; }
float Clock::RealFrameTime() { return Single<ClockState>().realFrameTime; }
float Clock::Time() { return Single<ClockState>().time; }
double Clock::RealTime() { return Single<ClockState>().realTime; }
std::uint64_t Clock::FrameCount() { return Single<ClockState>().frames; }
float Clock::Scale() { return Single<ClockState>().scale; }
// Below 0 game time would run backwards. FrameTime and FrameScale follow only with the next
// ReadClocks.
void Clock::SetScale(float scale) { Single<ClockState>().scale = std::max(scale, 0.0f); }

void Stopwatch::Restart() { start = std::chrono::steady_clock::now().time_since_epoch(); }
Seconds Stopwatch::Elapsed() const { return Seconds(std::chrono::steady_clock::now().time_since_epoch()) - start; }

}  // namespace Engine
