/*
 * Checks helpers for child objects, transforms and buttons. The first tests build small
 * hierarchies and compare names, places and layers. The button tests need a stage, since they
 * press and release at screen positions and let frames pass. They cover a press that is held and
 * buttons that share one permission while a request runs.
 */
#include "game/foundation/objects/ObjectExtensions.h"

#include <gtest/gtest.h>

#include "engine/ui/Graphic.h"
#include "game/foundation/objects/ButtonExtensions.h"
#include "tests/support/Stage.h"

namespace Radez::QV::ExtensionMethods {
namespace {

// Lists the children in order as name and whole x position, such as "a1 b2 ", so a single
// comparison shows both order and place.
std::string ChildrenOf(const TransformRef& parent) {
  std::string names;
  for (const Engine::Transform* child : parent->Children()) names += child->Name() + std::to_string(int(child->LocalPosition().x)) + " ";
  return names;
}

TEST(ChildCount, GrowsAndShrinksAtTheEnd) {
  const TransformRef parent = Engine::NewObject("parent")->Transform();
  SetChildCount(parent, 0);
  EXPECT_EQ(ChildrenOf(parent), "");
  for (const char* name : {"a", "b", "c"}) AddOffset(NewChild(parent, name), {parent->ChildCount(), 0, 0});
  // Missing children are copies of the last one, place included, hence c3 three times.
  SetChildCount(parent, 5);
  EXPECT_EQ(ChildrenOf(parent), "a1 b2 c3 c3 c3 ");
  SetChildCount(parent, 1);
  EXPECT_EQ(ChildrenOf(parent), "a1 ");
  const auto original = Engine::NewObject("x");
  AddOffset(original->Transform(), {7, 0, 0});
  // With an original given, the new child is a copy of that and not of the last child.
  SetChildCount(parent, 2, original);
  EXPECT_EQ(ChildrenOf(parent), "a1 x7 ");
  SetChildCount(parent, 0);
  // With no child left to copy, the count must still be reached.
  SetChildCount(parent, 2);
  EXPECT_EQ(parent->ChildCount(), 2);
}

TEST(Places, FollowOneAnother) {
  const TransformRef a = Engine::NewObject("A")->Transform(), b = NewChild(a, "B"), c = NewChild(b, "C");
  EXPECT_EQ(GetPath(c), "A/B/C");
  a->SetPosition({0, 0, 5});
  a->SetEuler({0, 90, 0});
  // Turned by 90 degrees, a looks along x, so a larger x is in front. Its own position is not.
  EXPECT_TRUE(IsForward(a, {1, 0, 5}));
  EXPECT_FALSE(IsForward(a, {-1, 0, 5}));
  EXPECT_FALSE(IsForward(a, a->Position()));
  // The turn is about its own axis. Around the world's x axis the forward direction (1, 0, 0)
  // would not move at all.
  AddRotation(a, {-90, 0, 0});  // up, though it looks aside
  EXPECT_TRUE(Engine::Same(a->Forward(), {0, 1, 0}));
  const TransformRef other = SyncTransform(Engine::NewObject("other")->Transform(), c);
  EXPECT_TRUE(Engine::Same(other->Position(), {0, 0, 5}));
  SetLayerRecursively(a->Host(), 4);
  EXPECT_EQ(c->Host()->Layer(), 4);
  EXPECT_EQ(GetComponentInImmediateChildren<Engine::Transform>(a), b);
}

TEST(Buttons, GiveOneLongTapForAPressThatIsHeld) {
  Engine::Stage stage;
  const auto button = stage.Place("button", {0, 0}, {100, 100})->AddComponent<Engine::Button>();
  button->AddComponent<Engine::RaycastArea>();
  int taps = 0;
  OnLongTapAsObservable(button).Subscribe([&] { ++taps; });
  // Returns the taps of this one press and sets the count back to 0, so that the calls do not add
  // up.
  const auto hold = [&](int frames) {
    stage.Press("button");
    stage.Frames(frames);
    stage.Release();
    stage.Frames(10);
    return std::exchange(taps, 0);
  };
  EXPECT_EQ(hold(3), 0);
  EXPECT_EQ(hold(30), 1);
  EXPECT_EQ(hold(30), 1);
  stage.Press("button");
  // The finger ends where it began, so the distance at the end does not betray the swipe. Having
  // moved once must be enough to rule out a long tap for the whole press.
  stage.MoveBy({30, 0});
  stage.MoveBy({-30, 0});
  stage.Frames(30);
  stage.Release();
  EXPECT_EQ(taps, 0) << "a swipe that rests for a moment";
}

TEST(Buttons, LockTogetherWhileARequestOfOneRuns) {
  Engine::Stage stage;
  const ReactiveProperty<bool> canExecute(true);
  std::string log;
  // The request returns a copy of this subject, and the answer sent below still arrives, because
  // copies share their subscribers.
  Subject<int> answer;
  std::vector<Ref<Engine::Button>> buttons;
  for (const char* name : {"buy", "sell"}) {
    // The buttons are 100 high and 200 apart, so a click hits only one of them.
    buttons.push_back(stage.Place(name, {0, 200.0f * buttons.size()}, {100, 100})->AddComponent<Engine::Button>());
    buttons.back()->AddComponent<Engine::RaycastArea>();
    BindToAPI(
        buttons.back(), canExecute,
        [&log, answer, name] {
          log += name;
          return answer;
        },
        [&log](int response) { log += std::to_string(response); });
  }
  stage.Click("buy");
  // The answer to "buy" is still open. Both buttons hang on the same canExecute, so this click and
  // the repeated one start no request.
  stage.Click("sell");
  stage.Click("buy");
  EXPECT_EQ(log, "buy");
  EXPECT_FALSE(buttons[1]->Interactable());
  answer.OnNext(7);
  // The buttons are looked at only after the request has completed; the answer itself has been
  // logged by then.
  answer.OnCompleted();
  EXPECT_EQ(log, "buy7");
  EXPECT_TRUE(buttons[1]->Interactable());
}

}  // namespace
}  // namespace Radez::QV::ExtensionMethods
