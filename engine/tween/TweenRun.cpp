/*
 * Keeps the time of a tween and writes its value. Once a frame Loop steps the runs in its list.
 * Step moves the time, and Drive, which jumps and sequences use too, begins the tween if needed,
 * writes the moment and calls the functions. A run's `turn` names its present place in the list,
 * and 0 means none. `round` goes up when something interrupts the tween, so that a Drive under way
 * notices and leaves. ValueRun interpolates between two ends.
 */
#include "engine/tween/TweenRun.h"

#include "engine/core/Clock.h"
#include "engine/core/ErrorHook.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Single.h"
#include "engine/data/Log.h"

namespace Engine::Detail {

// All that play, in the order in which they were started: the later one wins on a shared value.
struct TweenRun::Loop {
  struct Place {
    Handle<TweenRun> run;
    std::uint64_t turn;  // a place counts as long as its tween has no other
    bool IsTaken() const { return run->turn == turn; }
  };

  ~Loop() {
    // A tween may hold functions that hold the tween.
    for (const Place& place : std::exchange(places, {})) place.run->Dispose();
  }

  void Step() {
    const double frame = Clock::RealFrameTime();
    const std::uint64_t frameCount = Clock::FrameCount();
    // Tweens started during this step land behind `present` and wait. Adding may move the list,
    // hence the indexes.
    const std::size_t present = places.size();
    bool hasGaps = false;
    for (std::size_t i = 0; i < present; ++i) {
      if (places[i].IsTaken() && places[i].run->firstFrame <= frameCount) places[i].run->Step(frame);
      hasGaps |= !places[i].IsTaken();
    }
    if (hasGaps) Tidy();
  }

  void Tidy() {
    std::size_t taken = 0;
    for (std::size_t i = 0; i < places.size(); ++i)
      if (places[i].IsTaken()) std::swap(places[taken++], places[i]);
    // Freed last, since the game's objects that go with them may start other tweens.
    const std::vector<Place> left(places.begin() + static_cast<std::ptrdiff_t>(taken), places.end());
    places.resize(taken, Place{});
  }

  std::vector<Place> places;
  std::uint64_t lastTurn = 0;
};

namespace {
const FrameLoop::Hook hook(Phase::Tweens, [] { Single<TweenRun::Loop>().Step(); });
}

void TweenRun::SetEase(Ease newEase) {
  ease = newEase;
  curve = nullptr;
}

void TweenRun::SetCurve(Curve newCurve) { curve = std::make_unique<const Curve>(std::move(newCurve)); }

void TweenRun::SetLoops(std::int64_t count, LoopKind kind) {
  loops = std::max<std::int64_t>(count, 1);
  loopKind = kind;
}

void TweenRun::EnterList() {
  auto& loop = Single<Loop>();
  // A new turn makes an older place of this run a gap. Counting starts at 1, as 0 stands for not
  // listed.
  turn = ++loop.lastTurn;
  // Started in frame 7, it is first stepped in frame 8.
  firstFrame = Clock::FrameCount() + 1;
  loop.places.push_back({this, turn});
}

void TweenRun::Play(Way newWay) {
  if (!IsControllable() || (newWay == Way::On && isComplete)) return;
  if (way != newWay) ++round;
  way = newWay;
  isComplete = false;
  if (!IsPlaying()) EnterList();
}

void TweenRun::Pause() {
  if (IsControllable()) turn = 0;
}

void TweenRun::Rewind() {
  if (!IsControllable()) return;
  ++round;
  turn = 0;
  // Nothing is written when the tween has not begun, unless its start is fixed. Who waits for the
  // rewind is told by Drive though it is silent.
  Drive(0, Way::Back, true);
}

void TweenRun::Restart(bool withDelay) {
  const Entry entry(*this);
  Rewind();
  if (!IsControllable()) return;
  time = withDelay ? 0 : delay;
  way = Way::On;
  EnterList();
}

void TweenRun::GoTo(double seconds) {
  if (!IsControllable()) return;
  const Entry entry(*this);
  ++round;
  turn = 0;
  // Silent even at the end: the tween then stands there without being complete, and a later Play
  // still finishes it.
  Drive(delay + std::max(seconds, 0.0), Way::On, true);
  if (seconds <= 0) TellRewound();
}

void TweenRun::Complete() {
  if (!IsControllable() || isComplete || std::exchange(isFinishing, true)) return;
  const Entry entry(*this);
  ++round;
  // An endless one ends with the loop that it is in.
  const std::int64_t all = loops;
  // With a duration of 2 and 5 seconds gone it is in loop 2, so three loops count for now and it
  // ends at 6.
  if (all == Endless) loops = MomentAt(time - delay, Way::On).Loop + 1;
  Drive(std::numeric_limits<double>::infinity(), Way::On, false);
  loops = all;
  isFinishing = false;
}

void TweenRun::Dispose() {
  if (hasEnded) return;
  const Entry entry(*this);
  // Set before anyone is told, so that a Dispose from their side returns at once. Those who wait
  // get the end of the stream without a value.
  hasEnded = true;
  turn = 0;
  ++round;
  if (const auto waiting = std::exchange(completed, std::nullopt)) waiting->OnCompleted();
  if (const auto waiting = std::exchange(rewound, std::nullopt)) waiting->OnCompleted();
  OnEnded();
}

std::optional<double> TweenRun::JoinSequence() {
  if (!IsControllable()) return {};
  duration = Duration();
  isInSequence = true;
  if (loops == Endless) loops = 1;
  turn = 0;
  StartOver();
  time = 0;
  return delay + Length();
}

void TweenRun::StartOver() {
  ++round;
  // One that has begun goes back to just behind its delay, and one still in its delay keeps the
  // time it has waited.
  time = std::min(time, delay);
  isAtEnd = isComplete = false;
}

void TweenRun::Step(double frame) {
  // Backwards it stops at the delay instead of running through it, and inside the delay it stands
  // still.
  if (way == Way::On)
    Drive(time + frame, Way::On, false);
  else
    Drive(std::max(time - frame, std::min(time, delay)), Way::Back, false);
}

void TweenRun::Drive(double to, Way going, bool isSilent) {
  if (hasEnded) return;
  const Entry entry(*this);
  const std::uint32_t here = round;
  isAtEnd = isComplete = false;
  if (going == Way::On && to < delay - tolerance) {
    time = to;
    return;
  }
  // Driven back before it began, a tween without a fixed start has written nothing yet, so there
  // is nothing to undo.
  if (!hasBegun && (going == Way::On || isStartFixed)) {
    Begin();
    if (round != here) return;
    hasBegun = true;
  }
  if (going == Way::On) {
    const double end = delay + Length();
    isAtEnd = to >= end - tolerance;
    time = isAtEnd ? end : std::max(to, delay);
  } else {
    time = to < delay + tolerance ? std::clamp(to, 0.0, delay) : to;
  }
  if (hasBegun) {
    if (!isSilent && !std::exchange(hasToldStart, true)) Call(onStart);
    if (round != here) return;
    Write(MomentAt(time - delay, going), going, isSilent);
    if (round != here) return;
    if (!isSilent) Call(onStep);
    if (round != here) return;
  }
  if (isAtEnd && !isSilent) Finish();
  if (going == Way::Back && time <= delay) {
    turn = 0;
    TellRewound();
  }
}

TweenRun::Moment TweenRun::MomentAt(double position, Way going) const {
  // One without length is before or behind its jump, as it comes.
  if (duration <= 0) return going == Way::On ? Moment{loops == Endless ? 0 : loops - 1, 1} : Moment{0, 0};
  position = std::max(position, 0.0);
  // With a duration of 2 and three loops, 5 gives loop 2 at 0.5. At 6 the cap keeps loop 2 with a
  // share of 1, not the start of a fourth.
  const std::int64_t loop = std::min(Floor<std::int64_t>(position / duration), loops - 1);
  return {loop, std::min(position / duration - static_cast<double>(loop), 1.0)};
}

void TweenRun::Finish() {
  const bool isGone = !isKept && !isInSequence;
  // Taken out first: onComplete may start a kept tween again, and new waiters then belong to its
  // next end.
  const auto waiting = std::exchange(completed, std::nullopt);
  turn = 0;
  isComplete = true;
  hasEnded = isGone;
  Call(onComplete);
  if (waiting) {
    waiting->OnNext();
    waiting->OnCompleted();
  }
  if (!isGone) return;
  if (const auto others = std::exchange(rewound, std::nullopt)) others->OnCompleted();
  OnEnded();
}

void TweenRun::TellRewound() {
  if (const auto waiting = std::exchange(rewound, std::nullopt)) {
    waiting->OnNext();
    waiting->OnCompleted();
  }
}

Observable<Unit> TweenRun::WhenCompleted() {
  // Asked before hasEnded, since a tween that finished and went has both set and still gives its
  // value.
  if (isComplete) return ReturnUnit();
  if (hasEnded) return Engine::Empty<Unit>();
  if (!completed) completed.emplace();
  return *completed;
}

Observable<Unit> TweenRun::WhenRewound() {
  if (hasEnded) return Engine::Empty<Unit>();
  if (!IsPlaying() && time <= delay) return ReturnUnit();
  if (!rewound) rewound.emplace();
  return *rewound;
}

void TweenRun::Call(const Handle<Action>& place) {
  if (!place) return;
  const Handle<Action> running = place;  // it may be replaced from inside
  Guarded(running->call);
}

void TweenRun::Forget() {
  // The functions are freed on return, when the members are already empty, as freeing them may
  // lead back to this run.
  const auto functions = std::array{std::exchange(onStart, {}), std::exchange(onStep, {}), std::exchange(onComplete, {})};
}

// --- One value ---

ValueRun::ValueRun(Function read, Function write, const TweenValue& end, double duration)
    : read(std::move(read)), write(std::move(write)), ends{{}, end}, given(duration) {
  UseDuration();
}

template <class Call>
bool ValueRun::Try(Call call) {
  // A lost target ends the tween. Any other failure is reported and costs one value, but when it
  // comes from reading, Begin gives the tween up.
  try {
    call();
    return true;
  } catch (const NullReference& gone) {
    Log::Warn("A tween ended early, for what it moves is gone: {}", gone.what());
    Dispose();
  } catch (...) { ReportError(std::current_exception()); }
  return false;
}

std::optional<ValueRun::Ends> ValueRun::Read() {
  // Starts from the present value, so a finder that sets nothing leaves the tween where it is.
  Ends found{TweenValue::Between(ends.From, ends.To, factor), ends.To};
  if (!Try([&] { read(nullptr, &found); })) return {};
  // A fixed start wins until the tween has begun. After that ChangeEnd needs the value found.
  if (isStartFixed && !hasBegun) found.From = ends.From;
  return found;
}

void ValueRun::UseDuration() {
  // By speed, a distance of 300 at 100 a second lasts 3 seconds, and a speed of 0 or less makes it
  // jump.
  if (!isSpeedBased)
    duration = std::max(given, 0.0);
  else
    duration = given > 0 ? TweenValue::Distance(ends.From, ends.To) / given : 0;
}

double ValueRun::Duration() {
  if (!isSpeedBased || hasBegun) return duration;
  const std::optional<Ends> now = Read();
  return now && given > 0 ? TweenValue::Distance(now->From, now->To) / given : 0;
}

void ValueRun::Begin() {
  const std::optional<Ends> found = Read();
  if (!found) return Dispose();
  ends = *found;
  if (!IsInSequence()) UseDuration();  // there its length is settled
}

void ValueRun::Write(const Moment& moment, Way /*going*/, bool /*isSilent*/) {
  factor = Shaped(IsMirrored(moment.Loop) ? 1 - moment.Share : moment.Share);
  const TweenValue value = TweenValue::Between(ends.From, ends.To, factor);
  Try([&] { write(&value); });
}

void ValueRun::SetSpeedBased() {
  isSpeedBased = true;
  if (hasBegun) UseDuration();
}

void ValueRun::SetFrom(const TweenValue& value) {
  ends.From = value.Like(ends.To);
  isStartFixed = true;
}

void ValueRun::ChangeEnd(const TweenValue& value) {
  if (!IsControllable()) return;
  if (hasBegun) {
    // Read while the old ends and factor are still in place, for they give the present value: 0 to
    // 100 at 0.4 goes on from 40, unless the finder says otherwise.
    const std::optional<Ends> found = Read();
    if (!found) return;
    ends.From = found->From;
    factor = 0;
    StartOver();
  }
  ends.To = value.Like(ends.To);
  if (hasBegun) UseDuration();
}

void ValueRun::Change(const TweenValue& from, const TweenValue& to, double newDuration) {
  if (!IsControllable()) return;
  // This also fixes the start, so that a tween still in its delay does not replace it when it
  // begins.
  SetFrom(from);
  ends.To = to.Like(ends.To);
  given = newDuration;
  factor = 0;
  UseDuration();
  StartOver();
}

void ValueRun::Forget() {
  TweenRun::Forget();
  const auto functions = std::array{std::exchange(read, {}), std::exchange(write, {})};
}

}  // namespace Engine::Detail
