/*
 * Checks that the web page is open exactly when its popup is the one in front: it goes when the
 * popup closes, is covered, is closed with all others or is destroyed. A second test checks how an
 * area on the canvas is turned into margins in screen pixels.
 */
#include "game/ui/popup/WebViewPopup.h"

#include <gtest/gtest.h>

#include "engine/ui/Screen.h"
#include "game/net/WebView.h"
#include "tests/support/GameStage.h"
#include "tests/support/TemporaryFolders.h"

namespace Radez::QV::UI::Popup {
namespace {

TEST(WebPages, AreThereOnlyWhileTheirPopupStandsOpen) {
  const Engine::TemporaryFolders folders;
  GameStage stage;
  PopupManager& manager = PopupManager::Instance();
  const auto isSeen = [] { return Networking::WebView::IsOpened(); };
  // The page is not there right after the call, only once the opening has settled.
  const auto open = [&] {
    manager.OpenPopup<WebViewPopup>(CommonPopupInitializeData::WebViewPopup("https://www.qv.example/help")).Subscribe();
    EXPECT_FALSE(isSeen());
    stage.Settle();
    EXPECT_TRUE(isSeen());
  };
  open();
  stage.Click("backButton");
  EXPECT_FALSE(isSeen());
  stage.Settle();

  open();
  manager.OpenPopup<PopupBase>(CommonPopupInitializeData::SingleButtonPopup("", "above", "OK")).Subscribe();
  EXPECT_FALSE(isSeen());
  stage.Settle();
  stage.Click("button1");
  stage.Settle();
  stage.Settle();
  EXPECT_TRUE(isSeen()) << "it comes back with its popup";

  manager.CloseAll(false);
  EXPECT_FALSE(isSeen());
  stage.Frames();

  open();
  // Destroys the popup behind the manager's back, so the page has to go with the object and not
  // only with an orderly close.
  Engine::Destroy(Ref<SceneObject>(stage.Find("WebViewPopup")));
  stage.Frames();
  EXPECT_FALSE(isSeen());
}

TEST(WebPages, KnowWhatLiesRoundThem) {
  Engine::Stage stage;
  Engine::Screen::Set(360, 640);
  const auto margins = [&](vec2 middle, vec2 size) {
    const auto area = stage.Place("area", middle, size);
    const auto around = WebViewPopup::GetScreenViewAreaMargin(*Engine::RectTransform::Of(area));
    return std::vector<int>{around.Left, around.Top, around.Right, around.Bottom};
  };
  EXPECT_EQ(margins({0, 0}, {720, 1280}), (std::vector<int>{0, 0, 0, 0}));
  // The full canvas is 720 by 1280 on a screen of 360 by 640, so two units make one pixel. The
  // area's left edge lies at 60 - 100 = -40, which is 320 units from the canvas edge, or 160
  // pixels. Its top edge lies at 100 + 200 = 300, which leaves 340 units, or 170 pixels.
  EXPECT_EQ(margins({60, 100}, {200, 400}), (std::vector<int>{160, 170, 100, 270}));
}

}  // namespace
}  // namespace Radez::QV::UI::Popup
