/*
 * Checks single tweens: when they read their start, which values they write in each frame and
 * which calls and waiters they serve. In the fixture To builds a linear tween on a shared number,
 * and Traced adds notes for its start, its end and its Completed stream. Tests step frames of a
 * tenth of a second and compare the number and the notes, so the order of events within a frame
 * counts as well. Later tests cover targets that are destroyed, functions that throw, tweens that
 * compete for one value, and movements of objects.
 */
#include "engine/tween/Tween.h"

#include <gtest/gtest.h>

#include "engine/core/Single.h"
#include "engine/data/Log.h"
#include "engine/reactive/Routine.h"
#include "engine/tween/TransformTweens.h"
#include "tests/support/Trace.h"

namespace Engine {
namespace {

// A number on its way, in frames of a tenth of a second, and what its tween tells.
class Tweens : public testing::Test {
protected:
  static void Frames(int count) { FrameLoop::Steps(count, 0.1s); }
  Tween To(float end, Seconds duration) {
    return Animate([this] { return value; }, [this](float v) { value = v; }, end, duration).Ease(Ease::Linear);
  }
  // In the expected texts a tween that completes leaves ". |" through its stream, while one that
  // is killed or loses its target leaves only "|".
  Tween Traced(const Tween& tween, const std::string& name = "") {
    tween.OnStart([this, name] { trace.Add(name + "start"); }).OnComplete([this, name] { trace.Add(name + "complete"); });
    trace.Follow(tween.Completed());
    return tween;
  }

  float value = 0;
  Trace trace;
};

TEST_F(Tweens, MoveFromTheNextFrameOnAndTellTheirEnd) {
  Clock::SetScale(0);  // the game's time may stand
  const Tween tween = Traced(To(10, 0.3s).Delay(0.2s));
  // Two frames of delay, then a third of the way from 4 to 10 makes 6. Had the start been read
  // when the tween was built, it would have been 0.
  value = 4;  // the start counts when it begins, after the delay
  Frames(2);
  EXPECT_EQ(value, 4);
  Frames(1);
  EXPECT_FLOAT_EQ(value, 6);
  EXPECT_EQ(trace.Take(), "start");
  Frames(2);
  EXPECT_EQ(value, 10);
  EXPECT_EQ(trace.Take(), "complete . |");
  EXPECT_FALSE(tween.IsActive());
  EXPECT_TRUE(tween.IsComplete());
  // The tween was not kept, so after its end neither call may do anything.
  tween.Restart();
  tween.Complete();
  Frames(2);
  EXPECT_EQ(trace.Take(), "");

  Traced(To(7, 0s));  // nothing completes inside the call
  // The tween before it sets the value to 7 in the same frame, so this one goes from 7 to 7. It
  // still takes its full two frames.
  Traced(To(7, 0.2s), "same ");
  EXPECT_EQ(value, 10);
  Frames(1);
  EXPECT_EQ(trace.Take(), "start complete . | same start");
  Frames(1);
  EXPECT_EQ(trace.Take(), "same complete . |");
}

TEST_F(Tweens, TakeEveryKindOfValue) {
  std::int64_t gold = 0;
  Colour colour = Colour::Black;
  quat turn = FromEuler(0, 350, 0);
  constexpr std::int64_t most = std::numeric_limits<std::int64_t>::max();
  // The highest 64-bit number has no exact double, so the exact match at the end would fail if the
  // last value were computed in doubles.
  Animate([&] { return gold; }, [&](std::int64_t v) { gold = v; }, most, 0.2s).Ease(Ease::Linear);
  Animate([&] { return colour; }, [&](Colour v) { colour = v; }, Colour::White, 0.2s).Ease(Ease::Linear);
  Animate([&] { return turn; }, [&](quat v) { turn = v; }, FromEuler(0, 10, 0), 0.2s).Ease(Ease::Linear);
  // The curve may leave the range between start and end: it gives 3 halfway and comes back to 0,
  // so the value ends at its start and not at 1.
  To(1, 0.2s).Ease(Curve{{{0, 0}, {0.5, 3}, {1, 0}}});
  Frames(1);
  EXPECT_NEAR(static_cast<double>(gold), static_cast<double>(most) / 2, 1e12);
  EXPECT_NEAR(colour.g, 0.5f, 1e-5);
  EXPECT_NEAR(Angle(turn, quat()), 0, 0.1);  // the shorter way
  EXPECT_NEAR(value, 3, 1e-5);
  Frames(1);
  EXPECT_EQ(gold, most);
  EXPECT_EQ(colour, Colour::White);
  EXPECT_EQ(value, 0);
}

TEST_F(Tweens, RepeatThemselves) {
  const Tween again = To(4, 0.4s).Loops(Endless);
  std::string seen;
  again.OnStep([&] { seen += std::to_string(std::lround(value)) + " "; });
  // A frame that falls on the end of a round already shows the beginning of the next, so the
  // fourth step is 0 and not 4.
  Frames(6);
  EXPECT_EQ(seen, "1 2 3 0 1 2 ");
  again.Complete();  // it would never end by itself
  EXPECT_EQ(value, 4);
  EXPECT_FALSE(again.IsActive());

  seen.clear();
  value = 0;
  Traced(To(4, 0.4s).Loops(2, LoopKind::BackAndForth).OnStep([&] { seen += std::to_string(std::lround(value)) + " "; }));
  Frames(9);
  // Here the turning point at 4 is shown, and the second round leads back, so the tween completes
  // at 0.
  EXPECT_EQ(seen, "1 2 3 4 3 2 1 0 ");
  EXPECT_EQ(value, 0);
  EXPECT_EQ(trace.Take(), "start complete . |");
}

TEST_F(Tweens, KeptOnesArePlayedAgainAndAgain) {
  const Tween tween = Traced(To(10, 0.2s).Delay(0.1s).Keep());
  // One frame of delay and two of movement, with one to spare.
  Frames(4);
  EXPECT_EQ(trace.Take(), "start complete . |");
  EXPECT_TRUE(tween.IsActive() && tween.IsComplete() && !tween.IsPlaying());
  tween.Play();  // there is nothing left to play
  EXPECT_FALSE(tween.IsPlaying());

  value = 99;
  tween.Restart();
  EXPECT_EQ(value, 0);  // the start that was read once
  // Restart brings the delay back: one frame waits and one moves to 5. With false the delay is
  // left out, and a single frame gets as far.
  Frames(2);
  EXPECT_FLOAT_EQ(value, 5);
  tween.Restart(false);
  Frames(1);
  EXPECT_FLOAT_EQ(value, 5);
  // The time given does not include the delay: 0.2s is the end. A jump moves the value but tells
  // nothing.
  tween.GoTo(0.2s);
  EXPECT_EQ(value, 10);
  EXPECT_EQ(trace.Take(), "");
  tween.PlayBackwards();
  Frames(1);
  EXPECT_FLOAT_EQ(value, 5);
  tween.Rewind();
  EXPECT_EQ(value, 0);
  // Rewind also stops the tween, so these frames change nothing.
  Frames(3);
  EXPECT_EQ(value, 0);
  tween.Complete();
  EXPECT_EQ(value, 10);
  EXPECT_EQ(trace.Take(), "complete");
}

Routine Await(Trace& trace, Tween tween, std::string name) {
  // The result is empty when the tween was lost before its end, which the waiter has to test.
  const auto last = co_await tween;
  trace.Add(name + (last ? " ended" : " was lost"));
}
Routine AwaitStart(Trace& trace, Tween tween) {
  co_await Rewound(tween);
  trace.Add("rewound");
}

TEST_F(Tweens, KeepTheirWaitersWhilePausedOrTurnedBack) {
  const Tween tween = To(10, 0.4s);
  Await(trace, tween, "tween");
  Frames(2);
  tween.Pause();
  Frames(5);
  // Turning back does not release the one who waits for the end; it goes on waiting until the
  // tween has been played forward to its end.
  tween.PlayBackwards();
  AwaitStart(trace, tween);
  EXPECT_EQ(trace.Take(), "");
  Frames(2);
  EXPECT_EQ(value, 0);
  EXPECT_EQ(trace.Take(), "rewound");
  // The tween already stands at its start, so this waiter goes on at once, without a frame.
  AwaitStart(trace, tween);
  EXPECT_EQ(trace.Take(), "rewound");
  tween.Play();
  Frames(4);
  EXPECT_EQ(trace.Take(), "tween ended");

  const Tween killed = To(0, 1s), completed = To(0, 1s);
  Await(trace, killed, "killed");
  Await(trace, completed, "completed");
  killed.Kill();
  completed.Complete();
  // Waiters are not resumed from inside Kill or Complete, but in the next frame.
  EXPECT_EQ(trace.Take(), "");
  Frames(1);
  EXPECT_EQ(trace.Take(), "killed was lost completed ended");
}

TEST_F(Tweens, KillLeavesTheValueAndCompleteJumpsToTheEnd) {
  const Tween killed = Traced(To(10, 1s));
  Frames(2);
  killed.Kill();
  EXPECT_FLOAT_EQ(value, 2);
  EXPECT_EQ(trace.Take(), "start |");
  const Tween completed = Traced(To(10, 1s).Delay(5s));
  // Still within the five seconds of delay: the start is told all the same, just before the end.
  completed.Complete();
  EXPECT_EQ(value, 10);
  EXPECT_EQ(trace.Take(), "start complete . |");
}

TEST_F(Tweens, ChangeTheirAimOnTheWay) {
  // With SpeedBased the 20 seconds are read as a speed, so each frame moves the value by 2.
  const Tween gauge = Traced(To(10, 20s).SpeedBased());  // 20 a second
  Frames(2);
  EXPECT_FLOAT_EQ(value, 4);
  // The speed stays: from 4 it takes two frames to 0. The start is not told a second time.
  gauge.ChangeEnd(0);
  Frames(1);
  EXPECT_FLOAT_EQ(value, 2);
  Frames(1);
  EXPECT_EQ(trace.Take(), "start complete . |");

  const Tween snap = Traced(To(10, 1s));
  Frames(5);
  // Gives a new start, end and duration, and the time begins anew: one frame of two stands at 25.
  snap.Change(20, 30, 0.2s);
  Frames(1);
  EXPECT_FLOAT_EQ(value, 25);
  Frames(1);
  EXPECT_EQ(trace.Take(), "start complete . |");
}

TEST_F(Tweens, EndQuietlyWithTheirTarget) {
  const Ref<SceneObject> screen = NewObject("screen");
  const Ref<Transform> card = NewObject("card")->Transform();
  Await(trace, Traced(MoveLocalTo(card, {1, 0, 0}, 1s), "card "), "card");
  Await(trace, Traced(To(1, 1s).BoundTo(screen), "screen "), "screen");
  const Tween paused = To(1, 1s).BoundTo(screen).Pause();
  Destroy(card->Host());
  Destroy(screen);
  Frames(1);
  // Both tweens still start in this frame although Destroy came first. Then the streams end
  // without a value, and only after that do the waiters learn of it.
  EXPECT_EQ(trace.Take(), "card start screen start | | card was lost screen was lost");
  EXPECT_FALSE(paused.IsActive());
  // A tween for an object that is gone is handed out dead instead of failing.
  EXPECT_FALSE(MoveTo(card, {}, 1s).IsActive());
}

TEST_F(Tweens, SurviveWhatTheirFunctionsDo) {
  const Log::Recording log;
  // A function that takes its own place, one that ends its tween, one that starts it anew, and three that fail.
  const Tween replaced = To(1, 0.3s);
  replaced.OnStep([this, replaced] {
    const std::string kept = "replaced ";
    // Replaces the very function that is running. It uses its captures again afterwards, so the
    // tween has to keep it alive until it returns. The text ends in a blank of its own, hence the
    // two blanks expected below.
    replaced.OnStep([this] { trace.Add("next"); });
    trace.Add(kept);
  });
  Frames(3);
  EXPECT_EQ(trace.Take(), "replaced  next next");

  const Tween hasty = Traced(To(1, 1s));
  hasty.OnStep([this, hasty] {
    trace.Add("step");
    // Completing from within the step calls the step function once more, which is why "step"
    // appears twice; the inner call must not start the same round again.
    hasty.Complete();
  });
  const Tween restless = To(1, 0.1s).Keep();
  restless.OnComplete([this, restless] {
    trace.Add("again");
    // Restarted from its own end, it completes anew in each frame instead of looping within one.
    restless.Restart();
  });
  Frames(2);
  restless.Kill();
  EXPECT_EQ(trace.Take(), "start step step complete . | again again");

  SetErrorHook([&](const std::exception_ptr& error) { trace.Add(MessageOf(error)); });
  const Ref<SceneObject> nobody;
  // Writing through the empty reference ends this tween without a message to the hook.
  const Tween lost = Animate([] { return 0.0f; }, [nobody](float) { nobody->SetActive(true); }, 1, 0.2s);
  // A throwing step function does not end its tween: the message comes in both frames. The getter
  // that throws in the next line reports once and is not asked again.
  To(1, 0.2s).OnStep([] { throw std::runtime_error("step"); });
  Animate([]() -> float { throw std::runtime_error("start"); }, [](float) {}, 1, 0.2s);
  Frames(3);
  EXPECT_EQ(trace.Take(), "step start step");
  EXPECT_FALSE(lost.IsActive());
  // The hook refers to this test's trace and must be gone before the fixture is.
  SetErrorHook({});
}

TEST_F(Tweens, TheLaterStartedWinsAndBothReportTheirEnd) {
  const Tween first = Traced(To(1, 0.2s).Keep(), "first ");
  Traced(To(-2, 0.2s), "second ");
  Frames(1);
  // The first tween writes 0.5, the second reads that as its start and goes halfway to -2: 0.5 -
  // 1.25 = -0.75.
  EXPECT_EQ(value, -0.75f);
  // A restart counts as a later start. The first one now begins again at 0 and writes after the
  // second, so 0.5 remains, while the second still reports its end.
  first.Restart();
  Frames(1);
  EXPECT_EQ(value, 0.5f);
  Frames(1);
  EXPECT_EQ(trace.Take(), "first start second start second complete . | first complete . |");
}

TEST_F(Tweens, RunForAWeek) {
  const Tween building = To(7, std::chrono::days(7));
  // Six days are 518,400 seconds, which a float holds only to 1/32 of a second. Time kept that way
  // would round the short frames that follow, yet the value still has to grow.
  FrameLoop::Step(std::chrono::days(6));
  const float before = value;
  FrameLoop::Steps(3);
  EXPECT_GT(value, before);
  EXPECT_NEAR(value, 6, 0.001);
}

TEST_F(Tweens, TurnAndShakeObjects) {
  const Ref<Transform> target = NewObject("figure")->Transform();
  // Two turntables turn it twice as fast.
  const Tween one = TurnBy(target, Axis::Up, 360, 1.2s).Ease(Ease::Linear).Loops(Endless);
  const Tween two = TurnBy(target, Axis::Up, 360, 1.2s).Ease(Ease::Linear).Loops(Endless);
  // Each turns 30 degrees in a frame. Thirteen frames make 780 degrees for both together, which is
  // two full turns and 60.
  Frames(13);
  EXPECT_NEAR(target->Euler().y, 60, 0.01);
  one.Kill();
  Frames(1);
  EXPECT_NEAR(target->Euler().y, 90, 0.01);
  two.Kill();

  // A full turn is not shortened: from 90 to 450 it covers 360 degrees, so halfway it stands at
  // 270.
  RotateTo(target, {0, 450, 0}, 1s, FullTurn).Ease(Ease::Linear);
  Frames(5);
  EXPECT_NEAR(target->Euler().y, 270, 0.01);
  Frames(5);
  const Tween look = LookAtTo(target, {5, 0, 5}, 0.2s);
  // Moved after the call but before the tween begins. Seen from here the point lies straight
  // ahead; a direction worked out during the call would be a diagonal.
  target->SetPosition({5, 0, 0});
  Frames(2);
  EXPECT_TRUE(Same(target->Forward(), Axis::Forward));

  const vec3 rest = target->LocalPosition();
  const Tween shake = ShakePosition(target, {.Duration = 0.5s, .Strength = {2, 0, 0}, .Vibrato = 20}).Keep();
  float farthest = 0;
  shake.OnStep([&] {
    const vec3 offset = target->LocalPosition() - rest;
    // Compared exactly: an axis without strength must not move at all.
    EXPECT_EQ(vec2(offset.y, offset.z), vec2());
    farthest = std::max(farthest, std::abs(offset.x));
  });
  FrameLoop::Steps(8);
  EXPECT_GT(farthest, 0.5f);
  EXPECT_LE(farthest, 2);
  shake.Restart();
  // Restart and Complete have to bring back the exact resting place, or repeated shakes would let
  // the object drift.
  EXPECT_EQ(target->LocalPosition(), rest);
  Frames(2);
  shake.Complete();
  EXPECT_EQ(target->LocalPosition(), rest);
}

}  // namespace
}  // namespace Engine
