#pragma once
#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/controls/Button.h"
#include "game/app/scenes/ScreenPresenterBase.h"

namespace Radez::QV::Tutorial {

// Steers a new player through one screen: locks the buttons that lead astray, and points at what the screen asks to be pointed at. On a
// screen that is made after the tutorial it does nothing.
class TutorialScreenFilter : public Engine::Component {
  FIELDS(TutorialScreenFilter, (Ref<Engine::Canvas>, canvas), (Ref<Engine::RectTransform>, canvasRect),
         (Ref<SceneManagements::ScreenPresenterBase>, screen), (std::vector<Ref<Engine::Button>>, disableButtons),
         (Ref<Engine::Transform>, guideSymbolTemplate), (vec3, guideSymbolOffset), (float, guideSymbolAngle))

public:
  void OnCreated() override;

private:
  void UpdateGuide();
  void GenerateGuideSymbol(const Ref<Engine::Transform>& target);
  void RefreshGuideSymbol() const;
  void DestroyGuideSymbol();

  Ref<Engine::Transform> guideTarget, generatedGuideSymbol;
};

}  // namespace Radez::QV::Tutorial
