#pragma once
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI::Popup {

// What lies behind the front popup is dark. From one popup to the next the shade changes its place gradually, and what lies behind both
// stays as dark as it was. It outlasts the last popup by a moment: when that has led on, nothing flares up in between.
class PopupShade : public Engine::Component {
  FIELDS(PopupShade, (Ref<Engine::Image>, front), (Ref<Engine::Image>, last))

public:
  static const Ref<PopupShade>& Instance();  // or none
  void OnCreated() override;
  void Cover(int sortingOrder, bool isDark);
  void Lift();
  void Stay();  // as dark as it is now, until it is told otherwise
  float Darkness() const;

private:
  void FadeTo(float end);

  float depth = 0;  // when it is at its darkest
  Engine::Tween motion;
};

}  // namespace Radez::QV::UI::Popup
