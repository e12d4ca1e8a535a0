/*
 * Checks the streams: subjects, properties, operators, sharing, timers, reactive collections and
 * the broker. Most tests follow a stream with a trace and compare its text, in which values stand
 * in order, | is the end and ! comes before an error. Much of it is about handlers that dispose,
 * subscribe, send or throw during a delivery. Where time matters, the tests drive the frame loop
 * by hand with frames of a chosen length.
 */
#include <gtest/gtest.h>

#include "engine/core/ErrorHook.h"
#include "engine/core/FrameLoop.h"
#include "engine/reactive/Broker.h"
#include "engine/reactive/Collections.h"
#include "engine/reactive/Scheduler.h"
#include "tests/support/Trace.h"

namespace Engine {
namespace {

// What goes to the error hook during a test.
struct Errors {
  Errors() {
    SetErrorHook([this](const std::exception_ptr& error) { trace.Add(MessageOf(error)); });
  }
  // The hook holds a pointer to this object, so it is taken out before the trace goes.
  ~Errors() { SetErrorHook({}); }
  Trace trace;
};

TEST(Delivery, HandlersMayDoAnythingWhileTheyRun) {
  Subject<int> subject;
  Trace trace;
  Subscription second;
  subject.Subscribe([&](int value) {
    trace.Add("a" + std::to_string(value));
    if (value != 1) return;
    subject.Subscribe([&](int late) { trace.Add("late" + std::to_string(late)); });  // not this delivery
    second.Dispose();
    subject.OnNext(2);  // runs to its end first
  });
  second = subject.Subscribe([&](int value) { trace.Add("b" + std::to_string(value)); });
  subject.Subscribe([&](int value) { trace.Add("c" + std::to_string(value)); });
  // a1 sends 2 from within, which a, c and late hear before c gets its 1. Being disposed before
  // its turn, b hears neither value, and late misses the 1 that was under way when it subscribed.
  subject.OnNext(1);
  EXPECT_EQ(trace.Take(), "a1 a2 c2 late2 c1");
}

TEST(Delivery, AnErrorInAHandlerStopsNobody) {
  Errors errors;
  Subject<int> subject;
  Trace trace;
  // A throwing handler stays subscribed: it throws for all three values, and each error goes to
  // the hook.
  subject.Subscribe([](int) { throw std::runtime_error("handler"); });
  // An error in an operator belongs to the stream instead. It ends the stream at 2, so 3 does not
  // arrive.
  trace.Follow(subject.Select([](int value) { return value == 2 ? throw std::runtime_error("operator") : value; }));
  subject.OnNext(1);
  subject.OnNext(2);
  subject.OnNext(3);
  EXPECT_EQ(errors.trace.Take(), "handler handler handler");
  EXPECT_EQ(trace.Take(), "1 !operator");
}

TEST(Delivery, AHandlerOutlivesItsOwnEndAndItsSource) {
  auto subject = std::make_unique<Subject<int>>();
  auto data = std::make_shared<std::string>("still here");
  std::weak_ptr<std::string> weak = data;
  Subscription self;
  std::string seen;
  self = subject->Select([](int value) { return value; }).Subscribe([&, data](int) {
    // The handler removes its own subscription and then its source, and reads its capture
    // afterwards. The capture has to last until the handler returns, and no longer.
    self.Dispose();
    subject.reset();
    seen = *data;
  });
  // Leaves the handler's copy as the sole owner.
  data.reset();
  subject->OnNext(1);
  EXPECT_EQ(seen, "still here");
  EXPECT_TRUE(weak.expired());
}

TEST(Delivery, AHandlerThatNobodyHoldsAnyMoreGoesWhenItHasReturned) {
  const Subject<int> subject;
  auto data = std::make_shared<int>();
  const std::weak_ptr<int> weak = data;
  subject.Subscribe([&subject, &weak, data = std::move(data)](int) {
    // Completing lets go of the handler while it is still running, so the running call itself must
    // keep it alive.
    subject.OnCompleted();
    EXPECT_FALSE(weak.expired());
  });
  subject.OnNext(1);
  EXPECT_TRUE(weak.expired());
}

TEST(Property, TellsChangesAndLeavesNobodyWithAnOldValue) {
  ReactiveProperty<int> property(1);
  Trace first, second;
  property.Subscribe([&](int value) {
    first.Add(std::to_string(value));
    // The nested Set reaches both followers with 3 before the delivery of 2 gets to the second
    // one. That one must then skip the 2, or it would be left with an old value.
    if (value == 2) property.Set(3);
  });
  second.Follow(property);
  // Setting an equal value tells nothing, unless the property was made with EverySet as below.
  property.Set(1);
  property.Set(2);
  EXPECT_EQ(first.Take(), "1 2 3");
  EXPECT_EQ(second.Take(), "1 3");
  property.Dispose();
  EXPECT_EQ(second.Take(), "|");
  // After Dispose a new follower still gets the last value and then the end.
  EXPECT_EQ(Trace::Of(property), "3 |");

  ReactiveProperty<int> every(1, Notify::EverySet);
  second.Follow(every);
  every.Set(1);
  EXPECT_EQ(second.Take(), "1 1");

  Subject<int> source;
  // Unlike a property made with a value, this one is empty until its source sends something.
  const ReadOnlyProperty<int> followed = source.ToProperty();
  EXPECT_FALSE(followed.HasValue());
  source.OnNext(5);
  EXPECT_EQ(followed.Value(), 5);
}

TEST(Operators, GiveWhatTheySay) {
  const Observable<int> three = Concat(Return(1), Return(2), Return(3));
  const Observable<int> failing = Return(1).Then([] { return Throw<int>(std::runtime_error("oops")); });
  // Text without a | or ! means that the stream is still open, as with SkipCurrent. An empty
  // stream as the signal has no value to give, so TakeUntil lets everything through and SkipUntil
  // nothing. WhenAll takes the last value of each stream and puts 0 for the empty one, giving
  // [3,0,7].
  const struct {
    const char* what;
    std::string got, expected;
  } cases[] = {
      {"Where", Trace::Of(three.Where([](int v) { return v != 2; })), "1 3 |"},
      {"Take", Trace::Of(three.Take(2)), "1 2 |"},
      {"Take 0", Trace::Of(three.Take(0)), "|"},
      {"First of none", Trace::Of(Empty<int>().First()), "|"},
      {"First that", Trace::Of(three.First([](int v) { return v > 1; })), "2 |"},
      {"Skip", Trace::Of(three.Skip(2)), "3 |"},
      {"SkipCurrent", Trace::Of(ReactiveProperty<int>(4).SkipCurrent()), ""},
      {"TakeWhile", Trace::Of(three.TakeWhile([](int v) { return v < 2; })), "1 |"},
      {"TakeUntil now", Trace::Of(three.TakeUntil(ReturnUnit())), "|"},
      {"TakeUntil an empty one", Trace::Of(three.TakeUntil(Empty<int>())), "1 2 3 |"},
      {"SkipUntil now", Trace::Of(three.SkipUntil(ReturnUnit())), "1 2 3 |"},
      {"SkipUntil never", Trace::Of(three.SkipUntil(Empty<int>())), "|"},
      {"Distinct", Trace::Of(Concat(Return(1), Return(1), Return(2)).DistinctUntilChanged()), "1 2 |"},
      {"StartWith", Trace::Of(three.StartWith(0)), "0 1 2 3 |"},
      {"Pairwise", Trace::Of(three.Pairwise()), "[1,2] [2,3] |"},
      {"Scan", Trace::Of(three.Scan(10, [](int sum, int v) { return sum + v; })), "11 13 16 |"},
      {"SelectMany", Trace::Of(three.SelectMany([](int v) { return Return(v * 10); })), "10 20 30 |"},
      {"Concat with an error", Trace::Of(Concat(failing, three)), "1 !oops"},
      {"Merge of none", Trace::Of(Merge(std::vector<Observable<int>>())), "|"},
      {"Merge", Trace::Of(Merge(three, failing, three)), "1 2 3 1 !oops"},
      {"WhenAll", Trace::Of(WhenAll(std::vector{three, Empty<int>(), Return(7)})), "[3,0,7] |"},
      {"WhenAll of none", Trace::Of(WhenAll(std::vector<Observable<int>>())), "[] |"},
      {"CombineLatest", Trace::Of(CombineLatest(Return(1), three)), "[1,1] [1,2] [1,3] |"},
      {"CombineLatest of one that ends empty", Trace::Of(CombineLatest(Never<int>(), Empty<int>())), "|"},
      {"Zip", Trace::Of(Zip(three, Return(5))), "[1,5] |"},
      {"FirstOf", Trace::Of(FirstOf(Never<int>(), three, Return(9))), "1 2 3 |"},
      {"Buffer", Trace::Of(three.Buffer(2)), "[1,2] [3] |"},
      {"Catch", Trace::Of(failing.Catch<std::runtime_error>([] { return Return(8); })), "1 8 |"},
      {"Catch of another class", Trace::Of(failing.Catch<std::logic_error>([] { return Return(8); })), "1 !oops"},
  };
  for (const auto& each : cases) EXPECT_EQ(each.got, each.expected) << each.what;
}

TEST(Operators, AMergeThatEndsAtOnceListensToNobodyElse) {
  const Subject<int> later;
  // Return(1) delivers during Subscribe and First ends on it, so the merge must stop before it
  // subscribes to the second stream.
  Merge(Return(1), later).First().Subscribe();
  EXPECT_FALSE(later.HasObservers());
}

TEST(Operators, FinallyRunsOnceAndOnCancelOnlyWhenLeft) {
  const auto run = [](const Observable<int>& source, bool disposeInside, bool disposeAfter) {
    Trace trace;
    Subscription subscription = source.Finally([&] { trace.Add("finally"); })
                                    .OnCancel([&] { trace.Add("cancel"); })
                                    .Subscribe([&](int) { trace.Add("value"); }, [&] { trace.Add("error"); }, [&] { trace.Add("end"); });
    if (disposeInside || disposeAfter) subscription.Dispose();
    // A second Dispose must change nothing, neither after an end nor after a cancel.
    subscription.Dispose();
    return trace.Take();
  };
  // The stream had ended by itself before Dispose, so cancel is not written. With Never it was
  // still open, and finally comes ahead of cancel.
  EXPECT_EQ(run(Return(1), false, true), "value end finally");
  EXPECT_EQ(run(Throw<int>(std::runtime_error("")), false, true), "error finally");
  EXPECT_EQ(run(Never<int>(), false, true), "finally cancel");

  Subject<int> subject;
  Trace trace;
  Subscription subscription;
  // Disposing inside the handler runs finally at once, in the middle of the handler, so left comes
  // after it.
  subscription = subject.Finally([&] { trace.Add("finally"); }).Subscribe([&](int) {
    trace.Add("value");
    subscription.Dispose();
    trace.Add("left");
  });
  subject.OnNext(1);
  EXPECT_EQ(trace.Take(), "value finally left");
}

TEST(Share, HasOneRunForAll) {
  Subject<int> source;
  Trace trace;
  const Observable<int> shared = Create<int>([&](const Observer<int>& observer) {
                                   trace.Add("start");
                                   return source.Subscribe(observer);
                                 }).OnCancel([&] {
                                     trace.Add("cancel");
                                   }).Share();
  // The first follower starts the run and the second joins it, so start is written once. The run
  // is cancelled when the last of them leaves, and 2 reaches the second alone.
  const Subscription first = trace.Follow(shared), second = trace.Follow(shared);
  source.OnNext(1);
  first.Dispose();
  source.OnNext(2);
  second.Dispose();
  EXPECT_EQ(trace.Take(), "start 1 1 2 cancel");
  // With nobody left, a new follower starts a fresh run. First leaves after one value, which
  // cancels it again.
  trace.Follow(shared.First());
  source.OnNext(3);
  EXPECT_EQ(trace.Take(), "start 3 | cancel");
  trace.Follow(shared);
  source.OnCompleted();
  trace.Follow(shared);
  EXPECT_EQ(trace.Take(), "start | |") << "after its own end there is no second run";

  Subject<int> setUp;
  const Observable<int> kept = setUp.ShareLast();
  // Somebody has to listen before 1 and 2 are sent, so that there is a last value to keep.
  kept.Subscribe();
  setUp.OnNext(1);
  setUp.OnNext(2);
  trace.Follow(kept);
  setUp.OnCompleted();
  // The last value is kept beyond the end: this late follower gets 2 and then |.
  trace.Follow(kept);
  EXPECT_EQ(trace.Take(), "2 | 2 |");
}

TEST(Share, GoesWithItsSource) {
  const auto kept = std::make_shared<int>();
  {
    const Subject<int> source;
    // Nobody keeps the subscription, so the handler and its copy of kept live as long as the
    // source. That makes a use count of 2 inside the block and 1 after it.
    source.Share().Subscribe([kept](int) {});
    source.OnNext(1);
    EXPECT_EQ(kept.use_count(), 2);
  }
  EXPECT_EQ(kept.use_count(), 1);
}

TEST(Share, AHandlerMaySubscribeAgain) {
  Subject<int> source;
  Trace trace;
  const Observable<int> shared = source.Share();
  shared.First().Subscribe([&](int value) {
    trace.Add(std::to_string(value));
    // The first subscriber is just leaving, so shared is joined again in the middle of delivering
    // 1. The new follower must not get that 1 but the 2 that comes next.
    trace.Follow(shared.First());
  });
  source.OnNext(1);
  source.OnNext(2);
  EXPECT_EQ(trace.Take(), "1 2 |");
}

TEST(Depth, LongChainsDoNotGrowTheStack) {
  // All of these streams end during Subscribe. Starting each from within the end of the one before
  // would nest 100'000 calls.
  std::vector<std::function<Observable<int>()>> factories(100'000, [] { return Return(1); });
  int sum = 0;
  Concat(std::move(factories)).Subscribe([&](int value) { sum += value; });
  EXPECT_EQ(sum, 100'000);

  int runs = 0;
  // A source that ends at once would repeat forever inside Subscribe. One run happens there and
  // the others wait for a frame each, which makes 1 + 5.
  const Subscription endless = Return(1).Repeat().Subscribe([&](int) { ++runs; });
  FrameLoop::Steps(5);
  endless.Dispose();
  EXPECT_EQ(runs, 5 + 1);
}

TEST(Time, OperatorsCountFramesOfRealTime) {
  // Game time stands still, so whatever moves below is driven by the real length of the frames.
  Clock::SetScale(0);
  Subject<int> source;
  const auto play = [&](const auto& stream) {
    Trace trace;
    const Subscription running = trace.Follow(stream);
    for (int frame = 1; frame <= 9; ++frame) {
      // Frames are 0.1 s long and the values are sent before the step, so 1, 2 and 3 come at 0,
      // 0.1 and 0.2 s. Each / marks the end of a frame.
      if (frame <= 3) source.OnNext(frame);
      FrameLoop::Step(Seconds(0.1));
      trace.Add("/");
    }
    running.Dispose();
    return trace.Take();
  };
  // 1 opens a pause of 0.2 s that swallows the 2 at 0.1 s, and the 3 at 0.2 s is let through
  // again.
  EXPECT_EQ(play(source.ThrottleFirst(200ms)), "1 / / 3 / / / / / / /");
  // The last value came at 0.2 s, so the silence is long enough at 0.4 s, which is in the fourth
  // frame.
  EXPECT_EQ(play(source.Debounce(200ms)), "/ / / 3 / / / / / /");
  EXPECT_EQ(play(source.Delay(200ms)), "/ 1 / 2 / 3 / / / / / /");
  EXPECT_EQ(play(source.DelayFrames(1)), "1 / 2 / 3 / / / / / / /");
  EXPECT_EQ(play(source.BufferFrame()), "[1] / [2] / [3] / / / / / / /");
  // A window of three frames is handed out even when it is empty.
  EXPECT_EQ(play(source.Buffer(Seconds(0.3))), "/ / [1,2,3] / / / [] / / / [] /");
  // Counts from the last value: 0.2 s plus 0.3 s is the fifth frame.
  EXPECT_EQ(play(source.Timeout(300ms)), "1 / 2 / 3 / / !no value came in time / / / / /");
}

TEST(Time, ATimerIsDisposedOnceMoreByWhatItsActionHolds) {
  auto slot = std::make_shared<SubscriptionSlot>();
  SubscriptionSlot& last = *slot;
  // The timer's action holds the slot and the slot holds the timer, so they keep each other alive
  // once the local pointer is gone.
  slot->Set(Schedulers::Default().Schedule(1s, [slot] {}));
  slot = nullptr;
  // Clearing the slot disposes the timer, which frees the action and with it the slot that is
  // being cleared. This must neither crash nor free anything twice.
  last.Clear();
}

TEST(Time, TimersKeepTheirRate) {
  const auto count = [](const Observable<std::int64_t>& timer, int frames, Seconds frame) {
    int fired = 0;
    const Subscription running = timer.Subscribe([&] { ++fired; });
    EXPECT_EQ(fired, 0) << "never inside Subscribe";
    FrameLoop::Steps(frames, frame);
    running.Dispose();
    return fired;
  };
  const Seconds frame(1.0 / 30);
  EXPECT_EQ(count(Timer(0ms), 1, frame), 1);
  EXPECT_EQ(count(Timer(-1s), 1, frame), 1);
  // At 30 frames a second 0.3 s are nine frames, so eight are too few. Rounding must not push the
  // timer into a tenth.
  EXPECT_EQ(count(Timer(300ms), 8, frame), 0);
  EXPECT_EQ(count(Timer(300ms), 9, frame), 1);
  // 50 ms are one and a half frames, so the rest has to be carried over: 2 s give 40 ticks.
  // Starting anew at each tick would wait two full frames and give 30.
  EXPECT_EQ(count(Interval(50ms), 60, frame), 40);
  EXPECT_EQ(count(Interval(0ms), 7, frame), 7);
  EXPECT_EQ(count(Interval(50ms), 1, Seconds(60)), 1) << "a stall leaves no backlog";

  Trace trace;
  Subscription second;
  // Both timers are due in the same frame. The first one removes the second, which then must not
  // fire although its time has come.
  Timer(100ms).Subscribe([&] { second.Dispose(); });
  second = trace.Follow(Timer(100ms));
  FrameLoop::Steps(10, frame);
  EXPECT_EQ(trace.Take(), "") << "disposed in the frame in which it was due";
}

TEST(Collections, HaveChangedBeforeTheyTell) {
  ReactiveList<int> list;
  Trace trace;
  list.WhenAdded().Subscribe(
      [&](const auto& change) { trace.Add("+" + std::to_string(change.Value) + "/" + std::to_string(list.Count())); });
  list.WhenRemoved().Subscribe(
      [&](const auto& change) { trace.Add("-" + std::to_string(change.Value) + "@" + std::to_string(change.Index)); });
  trace.Follow(list.WhenCountChanged());
  // Clearing an empty list tells nothing, not even a count of 0.
  list.Clear();
  list.Add(5);
  list.Add(6);
  EXPECT_FALSE(list.Remove(7));
  list.Remove(5);
  list.Clear();
  // The count read inside the handler already includes the new item, and the change of count is
  // told after the item. The last Clear reports just the new count, with no removal of the 6.
  EXPECT_EQ(trace.Take(), "+5/1 1 +6/2 2 -5@0 1 0");

  ReactiveMap<std::string, int> map;
  map.WhenReplaced().Subscribe(
      [&](const auto& change) { trace.Add(change.Key + std::to_string(change.Old) + std::to_string(change.New)); });
  // A new key is no replacement. Setting the same value again is one, hence a11 with old and new
  // both 1.
  map.Set("a", 1);
  map.Set("a", 1);
  EXPECT_EQ(trace.Take(), "a11");
}

struct Base {
  int value = 0;
};
struct Derived : Base {};

TEST(Broker, PublishesByExactType) {
  Broker broker;
  Trace trace;
  // A Derived message is also a Base, but this receiver hears nothing of it, since messages are
  // matched by their exact type.
  const Subscription base = broker.Receive<Base>().Subscribe([&](const Base&) { trace.Add("base"); });
  broker.Receive<Derived>().Subscribe([&](const Derived& message) { trace.Add("derived" + std::to_string(message.value)); });
  trace.Follow(broker.Receive<int>());
  Derived message;
  message.value = 3;
  broker.Publish(message);
  broker.Publish(7);
  EXPECT_EQ(trace.Take(), "derived3 7");
  // After Dispose messages go nowhere. Receivers, old or new, are not told an end, so their
  // streams stay open and silent.
  broker.Dispose();
  broker.Publish(8);
  EXPECT_EQ(trace.Take(), "");
  EXPECT_FALSE(base.HasEnded());
  EXPECT_EQ(Trace::Of(broker.Receive<int>()), "");
}

}  // namespace
}  // namespace Engine
