#include "game/screens/party/popups/PartyNameEditPopup.h"

#include "engine/render/Font.h"
#include "game/data/heroes/UserParties.h"
#include "game/foundation/events/App.h"
#include "game/screens/heroes/HeroRequest.h"

namespace Radez::QV::UI::Popup {

REGISTER(PartyNameEditPopup)

void PartyNameEditPopup::Initialize(const PartyNameEditInitializeData& data) {
  inputField->AddCharacterCheck([field = inputField](const std::string&, int, char32_t letter) -> char32_t {
    constexpr char32_t lastPlainLetter = 0xFFFF;  // beyond lie pictures, which other devices may lack
    const bool isMarkup = letter == '<' || letter == '>';
    return letter <= lastPlainLetter && field->Font().Has(letter) && !isMarkup ? letter : 0;
  });
  inputField->SetText(data.UserParty->Name);
  inputField->OnValueChanged()
      .StartWith(inputField->Text())
      .Subscribe([this](const std::string& name) { okButton->SetInteractable(!name.empty()); })
      .AddTo(Disposables());
  WhenClicked(okButton, [this, party = data.UserParty] { Rename(party); });
}

Routine PartyNameEditPopup::Rename(Models::RowPtr<Models::UserParty> party) {
  if (inputField->ShownText().empty()) co_return;
  if (!co_await HeroRequest::ExecutePartiesRenameRequest(*party, inputField->ShownText())) co_return;
  Events::PartyNameEditedEvent::Get().PublishGlobal();
  CloseWhenOpened();
}

}  // namespace Radez::QV::UI::Popup
