/*
 * Hands its wired root and filter parts to the popup manager when created.
 */
#include "game/ui/popup/PopupInitializer.h"

#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI::Popup {

REGISTER(PopupInitializer)

void PopupInitializer::OnCreated() { PopupManager::Instance().Initialize(root, filterCanvas, filterImage); }

}  // namespace Radez::QV::UI::Popup
