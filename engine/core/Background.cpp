/*
 * Runs tasks one at a time on a single thread and has their ends told on the main thread. A task
 * goes from the waiting queue through Work into the finished list, from where HandOver passes its
 * Tell to DeliverOnMain. The mutex guards the queue, the list and both flags of the Worker; State
 * has no lock of its own.
 */
#include "engine/core/Background.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/core/Single.h"

namespace Engine {
namespace {

class Worker {
public:
  Worker() : thread([this] { Run(); }) {}
  ~Worker() {
    {
      const std::lock_guard lock(mutex);
      isEnding = true;
    }
    // An unfinished Work is waited for, while tasks that are still in the queue are dropped.
    changed.notify_all();
    thread.join();
  }

  void Start(std::shared_ptr<Background::Task> task) {
    {
      const std::lock_guard lock(mutex);
      waiting.push_back(std::move(task));
    }
    // The worker and WaitForAll sleep on the same condition, so waking just one could wake the
    // wrong one.
    changed.notify_all();
  }
  void WaitForAll() {
    std::unique_lock lock(mutex);
    // The running task has already left the queue; only isBusy tells of it.
    changed.wait(lock, [this] { return waiting.empty() && !isBusy; });
  }
  std::vector<std::shared_ptr<Background::Task>> TakeFinished() {
    const std::lock_guard lock(mutex);
    return std::exchange(finished, {});
  }

private:
  void Run() {
    std::unique_lock lock(mutex);
    for (;;) {
      changed.wait(lock, [this] { return isEnding || !waiting.empty(); });
      if (isEnding) return;
      std::shared_ptr<Background::Task> task = std::move(waiting.front());
      waiting.pop_front();
      isBusy = true;
      lock.unlock();
      // The lock is open meanwhile, so that Start does not have to wait for the work.
      task->Work();
      lock.lock();
      finished.push_back(std::move(task));
      isBusy = false;
      changed.notify_all();
    }
  }

  std::mutex mutex;
  std::condition_variable changed;
  std::deque<std::shared_ptr<Background::Task>> waiting;
  std::vector<std::shared_ptr<Background::Task>> finished;
  bool isBusy = false;
  bool isEnding = false;
  // Declared last: Run uses the other members at once, so they must exist before the thread
  // starts.
  std::thread thread;
};

struct State {
  bool framesGoOn = false;
  std::unique_ptr<Worker> worker;
};

// Right before the frame takes what came from outside.
void HandOver() {
  const State& state = Single<State>();
  if (!state.worker) return;
  if (!state.framesGoOn) state.worker->WaitForAll();
  for (const auto& task : state.worker->TakeFinished()) DeliverOnMain([task] { task->Tell(); });
}
const FrameLoop::Hook hook(Phase::Input, HandOver, std::numeric_limits<int>::max());

}  // namespace

void Background::LetFramesGoOn() { Single<State>().framesGoOn = true; }

void Background::DeliverFinished() {
  HandOver();
  Detail::TakeOutsideWork();
}

void Background::Start(std::shared_ptr<Task> task) {
  State& state = Single<State>();
  if (!state.worker) state.worker = std::make_unique<Worker>();
  state.worker->Start(std::move(task));
}

}  // namespace Engine
