#pragma once
#include "game/talk/Fwd.h"
#include "game/talk/script/Invocations.h"
#include "game/talk/timeline/InteractiveEvent.h"

namespace Radez::QV::Talk {

// What those have in common who make a story's events happen. A handler does its work at once, or holds the event until it is over.
class EventHandlers {
protected:
  EventHandlers(Broker& provider, TalkEngine& story) : story(story), provider(provider) {}
  EventHandlers(const EventHandlers&) = delete;
  ~EventHandlers() = default;

  // The handler takes the record, and the event too if it needs it. A StepMistake that it raises is logged, and the story goes on.
  template <class Record, class Handler>
  void On(Handler handler) {
    provider.Receive<InteractiveEvent<Record>>()
        .Subscribe([this, handler = std::move(handler)](const InteractiveEvent<Record>& event) {
          Handle(event, Engine::TypeName<Record>(), [&] {
            if constexpr (std::is_invocable_v<Handler, const Record&>)
              handler(event.Arguments);
            else
              handler(event.Arguments, event);
          });
        })
        .AddTo(subscriptions);
  }

  // Until the work ends, with or without a value.
  void Hold(const IEvent& event, const Observable<Unit>& work);
  // The same, unless the event is skipped before: then the work is left, and `hurry` brings it to its end.
  void HoldUnlessSkipped(const IEvent& event, const Observable<Unit>& work, std::function<void()> hurry = {});
  // Tested at once, then in every frame.
  static Observable<Unit> When(std::function<bool()> condition);

  TalkEngine& story;

private:
  void Handle(const IEvent& event, std::string_view step, const std::function<void()>& handle) const;

  Broker& provider;
  Subscriptions subscriptions;
};

}  // namespace Radez::QV::Talk
