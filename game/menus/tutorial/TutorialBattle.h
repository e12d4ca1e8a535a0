#pragma once
#include "engine/ui/Canvas.h"
#include "engine/ui/controls/Button.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::InputSystems {
class InputSystemEffect;
}
namespace Radez::QV::Maps::Gimmicks::Triggers {
enum class TutorialEventType : std::int32_t;
}

namespace Radez::QV::Tutorial {

// What the battle of the first run has beside other battles. Its HUD begins bare, and the map's triggers show one thing after the other;
// it ends with the last blow, in the second opening. In every other battle this does nothing.
class TutorialBattle : public Engine::Component {
  FIELDS(TutorialBattle, (Ref<Engine::Transform>, playScreen), (Ref<SceneObject>, skillButtons), (Ref<SceneObject>, overlayTemplate),
         (Ref<InputSystems::InputSystemEffect>, inputEffects))

public:
  void OnCreated() override;

private:
  void StartTutorial();
  void Follow(Maps::Gimmicks::Triggers::TutorialEventType event);
  Routine AskToSkip(bool isWished);
  void ShowTapGuide();
  static Routine Celebrate();
  static void OnTutorialFinish();

  Ref<Engine::CanvasGroup> skipGroup;
  Ref<SceneObject> guideMessage;
  SubscriptionSlot tapGuide;
};

}  // namespace Radez::QV::Tutorial
