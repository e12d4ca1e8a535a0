/*
 * Checks the order of steps in which ScreenChanger moves between the screens of one scene, and
 * that it always gives the touches back. TestScreen writes its steps into a shared trace: "!"
 * marks a setup with an argument and "<" a step on the way back. Each test begins on screen A with
 * an empty trace, and errors are gathered through the hook instead of ending the test.
 */
#include "game/app/scenes/ScreenChanger.h"

#include <gtest/gtest.h>

#include "engine/core/ErrorHook.h"
#include "game/app/scenes/ScreenInputFilter.h"
#include "tests/game/app/TestScreens.h"

namespace Radez::QV::SceneManagements {
namespace {

class Screens : public testing::Test {
protected:
  void SetUp() override {
    Engine::SetErrorHook([this](const std::exception_ptr& error) { errors.Add(Engine::MessageOf(error)); });
    game.Start();
    // Reading without a frame checks the first screen's steps and empties the trace for the test.
    EXPECT_EQ(game.After(0), "A.Setup A.Scene A.In A./In A.Start");
  }
  void TearDown() override { Engine::SetErrorHook({}); }
  static bool AreTouchesOff() { return ScreenInputFilter::Instance()->GetComponentInChildren<Engine::RaycastArea>()->Enabled(); }
  std::string Shown() const {
    std::string shown;
    for (const auto& screen : Engine::FindObjects<ScreenPresenterBase>())
      if (screen->UIRoot()->ActiveSelf()) shown += screen->Name();
    return shown;
  }

  TestGame game;
  Trace errors;
};

TEST_F(Screens, MoveOutAndInAndGoBackTheWayTheyCame) {
  game.Changer().ChangeScreen("B", true, std::make_shared<QV::Screens::IScreenArgument>());
  // A is not slow, so its way out and the setup of B happen within the call. B is slow and comes
  // in a frame later.
  EXPECT_EQ(game.After(0), "A.Out A./Out B.Setup!");
  EXPECT_EQ(Shown(), "B");
  EXPECT_TRUE(AreTouchesOff());
  EXPECT_EQ(game.After(1), "B.In");
  EXPECT_EQ(game.After(3), "");  // its window opens
  EXPECT_EQ(game.After(2), "B./In B.Start");
  EXPECT_FALSE(AreTouchesOff());

  game.Changer().NowScreen()->OnClickedBackButton();
  // The argument is not given on the way back, so the setup of A has no "!".
  EXPECT_EQ(game.After(10), "B.Out< B./Out< A.Setup< A.In< A./In< A.Start");
  EXPECT_EQ(Shown(), "A");
  game.Changer().NowScreen()->OnClickedBackButton();  // came from nowhere
  EXPECT_EQ(game.After(10), "");
  EXPECT_EQ(errors.Take(), "");
}

TEST_F(Screens, EndTheirSubscriptionsWhenTheyLeave) {
  const Ref<ScreenPresenterBase> a = game.Changer().NowScreen();
  int heard = 0;
  // Bound to the screen's own lifetime; without that it would go on counting after A has left.
  Engine::EveryFrame().Subscribe([&] { ++heard; }).AddTo(a->Disposable());
  game.Changer().ChangeScreen("C", false);
  game.After(3);
  EXPECT_EQ(heard, 0);
  EXPECT_FALSE(a->IsView().Value());
  game.Changer().NowScreen()->OnClickedBackButton();  // nothing was registered: to its default
  EXPECT_EQ(game.After(3), "C.Out< C./Out< A.Setup< A.In< A./In< A.Start");
  EXPECT_TRUE(a->IsView().Value());
}

TEST_F(Screens, RefuseWhatCannotBe) {
  game.Changer().BackScreen();
  game.Changer().ChangeScreen("Z", true);
  // One message for going back with nowhere to go, one for the unknown Z.
  EXPECT_EQ(errors.Take(), "遷移先のスクリーンデータが存在しないため遷移できません 遷移先のスクリーンデータが存在しないため遷移できません");
  game.Changer().ChangeScreen("B", true);
  // Refused and not kept for later: in the end B is shown.
  game.Changer().ChangeScreen("C", true);
  EXPECT_EQ(errors.Take(), "現在遷移中のため、遷移できません");
  game.After(10);
  EXPECT_EQ(Shown(), "B");
}

TEST_F(Screens, GoOnWhateverFailsInAStep) {
  for (const char* step : {"Setup", "In", "/In", "Start", "Out", "/Out"}) {
    // In each round both A and C go through these six steps once, so whichever screen this is, it
    // fails exactly once and the change must still be completed.
    const Ref<TestScreen> screen = Engine::FindObjects<TestScreen>()[2];
    screen->failing = step;
    game.Changer().ChangeScreen("C", false);
    game.After(3);
    game.Changer().ChangeScreen("A", false);
    game.After(3);
    EXPECT_EQ(errors.Take(), step + std::string(" failed"));
    EXPECT_EQ(Shown(), "A");
    EXPECT_FALSE(AreTouchesOff() || game.Changer().IsChanging()) << step;
  }
}

}  // namespace
}  // namespace Radez::QV::SceneManagements
