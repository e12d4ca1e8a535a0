#pragma once
// Work that need not hold up the frames: files, digests, unpacking. It runs behind them, one piece after the other in the order of the
// calls. Its end is told on the main thread, in the next frame at the earliest.
#include "engine/core/Operation.h"

namespace Engine {

namespace Background {

// Frames go on while work runs; for the program that has a window. Everywhere else each frame waits for what was begun before it, so that
// what happens in which frame does not hang on the speed of the machine.
void LetFramesGoOn();

// In place of a frame, while the app is paused: what has finished outside is told, so that requests go on.
void DeliverFinished();

struct Task {
  virtual ~Task() = default;
  virtual void Work() = 0;  // on the other thread; never throws
  virtual void Tell() = 0;  // on the main thread
};
void Start(std::shared_ptr<Task> task);

}  // namespace Background

namespace Detail {
void TakeOutsideWork();  // FrameLoop.cpp
}

// The work touches nothing that the main thread may use meanwhile.
template <class T>
Operation<T> InBackground(std::function<T()> work) {
  struct Call : Background::Task {
    explicit Call(std::function<T()> work) : work(std::move(work)) {}
    void Work() override {
      try {
        result.emplace(work());
      } catch (...) { error = std::current_exception(); }
    }
    void Tell() override {
      if (error)
        operation.Fail(error);
      else
        operation.Finish(std::move(*result));
    }
    Operation<T> operation;
    std::function<T()> work;
    std::optional<T> result;
    std::exception_ptr error;
  };
  const auto call = std::make_shared<Call>(std::move(work));
  Background::Start(call);
  return call->operation;
}

}  // namespace Engine
