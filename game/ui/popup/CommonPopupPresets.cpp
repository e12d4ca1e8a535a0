/*
 * Builds two fixed message boxes from localized texts, each with a single closing button, and
 * subscribes at once without keeping the answer, so the caller goes on while the box is still
 * open.
 */
#include "game/ui/popup/CommonPopupPresets.h"

#include "engine/data/Localization.h"
#include "game/data/account/Currencies.h"
#include "game/ui/popup/CommonPopupUtility.h"

namespace Radez::QV::UI::Popup {

using Engine::Localize;

void CommonPopupPresets::OpenShortageJewelPopup() {
  const ValueView::ViewData held(ValueView::ValueType::Jewel, Localize("Words/PossessionNum"), Models::UserJewels::TotalJewels());
  CommonPopupUtility::OpenSingleButtonPopup(Localize("Words/Shortage_Jewel"), "", Localize("Words/Close"), held).Subscribe();
}

void CommonPopupPresets::OpenNotInSessionPopup() {
  CommonPopupUtility::OpenSingleButtonPopup("", Localize("Messages/NotInSession"), Localize("Words/Close")).Subscribe();
}

}  // namespace Radez::QV::UI::Popup
