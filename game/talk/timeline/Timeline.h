#pragma once
// A story as it is played: blocks one after the other, the tracks of a block side by side, the events of a track one after the other. The
// streams of Play give no value, and complete when all has been played.
#include <deque>

#include "engine/core/OrderedMap.h"
#include "engine/script/Interpreter.h"
#include "game/foundation/time/VirtualTimeScaleScheduler.h"
#include "game/talk/timeline/InteractiveEvent.h"

namespace Radez::QV::Talk {

class Track {
public:
  void Add(std::unique_ptr<IEvent> event) { events.push_back(std::move(event)); }
  Observable<Unit> Play();

  const IEvent* RunningEvent() const { return running ? events[*running].get() : nullptr; }  // the one that was executed last

  // Both begin at the running event, if that is still at work.
  void Pause(bool isPaused) const;  // the first one that takes it
  void Skip() const;                // all up to the first one that does not take it
  // Before it plays: whatever takes the notice will be done at once.
  void SkipAll() const;

private:
  std::span<const std::unique_ptr<IEvent>> Pending() const;

  std::vector<std::unique_ptr<IEvent>> events;
  std::optional<std::size_t> running;
};

class Block {
public:
  using Condition = std::function<bool()>;
  using TrackList = Engine::OrderedMap<Engine::Script::Value, Track>;

  explicit Block(Condition condition) : condition(std::move(condition)) {}
  Block(const Block&) = delete;

  Track& GetTrack(const Engine::Script::Value& trackId) { return tracks[trackId]; }
  const TrackList& Tracks() const { return tracks; }  // in the order in which they were first used
  bool IsPlayable() const { return !condition || condition(); }
  Observable<Unit> Play();

private:
  Condition condition;
  TrackList tracks;
};

class TimelineController {
public:
  Block& AddBlock(Block::Condition condition) { return blocks.emplace_back(std::move(condition)); }
  Block& LastBlock() { return blocks.empty() ? AddBlock({}) : blocks.back(); }

  // A block's condition is asked when the block is reached; what it raises ends the stream.
  Observable<Unit> Play();
  const Block* RunningBlock() const { return runningBlock; }

  // From its start on, all takes no time that can be skipped.
  void SkipAll();

  // The clock of the story's waits and blends.
  TimeManagements::TimeScale& TimeScale() { return *timeScale; }
  TimeManagements::VirtualTimeScaleScheduler& Scheduler() { return scheduler; }

private:
  std::shared_ptr<TimeManagements::TimeScale> timeScale = std::make_shared<TimeManagements::TimeScale>();
  TimeManagements::VirtualTimeScaleScheduler scheduler{timeScale};
  std::deque<Block> blocks;
  Block* runningBlock = nullptr;
};

}  // namespace Radez::QV::Talk
