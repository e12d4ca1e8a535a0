/*
 * Turns a scene message into a spinning sign: an indicator reacts to changes that carry its own Id
 * and ignores the others.
 */
#include "game/ui/loading/LoadingIndicator.h"

namespace Radez::QV::UI::LoadingIndicator {

REGISTER(LoadingIndicator)

void LoadingIndicator::OnCreated() {
  Postman::SceneBroker()
      .Receive<LoadingStateChanged>()
      .Where([this](const auto& state) { return state.Id() == Id; })
      .Subscribe([this](const auto& state) { state.IsLoading() ? StartTween() : StopTween(); })
      .AddTo(this);
}

void LoadingIndicator::StartTween() {
  canvas->SetEnabled(true);
  spinAnimation->Tween().Play();
}

// Paused rather than killed, so that StartTween can play the same tween again.
void LoadingIndicator::StopTween() {
  canvas->SetEnabled(false);
  spinAnimation->Tween().Pause();
}

}  // namespace Radez::QV::UI::LoadingIndicator
