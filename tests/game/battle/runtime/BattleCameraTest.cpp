/*
 * Checks where the battle camera stands, how wide it sees and what hides the hero from it. One
 * test calls the static yaw limit directly. The others start the game through a Driver, hand it to
 * a Dojo that supplies a hero and dummies, put these in place, send a scene message or change the
 * window, and let game time pass. What they read comes from the camera's rig, a projected point or
 * the boss's material, so each reading has to follow a Pass or a wait.
 */
#include <gtest/gtest.h>

#include "driver/Dojo.h"
#include "engine/render/PropertyBlock.h"
#include "engine/ui/Screen.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/camera/BattleCameraController.h"
#include "game/battle/models/CharacterModel.h"
#include "game/battle/runtime/BattleSynchronizer.h"
#include "game/battle/screens/FinishPhaseA.h"
#include "game/battle/status/ActorStatusController.h"
#include "game/world/maps/MapMessages.h"
#include "game/world/maps/MapStatus.h"

namespace Radez::QV::Battle {
namespace {

TEST(BattleCamera, TurnsNoFurtherThanItsLimitAlsoAcrossNorth) {
  // The limit works on the shorter turn from the centre. 300 lies 60 below 0, so a limit of 30
  // stops it at 330; 350 lies 55 below 45 and stops at 0; 100 lies 110 above 350 and stops at 20.
  // A limit of 180 lets every yaw through.
  const struct {
    float Wanted, Centre, Limit, Yaw;
  } cases[] = {{350, 0, 30, 350}, {300, 0, 30, 330}, {200, 90, 45, 135}, {350, 45, 45, 0}, {100, 350, 30, 20}, {200, 0, 180, 200}};
  // Compared as a turn and not as a number, so that 0 and 360 count as the same yaw.
  for (const auto& [wanted, centre, limit, yaw] : cases)
    EXPECT_NEAR(Engine::DeltaAngle(BattleCameraController::LimitYaw(wanted, centre, limit), yaw), 0, 1e-3) << wanted << " about " << centre;
}

// It would rather stand behind the hero, but from there the map is full of holes.
TEST(BattleCamera, ShowsTheLastBlowFromWhereTheMapIsWhole) {
  Roads::Driver driver(HOUSE_ROOT);
  Roads::Dojo dojo(driver, {10});
  const Ref<Actor> beaten = dojo.Dummy(1.5f);
  Roads::Dojo::Hero()->Transform()->SetPosition(beaten->Transform()->Position() + vec3(0.5f, 0, 2));
  // The battle is won before the effect is played on the beaten one, the order in which the last
  // blow follows a victory.
  BattleSynchronizer::Instance()->SyncFinishMap(Maps::MapResult::Win, false, "");
  BattleFinishPhaseAController::PlayBattleFinishEffect(beaten);
  driver.Pass(2s);
  const auto camera = Engine::FindObjects<BattleCameraController>().front();
  // DeltaAngle turns a yaw such as 348 into -12, and abs takes a turn to either side.
  EXPECT_NEAR(std::abs(Engine::DeltaAngle(0, camera->Cameraman()->Adjusters()->PivotYaw())), 12, 0.1f);
}

TEST(BattleCamera, SeesAsMuchToTheSidesWhenTheWindowIsPulledNarrower) {
  Roads::Driver driver(HOUSE_ROOT);
  Roads::Dojo dojo(driver, {10});
  const Ref<Engine::Camera>& camera = Engine::FindObject<BattleCameraController>()->Cameraman()->ControlledCamera();
  // Follows a point 3 to the right of the eye and 10 ahead of it. The eye is read anew on each
  // call, so a camera that has moved meanwhile does not spoil the comparison, only a changed width
  // of view does.
  const auto placeBeside = [&] {
    const Ref<Engine::Transform> eye = camera->Transform();
    return camera->WorldToViewportPoint(eye->Position() + eye->Rotation() * vec3(3, 0, 10)).x;
  };
  const float place = placeBeside();
  Engine::Screen::Set(450, 1280);
  driver.Pass(0.1s);
  EXPECT_NEAR(placeBeside(), place, 1e-3);
}

TEST(BattleCamera, ShowsABossFromWingToWingInAnyWindowAndAfterAnySkill) {
  Roads::Driver driver(HOUSE_ROOT);
  Roads::Dojo dojo(driver, {10});
  const Ref<Actor> boss = dojo.Dummy(8);
  const auto& rig = *Engine::FindObject<BattleCameraController>()->Cameraman()->Adjusters();
  // Six seconds let the rig come to rest before its usual distance is read. The later check that
  // it moved by more than 0.5 matters: a camera that ignored the boss would give equal distances
  // in all windows and pass for nothing.
  const auto distanceIn = [&](int width, bool isCasting = false) {
    Engine::Screen::Set(width, 1280);
    driver.Pass(6s);
    const float usual = rig.Distance();
    if (isCasting) Roads::Dojo::Cast(1);
    driver.Pass(0.4s);
    Events::Battle::BossComes::Get(boss, vec3(4, 5, 4)).PublishScene();
    driver.Pass(1.2s);
    EXPECT_GT(std::abs(rig.Distance() - usual), 0.5f) << "nobody looks at him";
    return rig.Distance();
  };
  const float distance = distanceIn(720);
  EXPECT_NEAR(distanceIn(450), distance, 0.01f);
  EXPECT_NEAR(distanceIn(450, true), distance, 0.01f);
}

// His back would hide the fight. But he makes his entrance whole, and when he falls there, he bursts in full.
TEST(BattleCamera, ShowsTheHeroThroughABossWhoStandsBeforeHim) {
  Roads::Driver driver(HOUSE_ROOT);
  Roads::Dojo dojo(driver, {10}, "110110313");
  const Ref<Actor> boss = dojo.Dummy(5);
  const auto visibility = [&] {
    return boss->CharacterModels().front()->MaterialPropertyBlock()->GetFloat(Engine::ShaderProperty::Visibility, 1);
  };
  const Ref<Engine::Camera>& camera = Engine::FindObject<BattleCameraController>()->Cameraman()->ControlledCamera();
  const vec3 way = boss->Transform()->Position() - camera->Transform()->Position();
  // Two units beyond the boss on the line from the camera, with the height left out so that the
  // hero stays level with him. The boss then stands between the two.
  Roads::Dojo::Hero()->Transform()->SetPosition(boss->Transform()->Position() + 2.0f * Engine::Normalized(vec3(way.x, 0, way.z)));
  driver.Pass(1s);
  EXPECT_EQ(visibility(), 1);
  // His entrance pauses the map, and until it ends he is drawn whole although the hero is already
  // behind him.
  driver.WaitUntil("the fight", [] { return !Maps::MapStatus::IsPaused(); });
  driver.Pass(0.3s);
  EXPECT_LT(visibility(), 0.8f);

  // The hero has not been moved, so only the boss's fall can bring his visibility back to 1.
  boss->StatusController()->Damage(1, 0);
  boss->ForceTransition(Actor::TransitionEventType::Down);
  driver.Pass(0.3s);
  EXPECT_EQ(visibility(), 1);
}

}  // namespace
}  // namespace Radez::QV::Battle
