#pragma once
// The machinery below Tween, without types of values. A tween moves along a timeline that begins with its delay; playing, jumping and
// being driven by a sequence are all the same step to another moment of it.
#include <optional>

#include "engine/maths/Curve.h"
#include "engine/maths/Ease.h"
#include "engine/reactive/Subject.h"
#include "engine/tween/TweenValue.h"

namespace Engine {

enum class LoopKind : std::int32_t {
  Restart,       // jumps back to the start value
  BackAndForth,  // every second run goes back
};
ENUM_NAMES(LoopKind, Restart, BackAndForth)

inline constexpr std::int64_t Endless = std::numeric_limits<std::int64_t>::max();

namespace Detail {

class TweenRun : public Disposable {
public:
  using Callback = std::function<void()>;
  enum class Way : std::uint8_t { On, Back };
  // Differences of time below this do not count: 0.3 s are nine frames.
  static constexpr double tolerance = 0.0001;

  // --- Settings ---
  void SetDelay(double seconds) { delay = std::max(seconds, 0.0); }
  void SetEase(Ease newEase);
  void SetCurve(Curve newCurve);
  void SetLoops(std::int64_t count, LoopKind kind);
  void Keep() { isKept = true; }
  void SetOnStart(Callback action) { Set(onStart, std::move(action)); }
  void SetOnStep(Callback action) { Set(onStep, std::move(action)); }
  void SetOnComplete(Callback action) { Set(onComplete, std::move(action)); }

  // --- Control; without effect on a tween that has ended or that a sequence drives ---
  void Play(Way newWay);
  void Pause();
  void Rewind();
  void Restart(bool withDelay);
  void GoTo(double seconds);
  void Complete();
  void Dispose() override;  // leaves the value where it is and calls nothing

  // --- State ---
  bool HasEnded() const override { return hasEnded; }
  bool IsPlaying() const { return turn != 0; }
  bool IsComplete() const { return isComplete; }
  virtual double Duration() { return duration; }  // of one loop
  double Length() { return Duration() * static_cast<double>(loops); }
  Observable<Unit> WhenCompleted();
  Observable<Unit> WhenRewound();

  // --- For the frame's list and for sequences ---
  struct Loop;
  void Step(double frame);
  // To another moment of the timeline. Silently: values are written, callbacks are not called.
  void Drive(double to, Way going, bool isSilent);
  // From now on a sequence drives it alone. Gives the length of its timeline, or nothing when it cannot be taken.
  std::optional<double> JoinSequence();
  bool StandsAtStart() const { return time <= 0 && !isAtEnd; }
  bool StandsAtEnd() const { return isAtEnd || hasEnded; }

protected:
  // Where in which loop: 0 to 1.
  struct Moment {
    std::int64_t Loop;
    double Share;
  };
  // While its functions run, a tween keeps them and itself, whatever they do to it.
  class Entry {
  public:
    explicit Entry(TweenRun& run) : run(&run) { ++run.depth; }
    Entry(const Entry&) = delete;
    ~Entry() {
      if (--run->depth == 0 && run->hasEnded) run->Forget();
    }

  private:
    Handle<TweenRun> run;
  };

  virtual void Begin() {}  // the first moment after the delay
  virtual void Write(const Moment& /*moment*/, Way /*going*/, bool /*isSilent*/) {}
  virtual void OnEnded() {}
  virtual void Forget();  // frees what the game's functions hold
  bool IsEndless() const { return loops == Endless; }
  bool IsMirrored(std::int64_t loop) const { return loopKind == LoopKind::BackAndForth && loop % 2 == 1; }
  bool HasShape() const { return curve || ease != Ease::Unset; }
  float Shaped(double share) const { return curve ? curve->Evaluate(static_cast<float>(share)) : Evaluate(ease, share, 1); }
  bool IsControllable() const { return !hasEnded && !isInSequence; }
  bool IsInSequence() const { return isInSequence; }
  // Begins anew behind the delay, playing or not as before.
  void StartOver();

  double duration = 0;
  std::uint32_t round = 0;  // counts the calls that put it elsewhere: a step that was overtaken by one goes no further
  bool hasBegun = false;
  bool isStartFixed = false;

private:
  struct Action : Counted {
    explicit Action(Callback call) : call(std::move(call)) {}
    Callback call;
  };
  static void Set(Handle<Action>& place, Callback action) { place = action ? new Action(std::move(action)) : nullptr; }
  static void Call(const Handle<Action>& place);
  Moment MomentAt(double position, Way going) const;
  void EnterList();
  void Finish();
  void TellRewound();

  std::int64_t loops = 1;
  double delay = 0;
  double time = 0;         // with the delay
  std::uint64_t turn = 0;  // its place in the frame's list, 0 when it does not play
  std::uint64_t firstFrame = 0;
  LoopKind loopKind = LoopKind::Restart;
  Ease ease = Ease::Unset;
  int depth = 0;
  Way way = Way::On;
  bool isKept = false;
  bool isInSequence = false;
  bool isAtEnd = false;
  bool isComplete = false;
  bool isFinishing = false;  // its last OnStep may ask for the end as well
  bool hasToldStart = false;
  bool hasEnded = false;
  std::unique_ptr<const Curve> curve;
  Handle<Action> onStart, onStep, onComplete;
  std::optional<Subject<Unit>> completed, rewound;  // who waits now
};

// Takes one value from a start to an end.
class ValueRun final : public TweenRun {
public:
  struct Ends {
    TweenValue From, To;
  };
  // `read` finds the start, and the end where that depends on the start; `write` takes the value.
  ValueRun(Function read, Function write, const TweenValue& end, double duration);

  double Duration() override;
  void SetSpeedBased();
  void SetFrom(const TweenValue& value);
  void ChangeEnd(const TweenValue& value);
  void Change(const TweenValue& from, const TweenValue& to, double newDuration);

protected:
  void Begin() override;
  void Write(const Moment& moment, Way going, bool isSilent) override;
  void Forget() override;

private:
  std::optional<Ends> Read();
  void UseDuration();
  template <class Call>
  bool Try(Call call);

  Function read, write;
  Ends ends;
  double given;  // the duration, or the speed
  float factor = 0;
  bool isSpeedBased = false;
};

}  // namespace Detail
}  // namespace Engine
