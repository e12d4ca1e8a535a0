/*
 * Checks when coroutines run, where their errors go and what ends them early. Small routines write
 * marks into a trace between their waits, and the tests step the frame loop and compare the marks.
 * A routine starts inside the call and goes on in later frames. Dropping it destroys its locals,
 * which a guard makes visible by writing in its destructor.
 */
#include "engine/reactive/Routine.h"

#include <gtest/gtest.h>

#include "engine/core/Scenes.h"
#include "tests/support/Trace.h"

namespace Engine {
namespace {

// Runs in frames + 1 stretches: with 2 it writes 0 in the call, 1 in the next frame and end in the
// one after.
Routine Count(Trace& trace, int frames) {
  for (int i = 0; i < frames; ++i) {
    trace.Add(std::to_string(i));
    co_await NextFrame{};
  }
  trace.Add("end");
}

TEST(Routines, RunTheirFirstStretchInTheCallAndThenOnceAFrame) {
  Trace trace;
  const Routine running = Count(trace, 2);
  EXPECT_EQ(trace.Take(), "0");
  FrameLoop::Step();
  EXPECT_EQ(trace.Take(), "1");
  FrameLoop::Step();
  EXPECT_EQ(trace.Take(), "end");
  EXPECT_TRUE(running.HasEnded());
}

TEST(Routines, NextFrameIsTheNextWhereverItWasCalled) {
  Trace trace;
  // One routine starts from a frame handler and one from the main queue, both inside the same
  // step. Neither may go on before the following step, or a 1 would show up in the first text.
  EveryFrame().First().Subscribe([&] { Count(trace, 2); });
  RunOnMain([&] { Count(trace, 2); });
  FrameLoop::Step();
  EXPECT_EQ(trace.Take(), "0 0");
  FrameLoop::Step();
  EXPECT_EQ(trace.Take(), "1 1");
}

Routine WaitForAll(Trace& trace, Observable<int> stream, std::function<bool()> condition) {
  // Yields the last value once the stream has ended, or an empty optional if it ended without any.
  const std::optional<int> last = co_await stream;
  trace.Add(last ? "last" + std::to_string(*last) : "none");
  co_await Until{condition};
  trace.Add("until");
  co_await Wait{0.1s};
  trace.Add("waited");
}

TEST(Routines, GoOnAfterThePhaseInWhichAStreamEnded) {
  Trace trace;
  Subject<int> subject;
  bool isReady = false;
  const Routine running = WaitForAll(trace, subject, [&] { return isReady; });
  EveryFrame().First().Subscribe([&] {
    subject.OnNext(4);
    // The end does not resume the routine on the spot: delivered is written first, then last4
    // after the phase, still ahead of the late one.
    subject.OnCompleted();
    trace.Add("delivered");
  });
  EveryLateFrame().First().Subscribe([&] { trace.Add("late"); });
  FrameLoop::Step();
  EXPECT_EQ(trace.Take(), "delivered last4 late");
  FrameLoop::Step();
  isReady = true;
  FrameLoop::Step();
  EXPECT_EQ(trace.Take(), "until");
  // Two frames of 0.05 s make up the wait of 0.1 s.
  FrameLoop::Steps(2, Seconds(0.05));
  EXPECT_EQ(trace.Take(), "waited");
}

// Without late it throws during the call itself, before anyone can await it, so the error has to
// be kept in the routine.
Routine Fail(bool late) {
  if (late) co_await NextFrame{};
  throw std::runtime_error("failed");
}
Routine Await(Trace& trace, Routine other) {
  try {
    co_await other;
    trace.Add("well");
  } catch (const std::exception& error) { trace.Add(error.what()); }
}
Routine Swallow(Trace& trace, Observable<int> failing) {
  // Waits for the end without throwing, even though the stream fails. The next line gets the same
  // error as a value to look at.
  co_await Ended(failing);
  const auto outcome = co_await Outcome(failing);
  trace.Add(outcome ? "value" : MessageOf(outcome.Error));
}

TEST(Routines, ErrorsGoToWhoeverAwaitsElseToTheStreamElseToTheHook) {
  Trace trace;
  SetErrorHook([&](const std::exception_ptr& error) { trace.Add("hook:" + MessageOf(error)); });
  Await(trace, Fail(false));
  Await(trace, Fail(true));
  FrameLoop::Steps(2);
  EXPECT_EQ(trace.Take(), "failed failed");
  // Late or at once, with or without an observer, the error ends the stream and does not reach the
  // hook, which would have written hook: before it.
  for (const bool later : {true, false}) {
    trace.Follow(FromRoutine([later] { return Fail(later); }));
    trace.Follow(FromRoutine<int>([later](Observer<int>, CancelFlag) { return Fail(later); }));
    FrameLoop::Steps(2);
    EXPECT_EQ(trace.Take(), "!failed !failed");
  }
  Fail(false);
  Fail(true);
  FrameLoop::Steps(2);
  EXPECT_EQ(trace.Take(), "hook:failed hook:failed");
  Swallow(trace, Throw<int>(std::runtime_error("lost")));
  EXPECT_EQ(trace.Take(), "lost");
  // The hook refers to the local trace and must not outlive it.
  SetErrorHook({});
}

struct Guard {
  Trace& trace;
  ~Guard() { trace.Add("cleaned"); }
};
class Owner : public Component {
public:
  Routine Run(Trace& trace) {
    // Lives in the routine's frame, so cleaned shows when that frame is destroyed.
    const Guard guard{trace};
    trace.Add("started");
    co_await Never<int>();
    trace.Add("never");
  }
};

TEST(Routines, OfAComponentAreDroppedWithIt) {
  Trace trace;
  const Ref<Owner> owner = NewObject("owner")->AddComponent<Owner>();
  const Routine own = owner->Run(trace);
  // When the awaited routine is dropped, this one ends as well, with neither well nor an error
  // written.
  const Routine waiting = Await(trace, own);
  trace.Follow(FromRoutine([&] { return owner->Run(trace); }));
  EXPECT_EQ(trace.Take(), "started started");
  FrameLoop::Step();
  Destroy(owner->Host());
  FrameLoop::Step();
  EXPECT_EQ(trace.Take(), "cleaned cleaned |");
  EXPECT_TRUE(waiting.HasEnded());
}

Routine AwaitInner(Trace& trace, Routine held) {
  // The two counts are held by this wait alone, while held also has an owner in the test. After
  // Dispose the count to 9 stops at 1, and held runs to its end.
  co_await All(Count(trace, 1), Count(trace, 9), held);
  trace.Add("never");
}

TEST(Routines, DropWhatTheyAwaitUnlessSomebodyElseHoldsIt) {
  Trace trace, ofHeld;
  const Routine held = Count(ofHeld, 2);
  const Routine outer = AwaitInner(trace, held);
  FrameLoop::Step();
  EXPECT_EQ(trace.Take(), "0 0 end 1");
  outer.Dispose();
  FrameLoop::Steps(3);
  EXPECT_EQ(trace.Take(), "");
  EXPECT_EQ(ofHeld.Take(), "0 1 end");
}

struct Plain : std::enable_shared_from_this<Plain> {
  explicit Plain(Trace& trace) : guard{trace} {}
  Routine Run() {
    co_await NextFrame{};
    guard.trace.Add("ran");
  }
  Guard guard;
};

TEST(Routines, KeepAPlainObjectThatIsShared) {
  Trace trace;
  // The pointer is gone after this statement, so the running routine has to keep the object. It is
  // destroyed after the last stretch, hence ran before cleaned.
  std::make_shared<Plain>(trace)->Run();
  FrameLoop::Steps(2);
  EXPECT_EQ(trace.Take(), "ran cleaned");
}

Routine DropItself(Trace& trace, Subscriptions& bag) {
  co_await NextFrame{};
  // Drops this very routine while it runs. The stretch goes on to the next co_await and ends
  // there.
  bag.Clear();
  trace.Add("runs on");
  co_await NextFrame{};
  trace.Add("never");
}
Routine Load(Trace& trace, Observer<int> observer, CancelFlag cancelled) {
  co_await NextFrame{};
  // With an observer and a flag, leaving the stream does not cut the routine off. It goes on, sees
  // the flag set and can tidy up, and the value it still sends reaches nobody.
  trace.Add(cancelled ? "unloaded" : "loaded");
  observer.OnNext(1);
}

TEST(Routines, EndAtTheirNextWaitWhenTheyDropThemselves) {
  Trace trace;
  Subscriptions bag;
  DropItself(trace, bag).AddTo(bag);
  FrameLoop::Steps(3);
  EXPECT_EQ(trace.Take(), "runs on");

  const Observable<int> loading = FromRoutine<int>([&](Observer<int> observer, CancelFlag flag) { return Load(trace, observer, flag); });
  trace.Follow(loading).Dispose();
  FrameLoop::Steps(2);
  EXPECT_EQ(trace.Take(), "unloaded");
}

Routine AwaitMany(int& count) {
  for (int i = 0; i < 100'000; ++i) {
    // An empty routine counts as finished, so all the rounds run inside the first call. Resuming
    // them nested in one another would use up the stack.
    co_await Routine();
    ++count;
  }
}
Routine Nothing() { co_return; }

TEST(Routines, AwaitFinishedWorkInALoop) {
  int count = 0;
  AwaitMany(count);
  EXPECT_EQ(count, 100'000);
  Trace trace;
  Await(trace, All(Nothing(), Count(trace, 1)));
  FrameLoop::Step();
  EXPECT_EQ(trace.Take(), "0 end well");
}

}  // namespace
}  // namespace Engine
