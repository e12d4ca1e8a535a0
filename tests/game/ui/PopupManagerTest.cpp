/*
 * Opens, covers, hides and closes popups through the PopupManager and compares their status,
 * sorting order and callbacks frame by frame. Templates written to a temporary folder give each
 * kind of popup its own settings, and a PopupInitializer spawned on the stage supplies the layer
 * they are put under. A popup writes its opening and closing into one shared log, while a Trace
 * notes what the streams deliver: a value, "." for a bare signal, "|" for the end and "!" with the
 * message for an error. Time moves only when a test steps the stage, so the frame counts are part
 * of what is checked.
 */
#include "game/ui/popup/PopupManager.h"

#include <gtest/gtest.h>

#include "game/ui/lists/ScrollerCellViewBase.h"
#include "game/ui/popup/PopupInitializer.h"
#include "game/ui/popup/PopupShade.h"
#include "tests/support/ContentFolder.h"
#include "tests/support/Stage.h"
#include "tests/support/Trace.h"

namespace Radez::QV::UI::Popup {

// Writes down what happens to it. Its motion takes 0.1 s, in the tests three frames.
struct NoteData : PopupInitializeBaseData {
  // The label is both the template's name and the popup's ID within the category "Test"; Text is
  // what the popup will write into the log.
  NoteData(std::string label, std::string text = "") : PopupInitializeBaseData("Test", std::move(label)), Text(std::move(text)) {}
  // For a popup that already lies in the scene: no template is named, the object itself is handed
  // over.
  NoteData(const Ref<PopupBase>& placed) : PopupInitializeBaseData(placed) {}
  std::string Text;
};

struct NotePopup : PopupOf<NoteData, std::string> {
  // One string for all the popups, so that the order of events between different ones can be read
  // from it. It outlives a test, so a test that compares it relies on what was taken or left
  // before.
  static std::string& Log() { return Engine::Single<std::string>(); }
  void Initialize(const NoteData& data) override {
    // Stands for a popup whose set-up fails. The exception has to reach whoever asked for the
    // popup as an error of the stream.
    if (data.Text == "broken") throw std::runtime_error("broken");
    text = data.Text;
  }
  void OnOpened() override { Log() += "+" + text; }
  void OnClosed() override { Log() += "-" + text; }
  // Answers the one who asked; the answer is handed on when the popup has gone, as AskingIsOneCall
  // shows.
  void Say(std::string answer) { AnswerWith(std::move(answer)); }
  // Keeps the back button from closing this popup. Close() called from code still works on it.
  void Lock() { isLockedBackButton = true; }
  std::string text;
};
REGISTER(NotePopup)

struct NoteLine : ScrollerCellViewBase {
  FIELDS(NoteLine)
};
REGISTER(NoteLine)

namespace {

using Status = PopupBase::StatusType;
using Note = Ref<NotePopup>;

class Popups : public testing::Test {
protected:
  Popups() {
    // The motion does not start by itself: the TweenGroup written below names it as an inward
    // tween and so decides when it runs.
    const std::string motion = "  - Engine.TweenAnimation: {kind: Scale, from: 0, duration: 0.1, playsByItself: false}\n";
    // The name serves three times, as file name, as object name and as the target by which the
    // TweenGroup finds the animation, so these must agree.
    const auto popup = [&](const std::string& name, const std::string& fields, const std::string& children = "") {
      folder.Write("templates/ui/popups/Test/" + name + ".yaml", "name: " + name + "\ncomponents:\n  - NotePopup: {" + fields + "}\n" +
                                                                     motion + "  - TweenGroup: {inwardTweens: [{tweenAnimation: " + name +
                                                                     "}]}\n" + children);
    };
    popup("Plain", "");
    popup("Shy", "hiddenIfForwardOpenedPopup: true");
    popup("Light", "ignoreBehindPopup: true");
    // Its child has a fade of its own from 0 to 1, which makes it visible whether the lines start
    // with the popup or too early.
    popup("Listed", "",
          "children: [{name: line, components: [CanvasGroup, {NoteLine: {tweenInfo: {fadeTweens: [{target: line, from: 0, to: 1}]}}}]}]");
    // A template without any popup component, to be refused when it is opened.
    folder.Write("templates/ui/popups/Test/Empty.yaml", "name: Empty");
  }

  // Not part of the constructor, because one test has to ask for a popup while there is no layer
  // yet. Latest() and filter can be used only after this call.
  void MakeLayer() {
    layer = stage.Spawn<PopupInitializer>();
    filter = layer->Host()->FindBelow("filterCanvas")->GetComponent<Engine::Canvas>();
  }
  static PopupManager& Manager() { return PopupManager::Instance(); }
  // The popup, still on its way.
  Note Begin(const NoteData& data) {
    Manager().OpenPopup<NotePopup>(data).Subscribe();
    return Latest();
  }
  // A popup that has just been asked for is the last child of "root", even if it still waits for
  // its turn. Before the first one there are no children, and back() must not be called.
  Note Latest() const { return layer->Host()->FindBelow("root")->Transform()->Children().back()->GetComponent<NotePopup>(); }
  // Twelve frames are 0.4 s. That leaves room for a popup behind to hide, three frames, and for
  // this one to open, three more.
  Note Open(const NoteData& data) {
    const Note popup = Begin(data);
    stage.Frames(12);
    EXPECT_EQ(popup->NowStatus(), Status::Opened) << data.Label;
    return popup;
  }
  static int OrderOf(const Ref<PopupBase>& popup) { return popup->GetComponent<Engine::Canvas>()->SortingOrder(); }
  // The event carries the ID of the popup in front at this moment, as the real button would send
  // it, and 0 if none is open.
  static void PressBack() { Events::PopupBackButtonOrderEvent::Get(Manager().ForegroundPopupID()).PublishGlobal(); }
  // Reads and empties the log in one step, so each comparison sees only what has happened since
  // the last.
  static std::string TakeLog() { return std::exchange(NotePopup::Log(), {}); }

  Engine::ContentFolder folder;
  Engine::Stage stage;
  Ref<PopupInitializer> layer;
  Ref<Engine::Canvas> filter;
  Trace trace;
};

TEST_F(Popups, EachOpensAboveTheOthersAndTheShadeLiesBelowTheFrontOne) {
  MakeLayer();
  EXPECT_FALSE(filter->Enabled());
  // The popup is turned into its text while it is alive, so the trace shows that Initialize ran
  // with the right data before the popup was delivered.
  trace.Follow(Manager().OpenPopup<NotePopup>({"Plain", "a"}).Select([](const Note& popup) { return popup->text; }));
  const Note a = Latest();
  EXPECT_EQ(a->NowStatus(), Status::Opening);
  EXPECT_FALSE(a->Interactable());
  stage.Frames(6);
  EXPECT_EQ(trace.Take(), "a |");
  EXPECT_TRUE(a->Interactable());
  // Each popup takes three steps of sorting order and the filter lies two below the front one: 3
  // and 1 for the first, 6 and 4 for the second.
  EXPECT_EQ(OrderOf(a), 3);
  EXPECT_EQ(filter->SortingOrder(), 1);

  const Note b = Open({"Plain", "b"});
  EXPECT_NE(a->RegisterID(), b->RegisterID());
  EXPECT_EQ(OrderOf(b), 6);
  EXPECT_EQ(filter->SortingOrder(), 4);
  EXPECT_TRUE(Manager().IsOpened("Test", "Plain"));

  trace.Follow(a->Close());  // not the front one
  // It stops counting as open as soon as the close begins, although its motion still runs and its
  // object is there for some frames more.
  EXPECT_FALSE(Manager().IsOpened(a));
  EXPECT_TRUE(Manager().IsExistClosingPopup());
  stage.Frames(6);
  EXPECT_EQ(trace.Take(), ". |");
  EXPECT_FALSE(a);
  // The closing of "a" is written after the opening of "b": a popup behind runs its own motion and
  // leaves the front one alone.
  EXPECT_EQ(TakeLog(), "+a+b-a");

  // Without motion the filter and the front ID are reset within the call, while the object goes
  // with the next frame. OnClosed is not called on this way, so the log stays empty.
  Manager().CloseAll(false);
  EXPECT_FALSE(filter->Enabled());
  EXPECT_EQ(Manager().ForegroundPopupID(), 0u);
  stage.Frames();
  EXPECT_FALSE(b);
  EXPECT_EQ(TakeLog(), "");
}

TEST_F(Popups, WhatCannotBeOpenedOrClosedSaysWhyAndChangesNothing) {
  const auto open = [](const NoteData& data) { return Trace::Of(Manager().OpenPopup<NotePopup>(data).AsUnit()); };
  // There is no layer yet, so the request itself has to fail with a message instead of waiting.
  EXPECT_EQ(open({"Plain"}), "!初期化が完了していません");
  MakeLayer();
  EXPECT_EQ(Trace::Of(Manager().ClosePopup(1)), "!開いているポップアップが存在しません");
  EXPECT_EQ(open({"Nowhere"}), "!指定されたカテゴリ名とIDのポップアップは存在しません");
  EXPECT_EQ(open({"Empty"}), "!PopupSettingsにポップアップPrefabが設定されていません");
  EXPECT_EQ(open({"Plain", "broken"}), "!broken");
  // None of the failed requests may leave a popup registered or the filter on, which would block
  // the touches on everything behind it.
  EXPECT_FALSE(Manager().IsOpened());
  EXPECT_FALSE(filter->Enabled());

  const Note note = Begin({"Plain"});
  EXPECT_EQ(Trace::Of(note->Close()), "!ステータスがOpeningであるため、閉じることができません");
  // Turning over the lowest bit gives an ID that is surely different from that of the one open
  // popup.
  EXPECT_EQ(Trace::Of(Manager().ClosePopup(note->RegisterID() ^ 1)), "!存在しないIDのポップアップです");
  // A popup type that the template does not carry; the object is found but cannot be handed over
  // as this type.
  struct Other : PopupOf<PopupInitializeBaseData> {};
  EXPECT_EQ(Trace::Of(Manager().OpenPopup<Other>({"Test", "Plain"}).AsUnit()), "!指定された型に変換できませんでした");
  EXPECT_TRUE(Manager().IsOpened(note));
}

TEST_F(Popups, AShyOneGoesBeforeItIsCoveredAndComesBack) {
  MakeLayer();
  const Note shy = Open({"Shy", "s"});
  const Note cover = Begin({"Plain", "c"});
  EXPECT_EQ(shy->NowStatus(), Status::Hiding);
  EXPECT_EQ(cover->NowStatus(), Status::Closed);  // it waits for the room
  stage.Frames(10);
  EXPECT_EQ(shy->NowStatus(), Status::Hidden);
  EXPECT_EQ(cover->NowStatus(), Status::Opened);
  cover->Close().Subscribe();
  stage.Frames(12);
  EXPECT_EQ(shy->NowStatus(), Status::Opened);
  EXPECT_TRUE(shy->Interactable());
  // Hiding writes no "-s", for the popup is not closed, but its return calls OnOpened a second
  // time. Code in OnOpened has to bear being run again.
  EXPECT_EQ(TakeLog(), "+s+c-c+s");

  // "Light" ignores what lies behind it, so the shy one stays open although it is covered.
  Open({"Light"});
  EXPECT_EQ(shy->NowStatus(), Status::Opened);
}

TEST_F(Popups, OneThatCoversAnOpeningPopupWaitsForIt) {
  MakeLayer();
  // Both are asked for in the same frame. The first must finish opening, then hide, and only then
  // may the second open: three motions of three frames, inside the sixteen stepped here.
  const Note shy = Begin({"Shy"}), cover = Begin({"Plain"});
  stage.Frames(2);
  EXPECT_EQ(shy->NowStatus(), Status::Opening);
  stage.Frames(14);
  EXPECT_EQ(shy->NowStatus(), Status::Hidden);
  EXPECT_EQ(cover->NowStatus(), Status::Opened);
}

TEST_F(Popups, TheLinesOfOneThatWaitedComeInWithIt) {
  MakeLayer();
  Open({"Shy"});
  const Note listed = Begin({"Listed"});
  while (listed->NowStatus() == Status::Closed) stage.Frames();
  const auto line = listed->Host()->FindBelow("line")->GetComponent<Engine::CanvasGroup>();
  // The popup has just left Closed. Had the line's fade begun when the object was made, it would
  // be over by now and the line would stand there before its popup.
  EXPECT_EQ(line->Alpha(), 0);
  stage.Frames(10);
  EXPECT_EQ(line->Alpha(), 1);
}

TEST_F(Popups, WhoWaitsIsLetGoWhenAllAreClosed) {
  MakeLayer();
  const Note shy = Open({"Shy"});
  trace.Follow(Manager().OpenPopup<NotePopup>({"Plain"}).AsUnit());
  trace.Follow(shy->WhenGone());
  Manager().CloseAll();
  stage.Frames(10);
  // One value and two ends: both streams finish, though only one of them has something to deliver.
  // A stream without an end would leave its caller waiting for good.
  EXPECT_EQ(trace.Take(), ". | |");
  // The same when the object of an open one is destroyed.
  const Note lost = Open({"Plain"});
  // No Close() is called here; the manager has to notice the loss by itself and free the filter.
  Destroy(Ref<SceneObject>(lost->Host()));
  stage.Frames();
  EXPECT_FALSE(Manager().IsOpened());
  EXPECT_FALSE(filter->Enabled());
}

TEST_F(Popups, TheBackButtonClosesTheFrontOneUnlessSomethingKeepsIt) {
  MakeLayer();
  const Note a = Open({"Plain", "a"}), b = Open({"Plain", "b"});
  b->Lock();
  // The lock turns the press away, and it must not fall through to the popup behind either.
  PressBack();
  EXPECT_EQ(b->NowStatus(), Status::Opened);
  // Who stops waiting for a close does not lock the others' back buttons; the object stays.
  b->Close().Subscribe().Dispose();
  // "b" is still on its way out and in front, so this press may not reach "a".
  PressBack();
  EXPECT_EQ(a->NowStatus(), Status::Opened);
  stage.Frames(6);
  EXPECT_EQ(b->NowStatus(), Status::Closed);
  PressBack();
  EXPECT_EQ(a->NowStatus(), Status::Closing);
  stage.Frames(6);
  EXPECT_FALSE(a);
  // Nobody was left to wait for the end of the close, and the closed popup's object remains; "a",
  // whose close was not given up, is gone.
  EXPECT_TRUE(b);
}

TEST_F(Popups, OneOfTheSceneIsLentToTheLayerAndComesHome) {
  MakeLayer();
  const Ref<SceneObject> home = stage.Place("home", {0, 0}, {100, 100});
  const Ref<SceneObject> object = Engine::NewObject("placed", Ref<Engine::Transform>(home->Transform()));
  // Switched off at home, so the test can tell that lending switches it on and the return restores
  // it.
  object->SetActive(false);
  const Note placed = object->AddComponent<NotePopup>();
  // Twice over, first by its own Close() and then by CloseAll(), because both ways must bring the
  // object home. The second round also proves that it can be lent again.
  for (const bool isAtOnce : {false, true}) {
    const Note popup = Open({placed});
    EXPECT_EQ(popup, placed);
    EXPECT_TRUE(placed->Transform()->IsBelow(*Manager().Root()));
    EXPECT_EQ(Trace::Of(Manager().OpenPopup<NotePopup>({placed}).AsUnit()), "!既に開いているポップアップです");
    if (isAtOnce)
      Manager().CloseAll();
    else
      placed->Close().Subscribe();
    stage.Frames(4);
    EXPECT_EQ(placed->Transform()->Parent()->Host(), home.Get());
    EXPECT_FALSE(object->ActiveSelf());
  }
  // Closed in the middle of its motion and opened again in the same frame, it does not take the old motion's end for its own.
  Begin({placed});
  stage.Frames(1);
  Manager().CloseAll();
  // The first opening was one frame into its three. If its end still counted, the popup would be
  // Opened too soon.
  Begin({placed});
  EXPECT_EQ(placed->NowStatus(), Status::Opening);
  stage.Frames(6);
  EXPECT_EQ(placed->NowStatus(), Status::Opened);
}

TEST_F(Popups, WhatLiesBehindStaysDarkFromOneToTheNextAndForAMomentAfterTheLast) {
  // The parts are set up before the shade starts its work: 0.7 is the full darkness all later
  // checks compare with.
  const auto shade = stage.Spawn<PopupShade>([](PopupShade& made) {
    for (const auto& part : made.GetComponentsInChildren<Engine::Image>(true)) {
      part->Host()->AddComponent<Engine::Canvas>();
      part->SetColor(Colour::Black.WithAlpha(0.7f));
    }
  });
  MakeLayer();
  EXPECT_FLOAT_EQ(shade->Darkness(), 0);
  const Note a = Open({"Plain"});
  EXPECT_FLOAT_EQ(shade->Darkness(), 0.7f);
  const Note b = Begin({"Plain"});
  // Checked in every frame, since a gap between two shades would last only a few frames and a
  // check at the end would miss it.
  for (int frame = 0; frame < 12; ++frame) {
    stage.Frames();
    EXPECT_NEAR(shade->Darkness(), 0.7f, 0.001f) << frame;
  }
  b->Close().Subscribe();
  stage.Frames(12);
  EXPECT_NEAR(shade->Darkness(), 0.7f, 0.001f);

  trace.Follow(a->Close());
  while (trace.Take().empty()) stage.Frames();
  EXPECT_NEAR(shade->Darkness(), 0.7f, 0.001f);
  EXPECT_FALSE(filter->Enabled());  // touches need not wait for it
  // Stay holds the darkness for as long as nobody calls Lift; twelve frames would otherwise be
  // enough for it to fade.
  shade->Stay();
  stage.Frames(12);
  EXPECT_NEAR(shade->Darkness(), 0.7f, 0.001f) << "until it is told otherwise";
  shade->Lift();
  stage.Frames(12);
  EXPECT_FLOAT_EQ(shade->Darkness(), 0);
}

// Waits for one popup after the other. A popup closed without an answer gives an empty optional,
// written down as "nothing". The routine keeps the bare pointer across its waits, so the trace
// must outlive it.
Routine AskTwice(Trace* trace) {
  trace->Add((co_await Show<NotePopup>({"Plain", "first"})).value_or("nothing"));
  trace->Add((co_await Show<NotePopup>({"Plain", "second"})).value_or("nothing"));
}

TEST_F(Popups, AskingIsOneCall) {
  MakeLayer();
  const Routine routine = AskTwice(&trace);
  stage.Frames(6);
  Latest()->Say("yes");
  // The answer is given but not yet handed over, as the popup is still closing.
  EXPECT_EQ(trace.Take(), "");
  // Long enough for the first to close and for the second, which is asked for after that, to open;
  // the back button needs it in front.
  stage.Frames(12);
  EXPECT_EQ(trace.Take(), "yes");
  PressBack();
  stage.Frames(6);
  EXPECT_EQ(trace.Take(), "nothing");
  EXPECT_TRUE(routine.HasEnded());
}

}  // namespace
}  // namespace Radez::QV::UI::Popup
