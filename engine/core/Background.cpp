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
    changed.notify_all();
    thread.join();
  }

  void Start(std::shared_ptr<Background::Task> task) {
    {
      const std::lock_guard lock(mutex);
      waiting.push_back(std::move(task));
    }
    changed.notify_all();
  }
  void WaitForAll() {
    std::unique_lock lock(mutex);
    changed.wait(lock, [this] { return waiting.empty() && !isBusy; });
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
      task->Work();
      // Whoever asked may have been forgotten since, together with this worker.
      DeliverOnMain([task = std::move(task), weak = std::weak_ptr(life)] {
        if (!weak.expired()) task->Tell();
      });
      lock.lock();
      isBusy = false;
      changed.notify_all();
    }
  }

  std::mutex mutex;
  std::condition_variable changed;
  std::deque<std::shared_ptr<Background::Task>> waiting;
  bool isBusy = false;
  bool isEnding = false;
  std::shared_ptr<int> life = std::make_shared<int>();
  std::thread thread;
};

struct State {
  bool framesGoOn = false;
  std::unique_ptr<Worker> worker;
};

void WaitIfPatient() {
  const State& state = Single<State>();
  if (state.worker && !state.framesGoOn) state.worker->WaitForAll();
}
// Right before the frame takes what is finished.
const FrameLoop::Hook hook(Phase::Input, WaitIfPatient, std::numeric_limits<int>::max());

}  // namespace

void Background::LetFramesGoOn() { Single<State>().framesGoOn = true; }

void Background::Start(std::shared_ptr<Task> task) {
  State& state = Single<State>();
  if (!state.worker) state.worker = std::make_unique<Worker>();
  state.worker->Start(std::move(task));
}

}  // namespace Engine
