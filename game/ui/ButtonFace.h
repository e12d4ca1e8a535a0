#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

// One of the looks of a button that has several.
struct ButtonFace {
  FIELDS(ButtonFace, (Ref<Engine::ShapeStyle>, shape), (Colour, words))

  void PutOn(const Engine::Component& button, const std::vector<Ref<Engine::Label>>& captions) const;
};

// Beside every button of templates/ui/Button. One button of a screen is gold: the thing to do next. Which one that is may change with what
// the player has and has done.
class GoldButton : public Engine::Component {
  FIELDS(GoldButton, (std::vector<Ref<Engine::Label>>, captions), (Ref<SceneObject>, shine), (ButtonFace, goldFace),
         (ButtonFace, quietFace))

public:
  static void Set(const Ref<Engine::Button>& button, bool isGold);

private:
  std::optional<bool> isGold;  // as its template made it, until somebody asks
};

}  // namespace Radez::QV::UI
