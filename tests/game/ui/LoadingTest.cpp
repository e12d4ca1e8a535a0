/*
 * Drives the signs that tell a player to wait and checks when each one is seen. The signs of a
 * battle's players push the usual one aside until the last of them is removed, a download raises a
 * busy flag first and shows its percentage later, and a sign at a place answers to events that
 * carry its number. Each test builds its GameStage before it adds templates or spawns components,
 * since these need a stage to live on.
 */
#include <gtest/gtest.h>

#include "game/app/bundles/AssetBundleManager.h"
#include "game/ui/IndicatorUI.h"
#include "game/ui/loading/CommonLoadingManager.h"
#include "game/ui/loading/LoadingIndicator.h"
#include "game/ui/loading/LoadingUI.h"
#include "tests/game/app/ContentHost.h"
#include "tests/support/GameStage.h"
#include "tests/support/TemporaryFolders.h"

namespace Radez::QV::UI {
namespace {

TEST(Loading, ThePlayersOfABattleTakeThePlaceOfTheUsualSign) {
  GameStage stage;
  GameStage::Add("ui/LoadingUI");
  GameStage::Add("ui/CommonLoadingManager");
  const auto isUsualSeen = [] { return LoadingUI::Instance()->Host()->ActiveSelf(); };
  CommonLoadingManager& manager = *CommonLoadingManager::Instance();
  const Ref<SceneObject> line = Engine::NewObject("line");
  const Ref<SceneObject> first = manager.Add(line), second = manager.Add(line);
  EXPECT_TRUE(first->Transform()->IsBelow(*manager.Transform()));
  EXPECT_FALSE(isUsualSeen());
  // Both signs must go before the usual one returns. The second Remove of the same object gives
  // false and must not count, or the usual sign would come back while the other player's is still
  // there.
  EXPECT_TRUE(manager.Remove(first));
  EXPECT_FALSE(manager.Remove(first));
  EXPECT_FALSE(isUsualSeen());
  EXPECT_TRUE(manager.Remove(second));
  EXPECT_TRUE(isUsualSeen());
}

// One of two files never comes.
TEST(Loading, ADownloadShowsHowFarItIs) {
  const Engine::TemporaryFolders folders;
  AssetManagements::ContentHost host;
  host.Put("a.txt", "A");
  host.Put("b.txt", "B");
  host.Publish("one");
  host.slow = "one/b.txt";
  GameStage stage;
  GameStage::Add("ui/LoadingUI");
  GameStage::Add("ui/IndicatorUI");
  const auto opacity = [&] { return stage.Find("LoadingUI")->GetComponentInChildren<Engine::CanvasGroup>()->Alpha(); };
  const auto isBusy = [] { return IndicatorUI::IsEnabledUI(IndicatorUI::UseType::AssetBundleLoading); };
  auto& bundles = AssetManagements::AssetBundleManager::Instance();
  bundles.RegisterAssetBundleKey("one").Subscribe();
  stage.Settle();
  EXPECT_FALSE(isBusy());

  const Subscription download = bundles.DownloadAssetBundles({"a.txt", "b.txt"}, {}).Subscribe();
  // Five frames are enough for the busy flag but too few for the picture, so the two are checked
  // apart.
  stage.Frames(5);
  EXPECT_TRUE(isBusy());
  EXPECT_EQ(opacity(), 0) << "what is over in a moment would only blink";
  stage.Settle();
  EXPECT_EQ(opacity(), 1);
  // One of two files has arrived, 1 / 2 = 50%; the other is held back, so the figure stands still
  // while it is read.
  EXPECT_EQ(stage.Find("percentage")->GetComponent<Engine::Label>()->Text(), "50%");
  download.Dispose();
  stage.Settle();
  EXPECT_FALSE(isBusy());
  EXPECT_EQ(opacity(), 0);
}

TEST(Loading, APlaceTurnsItsSignWhileItWaits) {
  using LoadingIndicator::LoadingStateChanged;
  GameStage stage;
  const auto sign = stage.Spawn<LoadingIndicator::LoadingIndicator>();
  const auto isSeen = [&] { return stage.Find("canvas") && sign->GetComponentInChildren<Engine::Canvas>()->Enabled(); };
  LoadingStateChanged::Get(0, false).PublishScene();
  EXPECT_FALSE(isSeen());
  // The sign answers to number 0 here, so waiting at place 1 must leave it dark.
  LoadingStateChanged::Get(1, true).PublishScene();
  EXPECT_FALSE(isSeen());
  LoadingStateChanged::Get(0, true).PublishScene();
  EXPECT_TRUE(isSeen());
}

}  // namespace
}  // namespace Radez::QV::UI
