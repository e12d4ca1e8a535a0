#pragma once
#include "engine/ui/Label.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Media {

// Shows each subtitle of a movie for its time, translated if it is a term. The next one takes its place at once.
class SubtitlePresenter : public Engine::Component {
  FIELDS(SubtitlePresenter, (Ref<Engine::Label>, textRenderer))

public:
  void OnEnabled() override;
  void OnDisabled() override { subscriptions.Clear(); }  // what is shown still goes when its time is up

private:
  void StartTimer(float dueTime);

  Subscriptions subscriptions;
  SubscriptionSlot timer;
};

}  // namespace Radez::QV::Media
