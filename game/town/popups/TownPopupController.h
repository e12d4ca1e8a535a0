#pragma once
// The town's popups. None of them answers: what it achieves travels on the town's broker.
#include "game/town/Fwd.h"
#include "game/ui/popup/PopupInitializeData.h"

namespace Radez::QV::Home {

struct TownPopupInitializeData : UI::Popup::PopupInitializeBaseData {
  explicit TownPopupInitializeData(std::string label, TownPlacementPtr placement = {})
      : PopupInitializeBaseData("Home", std::move(label)), TownPlacement(std::move(placement)) {}
  TownPlacementPtr TownPlacement;  // none for those about the whole town
};

struct TownPopupController {
  static void OpenEditPopup();
  static void OpenTownStatusPopup();
  static void OpenIncreaseConstructionCountPopup();

  static void OpenBuildCheckPopup(const TownPlacementPtr& placement);
  static void OpenEnhanceCheckPopup(const TownPlacementPtr& placement);  // at its top level, its details
  static void OpenWaitShorteningCheckPopup(const TownPlacementPtr& placement);
  static void OpenPlacementDetailPopup(const TownPlacementPtr& placement);

  // --- Why nothing more can be begun, and what would help ---
  static void OpenMaxConstructionLimitCautionPopup();
  static void OpenMaxConstructionIncreaseCautionPopup();
  static void OpenMaxEstablishCountCautionPopup();
};

}  // namespace Radez::QV::Home
