#pragma once
#include "engine/ui/controls/Button.h"
#include "engine/ui/Label.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

// One look of a button that is sometimes the gold one of its screen, and sometimes a quiet one.
struct ButtonFace {
  FIELDS(ButtonFace, (Ref<Engine::ShapeStyle>, shape), (Colour, words))

  void PutOn(Engine::Button& button, std::initializer_list<Ref<Engine::Label>> captions) const {
    button.GetComponent<Engine::Image>()->SetShape(shape);
    for (const Ref<Engine::Label>& caption : captions) {
      caption->SetColor(words);
      caption->SetOutlineColor(words);
    }
  }
};

}  // namespace Radez::QV::UI
