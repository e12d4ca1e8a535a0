/*
 * Drives a text field through typing, keys, conversion of Japanese input, selection and the ways
 * in which editing ends. Most input goes through the window's events and needs a frame to arrive,
 * while Type and SetText act on the field at once. The fixture writes each new value and each end
 * of editing into one trace, so a test sees both what happened and in which order. The text and
 * the shown text are checked separately, since they can differ.
 */
#include "engine/ui/controls/TextField.h"

#include <gtest/gtest.h>

#include "engine/device/PhoneServices.h"
#include "engine/input/Input.h"
#include "engine/render/Font.h"
#include "engine/ui/Label.h"
#include "tests/support/Stage.h"
#include "tests/support/Trace.h"

namespace Engine {
namespace {

class TextFields : public testing::Test {
protected:
  TextFields() {
    // An empty text would leave no mark in the trace, so it is written as a word.
    field->OnValueChanged().Subscribe([&](const std::string& text) { trace.Add(text.empty() ? "(empty)" : text); });
    field->OnEditEnded().Subscribe([&] { trace.Add("ended"); });
  }
  void Press(Key key, bool isShifted = false) {
    Input::Put({.kind = WindowEvent::Kind::KeyDown, .key = key, .isShifted = isShifted});
    stage.Frames();
  }
  void Compose(const std::string& text) {
    Input::Put({.kind = WindowEvent::Kind::Composing, .text = text});
    stage.Frames();
  }

  Stage stage;
  Ref<TextField> field = stage.Spawn<TextField>();
  Trace trace;
};

TEST_F(TextFields, TakeWhatIsTypedWhileTheyAreEdited) {
  stage.Type("x");
  EXPECT_EQ(field->Text(), "");
  stage.Click(field);
  EXPECT_TRUE(Input::TypingArea());
  stage.Type("勇者");
  stage.Type("A");
  Press(Key::Left);
  // The caret stands before the A, so this removes the whole character 者 and not just one of its
  // bytes.
  Press(Key::Backspace);
  stage.Type("B");
  Press(Key::End);
  // At the end there is nothing to delete, and the trace must show no event for it.
  Press(Key::Delete);
  EXPECT_EQ(trace.Take(), "勇者 勇者A 勇A 勇BA");
  EXPECT_EQ(field->ShownText(), "勇BA");
  Press(Key::Enter);
  EXPECT_EQ(trace.Take(), "ended");
  EXPECT_FALSE(Input::TypingArea());
  stage.Type("x");
  EXPECT_EQ(field->Text(), "勇BA");
}

TEST_F(TextFields, AskAboutEachCharacter) {
  // What the game's popups for names do.
  field->SetCharacterLimit(4);
  // Refuses everything, yet the cases below still get their letters in: the check that was added
  // last decides.
  field->AddCharacterCheck([](const std::string&, int, char32_t) { return char32_t(0); });
  // Zero drops the character, and another value takes its place, as L does for l. The index is the
  // end of the text so far, since the cases only append.
  field->AddCharacterCheck([this](const std::string& text, int index, char32_t character) -> char32_t {
    EXPECT_EQ(index, static_cast<int>(text.size()));
    if (character == '<' || character == '>' || !field->Font().Has(character)) return 0;
    return character == 'l' ? U'L' : character;
  });
  struct Case {
    const char *typed, *text;
  };
  for (const Case& c :
       {Case{"Bob", "Bob"}, Case{"<b>x", "bx"}, Case{"a\xF0\x9F\x90\x89z", "az"}, Case{"ab\ncdefg", "abcd"}, Case{"ll", "LL"}}) {
    field->SetText("");
    trace.Take();
    field->Type(c.typed);
    EXPECT_EQ(trace.Take(), c.text) << "one event for the whole edit";
  }
  field->SetText("");
  trace.Take();
  field->Type("<>");
  EXPECT_EQ(trace.Take(), "");
  // Fourteen characters with brackets: neither the limit nor the check applies to what code sets.
  // Setting the same text again tells nothing.
  field->SetText("<offered name>");
  EXPECT_EQ(trace.Take(), "<offered name>") << "code may set what it likes";
  field->SetText("<offered name>");
  EXPECT_EQ(trace.Take(), "");
}

TEST_F(TextFields, ShowWhatCodeWroteUntilTheNextChange) {
  field->SetText("12a");
  field->SetShownText("12");
  EXPECT_EQ(field->Text(), "12a");
  EXPECT_EQ(field->ShownText(), "12");
  field->Type("b");
  // The letter is added to the real text, 12a, and the text that code had shown is dropped.
  EXPECT_EQ(field->ShownText(), "12ab");
}

TEST_F(TextFields, ShowWhatIsStillBeingConverted) {
  field->SetText("A");
  stage.Click(field);
  // Puts the caret at the end and ends the selection made by the click, which the next input would
  // replace.
  Press(Key::End);
  trace.Take();
  Compose("yu");
  // While something is being converted, Enter belongs to the conversion and must neither end the
  // editing nor change the text.
  Press(Key::Enter);
  EXPECT_EQ(field->Text(), "A");
  EXPECT_EQ(field->ShownText(), "Ayu");
  Compose("");
  stage.Type("勇");
  EXPECT_EQ(field->ShownText(), "A勇");
  Compose("しゃ");
  // Only the typed character has been told; what is still being converted is shown but causes no
  // event.
  EXPECT_EQ(trace.Take(), "A勇");
  // Ending takes the unfinished characters into the text first, so the new value comes before the
  // end.
  field->EndEdit();
  EXPECT_EQ(trace.Take(), "A勇しゃ ended") << "what is seen is not lost";
}

TEST_F(TextFields, MarkWhereTheNextLetterComes) {
  const Ref<Label> label = stage.Find("label")->GetComponent<Label>();
  const Ref<SceneObject> caret = stage.Find("caret");
  const auto isSeen = [&] { return caret->GetComponent<Graphic>()->Enabled(); };
  const float left = RectTransform::Of(label->Transform())->WorldArea().min.x;
  stage.Frames();
  EXPECT_FALSE(isSeen());
  EXPECT_TRUE(stage.Find("placeholder")->ActiveSelf());
  // Stops the game's clock, so the blinking below has to run on another time.
  Clock::SetScale(0);
  stage.Click(field);
  stage.Type("勇者Al");
  EXPECT_FALSE(stage.Find("placeholder")->ActiveSelf());
  // The caret stands behind the last letter, a text's width from the label's left edge.
  EXPECT_NEAR(caret->Transform()->Position().x, left + label->PreferredSize().x, 0.01);
  EXPECT_TRUE(isSeen());
  stage.Frames(15);
  EXPECT_FALSE(isSeen()) << "it blinks while the game stands";
  Press(Key::Home);
  EXPECT_NEAR(caret->Transform()->Position().x, left, 0.01);
}

TEST_F(TextFields, SelectAsAnyOther) {
  const Ref<Label> label = stage.Find("label")->GetComponent<Label>();
  const RectTransform& selection = *RectTransform::Of(stage.Find("selection"));
  field->SetText("Luca");
  stage.Click(field);
  // The click has selected the whole text, so the marking is as wide as the text.
  EXPECT_NEAR(selection.Size().x, label->PreferredSize().x, 0.01);
  trace.Take();
  stage.Type("Mira");
  EXPECT_EQ(trace.Take(), "Mira") << "what is suggested makes way, in one edit";
  EXPECT_FALSE(selection.GetComponent<Graphic>()->Enabled());

  struct Case {
    const char* what;
    std::vector<std::pair<Key, bool>> keys;  // with Shift
    const char* text;
  };
  // The star typed after the keys replaces what is selected, or goes in at the caret if nothing
  // is. So the result tells both: with all selected, Left gives up the selection and goes to its
  // left end, hence *Mira.
  for (const Case& c : {Case{"the last two", {{Key::End, false}, {Key::Left, true}, {Key::Left, true}}, "Mi*"},
                        Case{"all but the first", {{Key::Home, false}, {Key::Right, false}, {Key::End, true}}, "M*"},
                        Case{"all", {{Key::Home, false}, {Key::SelectAll, false}}, "*"},
                        Case{"none, at its left end", {{Key::SelectAll, false}, {Key::Left, false}}, "*Mira"},
                        Case{"none, at its right end", {{Key::SelectAll, false}, {Key::Right, false}}, "Mira*"},
                        Case{"back to none", {{Key::Home, false}, {Key::Right, true}, {Key::Left, true}}, "*Mira"}}) {
    field->SetText("Mira");
    for (const auto& [key, isShifted] : c.keys) Press(key, isShifted);
    stage.Type("*");
    EXPECT_EQ(field->Text(), c.text) << c.what;
  }

  // Setting the text leaves nothing selected, so the copy after it must not touch the clipboard.
  field->SetText("Mira");
  Press(Key::Copy);
  EXPECT_EQ(Clipboard::LastCopied(), "") << "nothing is selected";
  Press(Key::SelectAll);
  Press(Key::Copy);
  EXPECT_EQ(Clipboard::LastCopied() + field->Text(), "MiraMira");
  // Takes the last letter out of the selection. The cut then moves Mir to the clipboard and leaves
  // a, which together read Mira again.
  Press(Key::Left, true);
  Press(Key::Cut);
  EXPECT_EQ(Clipboard::LastCopied() + field->Text(), "Mira");
  Press(Key::SelectAll);
  Compose("yu");
  EXPECT_EQ(field->ShownText(), "yu") << "what is converted takes the place, too";
}

TEST_F(TextFields, TakeTheCaretWhereTheFingerIs) {
  const Ref<Label> label = stage.Find("label")->GetComponent<Label>();
  field->SetText("WWWW");
  const Rect area = RectTransform::Of(label->Transform())->WorldArea();
  const auto behind = [&](int letters) {
    // Four equal letters make a quarter of the width each. The 1 added puts the finger just past
    // the border, nearer to that gap than to the next.
    return Screen::FromCanvas({area.min.x + label->PreferredSize().x * static_cast<float>(letters) / 4 + 1, area.Centre().y});
  };
  const auto tapBehind = [&](int letters) {
    stage.Frames(15);  // it is no double tap
    stage.Press(behind(letters));
    stage.Release();
  };
  tapBehind(1);
  tapBehind(1);
  stage.Type("1");
  EXPECT_EQ(field->Text(), "W1WWW") << "the first tap has selected all, the second set the caret";
  field->SetText("WWWW");
  stage.Press(behind(1));
  // The drag selects the second and third letters, and the 2 takes their place.
  stage.Move(behind(3));
  stage.Release();
  stage.Type("2");
  EXPECT_EQ(field->Text(), "W2W");
}

TEST_F(TextFields, PressTheirButtonWithEnter) {
  const Ref<Button> button = stage.Find("next")->GetComponent<Button>();
  button->OnClick().Subscribe([&] { trace.Add("sent"); });
  button->SetInteractable(false);
  field->BeginEdit();
  Press(Key::Enter);
  // Enter on a button that cannot be pressed does nothing at all, so the player can go on typing.
  EXPECT_TRUE(field->IsEditing()) << "something is missing yet";
  button->SetInteractable(true);
  Press(Key::Enter);
  // The editing ends before the click, so whoever handles the click finds the final text.
  EXPECT_EQ(trace.Take(), "ended sent");
}

TEST_F(TextFields, EndTheirEditingOnce) {
  // Clears the trace after the click, so that each check below sees only what ended this round.
  const auto edit = [&] {
    stage.Click(field);
    ASSERT_TRUE(field->IsEditing());
    trace.Take();
  };
  edit();
  // A further click on the field itself must not end the editing.
  stage.Click(field);
  EXPECT_TRUE(field->IsEditing());
  stage.Press(vec2(1, 1));
  stage.Release();
  EXPECT_EQ(trace.Take(), "ended");
  edit();
  const Ref<TextField> other = stage.Spawn<TextField>();
  // Only one field is edited at a time: starting here ends the first, and what is typed next goes
  // to this one alone.
  other->BeginEdit();
  EXPECT_EQ(trace.Take(), "ended");
  stage.Type("x");
  EXPECT_EQ(field->Text() + other->Text(), "x");
  edit();
  // Switching the object off ends the editing as well, again with a single event.
  field->Host()->SetActive(false);
  EXPECT_EQ(trace.Take(), "ended");
  field->Host()->SetActive(true);
  field->SetInteractable(false);
  stage.Click(field);
  EXPECT_FALSE(field->IsEditing());
}

}  // namespace
}  // namespace Engine
