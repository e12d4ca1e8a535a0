/*
 * Boots the game on its own content folders, enters the title, and then visits the listed scenes
 * that need neither a server nor a parent scene, checking that each one settles. Nothing moves by
 * itself: the boot hooks stand on either side of the title's load, and each change gets sixty
 * frames to finish. The state is read back from SceneRootManager.
 */
#include <gtest/gtest.h>

#include "engine/data/content/BuiltIn.h"
#include "engine/data/content/Content.h"
#include "engine/net/Http.h"
#include "game/app/boot/BootLoader.h"
#include "game/app/scenes/SceneRoot.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/menus/TutorialManager.h"
#include "tests/support/TemporaryFolders.h"

namespace Radez::QV::SceneManagements {
namespace {

// With the game's own content, from the boot to each scene that has been built.
TEST(GameStart, LeadsToTheTitleAndFromThereToEveryScene) {
  const Engine::TemporaryFolders folders;
  const Engine::Path house(HOUSE_ROOT);
  Engine::Content::Open({house / "content", house / "build/content"});
  // No request is ever answered, so a scene that waits for the server would not finish loading;
  // needsServer keeps those out of the loop.
  Engine::Http::SetTransport([](const Engine::HttpRequest&) { return Engine::Never<Engine::HttpResponse>(); });
  Tutorial::TutorialProgress().Refresh(Tutorial::TutorialProgress::ProgressType::Title);  // a new player would see the opening first
  Booting::BootLoader::OnBeforeSceneLoad();
  Engine::Scenes::Load(std::string(SceneNames::Title));
  Engine::FrameLoop::Step();
  Booting::BootLoader::OnAfterSceneLoad();
  Engine::FrameLoop::Steps(60);

  const SceneRootManager& manager = SceneRootManager::Instance();
  // The ASSERT leaves only this lambda: it guards the next line against a null root, while the
  // loop goes on to the other scenes.
  const auto expectEntered = [&](const std::string& name) {
    EXPECT_EQ(manager.NowSceneName().Value(), name);
    ASSERT_TRUE(manager.NowSceneRoot());
    EXPECT_FALSE(manager.IsLoading().Value() || manager.NowSceneRoot()->ScreenChanger().IsChanging()) << name;
  };
  expectEntered("TitleScene");
  EXPECT_TRUE(manager.NowSceneRoot()->ScreenChanger().NowScreen());
  for (const SceneData& scene : Engine::BuiltIn::Load<SceneControlData>("SceneManagements/SceneControlData")->Scenes()) {
    const bool canBeEntered = !scene.PersistentSettingData.IsEnable && !scene.AdditiveSettingData.IsEnable;
    const bool needsServer =  // the roads go there
        scene.UISettingData.IsEnableFooterUI || scene.SceneName == SceneNames::Hero || scene.SceneName == SceneNames::Talk;
    if (!canBeEntered || needsServer || !Engine::Content::FindFile("scenes/" + scene.SceneName + ".yaml")) continue;
    SceneRootManager::Instance().LoadNextScene(scene.SceneName);
    Engine::FrameLoop::Steps(60);
    expectEntered(scene.SceneName);
  }
}

}  // namespace
}  // namespace Radez::QV::SceneManagements
