#pragma once
#include "game/ui/popup/PopupInitializeData.h"

namespace Radez::QV::UI::Popup {

// For who neither knows the popup's class nor wants its answer: `Popup::Open({"Menu", "Status"})`. Others use Show.
void Open(const PopupInitializeBaseData& data);

}  // namespace Radez::QV::UI::Popup
