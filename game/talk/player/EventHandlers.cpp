#include "game/talk/player/EventHandlers.h"

#include "engine/data/Log.h"
#include "game/talk/script/TalkEngine.h"
#include "game/talk/stage/TalkStage.h"

namespace Radez::QV::Talk {

void EventHandlers::Handle(const IEvent& event, std::string_view step, const std::function<void()>& handle) const {
  try {
    handle();
  } catch (const StepMistake& mistake) {
    constexpr std::string_view home = "Invocations::";
    if (const std::size_t place = step.find(home); place != std::string_view::npos) step.remove_prefix(place + home.size());
    Engine::Log::Error("{}", story.Describe(event.Line, Engine::Format("{0} is left out: {1}", step, mistake.what())));
  }
}

void EventHandlers::Hold(const IEvent& event, const Observable<Unit>& work) {
  event.Begin();
  const auto giveUp = [&event](const std::exception_ptr& error) {
    Engine::ReportError(error);
    event.End();
  };
  work.Subscribe([] {}, giveUp, [&event] { event.End(); }).AddTo(subscriptions);
}

void EventHandlers::HoldUnlessSkipped(const IEvent& event, const Observable<Unit>& work, std::function<void()> hurry) {
  const Observable<Unit> skipped = WhenSet(event.IsSkipped()).Do([hurry = std::move(hurry)] {
    if (hurry) hurry();
  });
  Hold(event, Engine::Merge(skipped, work.Then(Engine::ReturnUnit())).First());
}

Observable<Unit> EventHandlers::When(std::function<bool()> condition) {
  return Engine::EveryFrame().StartWith({}).First([condition = std::move(condition)] { return condition(); });
}

}  // namespace Radez::QV::Talk
