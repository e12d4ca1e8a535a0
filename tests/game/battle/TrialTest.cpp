/*
 * Loads the Arena scene for each test and plays it by hand: finger events go into Input, FrameLoop
 * steps carry the game on, and the checks read positions and states back. Press, move and release
 * have steps between them, so they do not fall together in one frame. Open can run again within a
 * test and then looks the hero up anew.
 */
#include "game/battle/trial/TrialActors.h"

#include <gtest/gtest.h>

#include "engine/core/NameId.h"
#include "engine/core/Scenes.h"
#include "engine/core/Single.h"
#include "engine/core/Transform.h"
#include "engine/data/Content.h"
#include "engine/input/Input.h"
#include "engine/maths/Vectors.h"

namespace Radez::QV::Battle::Trial {
namespace {

// The whole engine at once: figures that walk, strike and find their way, without a window.
class TrialTest : public testing::Test {
protected:
  TrialTest() { Open(); }
  void Open() {
    Content::Open({Path(HOUSE_ROOT) / "content"});
    const Operation<Scene> loading = Scenes::Load("Arena");
    // The load gets three frames to finish before its result is asked for, and the hero is looked
    // for only after that.
    FrameLoop::Steps(3);
    loading.Result();
    hero = FindObject<TrialHero>();
  }
  static void Finger(WindowEvent::Kind kind, vec2 place) { Input::Put({.kind = kind, .position = place, .time = Clock::RealTime()}); }
  // With the steps after press and release the drag lasts frames + 2 steps. A drag along positive
  // y leads the hero towards positive z.
  void Walk(vec2 way, int frames) {
    Finger(WindowEvent::Kind::FingerDown, {360, 400});
    FrameLoop::Step();
    Finger(WindowEvent::Kind::FingerMoved, vec2(360, 400) + way);
    FrameLoop::Steps(frames);
    Finger(WindowEvent::Kind::FingerUp, vec2(360, 400) + way);
    FrameLoop::Step();
  }
  static void Tap() {
    Finger(WindowEvent::Kind::FingerDown, {360, 400});
    FrameLoop::Step();
    Finger(WindowEvent::Kind::FingerUp, {360, 400});
    FrameLoop::Step();
  }
  vec3 Place() const { return hero->Transform()->Position(); }
  Ref<TrialHero> hero;
};

TEST_F(TrialTest, TheHeroWalksToTheWallAndAlongItAndUpTheRamp) {
  Walk({-200, 0}, 20);
  EXPECT_LT(Place().x, -1.5f);
  Walk({-200, 0}, 150);
  // The wall stops him at -12 + 0.3 + 0.35 = -11.35, give or take 0.05.
  EXPECT_NEAR(Place().x, -12 + 0.3f + 0.35f, 0.05f);
  const float before = Place().z;
  Walk({-200, 200}, 20);
  EXPECT_GT(Place().z, before + 0.5f) << "slides along the wall";
  EXPECT_NEAR(Place().y, 0, 0.01f);
  hero->Transform()->SetPosition({7.5f, 0, -3.5f});
  Walk({0, 200}, 30);
  EXPECT_GT(Place().y, 0.3f);
  hero->Transform()->SetPosition({-7, 0, -4});
  FrameLoop::Steps(6);
  EXPECT_GT(Place().y, 0.5f) << "thrown up by the spring";
}

TEST_F(TrialTest, ABlowSendsBoxesFlyingAndFoesToTheGround) {
  const std::vector<Ref<TrialBox>> boxes = FindObjects<TrialBox>();
  Walk({0, 200}, 8);
  Tap();
  bool hasFlown = false;
  // The flight ends before the later check, so it is looked for after every one of these steps.
  for (int i = 0; i < 12; ++i) {
    FrameLoop::Step();
    hasFlown = hasFlown || boxes[1]->IsFlying();
  }
  EXPECT_TRUE(hasFlown);
  FrameLoop::Steps(150);
  EXPECT_FALSE(boxes[1]->IsFlying());
  EXPECT_GT(boxes[1]->Transform()->Position().y, 0.1f);

  const Ref<TrialFoe> foe = FindObject<TrialFoe>();
  foe->Transform()->SetPosition(Place() + hero->Transform()->Forward());
  Tap();
  FrameLoop::Steps(10);
  // The animator may still be blending after ten steps, so a running transition counts too.
  EXPECT_TRUE(foe->GetComponent<Animator>()->State().Is(NameId("Down")) || foe->GetComponent<Animator>()->IsInTransition());
}

TEST_F(TrialTest, FoesFindTheirWayRoundTheWallAlikeEachTime) {
  const auto run = [] {
    FrameLoop::Steps(300);
    std::vector<vec3> places;
    for (const Ref<TrialFoe>& foe : FindObjects<TrialFoe>()) places.push_back(foe->Transform()->Position());
    return places;
  };
  const std::vector<vec3> first = run();
  for (const vec3& place : first) EXPECT_LT(glm::distance(place, Place()), 2.2f);
  ResetSingles();
  Open();
  // Compared without tolerance: from reset singles the second run must repeat the first exactly.
  EXPECT_EQ(run(), first);
}

}  // namespace
}  // namespace Radez::QV::Battle::Trial
