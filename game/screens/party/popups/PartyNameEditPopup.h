#pragma once
#include "engine/ui/controls/TextField.h"
#include "game/data/Fwd.h"
#include "game/data/Table.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI::Popup {

struct PartyNameEditInitializeData : PopupInitializeBaseData {
  explicit PartyNameEditInitializeData(Models::RowPtr<Models::UserParty> userParty)
      : PopupInitializeBaseData("Hero", "PartyNameEdit"), UserParty(std::move(userParty)) {}
  static PartyNameEditInitializeData Generate(Models::RowPtr<Models::UserParty> userParty) {
    return PartyNameEditInitializeData(std::move(userParty));
  }

  Models::RowPtr<Models::UserParty> UserParty;
};

// Renames a party. Whoever shows the name listens to the global PartyNameEditedEvent.
class PartyNameEditPopup : public PopupOf<PartyNameEditInitializeData> {
  FIELDS(PartyNameEditPopup, (Ref<Engine::TextField>, inputField), (Ref<Engine::Button>, okButton))

protected:
  void Initialize(const PartyNameEditInitializeData& data) override;

private:
  Routine Rename(Models::RowPtr<Models::UserParty> party);
};

}  // namespace Radez::QV::UI::Popup
