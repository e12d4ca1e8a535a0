/*
 * Moves an account between devices in two halves. On the old one a popup shows the account number
 * and the transfer code, has a new code issued and puts both into a mail. On the new one a popup
 * takes them, checks their form, asks the player and sends them. When the server agrees, Users is
 * switched to the account before anything else happens, and the way leads back to the title.
 */
#include "game/menus/account/TransferPopups.h"

#include "engine/data/Localization.h"
#include "game/app/links/NotificationManager.h"
#include "game/app/links/ShareSNS.h"
#include "game/data/account/Users.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/foundation/PrefsKeys.h"
#include "game/net/ApiRequest.h"
#include "game/ui/popup/ApiPopupUtility.h"
#include "game/ui/popup/CommonPopupUtility.h"
#include "protocol/api/Account.h"

namespace Radez::QV::UI {

REGISTER(BackupOptionPopup)
REGISTER(TakeoverPopup)

using Engine::Localize;

// --- On the old device ---

void BackupOptionPopup::Initialize(const OptionPopupInitializeData& /*data*/) {
  userId->SetText(std::to_string(Models::Users::My()->AccountId));
  ShowCode();
  WhenClicked(passwordButton, [this] { IssueCode(); });
  WhenClicked(emailButton, [this] { MailCode(); });
}

// Without a transfer the text is empty and the mail button is off, so no mail goes out without a
// code.
void BackupOptionPopup::ShowCode() const {
  const auto transfer = Models::UserTransfers::My();
  password->SetText(transfer ? transfer->Code : "");
  emailButton->SetInteractable(!password->Text().empty());
}

Routine BackupOptionPopup::IssueCode() {
  // ShowCode reads UserTransfers and not the answer, so it relies on the new code having arrived
  // there when Ask returns.
  if (co_await Networking::Ask(Protocol::TransfersCreateRequest{})) ShowCode();
}

void BackupOptionPopup::MailCode() const {
  // This is the translated word for the password, used as a label in the mail; the code itself is
  // the text of the password field.
  const std::string code = Localize("Words/Password");
  Social::ShareSNS::Mail("", Localize("Messages/BackUp_EmailSubject", code),
                         Localize("Messages/BackUp_EmailBody", Models::UserProfiles::My()->Name, Localize("Words/UserId"), userId->Text(),
                                  code, password->Text()));
}

// --- On the new one ---

void TakeoverPopup::Initialize(const Popup::PopupInitializeBaseData& /*data*/) {
  // Ten digits reach at most 9999999999, which fits easily into the 64 bits it is parsed into.
  constexpr int longestId = 10;
  SetUp(id, longestId, [](char letter) { return letter >= '0' && letter <= '9'; });
  // Capitals are dropped, not made small: "Ab1" becomes "b1".
  SetUp(password, Protocol::TransferCodeLength,
        [](char letter) { return (letter >= '0' && letter <= '9') || (letter >= 'a' && letter <= 'z'); });
  // Sets the button for the fields as they are now, before anything has been typed.
  OnValueChanged();
  WhenClicked(takeoverButton, [this] { OnClickedTakeOver(); });
}

// What does not belong there goes when the player has finished writing.
void TakeoverPopup::SetUp(const Ref<Engine::TextField>& input, int limit, bool (*isKept)(char)) {
  input->SetCharacterLimit(limit);
  input->AddCharacterCheck([](const std::string&, int, char32_t letter) { return letter <= 0xffff ? letter : U'\0'; });
  input->OnValueChanged().Subscribe([this] { OnValueChanged(); }).AddTo(Disposables());
  input->OnEditEnded()
      .Subscribe([input, isKept](std::string text) {
        // Works byte by byte. In UTF-8 every byte of a letter beyond ASCII lies outside the kept
        // ranges, so such a letter goes as a whole and leaves no broken rest.
        std::erase_if(text, std::not_fn(isKept));
        input->SetText(text);
      })
      .AddTo(Disposables());
}

void TakeoverPopup::OnValueChanged() const {
  // The code must have its exact length, counted in letters and not in bytes; for the number it is
  // enough that something is there.
  takeoverButton->SetInteractable(!id->Text().empty() && Engine::CountCodePoints(password->Text()) == Protocol::TransferCodeLength);
}

Routine TakeoverPopup::OnClickedTakeOver() {
  // The field is tidied only when editing ends, so the text may still hold something that is no
  // number.
  const auto account = Engine::Parse<std::uint64_t>(id->Text());
  if (!account) co_return;
  const auto answer = co_await Popup::CommonPopupUtility::OpenDoubleButtonPopup(
      Localize("Words/Takeover"), Localize("Messages/Takeover_Message"), Localize("Words/No"), Localize("Words/Yes"));
  if (answer != Popup::CommonPopupButtonPosition::Right) co_return;
  const auto response = co_await Networking::Ask(Protocol::TransfersUpdateRequest{.AccountId = *account, .Code = password->Text()});
  if (!response) co_return;
  Models::Users::Transfer(*response);
  Notification::NotificationManager::RequestNotificationPermission();
  // He is no beginner, and knows what jewels are for.
  Serialization::PlayerPrefsSerializer::SetBool(Serialization::PrefsKeys::PresentGuidance, false);
  ApiPopupUtility::OpenBackToTitlePopup(Localize("Words/Takeover"), Localize("Messages/Takeover_Complete", Localize("Words/Password")))
      .Subscribe();
}

}  // namespace Radez::QV::UI
