/*
 * Checks how a label's text is typed out letter by letter and how high a text stands in the talk
 * log. The typewriter sits on the same object as the label and moves its count of visible letters,
 * which the tests read after a number of frames.
 */
#include <gtest/gtest.h>

#include "game/talk/dialogue/TalkWidgets.h"
#include "tests/support/Stage.h"

namespace Radez::QV::Talk {
namespace {

class Typewriter : public testing::Test {
protected:
  // Two letters a frame; the first two frames notice the text.
  int Visible(int frames) const {
    Engine::Stage::Frames(frames, 0.1001s);
    return label->MaxVisibleCharacters();
  }

  // The label is placed on the stage and the typewriter is added to the label, so the three must
  // be declared in this order.
  Engine::Stage stage;
  Ref<Engine::Label> label = stage.Place("page", {0, 0}, {600, 100})->AddComponent<Engine::Label>();
  Ref<TypewriterEffect> typewriter = label->AddComponent<TypewriterEffect>();
};

// Three frames show 2 letters, as two of them go by unnoticed. Speed 0 holds that count and speed
// 1 goes on to 4. A text that begins with the old one continues from there, to 6; an unrelated one
// starts at 0.
TEST_F(Typewriter, TypesOnWhatIsAppendedAndBeginsAnotherTextAnew) {
  label->SetText("<b>abcd</b>");
  EXPECT_EQ(Visible(3), 2);
  typewriter->SetSpeed(0);
  EXPECT_EQ(Visible(5), 2);
  typewriter->SetSpeed(1);
  EXPECT_EQ(Visible(1), 4);
  EXPECT_TRUE(typewriter->IsDone().Value()) << "markup takes no time";

  label->SetText("<b>abcd</b>efgh");
  EXPECT_EQ(Visible(3), 6);
  EXPECT_FALSE(typewriter->IsDone().Value());

  typewriter->Flush(false);
  label->SetText("<b>abcd</b>efghijkl");
  EXPECT_GE(Visible(1), 12);
  label->SetText("other words");
  EXPECT_EQ(Visible(1), 0);
}

TEST_F(Typewriter, TheLogMeasuresTextsByTheirLineBreaks) {
  label->SetFontSize(30);
  // Two lines of size 30 make 66, so 33 each; a line spacing of 10 then adds 11 to the pair.
  EXPECT_FLOAT_EQ(TalkLogCellView::CalculateTextAreaHeight(*label, "a\nb"), 66);
  label->SetLineSpacing(10);
  EXPECT_FLOAT_EQ(TalkLogCellView::CalculateTextAreaHeight(*label, "a\nb"), 77);
  label->SetMargins({1, 5, 1, -3});
  EXPECT_FLOAT_EQ(TalkLogCellView::CalculateTextAreaHeight(*label, "a"), 48);
}

}  // namespace
}  // namespace Radez::QV::Talk
