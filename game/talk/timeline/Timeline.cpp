/*
 * Plays a story by chaining streams: Relay runs the blocks in turn and, inside a track, its
 * events, while a block merges the streams of its tracks. An event is over once its done flag is
 * set, which listeners hold back with Begin and End. Pause and Skip find their events through
 * Pending, which counts from the index that Track::Play keeps in running.
 */
#include "game/talk/timeline/Timeline.h"

namespace Radez::QV::Talk {

namespace {

// Starts each stream when the one before has completed. Thousands of them may end at once, so it goes round in a loop and not deeper.
class Relay : public std::enable_shared_from_this<Relay> {
public:
  using Start = std::function<Observable<Unit>(std::size_t)>;

  static Observable<Unit> Of(std::size_t count, Start start) {
    return Engine::Create<Unit>([count, start = std::move(start)](const Engine::Observer<Unit>& observer) {
      const auto relay = std::make_shared<Relay>(count, start, observer);
      relay->GoOn();
      return Subscription::Of([relay] { relay->current.Clear(); });
    });
  }

  Relay(std::size_t count, Start start, Engine::Observer<Unit> observer)
      : count(count), start(std::move(start)), observer(std::move(observer)) {}

private:
  void GoOn() {
    // A callback may drop the subscription that holds the relay, so the loop keeps it alive
    // itself.
    const auto kept = shared_from_this();
    // Marked before the look at isLooping: a stream that completes inside Subscribe comes back
    // here, leaves only this mark, and the outer loop takes the next step.
    isDue = true;
    if (std::exchange(isLooping, true)) return;
    while (std::exchange(isDue, false) && observer.IsWanted()) {
      if (next == count) return observer.OnCompleted();
      start(next++)
          .Subscribe([] {}, [this](const std::exception_ptr& error) { observer.OnError(error); }, [this] { GoOn(); })
          .AddTo(current);
    }
    isLooping = false;
  }

  const std::size_t count;
  const Start start;
  const Engine::Observer<Unit> observer;
  std::size_t next = 0;
  bool isDue = false, isLooping = false;
  SubscriptionSlot current;
};

}  // namespace

Observable<Unit> Track::Play() {
  return Relay::Of(events.size(), [this](std::size_t index) {
    events[index]->Execute();
    running = index;
    // An event that no listener has begun is still done, and the track goes on at once.
    return WhenSet(events[index]->IsDone());
  });
}

// With five events and the third at work, this gives the third to the fifth; once the third is
// done it gives none.
std::span<const std::unique_ptr<IEvent>> Track::Pending() const {
  if (!running || RunningEvent()->IsDone().Value()) return {};
  return std::span(events).subspan(*running);
}

void Track::Pause(bool isPaused) const {
  for (const auto& event : Pending())
    if (event->OnTimelinePause(isPaused)) return;
}

// The running one hears of it last: it ends at once, and those behind it must know by then.
void Track::Skip() const {
  const auto pending = Pending();
  const auto end = std::ranges::find_if_not(pending, &IEvent::IsSkippable);
  // When the running event cannot be skipped, end is the beginning and none is told. With two
  // skippable ones before one that is not, the second is told, then the first.
  for (auto event = end; event != pending.begin();) (*--event)->OnOwnBlockSkipped();
}

void Track::SkipAll() const {
  for (const auto& event : events) event->OnOwnBlockSkipped();
}

Observable<Unit> Block::Play() {
  std::vector<Observable<Unit>> playing;
  try {
    // A block that is not to be played completes at once, so that the relay moves on to the next.
    if (!IsPlayable() || tracks.IsEmpty()) return Engine::Empty<Unit>();
  } catch (const Engine::ScriptError&) { return Engine::Throw<Unit>(std::current_exception()); }
  for (auto& [id, track] : tracks) playing.push_back(track.Play());
  return Engine::Merge(playing);
}

void TimelineController::SkipAll() {
  for (const Block& block : blocks)
    for (const auto& [id, track] : block.Tracks()) track.SkipAll();
}

Observable<Unit> TimelineController::Play() {
  return Relay::Of(blocks.size(), [this](std::size_t index) {
    // Adding blocks leaves this pointer valid, since a deque does not move its elements when it
    // grows at the end.
    runningBlock = &blocks[index];
    return runningBlock->Play();
  });
}

}  // namespace Radez::QV::Talk
