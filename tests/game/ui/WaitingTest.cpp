/*
 * Drives the waiting overlay through its static calls and watches two things: whether it covers
 * the screen and whether its tip banner is seen. The fixture puts its own loader in place of the
 * real one. That loader notes which picture was asked for and hands back a subject, so a test
 * decides with Deliver when the picture arrives. Fades and timeouts move on only as the test steps
 * frames.
 */
#include "game/ui/WaitingUI.h"

#include <gtest/gtest.h>

#include "game/ui/icons/Pictures.h"
#include "tests/support/GameStage.h"
#include "tests/support/GameTables.h"

namespace Radez::QV::UI {
namespace {

using Category = WaitingUI::Category;

class Waiting : public testing::Test {
protected:
  // There is a single tip, for Quest, so other categories have nothing to show.
  Waiting() {
    tables.Give<Protocol::Tip>({{.Id = 1, .Category = static_cast<std::uint8_t>(Category::Quest)}});
    Pictures::Get().Load = [this](const std::string& name) {
      asked = name;
      return picture;
    };
  }
  // Both must be on: the canvas draws the cover, the raycaster keeps touches from what lies under
  // it.
  bool IsCovered() const {
    return overlay->GetComponent<Engine::Canvas>()->Enabled() && overlay->GetComponent<Engine::Raycaster>()->Enabled();
  }
  bool IsTipSeen() const { return overlay->FindBelow("tipsBanner")->ActiveSelf(); }
  void Deliver() { picture.OnNext(assets->Add(std::make_unique<Engine::Texture>())); }

  GameTables tables;
  GameStage stage;
  std::shared_ptr<Engine::AssetSet> assets = std::make_shared<Engine::AssetSet>();
  Subject<Ref<Engine::Texture>> picture;
  std::string asked;
  Ref<SceneObject> overlay = GameStage::Add("ui/WaitingUI");
};

TEST_F(Waiting, ShowsATipOnceItsPictureIsThere) {
  EXPECT_FALSE(IsCovered());
  WaitingUI::Enable(Category::Quest, true);
  WaitingUI::Enable(Category::Home, false);  // the first stays
  EXPECT_TRUE(IsCovered());
  EXPECT_TRUE(WaitingUI::IsShowingTips());
  EXPECT_EQ(WaitingUI::NowShowingTipsAssetBundleName(), asked);
  EXPECT_FALSE(IsTipSeen());
  Deliver();
  EXPECT_TRUE(IsTipSeen());
  WaitingUI::Disable();
  EXPECT_FALSE(WaitingUI::IsShowingTips());
  stage.Frames(5);
  EXPECT_FALSE(IsCovered());

  WaitingUI::Enable(Category::Quest, true);
  // Thirty steps of 0.1 s make three seconds without a picture, after which a late one must leave
  // the banner hidden.
  Engine::FrameLoop::Steps(30, 0.1s);
  Deliver();
  EXPECT_FALSE(IsTipSeen()) << "on a slow line its picture gives way to what the player waits for";
  WaitingUI::Disable();
  stage.Frames(5);

  WaitingUI::Enable(Category::Gacha, true);  // there is no tip for it
  EXPECT_FALSE(WaitingUI::IsShowingTips());
  EXPECT_FALSE(IsTipSeen());
}

TEST_F(Waiting, TurnedOnWhileItFadesItStays) {
  WaitingUI::Enable(Category::Quest, true);
  WaitingUI::Disable();
  Deliver();  // too late
  stage.Frames(1);
  WaitingUI::Enable(Category::Quest, false);
  // Ten frames are twice what the other test grants a whole fade, so a fade that had not been
  // called off would have uncovered the screen by now.
  stage.Frames(10);
  EXPECT_TRUE(IsCovered());
  EXPECT_EQ(overlay->FindBelow("curtain")->GetComponent<Engine::CanvasGroup>()->Alpha(), 1);
  EXPECT_FALSE(IsTipSeen());
}

}  // namespace
}  // namespace Radez::QV::UI
