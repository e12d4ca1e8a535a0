/*
 * Opens each of the town's popups by its label and asks the player what to do when a limit stops
 * new work. The openers go through OpenTownPopup, which packs label and plot into the initialize
 * data. The cautions use common popups instead, and two of them go through Offer, whose right
 * button leads on to a popup that can lift the limit.
 */
#include "game/town/popups/TownPopupController.h"

#include "engine/data/Localization.h"
#include "game/town/TownController.h"
#include "game/town/buildings/TownPlacement.h"
#include "game/ui/popup/CommonPopupUtility.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::Home {

using Engine::Localize;
using UI::Popup::CommonPopupUtility;

namespace {

// Without a plot the data carries an empty pointer, so only popups that never read it may be
// opened that way.
void OpenTownPopup(const char* label, const TownPlacementPtr& placement = {}) {
  UI::Popup::PopupManager::Instance().OpenPopup<UI::Popup::PopupBase>(TownPopupInitializeData(label, placement)).Subscribe();
}

// Only the right button, which bears the remedy, calls accept; any other answer does nothing. A
// plain function pointer is enough, as the remedies need no state.
void Offer(std::string title, std::string message, std::string remedy, void (*accept)()) {
  CommonPopupUtility::OpenDoubleButtonPopup(std::move(title), std::move(message), Localize("Words/Cancel"), std::move(remedy))
      .Where([](CommonPopupUtility::Position pressed) { return pressed == CommonPopupUtility::Position::Right; })
      .Subscribe([accept] { accept(); });
}

// Takes the first plot in the list that raises the limit on placements. If it is already at work,
// enhancing cannot begin, so hurrying it is offered instead. With no such plot nothing opens.
void EnhanceWhatMakesRoom() {
  for (const TownPlacementPtr& placement : TownController::Instance()->PlacementInfos())
    if (placement->MaxPlacementsBuff())
      return placement->IsConstruction() ? TownPopupController::OpenWaitShorteningCheckPopup(placement)
                                         : TownPopupController::OpenEnhanceCheckPopup(placement);
}

}  // namespace

void TownPopupController::OpenEditPopup() { OpenTownPopup("TownEdit"); }
void TownPopupController::OpenTownStatusPopup() { OpenTownPopup("TownBuff"); }
void TownPopupController::OpenIncreaseConstructionCountPopup() { OpenTownPopup("TownIncreaseConstructionCount"); }

void TownPopupController::OpenBuildCheckPopup(const TownPlacementPtr& placement) { OpenTownPopup("TownBuildCheck", placement); }
void TownPopupController::OpenEnhanceCheckPopup(const TownPlacementPtr& placement) {
  // The enhancing popup reads the level to come, so a plot without one gets its details instead.
  placement->NextPlacementLevel() ? OpenTownPopup("TownEnhanceCheck", placement) : OpenPlacementDetailPopup(placement);
}
void TownPopupController::OpenWaitShorteningCheckPopup(const TownPlacementPtr& placement) {
  OpenTownPopup("TownWaitTimeShorteningCheck", placement);
}
void TownPopupController::OpenPlacementDetailPopup(const TownPlacementPtr& placement) { OpenTownPopup("TownPlacementDetail", placement); }

// Has just an OK button and offers no way out, unlike the caution below, which leads to one more
// carpenter.
void TownPopupController::OpenMaxConstructionLimitCautionPopup() {
  CommonPopupUtility::OpenSingleButtonPopup(Localize("Messages/MaxConstructionCaution_Title"),
                                            Localize("Messages/MaxConstructionCaution_Message"), Localize("Words/OK"))
      .Subscribe();
}

void TownPopupController::OpenMaxConstructionIncreaseCautionPopup() {
  Offer(Localize("Messages/MaxConstructionCaution_Title"), Localize("Messages/MaxConstructionIncreaseCaution_Message"),
        Localize("Words/Increase"), OpenIncreaseConstructionCountPopup);
}

void TownPopupController::OpenMaxEstablishCountCautionPopup() {
  Offer(Localize("Messages/MaxEstablishCaution_Title"), Localize("Messages/MaxEstablishCaution_Message"), Localize("Words/Enhance"),
        EnhanceWhatMakesRoom);
}

}  // namespace Radez::QV::Home
