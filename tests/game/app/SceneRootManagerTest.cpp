/*
 * Drives SceneRootManager through changes between the small scenes of TestGame and watches the
 * loaded scenes, the curtain, the busy indicator and the published messages. A test starts the
 * game, asks the manager for a scene, steps frames and compares. Listen is called after Start, so
 * that the messages of the start are not recorded. The tests cover dropped, waiting and refused
 * requests, scenes that cannot be loaded, and additive scenes that live as long as their owner.
 */
#include "game/app/scenes/SceneRootManager.h"

#include <gtest/gtest.h>

#include "engine/data/Log.h"
#include "engine/device/Device.h"
#include "game/app/scenes/BackgroundModelViewController.h"
#include "game/app/scenes/FadeSystemController.h"
#include "game/app/scenes/ScreenInputFilter.h"
#include "game/ui/IndicatorUI.h"
#include "tests/game/app/TestScreens.h"
#include "tests/support/Stage.h"

namespace Radez::QV::SceneManagements {
namespace {

// Asks for screen E as long as isOverriding is true; otherwise HomeScene begins with D, the first
// in its own list.
struct HomeArgument : SceneArgumentBase {
  std::string StartScreenName() const override { return "E"; }
  bool OverrideStartScreen() const override { return isOverriding; }
  bool isOverriding = true;
};

class SceneChanges : public testing::Test {
protected:
  void SetUp() override {
    Postman::GlobalBroker().Receive<UI::IndicatorUI::EnableIndicatorEvent>().Subscribe([this] { isIndicatorOn = true; });
    Postman::GlobalBroker().Receive<UI::IndicatorUI::DisableIndicatorEvent>().Subscribe([this] { isIndicatorOn = false; });
  }
  // Follows the messages of the present scene.
  void Listen() {
    const auto add = [this](const auto& message) { messages.Add(message.ToString()); };
    SceneRootManager::ReceiveStartTransitionSceneEvent().Subscribe(add);
    SceneRootManager::ReceiveFinishedSceneEvent().Subscribe(add);
    SceneRootManager::ReceiveLoadedSceneEvent().Subscribe(add);
    SceneRootManager::ReceiveLoadedAdditiveSceneEvent().Subscribe(add);
    // Looks at the first change after Listen, which leaves the title in the tests that use it: at
    // cleanup the old scene must already be unloaded.
    SceneRootManager::ReceiveCleanupEvent().Take(1).Subscribe([this](const auto& message) {
      messages.Add(message.ToString());
      EXPECT_FALSE(Engine::Scenes::Find("TitleScene").IsValid());
    });
  }
  // The curtain: 0 is open, 1 closed.
  static float Covered() {
    const auto image = Engine::FindObject<FadeInitializer>()->GetComponentInChildren<Engine::Image>();
    // An image that is switched off covers nothing, whatever its alpha says.
    return image->Enabled() ? image->Color().a : 0;
  }
  static std::string LoadedScenes() {
    std::string names;
    for (const Engine::Scene scene : Engine::Scenes::All()) names += scene.Name() + " ";
    return names;
  }

  TestGame game;
  Trace messages;
  bool isIndicatorOn = false;
};

TEST_F(SceneChanges, UnloadCleanUpAndLoadBehindTheCurtain) {
  game.Start();
  Listen();
  EXPECT_EQ(game.Manager().PreviousSceneName(), "");
  const auto argument = std::make_shared<HomeArgument>();
  game.Manager().LoadNextScene("HomeScene", argument);
  game.Manager().LoadNextScene("TitleScene");  // dropped
  EXPECT_TRUE(game.Manager().IsLoading().Value() && isIndicatorOn);
  // The trace still holds what the title's screen did in Start. Reading it here also empties it,
  // so the next reading shows HomeScene alone.
  EXPECT_EQ(game.After(1), "A.Setup A.Scene A.In A./In A.Start");
  EXPECT_GT(Covered(), 0);
  // E and not D, because the argument overrides the start screen.
  EXPECT_EQ(game.After(6), "E.Setup E.Scene E.In E./In E.Start");
  EXPECT_GT(Covered(), 0.4f);  // opens in 0.2 seconds
  // The list ends with the cleanup: the message that the scene is loaded has not come yet,
  // although E has started, because the curtain is still on its way.
  EXPECT_EQ(messages.Take(),
            "[StartTransitionSceneEvent: param1=False] [FinishedSceneEvent: param1=HomeScene, param2=True] [CleanupEvent]");
  game.After(8);
  EXPECT_EQ(Covered(), 0);
  EXPECT_FALSE(game.Manager().IsLoading().Value() || isIndicatorOn);
  // LightScene was never asked for here; the table in TestGame ties it to HomeScene by an additive
  // transition.
  EXPECT_EQ(LoadedScenes(), "CurtainScene HomeScene LightScene ");
  EXPECT_EQ(Engine::Scenes::Active().Name(), "HomeScene");
  EXPECT_EQ(Engine::Device::ScreenSleep(), Engine::Device::Sleep::BySystem);
  EXPECT_EQ(game.Manager().NowSceneRoot()->TransferredDataAs<HomeArgument>(), argument);

  game.Manager().LoadPreviousScene();
  game.After(12);
  // The light went together with HomeScene, as its entry says that it is destroyed with a scene
  // change.
  EXPECT_EQ(LoadedScenes(), "CurtainScene TitleScene ");
  EXPECT_EQ(game.Manager().PreviousSceneName(), "HomeScene");

  argument->isOverriding = false;
  game.Manager().LoadNextScene("HomeScene", argument);
  EXPECT_EQ(game.After(12).substr(0, 7), "D.Setup");
}

TEST_F(SceneChanges, AskAShySceneBeforeItIsLeftOrSeen) {
  game.Start();
  game.Manager().LoadNextScene("ShyScene");
  // The scene is loaded and current, but its entry turns the automatic start off, so the curtain
  // stays closed until TransitionAllow.
  game.After(20);
  EXPECT_EQ(game.Manager().NowSceneName().Value(), "ShyScene");
  EXPECT_EQ(Covered(), 1);
  game.Manager().TransitionAllow();
  game.After(4);
  EXPECT_EQ(Covered(), 0);

  // A permission given while nobody waits for it is not saved up: the change asked for next still
  // has to wait.
  game.Manager().TransitionAllow();  // too early to count
  game.Manager().LoadNextScene("TitleScene");
  game.After(10);
  EXPECT_TRUE(game.Manager().IsLoading().Value());
  EXPECT_EQ(Covered(), 0);
  // The refusal ends the waiting change and the player stays where he is; the curtain had not
  // begun to close.
  game.Manager().EndTransitionDisallow();
  game.After(2);
  EXPECT_FALSE(game.Manager().IsLoading().Value());
  EXPECT_EQ(game.Manager().NowSceneName().Value(), "ShyScene");

  game.Manager().LoadNextScene("TitleScene");
  // This request waits for the running change instead of being dropped. One permission lets the
  // player leave ShyScene, the title comes first and HomeScene after it, which is why the title is
  // the previous scene at the end.
  game.Manager().LoadNextSceneAndWaitOtherLoading("HomeScene", {}, true);
  game.After(3);
  game.Manager().TransitionAllow();
  game.After(30);
  EXPECT_EQ(game.Manager().NowSceneName().Value(), "HomeScene");
  EXPECT_EQ(game.Manager().PreviousSceneName(), "TitleScene");
}

TEST_F(SceneChanges, EndAtTheTitleWhenTheNextSceneCannotBeLoaded) {
  Engine::Log::Recording log;
  game.Start("HomeScene");
  // LostScene has an entry in the table but no scene file, so its load fails after the old scene
  // has been left.
  game.Manager().LoadNextScene("LostScene");
  game.After(20);
  EXPECT_EQ(LoadedScenes(), "CurtainScene TitleScene ");
  EXPECT_EQ(Covered(), 0);
  EXPECT_FALSE(game.Manager().IsLoading().Value() || isIndicatorOn);
  EXPECT_EQ(log.Take().size(), 1u);

  // Not even the title can be loaded.
  game.Manager().LoadNextScene("HomeScene");
  game.After(20);
  // The title is loaded past the manager here, and then its own way back to the title fails too.
  // Two errors are logged instead of one, and still the curtain must open and the indicator go
  // off, or the player would be locked out.
  Engine::Scenes::Load("TitleScene");
  game.Manager().LoadNextScene("LostScene");
  game.After(20);
  EXPECT_EQ(Covered(), 0);
  EXPECT_FALSE(game.Manager().IsLoading().Value() || isIndicatorOn);
  EXPECT_EQ(log.Take().size(), 2u);
}

TEST_F(SceneChanges, StopAScreenChangeThatStillRuns) {
  game.Start();
  game.Changer().ChangeScreen("B", true);
  EXPECT_TRUE(game.Changer().IsChanging());
  // Keeps the changer alive beyond its scene, so that its state can still be read after the title
  // is unloaded.
  const auto changer = game.Changer().shared_from_this();
  const auto filter = ScreenInputFilter::Instance()->GetComponentInChildren<Engine::RaycastArea>();
  EXPECT_TRUE(filter->Enabled());
  game.Manager().LoadNextScene("ShyScene", {}, SceneTransitionData("", "", TransitionType::Next));
  game.After(10);
  // A change that is cut off must also give the touches back, because the filter belongs to the
  // curtain scene and outlives the title.
  EXPECT_FALSE(changer->IsChanging() || filter->Enabled());
}

TEST_F(SceneChanges, KeepAnAdditiveSceneOnlyAsLongAsTheOneThatAskedForIt) {
  game.Start();
  Listen();
  game.Manager().LoadAdditiveScene("LightScene");
  game.Manager().LoadAdditiveScene("LightScene");
  game.After(2);
  // The second request for the same scene adds nothing, so there is one message.
  EXPECT_EQ(messages.Take(), "[LoadedAdditiveSceneEvent: param1=LightScene]");
  // The failed load must not leave its name in the list of the scene's additive companions.
  Engine::FromRoutine([&] { return game.Manager().LoadAdditiveScene("LostScene"); }).Subscribe([] {}, Engine::IgnoreErrors);
  game.After(2);
  EXPECT_EQ(game.Manager().NowSceneRoot()->GetAdditiveSceneNames(), std::vector<std::string>{"LightScene"});
  game.Manager().LoadNextScene("ShyScene");
  game.After(12);
  EXPECT_EQ(LoadedScenes(), "CurtainScene ShyScene ");
}

TEST_F(SceneChanges, BringTheModelBehindTheScreens) {
  const auto models = Engine::Stage().Spawn<BackgroundModelViewController>();
  const auto shown = [&] {
    std::string names;
    for (const Engine::Transform* child : models->Transform()->Children())
      if (child->Host()->ActiveSelf()) names += child->Name();
    return names;
  };
  EXPECT_EQ(shown(), "");
  game.Start("HomeScene");
  EXPECT_EQ(shown(), "homeSceneModelRoot");
  // Called by hand with a scene's name, without any scene change; the former model must be hidden
  // when the new one is shown.
  models->Refresh("GachaScene");
  EXPECT_EQ(shown(), "gachaSceneModelRoot");
}

}  // namespace
}  // namespace Radez::QV::SceneManagements
