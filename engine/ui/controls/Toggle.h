#pragma once
#include "engine/reactive/Property.h"
#include "engine/ui/controls/Button.h"

namespace Engine {

// Is on or off, and changes when it is tapped.
class Toggle : public Control {
  FIELDS(Toggle, (bool, isOn), (Ref<Graphic>, mark))

public:
  void OnCreated() override;

  bool IsOn() const { return isOn; }
  void SetIsOn(bool value);
  // Changes only, by finger or by code, before the setter returns.
  Observable<bool> OnValueChanged() const { return changes.SkipCurrent(); }

protected:
  bool Takes(PointerKind kind) const override { return kind == PointerKind::Click; }
  void React(PointerKind kind, const PointerEventRef& event) override;

private:
  void ShowMark() const;  // it is seen while the toggle is on
  ReactiveProperty<bool> changes;
};

}  // namespace Engine
