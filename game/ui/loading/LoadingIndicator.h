#pragma once
#include "engine/tween/TweenAnimation.h"
#include "engine/ui/Canvas.h"
#include "game/foundation/QVEvent.h"

namespace Radez::QV::UI::LoadingIndicator {

// Of the scene: what is shown in a place begins or ends to load.
struct LoadingStateChanged : QVEvent<LoadingStateChanged, std::int32_t, bool> {
  PARAMETERS(Id, IsLoading)
};

// Turns while its place waits for something.
class LoadingIndicator : public Engine::Component {
  FIELDS(LoadingIndicator, (std::int32_t, Id), (Ref<Engine::Canvas>, canvas), (Ref<Engine::TweenAnimation>, spinAnimation))

public:
  void OnCreated() override;
  void StartTween();
  void StopTween();
};

}  // namespace Radez::QV::UI::LoadingIndicator
