#include <gtest/gtest.h>

#include "driver/Dojo.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/camera/BattleCameraController.h"
#include "game/battle/runtime/BattleSynchronizer.h"
#include "game/battle/screens/FinishPhaseA.h"
#include "game/world/maps/MapMessages.h"

namespace Radez::QV::Battle {
namespace {

TEST(BattleCamera, TurnsNoFurtherThanItsLimitAlsoAcrossNorth) {
  const struct {
    float Wanted, Centre, Limit, Yaw;
  } cases[] = {{350, 0, 30, 350}, {300, 0, 30, 330}, {200, 90, 45, 135}, {350, 45, 45, 0}, {100, 350, 30, 20}, {200, 0, 180, 200}};
  for (const auto& [wanted, centre, limit, yaw] : cases)
    EXPECT_NEAR(Engine::DeltaAngle(BattleCameraController::LimitYaw(wanted, centre, limit), yaw), 0, 1e-3) << wanted << " about " << centre;
}

// It would rather stand behind the hero, but from there the map is full of holes.
TEST(BattleCamera, ShowsTheLastBlowFromWhereTheMapIsWhole) {
  Roads::Driver driver(HOUSE_ROOT);
  Roads::Dojo dojo(driver, {10});
  const Ref<Actor> beaten = dojo.Dummy(1.5f);
  Roads::Dojo::Hero()->Transform()->SetPosition(beaten->Transform()->Position() + vec3(0.5f, 0, 2));
  BattleSynchronizer::Instance()->SyncFinishMap(Maps::MapResult::Win, false, "");
  BattleFinishPhaseAController::PlayBattleFinishEffect(beaten);
  driver.Pass(2s);
  const auto camera = Engine::FindObjects<BattleCameraController>().front();
  EXPECT_NEAR(std::abs(Engine::DeltaAngle(0, camera->Cameraman()->Adjusters()->PivotYaw())), 12, 0.1f);
}

}  // namespace
}  // namespace Radez::QV::Battle
