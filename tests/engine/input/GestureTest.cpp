/*
 * Checks how raw finger events become enter, exit, down, up, click, drag and drop on objects. The
 * fixture replaces the input surface with piles of objects a hundred pixels wide, so the x of a
 * finger decides what it touches. Events are queued by Press, Move and Release, and take effect
 * when Next runs a frame and returns what the objects heard, in order. The tests compare these
 * traces, and some also change the objects or the running event between frames.
 */
#include <gtest/gtest.h>

#include "engine/core/Transform.h"
#include "engine/input/Input.h"
#include "tests/support/Trace.h"

namespace Engine {
namespace {

// A control that always handles what its text names, and can refuse clicks.
class Pad : public PointerTrigger {
  FIELDS(Pad, (std::vector<PointerKind>, kinds), (bool, allowsClicks, true))
public:
  void SetUp(std::vector<PointerKind> handled) { kinds = std::move(handled); }
  void Refuse() { allowsClicks = false; }

protected:
  bool Takes(PointerKind kind) const override { return std::find(kinds.begin(), kinds.end(), kind) != kinds.end(); }
  // Asked at the release, so a control can still refuse after it has been pressed.
  bool AllowsClicks() const override { return allowsClicks; }
};
REGISTER(Pad)

using enum PointerKind;

// Objects in a row, a hundred pixels wide each: list > button > label, and a slot beside them.
class Fingers : public testing::Test {
protected:
  void SetUp() override {
    // SetSurface returns the surface that was there before, which TearDown puts back so that later
    // tests find it.
    canvases = Input::SetSurface({.FrontMost =
                                      [this](vec2 point, const Ref<SceneObject>& except) {
                                        const auto place = static_cast<std::size_t>(point.x / 100);
                                        // Any x beyond the last pile falls into the last one,
                                        // which is empty at the start.
                                        const auto& pile = place < piles.size() ? piles[place] : piles.back();
                                        // The first match wins, so the front of the list is
                                        // nearest to the finger. Destroyed and inactive objects
                                        // are passed over, and so is whatever hangs below except,
                                        // so that a dragged object does not hide the target of its
                                        // drop.
                                        for (const Ref<SceneObject>& object : pile)
                                          if (object && object->ActiveInHierarchy() &&
                                              !(except && object->Transform()->IsBelow(*except->Transform())))
                                            return object;
                                        return Ref<SceneObject>();
                                      },
                                  .PixelsPerUnit = [] { return 2.0f; }});
    list = Make("list", {}, {BeginDrag, Drag, EndDrag});
    button = Make("button", list->Transform(), {Down, Up, Click});
    // Only the label lies in the first pile and it has no Pad: presses have to climb from it to
    // the button, and drags on to the list.
    label = NewObject("label", button->Transform());
    slot = Make("slot", {}, {Enter, Exit, Drop});
    piles = {{label}, {list}, {slot}, {}};
  }
  void TearDown() override { Input::SetSurface(canvases); }
  TouchSurface canvases;

  Ref<SceneObject> Make(const std::string& name, const Ref<Transform>& parent, std::vector<PointerKind> kinds) {
    const Ref<SceneObject> object = NewObject(name, parent);
    const Ref<Pad> pad = object->AddComponent<Pad>();
    // Subscribes to a stream only if its kind is listed. The inner function outlives Make and
    // therefore copies the name, while the outer one may use references.
    const auto follow = [&](const Observable<PointerEventRef>& stream, PointerKind kind, const char* what) {
      if (std::find(kinds.begin(), kinds.end(), kind) == kinds.end()) return;
      stream.Subscribe([this, name, what](const PointerEventRef& event) {
        // Keeps the shared event itself, so tests can read its state later or change it while the
        // finger is down.
        last = event;
        trace.Add(name + "." + what);
      });
    };
    follow(pad->OnPointerEnter(), Enter, "enter");
    follow(pad->OnPointerExit(), Exit, "exit");
    follow(pad->OnPointerDown(), Down, "down");
    follow(pad->OnPointerUp(), Up, "up");
    follow(pad->OnPointerClick(), Click, "click");
    follow(pad->OnBeginDrag(), BeginDrag, "begin");
    follow(pad->OnDrag(), Drag, "drag");
    follow(pad->OnEndDrag(), EndDrag, "end");
    follow(pad->OnDrop(), Drop, "drop");
    return object;
  }
  // The y is 0 throughout because the piles look only at x.
  void Put(WindowEvent::Kind kind, float x, std::int64_t finger = 7) { Input::Put({.kind = kind, .finger = finger, .position = {x, 0}}); }
  void Press(float x) { Put(WindowEvent::Kind::FingerDown, x); }
  void Move(float x) { Put(WindowEvent::Kind::FingerMoved, x); }
  void Release(float x) { Put(WindowEvent::Kind::FingerUp, x); }
  std::string Next() {
    FrameLoop::Step();
    return trace.Take();
  }

  std::vector<std::vector<Ref<SceneObject>>> piles;
  Ref<SceneObject> list, button, label, slot;
  PointerEventRef last;
  Trace trace;
};

TEST_F(Fingers, ClickWhatTheyPressAndLeave) {
  Press(10);
  Release(10);
  EXPECT_EQ(Next(), "button.down button.up button.click") << "both in one frame";
  Press(10);
  // A way of 15 pixels is still a click, while the 21 pixels in the next test begin a drag.
  Move(25);
  Release(25);
  EXPECT_EQ(Next(), "button.down button.up button.click") << "a shaky finger";
  Press(10);
  Next();
  const Ref<SceneObject> cover = NewObject("cover");
  // The release now finds the cover in front instead of the button, so the button hears up without
  // click.
  piles[0].insert(piles[0].begin(), cover);
  Release(10);
  EXPECT_EQ(Next(), "button.up") << "covered while held";
  // The pile keeps its reference, but FrontMost skips a destroyed object, so the label can be hit
  // again.
  Destroy(cover);
  Next();
  Press(10);
  Next();
  button->GetComponent<Pad>()->Refuse();
  Release(10);
  EXPECT_EQ(Next(), "button.up");
}

TEST_F(Fingers, DragTheListUnderAButtonUnlessItIsLocked) {
  Press(10);
  Move(31);
  Move(150);
  // Releasing at a new place counts as a move as well, hence three drags; the release at 90 below
  // adds none.
  Release(160);
  EXPECT_EQ(Next(), "button.down list.begin list.drag list.drag list.drag button.up list.end");
  Press(10);
  Move(90);
  Release(90);
  EXPECT_EQ(Next(), "button.down list.begin list.drag button.up list.end") << "no click although the finger is still there";
  Press(10);
  Next();
  // With the list switched off nobody takes the drag, so a way of 80 pixels still ends in a click.
  list->GetComponent<Pad>()->SetEnabled(false);
  Move(90);
  Release(90);
  EXPECT_EQ(Next(), "button.up button.click");
}

TEST_F(Fingers, TapNothingThatTheyTurnOrFlick) {
  const Ref<SceneObject> hero = Make("hero", {}, {Click, Drag});
  // Lets the drag begin with the first pixel. The click has its own limit: one pixel does not
  // spoil it.
  hero->GetComponent<Pad>()->SetDragThreshold(0);
  piles[1] = {hero};
  Press(150);
  Move(151);
  Release(151);
  EXPECT_EQ(Next(), "hero.drag hero.click") << "a finger that trembles";
  Press(150);
  Move(171);
  // Returns to where the press began, yet there is no click: the farthest point of the way counts,
  // not the last.
  Move(150);
  Release(150);
  EXPECT_EQ(Next(), "hero.drag hero.drag") << "there and back";

  // On this one the finger may slide, until somebody behind it follows the way.
  const Ref<SceneObject> member = Make("member", {}, {Down, Click}), stage = Make("stage", {}, {Down});
  // The member has no use for drags, so a slide of 40 pixels is still a click.
  piles[1] = {member};
  const auto slide = [&] {
    Press(150);
    Move(190);
    Release(190);
    return Next();
  };
  EXPECT_EQ(slide(), "member.down member.click");
  // Passes the press on to the stage, and from then on the same slide no longer clicks.
  PointerTrigger::Of(member)->OnPointerDown().Subscribe([&](const PointerEventRef& event) { Pointer::Send(event, Down, stage); });
  EXPECT_EQ(slide(), "member.down stage.down");
}

TEST_F(Fingers, AnswerEveryPressOnce) {
  Press(10);
  Next();
  // A pressed object that vanishes gets its up in the next frame, and the real release later
  // brings no second one.
  button->SetActive(false);
  EXPECT_EQ(Next(), "button.up");
  button->SetActive(true);
  Release(10);
  EXPECT_EQ(Next(), "");

  Press(10);
  Move(60);
  Next();
  button->SetActive(false);
  EXPECT_EQ(Next(), "button.up");
  // This up reports the place of the press although the finger has moved 50 pixels, so the
  // distance measured from it is zero.
  EXPECT_EQ(last->Position, last->PressPosition) << "no flick comes of it";
  Move(150);
  Release(150);
  EXPECT_EQ(Next(), "list.drag list.end") << "a button that scrolls out of sight does not end the drag";
  button->SetActive(true);

  using enum WindowEvent::Kind;
  // Both ends cut the gesture off: the finger is over the slot, but up, end and exit come without
  // a drop, and the release afterwards is ignored.
  for (const WindowEvent::Kind end : {FingerLost, Hidden}) {
    Press(10);
    Move(250);
    Next();
    Put(end, 250);
    Release(250);
    EXPECT_EQ(Next(), "button.up list.end slot.exit") << "nothing is dropped";
    EXPECT_TRUE(last->HasEnded);
  }
}

TEST_F(Fingers, CarryALiftedCopyToASlot) {
  Press(10);
  Move(60);
  EXPECT_EQ(Next(), "button.down list.begin list.drag");
  // After a while the game lifts a copy that hangs at the finger and would catch its own drop.
  const Ref<SceneObject> copy = Make("copy", {}, {BeginDrag, Drag, Up, EndDrag});
  // Puts the copy in front everywhere, so the slot can be reached only if the search leaves out
  // what is being dragged.
  for (auto& pile : piles) pile.insert(pile.begin(), copy);
  copy->GetComponent<Pad>()->OnPointerUp().Subscribe([copy] { Destroy(copy); });
  std::string dropped;
  slot->GetComponent<Pad>()->OnDrop().Subscribe([&](const PointerEventRef& event) { dropped = event->DragTarget->Name(); });
  const PointerEventRef running = last;
  // Swaps the targets of the running event. The next frame settles it without any finger event:
  // the old targets get up and end, the copy gets begin.
  running->Selected = running->PressTarget = running->DragTarget = copy;

  EXPECT_EQ(Next(), "button.up list.end copy.begin");
  Move(250);
  EXPECT_EQ(Next(), "slot.enter copy.drag");
  Release(250);
  // The drop comes before the up, so the slot can still read the name of the copy before its own
  // handler destroys it. The copy still hears its end.
  EXPECT_EQ(Next(), "slot.drop copy.up copy.end slot.exit");
  EXPECT_EQ(dropped, "copy");
}

TEST_F(Fingers, HandTheirPressToWhoeverStandsBehind) {
  const Ref<SceneObject> stage = Make("stage", {}, {Down});
  list->Transform()->SetParent(stage->Transform());
  PointerTrigger::Of(button)->OnPointerDown().Subscribe(
      [&](const PointerEventRef& event) { EXPECT_EQ(Pointer::Send(event, Down, list), stage); });
  Press(10);
  EXPECT_EQ(Next(), "button.down stage.down");
}

TEST_F(Fingers, ComeOneAtATimeWhenAsked) {
  using enum WindowEvent::Kind;
  // The second finger comes and goes while the first is held, all within one frame, so the trace
  // shows how the two interleave.
  const auto bothHands = [&] {
    Put(FingerDown, 10, 1);
    Put(FingerDown, 250, 2);
    Put(FingerMoved, 270, 2);
    Put(FingerUp, 10, 1);
    Put(FingerUp, 270, 2);
    return Next();
  };
  EXPECT_EQ(bothHands(), "button.down slot.enter button.up button.click slot.exit");
  Input::SetMultiTouch(false);
  // The finger that comes second is ignored from down to up, so the slot hears nothing.
  EXPECT_EQ(bothHands(), "button.down button.up button.click");
}

TEST_F(Fingers, CanBeAskedForInEveryFrame) {
  const auto now = [&] {
    FrameLoop::Step();
    const Input::Touch& touch = Input::Primary();
    // Went down and went up hold for one frame only, while the position stays after the release,
    // as the lone 30 below shows.
    return std::string(touch.WentDown ? "down " : "") + (touch.IsHeld ? "held " : "") + (touch.WentUp ? "up " : "") +
           std::to_string(static_cast<int>(touch.Position.x)) + (Input::BackReleased() ? " back" : "");
  };
  Press(10);
  EXPECT_EQ(now(), "down held 10");
  Move(20);
  EXPECT_EQ(now(), "held 20");
  Release(30);
  Input::Put({.kind = WindowEvent::Kind::KeyUp, .key = Key::Back});
  EXPECT_EQ(now(), "up 30 back");
  EXPECT_EQ(now(), "30");
  Press(10);
  // A tap within a single frame sets all three marks, so code that asks once per frame does not
  // miss it.
  Release(10);
  EXPECT_EQ(now(), "down held up 10");
}

}  // namespace
}  // namespace Engine
