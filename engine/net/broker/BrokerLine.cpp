/*
 * Runs a broker connection on a thread of its own, so that most calls on BrokerLine only queue a
 * job. The worker takes the jobs in order as they fall due, and after each looks after the line:
 * it moves to a renewed connection, notices a break and sends what is to be repeated. Arrivals are
 * read from the inboxes by the caller's own thread, under a lock. Open has to come before the jobs
 * that use the connection. The first failure ends the worker's loop for good.
 */
#include "engine/net/broker/BrokerLine.h"

#include <condition_variable>
#include <deque>
#include <future>
#include <mutex>

#include "engine/data/Log.h"

namespace Engine {

class BrokerLine::Worker {
public:
  struct Repeated {
    Bytes Body;
    Seconds Pause, Due;
  };
  using Inboxes = std::map<std::string, std::unique_ptr<BrokerInbox>>;

  Worker(Path authority, Seconds delay) : authority(std::move(authority)), delay(delay) {}

  // --- On any thread ---

  void Do(std::function<void()> job) {
    const std::lock_guard lock(mutex);
    // The delay is the same for all jobs, so the queue stays sorted by due time and a look at its
    // front is enough. After a failure, jobs are dropped silently.
    if (!failure) jobs.emplace_back(Now() + delay, std::move(job));
    wake.notify_one();
  }
  void Finish() {
    const std::lock_guard lock(mutex);
    isFinishing = true;
    wake.notify_one();
  }
  void Fail(RoomFailure cause, const std::string& reason) {
    const std::lock_guard lock(mutex);
    if (!failure && !isFinishing) Log::Warn("The line to the rooms has failed: {}", reason);
    // The first cause stays, whatever fails afterwards. NextJob sees it on its next turn and ends
    // the loop.
    failure = failure.value_or(cause);
  }
  std::optional<RoomFailure> Failure() {
    const std::lock_guard lock(mutex);
    return failure;
  }
  std::vector<Arrival> TakeArrivals() {
    lastAsked = Now();
    const std::lock_guard lock(arrivalsMutex);
    try {
      Gather();
    } catch (const BrokerError& error) { Fail(RoomFailure::LostLine, error.what()); }
    // What was gathered before an error is still handed out.
    return std::exchange(arrivals, {});
  }
  std::atomic<bool> IsOpen = false, HasEnded = false;

  // --- On its own ---

  void Run() {
    try {
      while (const auto job = NextJob()) {
        (*job)();
        if (connection) KeepAlive();
      }
      if (connection && !Failure()) connection->Flush(1s);
    } catch (const BrokerError& error) {
      // IsOpen stays true once a connection has come about, so it tells a line that was lost from
      // one that never stood.
      Fail(IsOpen ? RoomFailure::LostLine : error.IsRefusal ? RoomFailure::Refused : RoomFailure::Unreachable, error.what());
    }
    while (!inboxes.empty()) Unsubscribe(inboxes.begin()->first);
    connection = nullptr;
    coming = {};  // it may take seconds yet, and a frame frees what has ended
    HasEnded = true;
  }

  // A new connection takes a second and more on a phone's line: while it comes about, the old one goes on.
  void Open(const BrokerLogin& login, For purpose) {
    newest = login;
    const auto connect = [login, trust = BrokerConnection::Trust{.Authority = authority}] {
      return std::make_unique<BrokerConnection>(login, trust);
    };
    if (connection) {
      coming = std::async(std::launch::async, connect);
      if (purpose == For::Renewal) return;
      // Waiting holds back the jobs behind this one until they can run with the new rights. After
      // a renewal they go on over the old connection.
      coming.wait();
      MoveOver();
      if (retryAt) throw BrokerError("the new login is of no use");
      return;
    }
    connection = connect();
    IsOpen = true;
  }
  void Subscribe(const std::string& subject) {
    // After the swap this holds the former inbox of the subject, if there was one. Declared before
    // the lock, it goes after it.
    auto inbox = connection->Subscribe(subject);
    const std::lock_guard lock(arrivalsMutex);
    inboxes[subject].swap(inbox);
  }
  void Unsubscribe(const std::string& subject) {
    Inboxes::node_type leaving;  // it writes to the net when it goes, so it goes after the lock
    const std::lock_guard lock(arrivalsMutex);
    leaving = inboxes.extract(subject);
  }
  void Publish(const std::string& subject, const Bytes& body) { connection->Publish(subject, body); }
  std::map<std::string, Repeated> Repeats;

private:
  // An empty job when it is only time to look at the line; none at the end.
  std::optional<std::function<void()>> NextJob() {
    constexpr Seconds longestRest = 200ms;
    std::unique_lock lock(mutex);
    if (failure || (isFinishing && jobs.empty())) return std::nullopt;
    // With a job due in 3 s this waits at most 200 ms and returns an empty job, so KeepAlive gets
    // its turn. Waking early does no harm, as the caller comes back.
    const Seconds rest = jobs.empty() ? longestRest : jobs.front().first - Now();
    if (rest > 0s) {
      wake.wait_for(lock, std::min(rest, longestRest));
      return [] {};
    }
    // The job runs after the lock is released, so one that waits for the net does not hold up Do.
    const std::function<void()> job = std::move(jobs.front().second);
    jobs.pop_front();
    return job;
  }
  // The old connection is left when the new one hears everything, and when all that was said over it has arrived. A new one that does not
  // come about is tried again as long as the old one stands.
  void MoveOver() {
    constexpr Seconds patience = 5s, retryPause = 10s;
    if (!coming.valid()) {
      if (retryAt && Now() > *retryAt) Open(newest, For::Renewal);
      return;
    }
    if (coming.wait_for(0s) != std::future_status::ready) return;
    // Cleared before the attempt, so that afterwards a set retryAt means that this very attempt
    // has failed; Open relies on it.
    retryAt.reset();
    std::unique_ptr<BrokerConnection> fresh;
    Inboxes moved;
    try {
      fresh = coming.get();
      // Needs no lock: only this thread changes the map, and the other one merely reads it.
      for (const auto& [subject, inbox] : inboxes) moved[subject] = fresh->Subscribe(subject);
      fresh->Flush(patience);
    } catch (const BrokerError& error) {
      Log::Info("The line to the rooms is not renewed yet: {}", error.what());
      retryAt = Now() + retryPause;
      moved.clear();
      return;
    }
    // The new connection already listens, so this brings in the rest of what the old one was sent.
    // Gathering before the swap keeps it; what came over both is there twice.
    connection->Flush(patience);
    {
      const std::lock_guard lock(arrivalsMutex);
      Gather();
      inboxes.swap(moved);
    }
    connection = std::move(fresh);
  }
  void KeepAlive() {
    MoveOver();
    constexpr Seconds longestFrame = 15s;
    if (connection->IsBroken()) throw BrokerError("the broker has gone");
    // Only the repeating stops; the checks above go on. The next TakeArrivals starts it again.
    if (Now() - lastAsked.load() > longestFrame) return;
    for (auto& [subject, repeated] : Repeats) {
      if (Now() < repeated.Due) continue;
      // Counted from now, not from the last due time: after a stall of 5 s, a pause of 1 s gives
      // one message and not five.
      repeated.Due = Now() + repeated.Pause;
      Publish(subject, repeated.Body);
    }
  }
  void Gather() {
    // Callers hold arrivalsMutex. Messages keep their order within a subject, but not between
    // subjects.
    for (const auto& [subject, inbox] : inboxes)
      while (auto message = inbox->Next()) arrivals.push_back({subject, std::move(*message)});
  }

  const Path authority;
  const Seconds delay;
  std::unique_ptr<BrokerConnection> connection;
  std::future<std::unique_ptr<BrokerConnection>> coming;  // with a newer login
  BrokerLogin newest;
  std::optional<Seconds> retryAt;
  std::atomic<Seconds> lastAsked = Now();

  // Guards jobs, failure and isFinishing. TakeArrivals calls Fail while it holds arrivalsMutex, so
  // that one must never be taken under this one.
  std::mutex mutex;
  std::condition_variable wake;
  std::deque<std::pair<Seconds, std::function<void()>>> jobs;  // with the time when they are due
  std::optional<RoomFailure> failure;
  bool isFinishing = false;

  std::mutex arrivalsMutex;
  Inboxes inboxes;
  std::vector<Arrival> arrivals;
};

BrokerLine::BrokerLine(Path authority, Seconds delay)
    : worker(std::make_shared<Worker>(std::move(authority), delay)), thread(&Worker::Run, worker.get()) {}

BrokerLine::~BrokerLine() {
  // The frame does not wait for a line that closes; the end of the program does.
  static std::list<std::pair<std::shared_ptr<Worker>, std::jthread>> closing;
  worker->Finish();
  closing.remove_if([](const auto& each) { return each.first->HasEnded.load(); });
  // A pair ends its second member first, so the thread is joined before its worker goes. The list
  // has no lock of its own, so lines must be destroyed on one thread.
  closing.emplace_back(std::move(worker), std::move(thread));
}

Seconds BrokerLine::Now() { return std::chrono::steady_clock::now().time_since_epoch(); }

void BrokerLine::Open(BrokerLogin login, For purpose) {
  // A plain reference is enough, as the jobs lie in the worker's own queue; a shared_ptr there
  // would make the worker keep itself alive.
  worker->Do([&worker = *worker, login = std::move(login), purpose] { worker.Open(login, purpose); });
}
bool BrokerLine::IsOpen() const { return worker->IsOpen; }
std::optional<RoomFailure> BrokerLine::Failure() const { return worker->Failure(); }
void BrokerLine::Fail(RoomFailure failure, const std::string& reason) { worker->Fail(failure, reason); }

void BrokerLine::Subscribe(std::string subject) {
  worker->Do([&worker = *worker, subject = std::move(subject)] { worker.Subscribe(subject); });
}
void BrokerLine::Unsubscribe(std::string subject) {
  worker->Do([&worker = *worker, subject = std::move(subject)] { worker.Unsubscribe(subject); });
}
void BrokerLine::Publish(std::string subject, Bytes body) {
  worker->Do([&worker = *worker, subject = std::move(subject), body = std::move(body)] { worker.Publish(subject, body); });
}
void BrokerLine::Repeat(std::string subject, Bytes body, Seconds pause) {
  worker->Do([&worker = *worker, subject = std::move(subject), body = std::move(body), pause] {
    // Due at 0 s has long passed, so KeepAlive publishes it right after this job. Repeating a
    // subject again replaces its body and pause.
    worker.Repeats[subject] = {body, pause, 0s};
  });
}
void BrokerLine::StopRepeating(std::string subject) {
  worker->Do([&worker = *worker, subject = std::move(subject)] { worker.Repeats.erase(subject); });
}
std::vector<BrokerLine::Arrival> BrokerLine::TakeArrivals() { return worker->TakeArrivals(); }

}  // namespace Engine
