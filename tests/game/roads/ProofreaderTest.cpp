/*
 * Puts labels and pictures on a bare stage and asks Proofreader what is wrong with them. Its
 * answers depend on what the stage holds at that moment, so each check first changes a label or a
 * picture and then asks anew.
 */
#include "driver/Proofreader.h"
#include "engine/ui/Label.h"
#include "engine/ui/Screen.h"
#include "tests/support/Stage.h"

namespace Radez::QV::Roads {
namespace {

TEST(Proofreader, TellsTextsThatNobodyCanRead) {
  // Flaw is a part of the expected message; an empty one means that nothing may be found. The last
  // two cases share text and size: free to shrink down to 8 the text gets too small to read, and
  // held at 20 it spills over its 240 units.
  const struct {
    const char* Text;
    float Size, Smallest;
    std::string Flaw;
  } cases[] = {
      {"Set out", 26, 0, ""},
      {"Set out at once!", 40, 20, ""},
      {"Words/Start", 26, 0, "raw term"},
      {"{0} left", 26, 0, "raw term"},
      {"Set out", 16, 0, "only 16 points"},
      {"Set out at once, all of you, and hurry!", 26, 8, "points"},
      {"Set out at once, all of you, and hurry!", 26, 20, "spills"},
  };
  Engine::Stage stage;
  const auto label = stage.Place("caption", {0, 0}, {240, 50})->AddComponent<Engine::Label>();
  label->SetWrap(false);
  for (const auto& each : cases) {
    SCOPED_TRACE(each.Text);
    label->SetText(each.Text);
    label->SetFontSize(each.Size);
    label->SetSmallestFontSize(each.Smallest);
    const std::vector<std::string> flaws = Proofreader::Flaws();
    ASSERT_EQ(flaws.size(), each.Flaw.empty() ? 0u : 1u);
    for (const std::string& flaw : flaws) EXPECT_NE(flaw.find(each.Flaw), std::string::npos) << flaw;
  }
}

TEST(Proofreader, TellsAMissingPictureAndAScreenThatIsAllBlack) {
  Engine::Stage stage;
  const auto picture = stage.Place("portrait", {0, 0}, {100, 100})->AddComponent<Engine::Image>();
  EXPECT_EQ(Proofreader::Flaws().size(), 1u);
  // Black is taken for a plain dark surface, which needs no picture, so the flaw is gone.
  picture->SetColor(Engine::Colour::Black);
  EXPECT_TRUE(Proofreader::Flaws().empty());
  const auto portrait = stage.Place("icon", {0, 200}, {100, 100})->AddComponent<Engine::RawImage>();
  EXPECT_EQ(Proofreader::Flaws().size(), 1u) << "nothing is drawn where its texture never came";
  portrait->SetEnabled(false);
  EXPECT_FALSE(Proofreader::IsAllBlack());
  // Grown to the size of the screen, the black picture hides everything, until the label placed
  // below gives the eye something to see.
  picture->Rectangle()->SetSize(Engine::Screen::LeastUnits);
  EXPECT_TRUE(Proofreader::IsAllBlack());
  stage.Place("words", {0, 0}, {240, 50})->AddComponent<Engine::Label>()->SetText("Loading");
  EXPECT_FALSE(Proofreader::IsAllBlack());
}

}  // namespace
}  // namespace Radez::QV::Roads
