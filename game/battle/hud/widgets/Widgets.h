#pragma once
// The small fixed pieces of the HUD.
#include "engine/device/App.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Battle::UI {

// Beside its button. The device's back key pauses too, but never resumes. Who fights alone and turns to another window finds his battle as
// he has left it.
class PauseButtonController : public Engine::Component {
  FIELDS(PauseButtonController)

public:
  void OnCreated() override;
  void SetInteractable(bool interactable) const;

private:
  bool CanPause() const;
  bool hasLeft = Engine::App::IsLeft();  // to another window, while the battle goes on
};

// The countdown that a map asks for. It fades when it has run out.
class TimerUIController : public Engine::Component {
  FIELDS(TimerUIController, (Ref<Engine::CanvasGroup>, canvasGroup), (Ref<Engine::Label>, timer))

public:
  void OnCreated() override;

private:
  void ReceiveTime(const ReadOnlyProperty<float>& time);
  void InvokeFadeOut();

  SubscriptionSlot timeStream;
  Engine::Tween fadeOutTweener;
};

// At a win it moves those parts under the finish layer, so that they stay while the rest of the HUD fades.
class PlayingFinishScreenController : public Engine::Component {
  FIELDS(PlayingFinishScreenController, (Ref<Engine::CanvasGroup>, canvasGroup), (std::vector<Ref<Engine::Transform>>, migrateUIs))

public:
  void OnCreated() override;
};

}  // namespace Radez::QV::Battle::UI
