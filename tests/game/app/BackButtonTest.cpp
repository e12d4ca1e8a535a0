/*
 * Presses the back key in a running game and looks at what the screens report afterwards. A press
 * counts if the last one is long enough ago and neither a request nor a filtering bundle load is
 * under way.
 */
#include "game/app/boot/BackButton.h"

#include <gtest/gtest.h>

#include "engine/input/Input.h"
#include "game/app/bundles/AssetBundleManager.h"
#include "game/foundation/events/Popups.h"
#include "game/net/ApiQueue.h"
#include "tests/game/app/ContentHost.h"
#include "tests/game/app/TestScreens.h"

namespace Radez::QV::Android {
namespace {

class BackKey : public testing::Test {
protected:
  void SetUp() override {
    game.Start();
    game.Changer().ChangeScreen("C", true);
    game.After(3);
    BackButtonController::Initialize();
  }
  // What comes of a press, and of another one after a while.
  std::string Press(int framesAfter = 20) {
    // The key counts when it is released, and the event needs frames to be handled.
    Engine::Input::Put({.kind = Engine::WindowEvent::Kind::KeyUp, .key = Engine::Key::Back});
    return game.After(framesAfter);
  }

  SceneManagements::TestGame game;
};

TEST_F(BackKey, LeadsBackOnceInHalfASecond) {
  EXPECT_NE(Press(1), "");
  game.Changer().ChangeScreen("C", true);
  game.After(3);
  // This press follows the first by a few frames and is swallowed; after twelve more the next one
  // counts.
  EXPECT_EQ(Press(2), "");
  game.After(12);
  EXPECT_NE(Press(), "");
}

TEST_F(BackKey, GoesToNobodyWhileTheGameIsBusy) {
  Networking::ApiTicket request(false);
  EXPECT_EQ(Press(), "");
  request.Leave();

  AssetManagements::ContentHost host;
  host.Put("a.txt", "A");
  host.Publish("one");
  // The file never arrives, so the load, which filters input, lasts until it is disposed.
  host.slow = "one/a.txt";
  auto& bundles = AssetManagements::AssetBundleManager::Instance();
  bundles.RegisterAssetBundleKey("one");
  const Subscription loading = bundles.LoadAssetBundles({"a.txt"}, {.IsEnableInputFilter = true}).Subscribe();
  game.After(15);
  EXPECT_EQ(Press(), "");
  loading.Dispose();
  game.After(1);
  game.Changer().ChangeScreen("B", true);
  // Empties what the change to B reported, so that the line below sees the press alone.
  game.After(0);
  EXPECT_EQ(Press(20), "B.In B./In B.Start");
}

}  // namespace
}  // namespace Radez::QV::Android
