/*
 * Runs pooled particle effects and the tap effect frame by frame and compares the state they
 * reach. The fixture builds one inactive template, rents copies of it from a pool and lets
 * FrameLoop move time on. Trace writes down what an observable sends, a dot for a value and a bar
 * for its end. The tap test needs a whole stage instead, because input events, presses and a
 * camera act together there.
 */
#include <gtest/gtest.h>

#include "engine/core/Scenes.h"
#include "game/foundation/events/InputSystems.h"
#include "game/foundation/objects/PoolableEffect.h"
#include "game/foundation/rendering/TapEffectController.h"
#include "tests/support/Stage.h"
#include "tests/support/Trace.h"

namespace Radez::QV {
namespace {

using Engine::FrameLoop;
using Engine::ParticleSystem;
using ObjectPooling::PoolableEffect;
using TimeManagements::TimeScale;

class FlyingEffects : public testing::Test {
protected:
  void SetUp() override {
    fire->AddComponent<ParticleSystem>();
    fire->AddComponent<Engine::Animator>();
    fire->SetActive(false);
  }
  static float SpeedOf(const Ref<PoolableEffect>& effect) { return effect->GetComponent<ParticleSystem>()->SimulationSpeed(); }
  Ref<SceneObject> fire = Engine::NewObject("fire");
  ObjectPooling::ObjectPools<PoolableEffect> pools;
};

TEST_F(FlyingEffects, MoveAtTheSpeedOfTheirOwnerUntilTheyAreReturned) {
  const auto time = std::make_shared<TimeScale>();
  const Ref<PoolableEffect> effect = pools.Rent(fire);
  // The scale is already 0.5 when the effect begins to observe it, and both speeds must follow at
  // once, before a frame has passed.
  time->SetRawValue(0.5f);
  effect->ObserveTimeScale(time);
  EXPECT_EQ(SpeedOf(effect), 0.5f);
  EXPECT_EQ(effect->GetComponent<Engine::Animator>()->Speed(), 0.5f);
  time->SetRawValue(0);
  FrameLoop::Step();
  EXPECT_EQ(SpeedOf(effect), 0);
  effect->ReturnToPool();
  // The owner speeds up again after the return. The speed must stay at the 0 it had, or a resting
  // effect would still obey its former owner.
  time->SetRawValue(1);
  FrameLoop::Step();
  EXPECT_EQ(SpeedOf(effect), 0);
}

TEST_F(FlyingEffects, ReturnAfterTheirTimeButNotFromTheirNextUse) {
  Trace returned;
  Ref<PoolableEffect> effect = pools.Rent(fire);
  returned.Follow(effect->ReturnByTimer(0.2s));
  // The timer is cut short here. These 3 frames and the 5 below make 8, which is enough for 0.2 s
  // as the end of the test shows, so a timer left running would take the effect from its second
  // user.
  FrameLoop::Steps(3);
  effect->ReturnToPool();
  EXPECT_EQ(pools.Rent(fire), effect);
  FrameLoop::Steps(5);
  EXPECT_EQ(returned.Take(), ". |");
  EXPECT_FALSE(effect->IsPooledInstance());
  effect->ReturnByTimer(0.2s);
  FrameLoop::Steps(8);
  EXPECT_TRUE(effect->IsPooledInstance());
}

TEST_F(FlyingEffects, TellOnceWhenNothingFliesAnyMore) {
  Trace ended;
  const Ref<PoolableEffect> effect = pools.Rent(fire);
  // A looping effect would not come to an end, so there would be nothing to tell.
  effect->SetParticleLoop(false);
  ended.Follow(effect->CompleteParticleAsObservable());
  FrameLoop::Steps(15);
  EXPECT_EQ(ended.Take(), "");
  FrameLoop::Steps(90);
  EXPECT_EQ(ended.Take(), ". |");
}

TEST(TapEffect, FollowsTheFingerInRealTimeUnlessABattleReadsIt) {
  Engine::Stage stage;
  stage.Spawn<TapEffectController>();
  const auto trail = stage.Find("tapTrailEffectRoot")->Transform();
  const auto burst = stage.Find("tapEffect")->GetComponent<ParticleSystem>();
  stage.Find("targetCamera")->GetComponent<Engine::Camera>()->SetOrthographic(true);
  // Game time stands still from here on, so whatever moves below runs on real time.
  Engine::Clock::SetScale(0);
  stage.Frames(2);

  const vec3 resting = trail->LocalPosition();
  // From BeginInput until EndInput the battle owns the finger, and a press must leave the trail
  // where it rests.
  Events::InputSystems::BeginInput::Get(nullptr, nullptr).PublishGlobal();
  stage.Press(vec2(100, 100));
  stage.Release();
  EXPECT_EQ(trail->LocalPosition(), resting);
  Events::InputSystems::EndInput::Get(nullptr, nullptr).PublishGlobal();
  stage.Press(vec2(100, 100));
  const vec3 pressed = trail->LocalPosition();
  EXPECT_NE(pressed, resting);
  stage.Move(vec2(300, 100));
  EXPECT_GT(trail->LocalPosition().x, pressed.x);
  stage.Release();
  stage.Frames(10);
  EXPECT_GT(burst->ParticleCount(), 0);
  stage.Frames(20);
  // The count after 30 frames must be the same 60 frames later.
  const int standing = burst->ParticleCount();
  stage.Frames(60);
  EXPECT_EQ(burst->ParticleCount(), standing);

  // Aborted has to free the finger just as EndInput does. The same press then leads to the same
  // place as before.
  Events::InputSystems::BeginInput::Get(nullptr, nullptr).PublishGlobal();
  Events::InputSystems::Aborted::Get(nullptr, nullptr).PublishGlobal();
  stage.Press(vec2(100, 100));
  EXPECT_EQ(trail->LocalPosition(), pressed) << "the battle has let go of the finger";
}

}  // namespace
}  // namespace Radez::QV
