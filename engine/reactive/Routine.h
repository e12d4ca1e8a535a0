#pragma once
// Routines: coroutines that run over many frames.
//
//   Routine TitleScreen::OnStartMoveIn(bool isBack) {
//     co_await Ended(LoadIcons());            // a stream: goes on when it ends; here also when it fails
//     logo->Show();
//     co_await Wait{0.3s};
//   }
//
// The first stretch runs inside the call. A member coroutine of a component belongs to it and is dropped with it; that of a plain
// object keeps the object when it derives from std::enable_shared_from_this, and must else live as long as the app. Free coroutines
// take Ref<T>, never T&. Parameters go by value, and no lambda that captures may be a coroutine. `co_await Inner()` drops the inner one
// with the outer one.
#include <coroutine>

#include "engine/core/ErrorHook.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Operation.h"
#include "engine/reactive/Scheduler.h"

namespace Engine {

// --- What a routine can wait for, besides streams, operations, tweens and other routines ---
struct NextFrame {};
struct FrameEnd {};
struct PhysicsStep {};
struct Until {  // tested at once, then once a frame
  std::function<bool()> Condition;
};
struct Wait {  // real time by default
  Seconds Span;
  Engine::Scheduler* Scheduler = nullptr;
};
// Goes on at any end of the stream: an error is swallowed.
template <class T>
struct Ended {
  explicit Ended(Observable<T> stream) : Stream(std::move(stream)) {}
  Observable<T> Stream;
};
// Gives value or error instead of throwing: nothing can be awaited inside a catch.
template <class T>
struct Outcome {
  explicit Outcome(Observable<T> stream) : Stream(std::move(stream)) {}
  Observable<T> Stream;
};
template <class T>
struct OutcomeOf {
  std::optional<T> Value;
  std::exception_ptr Error;
  explicit operator bool() const { return !Error; }
};

namespace Detail {

class RoutineRun final : public Stepper {
public:
  explicit RoutineRun(std::coroutine_handle<> frame) : frame(frame) {}
  ~RoutineRun() override;

  void Step() override;
  void Dispose() override;  // drops the frame: at once when it waits, else at its next wait
  bool HasEnded() const override { return hasEnded; }
  bool IsDropped() const { return isDropped; }

  void Resume();
  // Before suspending: what brings it back. A poll is asked once a frame, from the next one on.
  void WaitFor(bool (*poll)(void*), void* context);
  void WaitForCall() { WaitFor(nullptr, nullptr); }
  // Goes on when the running phase has ended.
  void ResumeSoon();

  void Fail(std::exception_ptr failure) { error = std::move(failure); }
  // Called at the end, at once when that is over; whoever calls it takes the error on himself.
  void WhenEnded(std::function<void()> action);
  const std::exception_ptr& Error() const { return error; }
  void ThrowError() {
    isWatched = true;
    if (error) std::rethrow_exception(error);
  }
  // For who awaits it and ends: when nobody else holds it, nobody wants its rest.
  void DropUnheld() {
    if (handles == 1) Dispose();
  }

  void AddHandle() { ++handles; }
  void RemoveHandle();

  std::shared_ptr<const void> keptOwner;

private:
  void End();
  void ReportUnseenError();

  std::coroutine_handle<> frame;
  bool (*poll)(void*) = nullptr;
  void* context = nullptr;
  std::uint64_t dueFrame = 0;
  std::exception_ptr error;
  std::vector<std::function<void()>> whenEnded;
  int handles = 0;
  bool isWatched = false;
  bool isInLoop = false;
  bool isRunning = true;  // until the first stretch has ended
  bool isDropped = false;
  bool hasEnded = false;
};

}  // namespace Detail

class [[maybe_unused]] Routine {
public:
  struct promise_type;

  Routine() = default;  // one that has ended
  explicit Routine(Handle<Detail::RoutineRun> run) : run(std::move(run)) { this->run->AddHandle(); }
  Routine(const Routine& other) : run(other.run) {
    if (run) run->AddHandle();
  }
  Routine(Routine&& other) noexcept = default;
  Routine& operator=(Routine other) noexcept {
    std::swap(run, other.run);
    return *this;
  }
  ~Routine() {
    if (run) run->RemoveHandle();
  }

  bool HasEnded() const { return !run || run->HasEnded(); }
  void Dispose() const { AsSubscription().Dispose(); }
  Subscription AsSubscription() const { return run ? Subscription(run) : Subscription(); }
  template <class Owner>
  const Routine& AddTo(Owner&& owner) const {
    AsSubscription().AddTo(std::forward<Owner>(owner));
    return *this;
  }
  const Handle<Detail::RoutineRun>& Run() const { return run; }

private:
  Handle<Detail::RoutineRun> run;
};

// All have been started; ends when the last has.
Routine All(std::vector<Routine> routines);
template <class... More>
Routine All(Routine first, More... more) {
  return All(std::vector<Routine>{std::move(first), std::move(more)...});
}

// As a cold stream: each subscribe is a new run. One value at the end; none when the routine was dropped.
Observable<Unit> FromRoutine(std::function<Routine()> start);
// The routine emits and completes by itself, perhaps long after its own end. An unsubscribe only raises the flag: the routine sees it at
// its next check and cleans up.
template <class T>
Observable<T> FromRoutine(std::function<Routine(Observer<T>, CancelFlag)> start) {
  return Create<T>([start = std::move(start)](const Observer<T>& observer) {
    const CancelFlag cancelled;
    const Routine routine = start(observer, cancelled);  // held until it is watched: it may have failed already
    if (const Handle<Detail::RoutineRun>& run = routine.Run())
      run->WhenEnded([observer, run = run.Get()] {
        if (run->Error()) observer.OnError(run->Error());
      });
    return Subscription::Of([cancelled] { cancelled.Raise(); });
  });
}

namespace Detail {

struct FrameWait {
  RoutineRun& run;
  bool await_ready() const { return false; }
  void await_suspend(std::coroutine_handle<>) {
    run.WaitFor([](void*) { return true; }, nullptr);
  }
  void await_resume() const {}
};

struct ConditionWait {
  RoutineRun& run;
  std::function<bool()> condition;
  bool await_ready() { return !run.IsDropped() && condition(); }
  void await_suspend(std::coroutine_handle<>) {
    run.WaitFor([](void* self) { return static_cast<ConditionWait*>(self)->condition(); }, this);
  }
  void await_resume() const {}
};

struct TimeWait {
  RoutineRun& run;
  double left;
  Scheduler* scheduler;
  Subscription timer = {};
  ~TimeWait() { timer.Dispose(); }
  bool await_ready() const { return false; }
  void await_suspend(std::coroutine_handle<>);
  void await_resume() const {}
};

struct RoutineWait {
  RoutineRun& run;
  Routine other;

  ~RoutineWait() {
    if (other.Run()) other.Run()->DropUnheld();
  }
  bool await_ready() const { return !run.IsDropped() && other.HasEnded() && !WasDropped(); }
  void await_suspend(std::coroutine_handle<>);
  void await_resume() const {
    if (other.Run()) other.Run()->ThrowError();
  }
  bool WasDropped() const { return other.Run() && other.Run()->IsDropped(); }
};

enum class StreamEnd { Throws, Swallows, Tells };

template <class T, StreamEnd kind>
struct StreamWait {
  RoutineRun& run;
  Observable<T> stream;
  std::optional<T> last = {};
  std::exception_ptr error = {};
  Subscription subscription = {};
  bool hasEnded = false;
  bool isWaiting = false;

  ~StreamWait() { subscription.Dispose(); }
  bool await_ready() const { return false; }
  bool await_suspend(std::coroutine_handle<>) {
    if (run.IsDropped()) return true;
    subscription = stream.Subscribe([this](const T& value) { last.emplace(value); },
                                    [this](const std::exception_ptr& failure) {
                                      error = failure;
                                      End();
                                    },
                                    [this] { End(); });
    if (hasEnded && !run.IsDropped()) return false;
    isWaiting = true;
    run.WaitForCall();
    return true;
  }
  void End() {
    hasEnded = true;
    if (isWaiting) run.ResumeSoon();
  }
  auto await_resume() {
    if constexpr (kind == StreamEnd::Tells) {
      return OutcomeOf<T>{std::move(last), error};
    } else {
      if (kind == StreamEnd::Throws && error) std::rethrow_exception(error);
      return std::move(last);
    }
  }
};

template <class T>
concept HasStream = requires(const T& value) { value.AsObservable(); };

}  // namespace Detail

struct Routine::promise_type {
private:
  template <class T>
  auto Await(Observable<T> stream) {
    return Detail::StreamWait<T, Detail::StreamEnd::Throws>{*run, std::move(stream)};
  }

public:
  promise_type() : promise_type(nullptr, 0) {}
  // The first argument of a member coroutine is its object.
  template <class Owner, class... Arguments>
  explicit promise_type(Owner& owner, Arguments&&...) : promise_type(nullptr, 0) {
    if constexpr (std::is_base_of_v<Object, std::remove_const_t<Owner>>)
      Subscription(first).AddTo(const_cast<std::remove_const_t<Owner>*>(&owner));
    else if constexpr (requires { owner.weak_from_this(); })
      run->keptOwner = owner.weak_from_this().lock();
  }

  Routine get_return_object() { return Routine(std::exchange(first, {})); }
  // The first stretch runs inside the call, from here.
  auto initial_suspend() {
    struct Start {
      Detail::RoutineRun& run;
      bool await_ready() const { return false; }
      void await_suspend(std::coroutine_handle<>) { run.Resume(); }
      void await_resume() const {}
    };
    return Start{*run};
  }
  std::suspend_always final_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception() { run->Fail(std::current_exception()); }

  Detail::FrameWait await_transform(NextFrame) { return {*run}; }
  Detail::ConditionWait await_transform(Until until) { return {*run, std::move(until.Condition)}; }
  Detail::TimeWait await_transform(Wait wait) { return {*run, wait.Span.count(), wait.Scheduler}; }
  Detail::RoutineWait await_transform(Routine other) { return {*run, std::move(other)}; }
  auto await_transform(FrameEnd) { return Await(EveryFrames(1, FrameKind::FrameEnd).First()); }
  auto await_transform(PhysicsStep) { return Await(EveryPhysicsStep().First()); }
  template <class T>
  auto await_transform(Observable<T> stream) {
    return Await(std::move(stream));
  }
  template <class T>
  auto await_transform(Ended<T> ended) {
    return Detail::StreamWait<T, Detail::StreamEnd::Swallows>{*run, std::move(ended.Stream)};
  }
  template <class T>
  auto await_transform(Outcome<T> outcome) {
    return Detail::StreamWait<T, Detail::StreamEnd::Tells>{*run, std::move(outcome.Stream)};
  }
  template <Detail::HasStream T>
  auto await_transform(const T& work) {
    return Await(work.AsObservable());
  }

private:
  promise_type(std::nullptr_t, int) : run(new Detail::RoutineRun(std::coroutine_handle<promise_type>::from_promise(*this))), first(run) {}
  Detail::RoutineRun* run;           // owns the frame that this lies in
  Handle<Detail::RoutineRun> first;  // until somebody else has it
};

}  // namespace Engine
