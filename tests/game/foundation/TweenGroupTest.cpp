/*
 * Checks tween groups, the tweens of list cells and the camera's shake by stepping frames and
 * reading the transforms. A group plays its sequence, with inserted tweens at their own time, and
 * then the tweens that wait for its completion. The window's tweens last 0.1 s, which is three
 * frames, so the sizes after a number of frames tell which of them have had their turn. Trace
 * notes what a follower hears, a dot for the value and a bar for the end.
 */
#include "game/foundation/tweening/TweenGroup.h"

#include <gtest/gtest.h>

#include "engine/data/content/BuiltIn.h"
#include "game/foundation/events/Battle.h"
#include "game/foundation/tweening/ShakeRotate.h"
#include "game/foundation/tweening/Tweening.h"
#include "tests/support/ContentFolder.h"
#include "tests/support/Trace.h"

namespace Radez::QV {
namespace {

using Engine::FrameLoop;

// Moves from 0 to 10 in three frames, and then the follower in three more.
class TweenGroups : public testing::Test {
protected:
  void SetUp() override {
    content.Write("templates/window.yaml", R"(
- name: window
  components:
    - TweenGroup:
        inwardTweens:
          - {tweenAnimation: card}
          - {tweenAnimation: late, type: Insert, insertTime: 0.1}
          - {tweenAnimation: follower, type: OnComplete}
          - {tweenAnimation: off}
  children:
    - {name: card, components: [{TweenAnimation: {kind: Scale, from: 0, to: 10, duration: 0.1, ease: Linear, playsByItself: false}}]}
    - {name: late, components: [{TweenAnimation: {kind: Scale, from: 0, to: 10, duration: 0.1, ease: Linear, playsByItself: false}}]}
    - {name: follower, components: [{TweenAnimation: {kind: Scale, from: 0, to: 10, duration: 0.1, ease: Linear, playsByItself: false}}]}
    - {name: off, components: [{TweenAnimation: {kind: Scale, from: 0, to: 10, duration: 0.1, playsByItself: false, isActive: false}}]}
)");
    group = Engine::Instantiate(Engine::BuiltIn::Load<TweenGroup>("window"));
  }
  // The sizes of the three, after some frames.
  std::string After(int frames) {
    FrameLoop::Steps(frames);
    std::string sizes;
    for (const Engine::Transform* child : group->Transform()->Children())
      if (child->Name() != "off") sizes += std::to_string(std::lround(child->LocalScale().x)) + " ";
    return sizes + ended.Take();
  }

  Engine::ContentFolder content;
  Ref<TweenGroup> group;
  Trace ended;
};

TEST_F(TweenGroups, PlayTheirSequenceAndThenWhatFollows) {
  const Observable<Unit> play = group->PlayInwardTweens();
  // Calling Play only prepares; nothing moves until somebody subscribes.
  EXPECT_EQ(After(2), "0 0 0 ");
  ended.Follow(play);
  // A second follower joins the same run instead of starting it again, and both hear the end.
  ended.Follow(play);
  EXPECT_EQ(After(3), "10 0 0 ");
  EXPECT_EQ(After(3), "10 10 0 ");
  EXPECT_TRUE(group->IsPlayingInwardTweens());
  EXPECT_EQ(After(4), "10 10 10 . . | |");
  EXPECT_FALSE(group->IsPlayingInwardTweens());

  ended.Follow(group->PlayInwardTweens());
  // A new run puts the sequence back to its start, but the follower keeps its 10 until its turn
  // comes.
  EXPECT_EQ(After(3), "10 0 10 ");
  EXPECT_EQ(After(7), "10 10 10 . |");

  ended.Follow(group->PlayInwardTweens(true));
  // Backwards the late tween goes first, so after three frames it is at 0 while the card is still
  // at 10. The follower takes no part, and the end comes sooner.
  EXPECT_EQ(After(3), "10 0 10 ");
  EXPECT_EQ(After(5), "0 0 10 . |");
}

TEST_F(TweenGroups, StopWhenTheOtherSequenceIsPlayed) {
  ended.Follow(group->PlayInwardTweens());
  EXPECT_EQ(After(3), "10 0 0 ");
  ended.Follow(group->PlayOutwardTweens());  // an empty one ends as well
  // These marks belong to the outward sequence. The follower of the stopped inward one hears
  // nothing yet.
  EXPECT_EQ(After(10), "10 0 0 . |");
  group->PlayInwardTweens().Subscribe();
  // Nobody new is traced here: the marks go to the first inward follower, which was still waiting
  // and hears the end of the next full run.
  EXPECT_EQ(After(10), "10 10 10 . |");
}

TEST_F(TweenGroups, CanBePutAnywhereAtOnce) {
  group->ForceCompleteInwardTweens();
  EXPECT_EQ(After(0), "10 10 10 ");
  group->ForceCompleteInwardTweens(true);
  // Putting the sequence back leaves the follower at its end.
  EXPECT_EQ(After(0), "0 0 10 ");
  group->ChangeInwardSequencePosition(0.1s);
  // Setting the position does not start playing: three frames later it is still at 0.1 s, with the
  // card done and the late tween at its start.
  EXPECT_EQ(After(3), "10 0 10 ");
  Engine::Destroy(group->Host());
  FrameLoop::Step();
}

TEST(CellTweens, JumpToTheirStartAndWaitForTheirTurn) {
  Tweening::CellViewTweenInfo cell;
  cell.scaleTweens.resize(2);  // one has no target
  cell.scaleTweens[0].target = Engine::NewObject("cell")->Transform();
  cell.scaleTweens[0].from = 2;
  cell.scaleTweens[0].to = 4;
  cell.scaleTweens[0].duration = 0.2s;
  cell.scaleTweens[0].delay = 0.1s;
  Subscriptions playing;
  // The given delay adds to the tween's own: 0.2 s or six frames at the start size, then six
  // frames of growing, so three of them reach 3. The tween without a target is skipped.
  cell.Play(0.1s, playing);
  const auto sizeAfter = [&](int frames) {
    FrameLoop::Steps(frames);
    return cell.scaleTweens[0].target->LocalScale().y;
  };
  EXPECT_EQ(sizeAfter(6), 2);
  EXPECT_NEAR(sizeAfter(3), 3, 1e-3);
  // Clearing stops the tween halfway, and the next Play must jump back to 2.
  playing.Clear();
  cell.Play(0.1s, playing);
  EXPECT_EQ(sizeAfter(6), 2);
  EXPECT_EQ(sizeAfter(6), 4);
}

TEST(ShakeRotate, ShakesOneTargetOnceAtATimeAndForgetsItWhenItIsGone) {
  const auto camera = Engine::NewObject("camera")->Transform();
  Tweening::ShakeRotate shake;
  const Subscription shaking = Events::Battle::ShakeCamera::Receive(shake, camera);
  // No duration or no magnitude means no shake at all.
  for (const auto& [duration, magnitude] : {std::pair{0.0f, 5.0f}, {1.0f, 0.0f}}) {
    Events::Battle::ShakeCamera::Get(duration, magnitude).PublishScene();
    FrameLoop::Steps(2);
    EXPECT_EQ(camera->LocalRotation(), quat(1, 0, 0, 0));
  }
  Events::Battle::ShakeCamera::Get(1, 5).PublishScene();
  FrameLoop::Steps(2);
  EXPECT_NE(camera->LocalRotation(), quat(1, 0, 0, 0));
  camera->SetLocalPosition({1, 2, 3});
  // A new shake ends the running one and puts rotation and local position back to zero, also a
  // position that somebody else has set.
  const Engine::Tween second = shake.Shake(camera);
  EXPECT_EQ(camera->LocalRotation(), quat(1, 0, 0, 0));
  EXPECT_EQ(camera->LocalPosition(), vec3(0));
  second.Complete();
  // The target goes while the shake still knows of it; the next frame must cope with that.
  Engine::Destroy(camera->Host());
  FrameLoop::Step();
}

}  // namespace
}  // namespace Radez::QV
