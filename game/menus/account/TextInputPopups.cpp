/*
 * Two popups take text from the player, with the same check on the letters. The first proposes a
 * name, has it confirmed by the player and then by the server, and hands it on in OnClosed, where
 * the tutorial stores it before the event tells others. Its back button runs the same routine as
 * its decision button. The second sends a new name or comment straight away and closes when the
 * request has succeeded.
 */
#include "game/menus/account/TextInputPopups.h"

#include "engine/data/Localization.h"
#include "engine/maths/Random.h"
#include "engine/render/Font.h"
#include "game/app/links/NotificationManager.h"
#include "game/foundation/events/App.h"
#include "game/menus/TutorialManager.h"
#include "game/net/ApiRequest.h"
#include "game/net/Trackings.h"
#include "game/net/WebLinks.h"
#include "game/ui/popup/CommonPopupUtility.h"
#include "game/ui/popup/PopupManager.h"
#include "game/ui/popup/WebViewPopup.h"
#include "protocol/api/Account.h"
#include "protocol/api/Friends.h"

namespace Radez::QV::UI::Popup {

REGISTER(UserContractPopup)
REGISTER(TextInputPopup)

using Engine::Localize;

namespace {

// Splits at the commas and drops white space before an entry, not after it: "A, B" gives "A" and
// "B". An empty list gives an empty text, and the decision button then stays off until something
// is written.
std::string OneOf(const std::string& list) {
  std::vector<std::string> entries;
  std::istringstream stream(list);
  for (std::string entry; std::getline(stream >> std::ws, entry, ',');) entries.push_back(entry);
  return entries.empty() ? "" : entries[Engine::Random::Range(0, static_cast<int>(entries.size()))];
}

// StartWith brings the button into the right state at once, so a field that already holds a text
// does not wait for the first change.
Subscription EnableWhileWritten(const Ref<Engine::Button>& button, const Engine::TextField& input) {
  return input.OnValueChanged().StartWith(input.Text()).Subscribe([button](const std::string& text) {
    button->SetInteractable(!text.empty());
  });
}

}  // namespace

void AdmitOnlyPlainLetters(Engine::TextField& input) {
  // The font is captured by reference and must live as long as the check. Letters above 0xffff are
  // refused before the font is asked, so U+1F600 does not pass even if the font could draw it.
  input.AddCharacterCheck([&font = input.Font()](const std::string&, int, char32_t letter) {
    return letter <= 0xffff && letter != '<' && letter != '>' && font.Has(letter) ? letter : U'\0';
  });
}

// --- The first name ---

void UserContractPopup::Initialize(const PopupInitializeBaseData& /*data*/) {
  AdmitOnlyPlainLetters(*userNameInput);
  userNameInput->SetCharacterLimit(TextInputPopupInitializeData::UserNameCharacterLimit);
  userNameInput->SetText(OneOf(Localize(defaultUserNames)));
  EnableWhileWritten(decisionButton, *userNameInput).AddTo(Disposables());
  WhenClicked(termsOfServiceButton, [] { WebViewPopup::Open(Networking::WebLinks::TermsOfService()); });
  WhenClicked(decisionButton, [this] { OnClickedDecisionButton(); });
  Networking::Trackings::LogTutorialEvent("tutorial_name");
}

// Going back means deciding, because this popup cannot be left without a name. While the field is
// empty or another popup is closing, the press does nothing.
void UserContractPopup::OnClickedBackButton() {
  if (decisionButton->Interactable() && !PopupManager::Instance().IsExistClosingPopup()) OnClickedDecisionButton();
}

Routine UserContractPopup::OnClickedDecisionButton() {
  // Tests and locks in one step, so a second press while the question or the request is under way
  // ends here. Only a no or a failed check unlocks it; after success it stays locked until the
  // popup has closed.
  if (std::exchange(isLockedBackButton, true)) co_return;
  const std::string name = userNameInput->ShownText();
  const auto answer = co_await CommonPopupUtility::OpenDoubleButtonPopup(Localize("Words/RegisterUserName"),
                                                                         name + "\n\n" + Localize("Messages/CheckUserNameRegister") + "\n",
                                                                         Localize("Words/No"), Localize("Words/Yes"));
  if (answer == CommonPopupButtonPosition::Right && co_await Networking::Ask(Protocol::ValidationsUserNameRequest{.UserName = name})) {
    confirmedName = name;  // behind the question the field may still have taken what was typed
    CloseWhenOpened();
  } else {
    isLockedBackButton = false;
  }
}

// The name is stored before the event goes out, so whoever hears the event finds it in the
// settings.
void UserContractPopup::OnClosed() {
  Tutorial::TutorialManager::Instance().RegisterUserName(confirmedName);
  Notification::NotificationManager::RequestNotificationPermission();
  Events::RegisteredUserNameEvent::Get().PublishGlobal();
}

// --- Changing it, or the comment ---

void TextInputPopup::Initialize(const TextInputPopupInitializeData& data) {
  AdmitOnlyPlainLetters(*inputField);
  inputField->SetCharacterLimit(data.CharacterLimit());
  inputField->SetText(data.DefaultText);
  // Only a name must not be empty; an empty comment may be sent, which removes the old one from
  // view.
  if (data.SelectInputType == Data::InputType::UserName) EnableWhileWritten(decisionButton, *inputField).AddTo(Disposables());
  // The type is copied, because the click comes after the reference to the data may have ended.
  WhenClicked(decisionButton, [this, type = data.SelectInputType] { Send(type); });
}

Routine TextInputPopup::Send(Data::InputType type) {
  const std::string text = inputField->ShownText();
  const auto request = type == Data::InputType::UserName ? Networking::Ask(Protocol::ProfilesRenameRequest{.UserName = text})
                                                         : Networking::Ask(Protocol::ProfilesCommentRequest{.Comment = text});
  // After a failure the popup stays open with its text, and the player can press again.
  if (co_await request) CloseWhenOpened();
}

}  // namespace Radez::QV::UI::Popup
