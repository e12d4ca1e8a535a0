#pragma once
// The victory: behind a fade the battle gives way to a small stage, on which the hero who is out strikes his pose.
#include "engine/animation/Animator.h"
#include "engine/ui/Fwd.h"
#include "game/battle/models/Fwd.h"
#include "game/battle/runtime/Fwd.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {
class FadeController;
}

namespace Radez::QV::Battle {

class BattleCameraController;

// The hero and a camera that moves around him.
class BattleFinishPhaseBStageController : public Engine::Component {
  FIELDS(BattleFinishPhaseBStageController, (Ref<Engine::Transform>, cameraLift), (Ref<Engine::Animator>, cameraAnimator))

public:
  // A copy of this template at the locator, with the model on it.
  Ref<BattleFinishPhaseBStageController> Setup(const Ref<CharacterModel>& model,
                                               const Ref<Engine::RuntimeAnimatorController>& cameraController,
                                               const Ref<Engine::Transform>& locator);
  void Skip();  // both to the end of their motions

private:
  Ref<CharacterModel> characterModel;
};

// Ends with CompleteBattleFinishPhaseB: a while after the pose, or at once when the player taps or comes back to the game.
class BattleFinishPhaseBController : public Engine::Component {
  FIELDS(BattleFinishPhaseBController, (Ref<BattleCameraController>, battleCameraController),
         (Ref<BattleFinishPhaseBStageController>, stageController), (Ref<SceneObject>, messageEffectTemplate),
         (Ref<Engine::Transform>, presenter), (Ref<QV::UI::FadeController>, fadeController), (Ref<Engine::Button>, skipButton))

public:
  void OnCreated() override;
  void OnAppPaused(bool isPaused) override;

private:
  Routine Invoke();
  void StartStage();
  Ref<CharacterModel> CreateWinner(const CharacterEntity& hero);
  void PrepareMessage();
  Routine CompleteAfter(Observable<Unit> pose);

  SubscriptionSlot ending;
};

}  // namespace Radez::QV::Battle
