#pragma once
#include "engine/core/FrameLoop.h"
#include "engine/reactive/Subject.h"

namespace Engine {

// Work that the engine has started: it runs whether or not anybody looks. Its end is told on the main thread, never inside the call
// that started it.
template <class T>
class Operation {
public:
  Operation() : state(new State()) {}

  bool IsDone() const { return state->result.has_value() || state->error; }
  float Progress() const { return IsDone() ? 1.0f : state->progress; }  // 0 to 1
  const T& Result() const {
    if (state->error) std::rethrow_exception(state->error);
    if (!state->result) throw std::logic_error("an operation was asked for its result before its end");
    return *state->result;
  }
  // One value, then completion; kept for late subscribers.
  Observable<T> AsObservable() const {
    return Defer([state = state]() -> Observable<T> {
      if (state->error) return Throw<T>(state->error);
      if (state->result) return Return(*state->result);
      return state->ended;
    });
  }

  // For whoever does the work, on the main thread.
  void SetProgress(float value) const { state->progress = value; }
  void Finish(T result) const {
    if (IsDone()) return;
    state->result.emplace(std::move(result));
    const auto kept = state;
    kept->ended.OnNext(*kept->result);
    kept->ended.OnCompleted();
  }
  void Fail(std::exception_ptr error) const {
    if (IsDone()) return;
    state->error = error;
    const auto kept = state;
    kept->ended.OnError(error);
  }
  template <class E>
    requires std::is_base_of_v<std::exception, E>
  void Fail(E error) const {
    Fail(std::make_exception_ptr(std::move(error)));
  }

  // Work that was done at once: told with the next frame's finished work.
  static Operation Soon(std::function<T()> work) {
    Operation operation;
    DeliverOnMain([operation, work = std::move(work)] {
      try {
        operation.Finish(work());
      } catch (...) { operation.Fail(std::current_exception()); }
    });
    return operation;
  }

private:
  struct State : Counted {
    std::optional<T> result;
    std::exception_ptr error;
    float progress = 0;
    Subject<T> ended;
  };
  Handle<State> state;
};

}  // namespace Engine
