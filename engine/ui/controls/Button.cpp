#include "engine/ui/controls/Button.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"

namespace Engine {

REGISTER(Button)

bool Control::IsEffective() const { return interactable && IsActiveAndEnabled() && CanvasGroup::LetsInteract(*Host()); }

Ref<Engine::Image> Button::Image() const { return targetGraphic.As<Engine::Image>(); }

bool Button::Takes(PointerKind kind) const { return kind == PointerKind::Down || kind == PointerKind::Up || kind == PointerKind::Click; }

void Button::React(PointerKind kind, const PointerEventRef&) {
  if (kind != PointerKind::Click) return;
  clicked.OnNext();
  onClick.Run();
}

}  // namespace Engine
