#pragma once
#include "engine/ui/Label.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI::Icons {

// The small red number on a button that something waits behind. It is gone while nothing does. A plain member of a component.
class BadgeIcon {
  FIELDS(BadgeIcon, (Ref<Engine::Transform>, root), (Ref<Engine::Label>, value))

public:
  void ChangeValue(int count) const {
    if (!root) return;
    root->Host()->SetActive(count >= 1);
    if (count >= 1 && value) value->SetText(std::to_string(count));
  }
};

}  // namespace Radez::QV::UI::Icons
