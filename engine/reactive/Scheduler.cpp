/*
 * Turns the frame loop into timers and streams. A scheduler wraps each action in a TimerStepper,
 * which adds up frame time until the action is due, and hands back a subscription that stops it.
 * Timer and Interval build cold streams on that and choose their scheduler at each subscribe.
 * Separately, hooks in the loop's phases publish to shared subjects, which the EveryFrame family
 * gives out directly or thinned by a count.
 */
#include "engine/reactive/Scheduler.h"

#include "engine/core/Clock.h"
#include "engine/core/ErrorHook.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Single.h"
#include "engine/reactive/Subject.h"

namespace Engine {
namespace {

// Frames do not add up exactly: 0.3 s at 30 frames a second is the ninth frame.
constexpr double tolerance = 0.0001;
// After a stall or a resume, periods that were missed by more than this are dropped.
constexpr double longestBacklog = 0.25;

// The sign of the period chooses the kind: negative runs once, zero runs at every step from the
// due time on, positive repeats. Both due and elapsed count from the start of the timer.
class TimerStepper final : public Stepper {
public:
  TimerStepper(bool gameTime, double due, double period, Scheduler::Action action, Scheduler::Monitor monitor)
      : gameTime(gameTime), due(std::max(due, 0.0)), period(period), action(std::move(action)), monitor(std::move(monitor)) {}

  void Step() override {
    elapsed += gameTime ? Clock::FrameTime() : Clock::RealFrameTime();
    // Told before the check, so the last step is reported too, perhaps with elapsed beyond due. A
    // monitor may dispose the timer, which is why hasEnded is tested after it.
    if (monitor && due > 0) monitor(static_cast<float>(due), static_cast<float>(elapsed));
    if (elapsed + tolerance < due || hasEnded) return;
    if (period <= 0) {
      // Set before Run, so that Run drops the action of a one-shot timer afterwards.
      hasEnded = period < 0;
      return Run();
    }
    // With a period of 0.1 and due at 0.1, a step to 0.3 is 0.2 late and runs three times to catch
    // up. A step to 0.45 is 0.35 late: due moves to 0.45, it runs once, and the next is due at
    // 0.55.
    if (elapsed - due > longestBacklog) due = elapsed;
    while (!hasEnded && elapsed + tolerance >= due) {
      // Counted from the due time, not from elapsed, so small delays do not add up.
      due += period;
      Run();
    }
  }
  void Dispose() override {
    hasEnded = true;
    if (!isRunning) Drop();
  }
  bool HasEnded() const override { return hasEnded; }

private:
  void Run() {
    isRunning = true;  // disposing from inside must not free what runs
    Guarded(action);
    isRunning = false;
    if (hasEnded) Drop();
  }
  // What the action holds may dispose this timer once more as it goes.
  void Drop() { const Scheduler::Action dropped = std::exchange(action, nullptr); }
  bool gameTime;
  bool hasEnded = false;
  bool isRunning = false;
  double due, period, elapsed = 0;
  Scheduler::Action action;
  Scheduler::Monitor monitor;
};

class FrameScheduler final : public Scheduler {
public:
  explicit FrameScheduler(bool gameTime) : gameTime(gameTime) {}
  using Scheduler::Schedule;
  Subscription Schedule(Seconds due, Action action, Monitor monitor) override {
    return Start(due.count(), -1, std::move(action), std::move(monitor));
  }
  Subscription SchedulePeriodic(Seconds period, Action action) override {
    // A negative period would mean a single run to TimerStepper, so it becomes zero: every frame.
    // The first run comes after one full span.
    const double span = std::max(period.count(), 0.0);
    return Start(span, span, std::move(action), {});
  }

private:
  Subscription Start(double due, double period, Action action, Monitor monitor) {
    Handle<Stepper> timer(new TimerStepper(gameTime, due, period, std::move(action), std::move(monitor)));
    FrameLoop::Start(timer);
    return Subscription(timer);
  }
  bool gameTime;
};

struct RealTimeScheduler {
  FrameScheduler scheduler{false};
  Scheduler* chosen = &scheduler;
};
struct GameTimeScheduler {
  FrameScheduler scheduler{true};
};

// Lists that the phases of the frame publish to.
struct FrameStreams {
  Subject<Unit> frame, physics, end;
  std::map<int, Subject<Unit>> late;
};
void PublishFrame() { Single<FrameStreams>().frame.OnNext(); }
void PublishPhysics() {
  // No physics steps are told while the frame scale is zero.
  if (Clock::FrameScale() > 0) Single<FrameStreams>().physics.OnNext();
}
void PublishLate() {
  // A handler may ask for a new order meanwhile, as inserting into a map leaves the iteration
  // valid. A higher order is still reached in this frame, a lower one from the next.
  for (auto& [order, subject] : Single<FrameStreams>().late) subject.OnNext();
}
void PublishEnd() { Single<FrameStreams>().end.OnNext(); }
const FrameLoop::Hook frameHook(Phase::Frame, PublishFrame, 10);  // after the components' own callbacks
const FrameLoop::Hook physicsHook(Phase::Physics, PublishPhysics, -10);
const FrameLoop::Hook lateHook(Phase::Late, PublishLate);
const FrameLoop::Hook endHook(Phase::FrameEnd, PublishEnd, -10);

// Null stays null, so that Chosen looks up the default at subscribe time, not when the stream is
// made.
std::shared_ptr<Scheduler> Kept(Scheduler* scheduler) { return scheduler ? scheduler->Shared() : nullptr; }
Scheduler& Chosen(const std::shared_ptr<Scheduler>& scheduler) { return scheduler ? *scheduler : Schedulers::Default(); }

}  // namespace

Seconds Scheduler::Now() const { return Seconds(Clock::RealTime()); }

Subscription Scheduler::Schedule(Action action) {
  auto shared = std::make_shared<Action>(std::move(action));
  RunOnMain([shared] {
    // Taken out before it runs: it runs at most once, and disposing from inside does not destroy
    // the function that is running. Disposing earlier leaves the cell empty, and nothing runs.
    if (const Action run = std::exchange(*shared, nullptr)) run();
  });
  return Subscription::Of([shared] { *shared = nullptr; });
}

Scheduler& Schedulers::Default() { return *Single<RealTimeScheduler>().chosen; }
void Schedulers::SetDefault(Scheduler* scheduler) {
  auto& single = Single<RealTimeScheduler>();
  // Null goes back to the built-in one. Only a plain pointer is kept, so another scheduler must
  // live for as long as it is the default.
  single.chosen = scheduler ? scheduler : &single.scheduler;
}
Scheduler& Schedulers::GameTime() { return Single<GameTimeScheduler>().scheduler; }

Observable<std::int64_t> Timer(Seconds due, Scheduler* scheduler) { return Timer(due, Scheduler::Monitor(), scheduler); }

Observable<std::int64_t> Timer(Seconds due, Scheduler::Monitor monitor, Scheduler* scheduler) {
  return Create<std::int64_t>([=, scheduler = Kept(scheduler)](const Observer<std::int64_t>& observer) {
    return Chosen(scheduler).Schedule(
        due,
        [observer] {
          observer.OnNext(0);
          observer.OnCompleted();
        },
        monitor);
  });
}

Observable<std::int64_t> Timer(Seconds due, Seconds period, Scheduler* scheduler) {
  // Interval counts from 0, so one is added to follow the timer's own 0. With due 1 s and period
  // 0.5 s, 0 comes at about 1 s, 1 at 1.5 s and 2 at 2 s.
  return Timer(due, scheduler).Then(Interval(period, scheduler).Select([](std::int64_t count) { return count + 1; }));
}

Observable<std::int64_t> Interval(Seconds period, Scheduler* scheduler) {
  return Create<std::int64_t>([=, scheduler = Kept(scheduler)](const Observer<std::int64_t>& observer) {
    // The counter lies in the action, so each subscribe counts from 0.
    return Chosen(scheduler).SchedulePeriodic(period, [observer, count = std::int64_t(0)]() mutable { observer.OnNext(count++); });
  });
}

Observable<Unit> EveryFrame() { return Single<FrameStreams>().frame; }
Observable<Unit> EveryLateFrame(int order) { return Single<FrameStreams>().late[order]; }
Observable<Unit> EveryPhysicsStep() { return Single<FrameStreams>().physics; }

Observable<Unit> EveryFrames(int count, FrameKind kind) {
  // Deferred so that each subscriber has its own counter. A count of 3 lets the third, sixth and
  // ninth through after subscribing; zero or less acts as 1.
  return Defer([=] {
    const auto& streams = Single<FrameStreams>();
    const Observable<Unit> source = kind == FrameKind::Frame         ? streams.frame
                                    : kind == FrameKind::PhysicsStep ? streams.physics
                                                                     : streams.end;
    return source.Where([count, passed = 0]() mutable { return ++passed % std::max(count, 1) == 0; });
  });
}

}  // namespace Engine
