#pragma once
#include "engine/core/Methods.h"
#include "engine/input/Pointer.h"
#include "engine/maths/Colour.h"
#include "engine/ui/Fwd.h"

namespace Engine {

// What answers a finger can be told not to.
class Control : public PointerTrigger {
  FIELDS(Control, (bool, interactable, true))

public:
  bool Interactable() const { return interactable; }  // off: it takes the touch and does nothing
  void SetInteractable(bool value) { interactable = value; }
  // It is enabled, active and interactable, and so are all groups above.
  bool IsEffective() const;

protected:
  bool AllowsClicks() const override { return IsEffective(); }
};

struct ButtonColors {
  FIELDS(ButtonColors, (Colour, normal, Colour::White), (Colour, disabled, 0.78f, 0.78f, 0.78f, 0.5f))
};

// Its looks are somebody else's: the button changes none.
class Button : public Control {
  FIELDS(Button, (Ref<Graphic>, targetGraphic), (ButtonColors, colors), (MethodCall, onClick))

public:
  Observable<Unit> OnClick() const { return clicked; }

  const Ref<Graphic>& TargetGraphic() const { return targetGraphic; }
  Ref<Engine::Image> Image() const;  // the target graphic, when it is one
  const ButtonColors& Colors() const { return colors; }

protected:
  bool Takes(PointerKind kind) const override;
  void React(PointerKind kind, const PointerEventRef& event) override;

private:
  Subject<Unit> clicked;
};

}  // namespace Engine
