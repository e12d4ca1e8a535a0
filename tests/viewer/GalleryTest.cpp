// A player's way through the gallery, with the game's own content.
#include <gtest/gtest.h>

#include "engine/core/Scenes.h"
#include "engine/data/Localization.h"
#include "engine/data/Log.h"
#include "engine/ui/Screen.h"
#include "tests/support/GameStage.h"
#include "tests/support/GameTables.h"
#include "tools/viewer/gallery/HeroesPage.h"

namespace Radez::QV::UI {
namespace {

// Members are made before the constructor's body runs, so the log already records and the stage
// stands when the scene is loaded.
class GalleryScene : public testing::Test {
protected:
  GalleryScene() {
    const Engine::Path house = HOUSE_ROOT;
    Engine::Content::Open({house / "content", house / "build/content", house / "tools/viewer/content"});
    Engine::Localization::Use("en");
    Engine::Scenes::Load("Gallery");
    stage.Settle();
  }
  // Looks the object up at each call and so gives the text of the moment. The name must be that of
  // an object with a label.
  std::string Text(const char* name) const { return stage.Find(name)->GetComponent<Engine::Label>()->Text(); }
  Ref<Engine::ListView> Heroes() const { return stage.Find("list")->GetComponent<Engine::ListView>(); }

  Engine::Log::Recording log;  // the pictures are the packer's, and are not here
  GameTables tables;           // all empty
  GameStage stage;
};

TEST_F(GalleryScene, HeroesTurnPageByPageAndAreDraggedIntoTheParty) {
  stage.Click("tab2");
  stage.Settle();
  EXPECT_EQ(Heroes()->CellCount(), 7);
  stage.Drag(Heroes(), {-80, 0}, 3);
  stage.Settle();
  // The short drag to the left ends exactly one hero further, not somewhere between two.
  EXPECT_EQ(Heroes()->StartDataIndex(), 1);

  // A short tap chooses; a long one lifts the hero, who is dropped on a slot.
  const Ref<GalleryHeroView> hero = Heroes()->ViewOf(1)->GetComponentInChildren<GalleryHeroView>();
  stage.Click(hero);
  EXPECT_EQ(Text("count"), "Hero number 17");
  const Ref<SceneObject> slot = stage.Find("slot2");
  const Ref<Engine::Image> glow = slot->FindBelow("glow")->GetComponent<Engine::Image>();
  // The finger stays down from here to Release. The glow shows when the press has become a lift:
  // not at once, but within six frames.
  stage.Press(hero);
  EXPECT_FALSE(glow->Enabled());
  stage.Frames(6);
  EXPECT_TRUE(glow->Enabled());
  const Engine::Finger::Target target(slot);
  stage.Move(target.Middle());
  const Ref<SceneObject> copy = stage.Find("DraggedHero");
  // The finger is measured on the screen and the copy on the canvas, so one is converted before
  // they are compared.
  const vec2 middle = vec2(copy->Transform()->Position()) - Engine::Screen::ToCanvas(target.Middle());
  EXPECT_TRUE(Engine::Same(middle, vec2(0, 50))) << "it hangs above the finger";
  EXPECT_EQ(Heroes()->StartDataIndex(), 1) << "the list stays where it is";
  stage.Release();
  EXPECT_FALSE(glow->Enabled());
  // The reference turns empty once the dragged copy is destroyed.
  EXPECT_FALSE(copy);
  EXPECT_EQ(slot->GetComponentInChildren<Icons::IconView>()->Icon().Shown(), hero->GetComponent<Icons::IconView>()->Icon().Shown());
}

// Opening the tab starts the growth by itself. The button stays locked until the numbers have run
// to their end, which must happen within 100 frames.
TEST_F(GalleryScene, AHeroGrowsFromLevel3To5) {
  stage.Click("tab4");
  EXPECT_EQ(Text("level"), "Lv.3");
  EXPECT_FALSE(stage.Find("train")->GetComponent<Engine::Button>()->Interactable());
  stage.Frames(100);
  EXPECT_EQ(Text("level") + " " + Text("need") + " " + Text("power"), "Lv.5 130 / 200 12480");
  EXPECT_TRUE(stage.Find("train")->GetComponent<Engine::Button>()->Interactable());
}

}  // namespace
}  // namespace Radez::QV::UI
