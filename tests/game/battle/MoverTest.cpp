/*
 * Drives a character's locomotion frame by frame against walls, ramps, steps and triggers and
 * checks where the body ends up. The fixture stands one body on a floor and lets it settle, then
 * each test adds its obstacles and walks or throws the body. Walls lie on the cliff layer and
 * ramps and steps on the ground layer, because the mover checks for obstacles and ground with
 * separate masks. A move lasts one frame, so walking means asking for it again before every step.
 */
#include <gtest/gtest.h>

#include "engine/core/FrameLoop.h"
#include "engine/physics/Body.h"
#include "game/battle/motion/CharacterLocomotion.h"
#include "game/foundation/objects/Layers.h"
#include "tests/engine/physics/Bodies.h"

namespace Radez::QV::Battle {
namespace {

// A hero's body on a wide floor whose top is at 0.
class Mover : public testing::Test {
protected:
  Mover() {
    Engine::StandBox("Floor", {0, -0.5f, 0}, {60, 1, 60}, Layers::MapGround);
    const Ref<SceneObject> object = Engine::NewObject("Body");
    object->AddComponent<Engine::Body>();
    object->AddComponent<Engine::BoxCollider>();
    mover = object->AddComponent<CharacterLocomotion>();
    object->AddComponent<CharacterLocomotionPhysics>()->SetGravityScale(5);
    // The capsule's centre is at half its height of 1.4, which puts its lower end at the body's
    // origin. A height of 0 in the tests therefore means standing on the floor.
    mover->BoundingCapsule() = BoundingCapsule(1.4f, radius, {0, 0.7f, 0});
    mover->SetGroundCheckLayer(Layers::Mask(Layers::MapGround));
    mover->SetObstacleCheckLayer(Layers::Mask(Layers::MapCliff));
    mover->SetHitDistance(gap);
    mover->SetReboundForce(0.001f);
    mover->ClampGroundCheckDistance();
    Engine::FrameLoop::Steps(2);
  }

  vec3 Position() const { return mover->Transform()->Position(); }

  // The step is a distance per frame and not a speed: 0.2 for 20 frames asks for 4 metres.
  void Walk(vec3 step, int frames) {
    for (int frame = 0; frame < frames; ++frame) {
      mover->Move(step);
      Engine::FrameLoop::Step();
    }
  }

  // From z = 2 on the ground rises by that angle for 4 metres of depth.
  static Ref<Engine::Collider> Ramp(float degrees) {
    // Rise over the 4 metres of depth: 40 degrees gives a top of about 3.36.
    const float top = 4 * std::tan(glm::radians(degrees));
    return Engine::StandMesh("Ramp", {{-9, 0, 2}, {9, 0, 2}, {9, top, 6}, {-9, top, 6}}, {0, 2, 1, 0, 3, 2}, Layers::MapGround);
  }

  static constexpr float radius = 0.35f, gap = 0.02f;
  Ref<CharacterLocomotion> mover;
};

TEST_F(Mover, StopsBeforeAWallAndSlidesAlongIt) {
  const auto wall = Engine::StandBox("Wall", {0, 1, 2.5f}, {40, 2, 1}, Layers::MapCliff);
  int touches = 0;
  mover->ObstacleHit().Subscribe([&] { ++touches; }).AddTo(mover);

  Walk({0, 0, 0.2f}, 20);
  // The wall's face is at z = 2, so the centre stops at 2 - 0.35 - 0.02 = 1.63.
  EXPECT_NEAR(Position().z, 2 - radius - gap, 0.01f);
  EXPECT_EQ(mover->Obstacle(), wall->Transform());
  EXPECT_GT(touches, 0);

  Walk({0.1f, 0, 0.2f}, 20);
  EXPECT_NEAR(Position().x, 2, 0.05f);
  EXPECT_LT(Position().z, 2 - radius);

  // The same slanting walk now gains nothing sideways, where it slid 2 metres before.
  mover->SetStopOnHit(true);
  Walk({0.1f, 0, 0.2f}, 20);
  EXPECT_NEAR(Position().x, 2, 0.1f);
}

TEST_F(Mover, IsNotSqueezedThroughACornerNorThrownThroughAThinWall) {
  // The two walls lean towards each other and meet near z = 5.6, so the body wedges before the
  // tip. The steps of 5 that follow are far longer than the walls are thick and would jump them if
  // only the end point were tested.
  for (const float side : {-1.0f, 1.0f})
    Engine::StandBox("Side", {side * 1.5f, 1, 3}, {0.1f, 2, 8}, Layers::MapCliff)->Transform()->SetEuler({0, side * -30, 0});
  Walk({0.02f, 0, 0.3f}, 40);
  const vec3 wedged = Position();
  Walk({0, 0, 5}, 10);
  EXPECT_LT(wedged.z, 5.3f);
  EXPECT_LT(glm::distance(Position(), wedged), 0.15f);
}

TEST_F(Mover, BacksOffFromWhatStandsInItButNotIntoTheWallBehind) {
  Engine::StandBox("Wall", {0, 1, -radius - 0.15f}, {40, 2, 0.1f}, Layers::MapCliff);
  Engine::StandBox("Other", {0, 1, radius + 0.3f}, {1, 2, 1}, Layers::MapCliff);
  Walk({0, 0, 0.1f}, 5);
  EXPECT_NEAR(Position().z, gap - 0.1f, 0.01f);
}

TEST_F(Mover, ClimbsGentleSlopesAndDoesNotCreepUpSteepOnes) {
  for (const auto& [degrees, isClimbed] : {std::pair(15.0f, true), {40.0f, true}, {50.0f, false}, {75.0f, false}}) {
    SCOPED_TRACE(degrees);
    const auto ramp = Ramp(degrees);
    mover->Transform()->SetPosition(vec3(0));
    bool leftGround = false;
    for (int frame = 0; frame < 200 && Position().z < 5; ++frame) {
      Walk({0.01f, 0, 0.15f}, 1);
      // Gathered after every single frame, since a hop may be over before the walk ends.
      leftGround = leftGround || !mover->IsGrounded().Value();
    }
    if (isClimbed) {
      EXPECT_NEAR(Position().y, (Position().z - 2) * std::tan(glm::radians(degrees)), 0.2f);
      EXPECT_GE(Position().z, 5);
      // And down again without a hop.
      for (int frame = 0; frame < 40; ++frame) {
        Walk({0, 0, -0.15f}, 1);
        leftGround = leftGround || !mover->IsGrounded().Value();
      }
    }
    // Holds for both kinds of ramp: the climber has walked the 6 metres back down, and the other
    // never got up.
    EXPECT_NEAR(Position().y, 0, 0.05f);
    EXPECT_LT(Position().z, 2.1f);
    EXPECT_FALSE(leftGround);
    // Switched off so that the next, different ramp stands alone. The steps in the next test need
    // the same.
    ramp->SetEnabled(false);
  }
}

TEST_F(Mover, TakesLowStepsAndStandsBeforeHighOnes) {
  for (const auto& [height, isTaken] : {std::pair(0.1f, true), {0.28f, true}, {0.4f, false}, {1.0f, false}}) {
    SCOPED_TRACE(height);
    const auto step = Engine::StandBox("Step", {0, height / 2, 7}, {10, height, 10}, Layers::MapGround);
    mover->Transform()->SetPosition(vec3(0));
    // This asks for 4.5 metres towards a step whose face is at z = 2. Passing 3 thus means that
    // the body got on top, while a refused one stays before the face.
    Walk({0, 0, 0.15f}, 30);
    EXPECT_NEAR(Position().y, isTaken ? height : 0, 0.02f);
    EXPECT_EQ(Position().z > 3, isTaken);
    step->SetEnabled(false);
  }
}

TEST_F(Mover, AThrowLeavesTheGroundAtOnceAndEndsWithOneLanding) {
  int landings = 0;
  mover->GetGroundChecker().Subscribe([&] { ++landings; }).AddTo(mover);
  mover->AddForce({0, 20, 4});
  Engine::FrameLoop::Step();
  EXPECT_FALSE(mover->IsGrounded().Value());
  EXPECT_TRUE(mover->Bottom());

  Engine::FrameLoop::Steps(60);
  EXPECT_EQ(landings, 1);
  EXPECT_FALSE(mover->UseForce());
  EXPECT_FALSE(mover->IsMoved());
  EXPECT_NEAR(Position().y, 0, 0.01f);
  // The throw acts as a starting velocity under five times gravity: 2 * 20 / 49.05 is about 0.82
  // seconds in the air, and 4 times that is about 3.26 metres.
  EXPECT_NEAR(Position().z, 4 * 2 * 20 / (5 * 9.81f), 0.3f);
}

TEST_F(Mover, ALeapOverATriggerStillTouchesItAndNonsenseMovesNothing) {
  const auto trigger = Engine::StandBox("Trigger", {0, 0.5f, 3}, {4, 1, 0.1f}, Layers::Gimmick);
  trigger->SetTrigger(true);
  int entries = 0;
  trigger->WhenTriggerEnter().Subscribe([&] { ++entries; }).AddTo(trigger);
  mover->SetTriggerCheck(Layers::Mask(Layers::Gimmick), 0.2f, 2);

  // The whole move is dropped, not only its bad part: were its z of 1 kept, the body would end at
  // 7 instead of 6.
  mover->Move({std::nanf(""), 0, 1});
  // One step of 6 carries the body from before the thin trigger at z = 3 to beyond it, so it never
  // rests inside. The entry must still be reported, and just once.
  Walk({0, 0, 6}, 1);
  Engine::FrameLoop::Steps(2);
  EXPECT_EQ(entries, 1);
  EXPECT_NEAR(Position().z, 6, 1e-3f);
}

}  // namespace
}  // namespace Radez::QV::Battle
