/*
 * Offers the next inventory step for jewels and carries out the purchase. Initialize reads the
 * player's present step and the next one, fills the labels and hands the tap to Expand. Expand
 * checks the jewels, asks for confirmation and sends the upgrade, and only then arranges the
 * result popup and its own closing. Both share nextInventory, so the step that was shown is the
 * step whose price is checked.
 */
#include "game/screens/equipment/SlotExpansionPopup.h"

#include "engine/data/Localization.h"
#include "game/data/account/Currencies.h"
#include "game/data/account/Items.h"
#include "game/data/account/UserParams.h"
#include "game/net/ApiRequest.h"
#include "game/ui/popup/CommonPopupPresets.h"
#include "game/ui/popup/CommonPopupUtility.h"
#include "game/ui/popup/PopupManager.h"
#include "protocol/api/Equips.h"

namespace Radez::QV::UI::Popup {

REGISTER(SlotExpansionPopup)

using Engine::Localize;

void SlotExpansionPopup::Open(std::string message) {
  Show<SlotExpansionPopup>(SlotExpansionPopupInitializeData(std::move(message))).Subscribe();
}

void SlotExpansionPopup::Initialize(const SlotExpansionPopupInitializeData& data) {
  const auto params = Models::UserParams::My();
  nextInventory = params->NextInventory();
  message->SetText(data.Message);
  message->Host()->SetActive(!data.Message.empty());
  currentSlot->SetText(std::to_string(params->Inventory()->Amount));
  nextSlot->SetText(nextInventory ? std::to_string(nextInventory->Amount) : "-");
  cost->SetText(Localize("Words/Multiply_WithValue", nextInventory ? nextInventory->Jewel : 0));
  possessionJewel->SetText(std::to_string(Models::UserJewels::TotalJewels()));
  // At the last step there is no next row: the labels show "-" and 0, and the button is disabled.
  // Expand relies on this, for it reads nextInventory without a check.
  expansionButton->SetInteractable(static_cast<bool>(nextInventory));
  SendOnTap(expansionButton, [this] { return Expand(); });
}

Routine SlotExpansionPopup::Expand() {
  const std::uint32_t jewels = Models::UserJewels::TotalJewels();
  if (jewels < nextInventory->Jewel) co_return CommonPopupPresets::OpenShortageJewelPopup();

  const auto answer = co_await CommonPopupUtility::OpenDoubleButtonPopup(
      Localize("Words/SlotEnhance"), Localize("Messages/ConfirmSlotExpansion", nextInventory->Amount), Localize("Words/No"),
      Localize("Words/Yes"), ValueView::ViewData(ValueView::ValueType::Jewel, Localize("Words/PossessionNum"), jewels));
  // Right is "Yes", since "No" is passed first. The request goes out only after that answer, and a
  // failed one leaves the popup open.
  if (answer != CommonPopupButtonPosition::Right || !co_await Networking::Ask(Protocol::InventoriesUpgradeRequest{})) co_return;
  // The size is copied, so the lambda needs nothing of this popup when it runs.
  WhenAnswered()
      .SelectMany([size = nextInventory->Amount] {
        return CommonPopupUtility::OpenSingleButtonPopup(Localize("Words/SlotEnhance"), Localize("Messages/SlotExpansionResult", size),
                                                         Localize("Words/OK"));
      })
      .Subscribe();
  CloseWhenOpened();
}

}  // namespace Radez::QV::UI::Popup
