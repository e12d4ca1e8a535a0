/*
 * Checks the tree of time scales and the schedulers that run on its nodes. A node's value takes in
 * the nodes above it, and a scheduler advances by the frame's time times that value. The tests
 * therefore count in which frame an action fires, at 30 frames a second. The nodes are shared, so
 * a raw value set here reaches whatever hangs below that node.
 */
#include "game/foundation/time/TimeScale.h"

#include <gtest/gtest.h>

#include "engine/core/FrameLoop.h"
#include "game/foundation/time/VirtualTimeScaleScheduler.h"

namespace Radez::QV::TimeManagements {
namespace {

using namespace std::chrono_literals;
using Engine::Clock;
using Engine::FrameLoop;
using Schedulers = VirtualTimeScaleSchedulers;

// The frames after the call in which the scheduler runs what it was given.
template <class Schedule>
std::vector<int> FramesOf(int frames, Schedule schedule) {
  std::vector<int> fired;
  // Stays 0 while scheduling, so an action run inside the call itself would show up as frame 0.
  int frame = 0;
  const Engine::Subscription subscription = schedule([&] { fired.push_back(frame); });
  for (frame = 1; frame <= frames; ++frame) FrameLoop::Step();
  subscription.Dispose();
  return fired;
}
std::vector<int> FramesOfDelay(Engine::Scheduler& scheduler, Engine::Seconds due, int frames = 60) {
  return FramesOf(frames, [&](auto action) { return scheduler.Schedule(due, action); });
}

TEST(TimeScale, IsThatOfAllNodesAboveIt) {
  TimeScale actor(TimeScales::Ally());
  EXPECT_EQ(actor.Value(), 1.35f);
  // Quest is not above the actor, so stopping it changes nothing; Root is, and does.
  TimeScales::Quest()->SetRawValue(0);
  EXPECT_EQ(actor.Value(), 1.35f);
  TimeScales::Root()->SetRawValue(0);
  EXPECT_EQ(actor.Value(), 0);
  EXPECT_EQ(TimeScales::IgnoreRoot()->Value(), 1);
  actor.SetParent(nullptr);
  EXPECT_EQ(actor.Value(), 1);

  TimeScales::AllyGameSpeed()->SetRawValue(2);
  TimeScales::Reset();
  EXPECT_EQ(TimeScales::Quest()->Value(), 1);
  EXPECT_EQ(TimeScales::Ally()->Value(), 1.35f);
}

TEST(VirtualTime, StretchesWithItsNode) {
  // At 1.35 a frame brings 0.045 s, and 0.98 / 0.045 = 21.8 gives frame 22. At 1 it is 29.4, hence
  // frame 30.
  EXPECT_EQ(FramesOfDelay(Schedulers::GetActorScheduler(true), 0.98s), (std::vector{22}));
  EXPECT_EQ(FramesOfDelay(Schedulers::GetActorScheduler(false), 0.98s), (std::vector{30}));
  EXPECT_EQ(FramesOfDelay(Schedulers::Root(), 0s), (std::vector{1}));
  EXPECT_EQ(FramesOfDelay(Schedulers::Root(), -1s), (std::vector{1}));
  const auto every = [](Engine::Seconds period) {
    return [period](auto action) { return Schedulers::Root().SchedulePeriodic(period, action); };
  };
  // Each period starts at the frame that fired: 0.51 s takes 16 frames, then 16 more. Counted from
  // the beginning, the second would fall due in frame 31.
  EXPECT_EQ(FramesOf(50, every(0.51s)), (std::vector{16, 32, 48}));
  EXPECT_EQ(FramesOf(3, every(0s)), (std::vector{1, 2, 3}));

  // The engine's own scale counts once: it stops the timer, but a slower engine does not slow it twice.
  Clock::SetScale(0.5f);
  EXPECT_EQ(FramesOfDelay(Schedulers::Enemy(), 0.98s), (std::vector{30}));
  Clock::SetScale(0);
  EXPECT_EQ(FramesOfDelay(Schedulers::Enemy(), 0.98s), std::vector<int>());
}

TEST(VirtualTime, StandsStillWithItsNodeAndCanStillBeCancelled) {
  int fired = 0;
  const auto timer = Schedulers::Quest().Schedule(0.1s, [&] { ++fired; });
  // The amounts 1, 10 and 100 tell in the sum which action ran.
  const auto cancelled = Schedulers::Quest().Schedule(0.1s, [&] { fired += 100; });
  TimeScales::Quest()->SetRawValue(0);
  FrameLoop::Steps(10);
  // An action without a delay runs in the next frame even though its node stands still.
  Schedulers::Quest().Schedule([&] { fired += 10; });
  FrameLoop::Step();
  EXPECT_EQ(fired, 10);
  TimeScales::Quest()->SetRawValue(1);
  cancelled.Dispose();
  FrameLoop::Steps(10);
  EXPECT_EQ(fired, 11);
}

TEST(VirtualTime, TellsItsProgress) {
  std::vector<float> seen;
  Engine::Timer(
      0.1s, [&](float due, float elapsed) { seen.push_back(elapsed / due); }, &Schedulers::Ally())
      .Subscribe();
  FrameLoop::Steps(10);
  ASSERT_EQ(seen.size(), 3u);
  // The elapsed time is not cut off at the due time: three frames of 0.045 s make 0.135 of 0.1, so
  // the last ratio is 1.35.
  EXPECT_NEAR(seen[0], 0.45f, 1e-5f);
  EXPECT_NEAR(seen[2], 1.35f, 1e-5f);
}

}  // namespace
}  // namespace Radez::QV::TimeManagements
