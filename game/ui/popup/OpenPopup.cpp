/*
 * Opens a popup by its data alone, accepting every popup class.
 */
#include "game/ui/popup/OpenPopup.h"

#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI::Popup {

void Open(const PopupInitializeBaseData& data) { PopupManager::Instance().OpenPopup<PopupBase>(data).Subscribe(); }

}  // namespace Radez::QV::UI::Popup
