/*
 * Checks the scale AspectFitter gives its object, with 720 by 1280 unscaled.
 */
#include "game/app/scenes/AspectFitter.h"

#include <gtest/gtest.h>

#include "engine/ui/Screen.h"

namespace Radez::QV::Utilities::Screens {
namespace {

TEST(AspectFitter, StretchesAcrossWhatTheScreenHasMore) {
  const auto fitter = Engine::NewObject("map")->AddComponent<AspectFitter>();
  // For 1080 by 2340, x is (1080/2340) / (720/1280) = 0.8205; for 1280 by 720, y is 0.5625 /
  // 1.7778 = 0.3164.
  for (const auto& [width, height, x, y] : {std::tuple{720, 1280, 1.0f, 1.0f}, {1080, 2340, 0.8205f, 1.0f}, {1280, 720, 1.0f, 0.3164f}}) {
    Engine::Screen::Set(width, height);
    fitter->Apply();
    EXPECT_NEAR(fitter->Transform()->LocalScale().x, x, 1e-4);
    EXPECT_NEAR(fitter->Transform()->LocalScale().y, y, 1e-4);
  }
}

}  // namespace
}  // namespace Radez::QV::Utilities::Screens
