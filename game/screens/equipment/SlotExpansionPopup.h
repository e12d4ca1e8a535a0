#pragma once
#include "engine/ui/Label.h"
#include "game/data/Fwd.h"
#include "game/data/Table.h"
#include "game/ui/popup/SendingPopup.h"

namespace Radez::QV::UI::Popup {

struct SlotExpansionPopupInitializeData : PopupInitializeBaseData {
  explicit SlotExpansionPopupInitializeData(std::string message)
      : PopupInitializeBaseData("Slot", "SlotExpansion"), Message(std::move(message)) {}

  std::string Message;  // why the player is here; may be empty
};

// Makes the box of equipment one step larger, for jewels.
class SlotExpansionPopup : public SendingPopup<SlotExpansionPopupInitializeData> {
  using Text = Ref<Engine::Label>;
  FIELDS(SlotExpansionPopup, (Text, currentSlot), (Text, nextSlot), (Text, possessionJewel), (Text, cost), (Text, message),
         (Ref<Engine::Button>, expansionButton))

public:
  static void Open(std::string message = {});

protected:
  void Initialize(const SlotExpansionPopupInitializeData& data) override;

private:
  Routine Expand();

  Models::RowPtr<Models::Inventory> nextInventory;  // none at the last step
};

}  // namespace Radez::QV::UI::Popup
