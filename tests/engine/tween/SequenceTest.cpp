/*
 * Checks when the parts of a sequence begin and end, by letting them write notes that carry the
 * number of the current frame. The fixture's Part animates the one shared value, so each part
 * takes over where the one before it left off. Frames moves the counter and the engine together,
 * and the tests compare the collected notes and the value. Covered are nesting, completing,
 * killing, playing backwards, looping, an empty sequence and a part that is killed early.
 */
#include "engine/tween/Sequence.h"

#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "engine/core/FrameLoop.h"
#include "tests/support/Trace.h"

namespace Engine {
namespace {

// Parts that write down when they begin and end, in tenths of a second.
class Sequences : public testing::Test {
protected:
  void Frames(int count) {
    for (int i = 0; i < count; ++i) {
      // Counted up before the step, so that notes written during the step carry that frame's
      // number.
      ++now;
      FrameLoop::Step(0.1s);
    }
  }
  void Note(const std::string& what) { trace.Add(what + "@" + std::to_string(now)); }
  // "name@3" stands for a beginning in frame 3 and "/name@5" for an end in frame 5. The start
  // value is read through the getter, so where a part begins depends on what ran before it.
  Tween Part(const std::string& name, Seconds duration, float end = 1) {
    return Animate([this] { return value; }, [this](float v) { value = v; }, end, duration)
        .Ease(Ease::Linear)
        .OnStart([this, name] { Note(name); })
        .OnComplete([this, name] { Note("/" + name); });
  }

  int now = 0;
  float value = 0;
  Trace trace;
};

TEST_F(Sequences, StartEachPartAtItsTime) {
  // Where one ends, the next begins in the same frame.
  const Sequence inner = NewSequence();
  // A nested sequence keeps its own times: it takes 0.2s in all, of which the first 0.1s is
  // silence.
  inner.AppendInterval(0.1s).Append(Part("inner", 0.1s));
  trace.Follow(inner.Completed());
  const Sequence sequence = NewSequence();
  sequence.Append(Part("a", 0.3s)).Join(Part("b", 0.1s).Delay(0.1s)).AppendCallback([this] { Note("call"); });
  // Prepend shifts what is already there by 0.2s. So c, inserted at 0.2s, begins at 0.4s; a ends
  // at 0.5s, the interval lasts to 0.7s, and the part inside the nested sequence runs from 0.8s to
  // 0.9s.
  sequence.AppendInterval(0.2s).Append(inner).Insert(0.2s, Part("c", 0.1s)).Prepend(Part("first", 0.2s));
  sequence.OnComplete([this] { Note("end"); });
  EXPECT_NEAR(sequence.Duration().count(), 0.9, 1e-9);
  Frames(12);
  EXPECT_EQ(trace.Take(), "first@1 /first@2 a@2 b@3 /b@4 c@4 /a@5 /c@5 call@5 inner@8 /inner@9 . | end@9");
}

TEST_F(Sequences, AreCompletedPartByPartOrKilledWithoutAWord) {
  for (const bool isKilled : {false, true}) {
    value = 0;
    now = 0;
    const Tween last = Part("c", 1s, 3);
    const Tween sequence =
        NewSequence().Append(Part("a", 0.4s)).Append(Part("b", 1s, 2)).AppendCallback([this] { Note("call"); }).Append(last);
    sequence.OnComplete([this] { Note("end"); });
    // The first part takes four frames and brings the value to 1; five of the ten frames of the
    // second, from 1 to 2, make it 1.5.
    Frames(9);
    EXPECT_EQ(trace.Take(), "a@1 /a@4 b@4");
    EXPECT_FLOAT_EQ(value, 1.5f);
    last.Play();  // the sequence drives it alone
    // Has no effect on a part that belongs to a sequence, otherwise "c" would already be noted and
    // the value would be 3.
    last.Complete();
    if (isKilled)
      sequence.Kill();
    else
      sequence.Complete();
    // Completing runs through all that is left, in order and within the call: the rest of b, the
    // callback, then c from its beginning to its end. Killing notes nothing and leaves the value
    // where it is.
    EXPECT_EQ(trace.Take(), isKilled ? "" : "/b@9 call@9 c@9 /c@9 end@9");
    EXPECT_FLOAT_EQ(value, isKilled ? 1.5f : 3.0f);
    last.Kill();  // harmless
    Frames(2);
    EXPECT_EQ(trace.Take(), "");
  }
}

// How a window opens and closes with one sequence that is kept.
TEST_F(Sequences, ArePlayedThereAndBackAndThereAgain) {
  const Sequence sequence = NewSequence();
  sequence.AppendCallback([this] { Note("call"); }).Append(Part("a", 0.2s, 10)).Append(Part("b", 0.2s, 20));
  // Without Keep it could not be played again once it has ended.
  sequence.Pause().Keep();
  for (int i = 0; i < 2; ++i) {
    now = 0;
    sequence.GoTo(0s).Play();
    trace.Follow(sequence.Completed());
    Frames(5);
    // The parts tell their beginning only the first time, while the callback and the ends are told
    // again in the second round.
    EXPECT_EQ(trace.Take(), i == 0 ? "call@1 a@1 /a@2 b@2 /b@4 . |" : "call@1 /a@2 /b@4 . |");
    // Going to the end sets the value to 20 at once. On the way back neither the callback nor the
    // parts write anything; only Rewound reports, when the start is reached.
    sequence.GoTo(sequence.Duration()).PlayBackwards();
    trace.Follow(Rewound(sequence));
    EXPECT_EQ(value, 20);
    Frames(1);
    EXPECT_FLOAT_EQ(value, 15);
    Frames(2);
    EXPECT_FLOAT_EQ(value, 5);
    EXPECT_EQ(trace.Take(), "");
    Frames(1);
    EXPECT_EQ(value, 0);
    EXPECT_EQ(trace.Take(), ". |");
  }
  // One that is shown for the first time while it goes away stands at its end first.
  const Sequence closing = NewSequence();
  // The second part takes no time, so one frame back from 20 already lies in the middle of the
  // first, at 5.
  closing.Append(Part("a", 0.2s, 10)).Append(Part("b", 0s, 20)).Keep();
  closing.GoTo(closing.Duration()).PlayBackwards();
  EXPECT_EQ(value, 20);
  Frames(1);
  EXPECT_FLOAT_EQ(value, 5);
}

TEST_F(Sequences, LoopAsAWhole) {
  struct Case {
    LoopKind kind;
    const char* values;
    const char* calls;
  };
  // Both kinds show the same values, since there and back looks the same from either end. The
  // callback tells them apart: a restarted round calls it again in frame 6, a round that runs
  // backwards does not.
  for (const Case& each : {Case{LoopKind::Restart, "5 10 5 0 5 10 5 0 ", "call@2 call@6 end@8"},
                           Case{LoopKind::BackAndForth, "5 10 5 0 5 10 5 0 ", "call@2 end@8"}}) {
    now = 0;
    value = 0;
    std::string values;
    // The empty functions take away the notes that Part has set up, which leaves only those of the
    // callback and the end.
    const auto part = [this](float end) { return Part("", 0.2s, end).OnStart({}).OnComplete({}); };
    const Tween sequence = NewSequence().Append(part(10)).AppendCallback([this] { Note("call"); }).Append(part(0)).Loops(2, each.kind);
    sequence.OnStep([&] { values += std::to_string(std::lround(value)) + " "; }).OnComplete([this] { Note("end"); });
    Frames(9);
    EXPECT_EQ(values, each.values);
    EXPECT_EQ(trace.Take(), each.calls);
  }
}

TEST_F(Sequences, EmptyOnesCompleteInTheNextFrame) {
  const Sequence sequence = NewSequence();
  sequence.OnComplete([this] { Note("end"); }).Keep();
  trace.Follow(sequence.Completed());
  // Not even an empty sequence reports inside the call that builds it or turns it round; both ends
  // wait for the next frame.
  EXPECT_EQ(trace.Take(), "");
  Frames(1);
  EXPECT_EQ(trace.Take(), "end@1 . |");
  sequence.GoTo(0s).PlayBackwards();
  trace.Follow(Rewound(sequence));
  EXPECT_EQ(trace.Take(), "");
  Frames(1);
  EXPECT_EQ(trace.Take(), ". |");
}

TEST_F(Sequences, GoOnWithoutAPartThatIsGone) {
  const Tween gone = Part("gone", 0.2s);
  const Sequence sequence = NewSequence();
  sequence.Append(gone).Append(Part("b", 0.1s));
  sequence.Ease(Ease::InQuad);  // bends the whole time: a quarter of it after half
  // The time of the killed part stays: b still begins at 0.2s of 0.3s. With the ease, two frames
  // of three reach only 4/9 of the time, about 0.13s, so b begins and ends in the third.
  gone.Kill();
  Frames(3);
  EXPECT_EQ(trace.Take(), "b@3 /b@3");
}

}  // namespace
}  // namespace Engine
