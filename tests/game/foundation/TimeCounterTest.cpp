/*
 * Checks how spans and end times become text, and that the counter's ticks ignore the engine's
 * time scale. The texts come from a small language table written first, since the counter looks
 * its patterns up there.
 */
#include "game/foundation/time/TimeCounter.h"

#include <gtest/gtest.h>

#include "engine/data/Localization.h"
#include "engine/data/WallClock.h"
#include "game/foundation/time/Times.h"
#include "tests/support/ContentFolder.h"

namespace Radez::QV::TimeManagements {
namespace {

TEST(TimeCounter, NamesTheCoarsestUnitAndTheOneBelowIt) {
  Engine::ContentFolder content;
  content.Write("texts/en.yaml",
                "Words/Second: '{0}s'\nWords/DayHour: '{0}d {1}h'\nWords/HourMinute: '{0}:{1}h'\nWords/MinuteSecond: '{0}:{1}'\n"
                "Words/Remaining_Second: '{0}s left'\nWords/Remaining_HourMinute: '{0}:{1}h left'\n");
  Engine::Localization::Use("en");
  using enum TimeCounter::TextType;
  const auto text = [](auto span, TimeCounter::TextType type) { return TimeCounter::Instance().GetTimeText(span, type); };
  EXPECT_EQ(text(-5s, Time), "0s");
  EXPECT_EQ(text(59s, Remining), "59s left");
  EXPECT_EQ(text(61s, Time), "01:01");
  EXPECT_EQ(text(1h + 5s, Remining), "01:00h left");
  // 26 hours are 1 day and 2 hours; the 3 minutes are dropped, and only the lower unit is padded.
  EXPECT_EQ(text(26h + 3min, Time), "1d 02h");
  EXPECT_EQ(text(59s, TimeCounter::TextType(7)), "");
  Engine::WallClock::SetForTests(Engine::DateTime::Of(2024, 1, 1));
  // A date counts as the span from now until then, here 90 seconds.
  EXPECT_EQ(text(Times::UtcNow() + 90s, Time), "01:30");
}

TEST(TimeCounter, TicksEverySecondInRealTime) {
  int ticks = 0;
  TimeCounter::Instance().TimeCountAsObservable().Subscribe([&] { ++ticks; });
  Engine::Clock::SetScale(0);
  Engine::FrameLoop::Steps(62);
  // 62 frames are a little over two seconds at 30 a second: one tick at the start and one after
  // each full second.
  EXPECT_EQ(ticks, 3);
}

}  // namespace
}  // namespace Radez::QV::TimeManagements
