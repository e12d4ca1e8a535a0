#include "game/app/boot/BackButton.h"

#include <gtest/gtest.h>

#include "engine/input/Input.h"
#include "game/app/Neighbours.h"
#include "game/foundation/events/Popups.h"
#include "tests/game/app/TestScreens.h"

namespace Radez::QV::Android {
namespace {

class BackKey : public testing::Test {
protected:
  void SetUp() override {
    game.Start();
    game.Changer().ChangeScreen("C", true);
    game.After(3);
    Postman::GlobalBroker().Receive<Events::PopupBackButtonOrderEvent>().Subscribe(
        [](const auto& order) { SceneManagements::TestScreen::Log().Add(order.ToString()); });
    BackButtonController::Initialize();
  }
  // What comes of a press, and of another one after a while.
  std::string Press(int framesAfter = 20) {
    Engine::Input::Put({.kind = Engine::WindowEvent::Kind::KeyUp, .key = Engine::Key::Back});
    return game.After(framesAfter);
  }

  SceneManagements::TestGame game;
};

TEST_F(BackKey, LeadsBackOnceInHalfASecond) {
  EXPECT_NE(Press(1), "");
  game.Changer().ChangeScreen("C", true);
  game.After(3);
  EXPECT_EQ(Press(2), "");
  game.After(12);
  EXPECT_NE(Press(), "");
}

TEST_F(BackKey, GoesToThePopupInFrontAndToNobodyWhileTheGameIsBusy) {
  Neighbours& neighbours = Neighbours::Get();
  neighbours.ForegroundPopupID = [] { return 7u; };
  EXPECT_EQ(Press(), "[PopupBackButtonOrderEvent: param1=7]");
  for (auto* isBusy : {&neighbours.IsConnecting, &neighbours.IsBlockedByAssetBundles}) {
    *isBusy = [] { return true; };
    EXPECT_EQ(Press(), "");
    *isBusy = [] { return false; };
  }
  neighbours.ForegroundPopupID = [] { return 0u; };
  game.Changer().ChangeScreen("B", true);
  game.After(0);
  EXPECT_EQ(Press(20), "B.In B./In B.Start");
}

}  // namespace
}  // namespace Radez::QV::Android
