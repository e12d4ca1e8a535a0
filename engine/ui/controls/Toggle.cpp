/*
 * Flips its state on a click and enables the mark to match; setting the state it already has shows
 * and tells nothing.
 */
#include "engine/ui/controls/Toggle.h"

#include "engine/ui/Graphic.h"

namespace Engine {

REGISTER(Toggle)

void Toggle::OnCreated() { ShowMark(); }

void Toggle::SetIsOn(bool value) {
  if (std::exchange(isOn, value) == value) return;
  ShowMark();
  changes.SetAndTell(value);
}

void Toggle::React(PointerKind kind, const PointerEventRef&) {
  if (kind == PointerKind::Click) SetIsOn(!isOn);
}

void Toggle::ShowMark() const {
  if (mark) mark->SetEnabled(isOn);
}

}  // namespace Engine
