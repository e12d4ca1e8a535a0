#pragma once
// Between loading and play: the hero comes, the camera backs away from him, and the player reads what he is to do.
#include "engine/animation/Animator.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Fwd.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Battle {

class BattleCameraController;

namespace UI {

// The banner that says how the quest is won.
class WinConditionUIController : public Engine::Component {
  FIELDS(WinConditionUIController, (Ref<Engine::CanvasGroup>, canvasGroup), (Ref<Engine::Label>, message))

public:
  const Ref<Engine::CanvasGroup>& CanvasGroup() const { return canvasGroup; }
  Routine InvokeTween(std::string text, Engine::Tween sequence);  // it is there while the sequence plays
};

}  // namespace UI

// The word that sends the player off. Its animator has the states "In" and "Out".
class BattleStartEffectTextController : public Engine::Component {
  FIELDS(BattleStartEffectTextController, (Ref<Engine::Animator>, animator))

public:
  Routine Invoke();

private:
  Observable<Unit> Play(std::string_view state);
};

// Plays the four parts side by side. When the slowest has ended, the map starts.
class BattleStartEffectController : public Engine::Component {
  FIELDS(BattleStartEffectController, (Ref<BattleCameraController>, cameraController), (Ref<UI::WinConditionUIController>, winConditionUI),
         (Ref<Engine::Transform>, textEffectParent), (Ref<BattleStartEffectTextController>, textController))

public:
  void OnCreated() override;

private:
  Routine Invoke();
  Routine InvokeCharacterEffect();
  Routine InvokeWinConditionUIEffect();
  Routine InvokeCameraEffect();
  static std::string WinConditionMessage();
};

}  // namespace Radez::QV::Battle
