#pragma once
#include "engine/reactive/Broker.h"
#include "engine/reactive/Property.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Talk {

// One step of a story on its track. It does nothing itself: whoever hears it executed does the work, and holds it for as long as that
// lasts.
class IEvent {
public:
  // Which notices it takes.
  struct Notices {
    bool IsPausable = false, IsSkippable = false;
  };

  IEvent(Notices notices, int line) : Line(line), notices(notices) {}
  IEvent(const IEvent&) = delete;
  virtual ~IEvent() = default;

  virtual void Execute() const = 0;

  const int Line;  // of the story that asks for it

  // One End for each Begin.
  void Begin() const { isDone.Set(++referenceCount == 0); }
  void End() const { isDone.Set(--referenceCount == 0); }

  // They tell whether it took the notice. One that is skipped before its turn is executed all the same, and its work is done at once.
  bool OnTimelinePause(bool pauseStatus) const {
    if (notices.IsPausable) isPaused.Set(pauseStatus);
    return notices.IsPausable;
  }
  bool OnOwnBlockSkipped() const {
    if (notices.IsSkippable) isSkipped.Set(true);
    return notices.IsSkippable;
  }

  bool IsSkippable() const { return notices.IsSkippable; }
  const ReadOnlyProperty<bool>& IsDone() const { return isDone; }
  const ReadOnlyProperty<bool>& IsPaused() const { return isPaused; }
  const ReadOnlyProperty<bool>& IsSkipped() const { return isSkipped; }

private:
  const Notices notices;
  mutable int referenceCount = 0;  // listeners get the event as they get every message: to read
  ReactiveProperty<bool> isDone{true}, isPaused{false}, isSkipped{false};
};

template <class Record>
class InteractiveEvent final : public IEvent {
public:
  InteractiveEvent(Record invocation, Broker& provider, Notices notices, int line)
      : IEvent(notices, line), Arguments(std::move(invocation)), provider(provider) {}

  void Execute() const override { provider.Publish(*this); }

  const Record Arguments;

private:
  Broker& provider;
};

// One value as soon as the flag is set; inside Subscribe when it is already.
inline Observable<Unit> WhenSet(const Observable<bool>& flag) {
  return flag.First([](bool isSet) { return isSet; }).AsUnit();
}

}  // namespace Radez::QV::Talk
