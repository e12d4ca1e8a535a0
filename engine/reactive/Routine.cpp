/*
 * Runs a coroutine over many frames: a wait leaves behind either a poll, which Step asks once a
 * frame, or nothing until ResumeSoon is called, and both lead to Resume, which runs on to the next
 * wait. End closes the run once, whether it finished, failed or was dropped, destroying the
 * coroutine before it tells those registered with WhenEnded. An error stays in the run for them,
 * and is reported if the last handle goes with nobody watching.
 */
#include "engine/reactive/Routine.h"

#include "engine/core/Clock.h"
#include "engine/data/Log.h"

namespace Engine {
namespace Detail {

RoutineRun::~RoutineRun() {
  if (frame) frame.destroy();
}

void RoutineRun::WaitFor(bool (*newPoll)(void*), void* newContext) {
  poll = newPoll;
  context = newContext;
  // Not asked again in the frame that began the wait. The run enters the loop at its first wait
  // and stays for later ones.
  dueFrame = Clock::FrameCount() + 1;
  if (isInLoop || isDropped) return;
  isInLoop = true;
  FrameLoop::Start(this);
}

void RoutineRun::Step() {
  if (!poll || hasEnded || isRunning || Clock::FrameCount() < dueFrame) return;
  bool isReady = true;
  try {
    isReady = poll(context);
  } catch (...) {
    // A condition that fails must not be asked for ever.
    Fail(std::current_exception());
    // Ends without resuming, so the coroutine itself cannot catch this error.
    return End();
  }
  if (isReady) Resume();
}

void RoutineRun::ResumeSoon() {
  poll = [](void*) { return true; };
  dueFrame = 0;
  FrameLoop::StepSoon(this);
}

void RoutineRun::Resume() {
  const Handle<Stepper> kept(this);
  // Cleared first, because the next wait sets its own poll inside resume().
  poll = nullptr;
  isRunning = true;
  frame.resume();
  isRunning = false;
  if (isDropped || frame.done()) End();
}

void RoutineRun::Dispose() {
  if (hasEnded || isDropped) return;
  isDropped = true;
  const Handle<Stepper> kept(this);
  // A running coroutine must not be destroyed; Resume ends it once it has suspended.
  if (!isRunning) End();
}

void RoutineRun::End() {
  if (hasEnded) return;
  hasEnded = true;
  const Handle<Stepper> kept(this);
  // Destructors of its locals may call back in here, and hasEnded turns them away. The owner is
  // released afterwards, as they may still use it.
  if (const auto old = std::exchange(frame, nullptr)) old.destroy();
  keptOwner = nullptr;
  for (const auto& action : std::exchange(whenEnded, {})) Guarded(action);
  if (handles == 0) ReportUnseenError();
}

void RoutineRun::WhenEnded(std::function<void()> action) {
  isWatched = true;
  if (hasEnded)
    action();
  else
    whenEnded.push_back(std::move(action));
}

void RoutineRun::RemoveHandle() {
  if (--handles == 0 && hasEnded) ReportUnseenError();
}

void RoutineRun::ReportUnseenError() {
  if (error && !isWatched) ReportError(std::exchange(error, nullptr));
}

void TimeWait::await_suspend(std::coroutine_handle<>) {
  if (scheduler) {
    // Comes before Schedule, since it would wipe the poll that ResumeSoon sets.
    run.WaitForCall();
    timer = scheduler->Schedule(Seconds(left), [this] { run.ResumeSoon(); });
    return;
  }
  run.WaitFor(
      [](void* self) {
        double& left = static_cast<TimeWait*>(self)->left;
        left -= Clock::RealFrameTime();
        return left <= 0.0001;
      },
      this);
}

void RoutineWait::await_suspend(std::coroutine_handle<>) {
  run.WaitForCall();
  // Only a dropped waiter gets here with an empty routine; Resume then ends it.
  if (!other.Run()) return;
  const Handle<RoutineRun> waiter(&run);
  other.Run()->WhenEnded([waiter, other = other.Run().Get()] {
    if (waiter->HasEnded()) return;
    if (!other->IsDropped()) return waiter->ResumeSoon();
    if (!waiter->IsDropped()) Log::Info("A routine ends: the one that it waits for was dropped");
    waiter->Dispose();
  });
}

}  // namespace Detail

namespace {
struct Together {
  std::vector<Routine> routines;
  ~Together() {
    for (const Routine& routine : routines)
      if (routine.Run()) routine.Run()->DropUnheld();
  }
};
Routine AwaitAll(std::vector<Routine> routines) {
  const Together together{std::move(routines)};
  // Waits in list order, so a failure in the second is thrown only after the first has ended.
  for (const Routine& routine : together.routines) co_await routine;
}
}  // namespace

Routine All(std::vector<Routine> routines) { return AwaitAll(std::move(routines)); }

Observable<Unit> FromRoutine(std::function<Routine()> start) {
  return Create<Unit>([start = std::move(start)](const Observer<Unit>& observer) {
    const Routine routine = start();  // held until it is watched: it may have failed already
    const Handle<Detail::RoutineRun>& run = routine.Run();
    if (!run) {
      observer.OnNext(Unit{});
      observer.OnCompleted();
      return Subscription();
    }
    run->WhenEnded([observer, run = run.Get()] {
      if (run->Error()) return observer.OnError(run->Error());
      if (!run->IsDropped()) observer.OnNext(Unit{});
      observer.OnCompleted();
    });
    return Subscription(run);
  });
}

}  // namespace Engine
