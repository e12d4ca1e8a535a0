#include <gtest/gtest.h>

#include "game/battle/camera/BattleCameraController.h"

namespace Radez::QV::Battle {
namespace {

TEST(BattleCamera, TurnsNoFurtherThanItsLimitAlsoAcrossNorth) {
  const struct {
    float Wanted, Centre, Limit, Yaw;
  } cases[] = {{350, 0, 30, 350}, {300, 0, 30, 330}, {200, 90, 45, 135}, {350, 45, 45, 0}, {100, 350, 30, 20}, {200, 0, 180, 200}};
  for (const auto& [wanted, centre, limit, yaw] : cases)
    EXPECT_NEAR(Engine::DeltaAngle(BattleCameraController::LimitYaw(wanted, centre, limit), yaw), 0, 1e-3) << wanted << " about " << centre;
}

}  // namespace
}  // namespace Radez::QV::Battle
