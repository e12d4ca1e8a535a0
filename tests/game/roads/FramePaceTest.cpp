/*
 * Checks that a planned frame is shorter than half the driver's own while a scene is awaited, and
 * no longer so once the scene is there or the wait has grown long.
 */
#include "launcher/FramePace.h"

#include "driver/Road.h"

namespace Radez::QV::Roads {
namespace {

TEST(FramePace, HurriesWhileAPlayerWaitsForASceneButNotForLong) {
  Driver driver(HOUSE_ROOT);
  Launcher::FramePace pace;
  // Asking is itself a planned frame, so a call is not without effect on the pace.
  const auto hurries = [&pace] { return pace.PlanFrame(Driver::FrameLength) < Driver::FrameLength / 2; };
  Go(driver, "follow common/home\nseconds 1");
  EXPECT_FALSE(hurries());

  for (const std::string_view place : {"HeroScene", "HomeScene"}) {  // each wait begins anew
    SCOPED_TRACE(place);
    Go(driver, "scene " + std::string(place));
    driver.Frames();
    EXPECT_TRUE(hurries());
    pace.PlanFrame(4s);  // the scene still has not come
    EXPECT_FALSE(hurries());
    driver.WaitFor(place);
    driver.Pass(1s);
    EXPECT_FALSE(hurries());
  }
}

}  // namespace
}  // namespace Radez::QV::Roads
