/*
 * Lets players find a room by its number, open their own to strangers and send its link. The
 * number pad gathers digits, searches the lobby and hands a found room to the scene as an event.
 * The invitation popup asks for the lowest rank through the setting popup before a private room is
 * opened, and switches an open one back directly. What the labels say about disclosure is read
 * from the current room's information, again after each refresh event.
 */
#include "game/screens/coop/room/RoomPopups.h"

#include "engine/data/Localization.h"
#include "game/app/links/ShareSNS.h"
#include "game/app/links/ShareUri.h"
#include "game/coop/rooms/ArenaController.h"
#include "game/data/account/GlobalLimits.h"
#include "game/data/battle/Enemies.h"
#include "game/data/quests/Quests.h"
#include "game/net/Hosts.h"
#include "game/screens/quests/QuestCells.h"
#include "game/ui/popup/CommonPopupUtility.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI::Popup {

REGISTER(RoomNumberPadPopup)
REGISTER(RoomJoinSettingPopup)
REGISTER(RoomInvitePopup)

Observable<Unit> TellRoomNotFound(const std::string& roomName) {
  return CommonPopupUtility::OpenSingleButtonPopup("", Engine::Localize(Coop::ArenaController::WhyNotJoinable(roomName)),
                                                   Engine::Localize("Words/Close"));
}

void ShowDisclosureRange(Engine::Label& label) {
  // With no disclosure known, the label keeps the text it has.
  if (const auto range = Coop::RoomInfo::Current().Disclosure)
    label.SetText(Engine::Localize(range == Coop::DisclosureRangeType::Private ? "Words/PrivateRoom" : "Words/NowOpenRoom"));
}

// --- The number pad ---

void RoomNumberPadPopup::Initialize(const PopupInitializeBaseData&) {
  ClearInputNumber();
  // A button's index is the digit it types, so numberButtons must be in order from 0. An index of
  // 10 would add two characters at once.
  for (std::size_t digit = 0; digit < numberButtons.size(); ++digit) WhenClicked(numberButtons[digit], [this, digit] { AddNumber(digit); });
  WhenClicked(clearButton, [this] { ClearInputNumber(); });
  WhenClicked(joinButton, [this] { SearchRoom().AddTo(search).AddTo(Disposables()); });
  WhenClicked(cancelButton, [this] { OnClickedBackButton(); });
}

void RoomNumberPadPopup::AddNumber(std::size_t digit) {
  // The number of labels sets the length. With four of them, a fifth digit after 1234 is dropped
  // and 1234 stays.
  if (inputNumbers.size() < inputNumberTexts.size()) inputNumbers += std::to_string(digit);
  ShowNumber();
}

void RoomNumberPadPopup::ClearInputNumber() {
  inputNumbers.clear();
  ShowNumber();
}

void RoomNumberPadPopup::ShowNumber() const {
  // With four labels and the input 47, they show 4, 7, - and -, and joining stays disabled until
  // two more digits come.
  for (std::size_t place = 0; place < inputNumberTexts.size(); ++place)
    inputNumberTexts[place]->SetText(place < inputNumbers.size() ? inputNumbers.substr(place, 1) : "-");
  joinButton->SetInteractable(inputNumbers.size() == inputNumberTexts.size());
}

Routine RoomNumberPadPopup::SearchRoom() {
  // The lobby has to be joined before its rooms can be searched. If that does not succeed, the
  // routine ends and the pad stays open.
  if (!co_await Engine::Ended(Coop::ArenaController::Instance()->ConnectAndJoinLobby(inputNumbers))) co_return;
  const auto room = Coop::ArenaController::FindJoinableRoom(inputNumbers);
  // A room that names no quest is treated like one that was not found, since the event below needs
  // both. The pad stays open then, so that another number can be tried.
  const auto questId = room ? Coop::RoomInfo::Of(room->Properties).QuestId : std::nullopt;
  if (!questId) {
    TellRoomNotFound(inputNumbers).Subscribe();
    co_return;
  }
  CloseWhenOpened();
  Events::PvERoomNumberFoundEvent::Get(room->Name, *questId).PublishScene();
}

// --- The lowest rank ---

void RoomJoinSettingPopup::Initialize(const PopupInitializeBaseData&) {
  constexpr int lowest = Coop::ArenaSetting::DefaultLowerLimitRank;
  const int highest = Models::RankParams::UserMaxRank();
  accelerateButton.emplace(accelerateButtonSetting, increaseButton, decreaseButton);
  // The room's present limit is the start value, pulled into the range that buttons and slider
  // cover. A limit above the highest rank starts at the highest.
  accelerateButton->Initialize(std::clamp(Coop::RoomInfo::Current().LowerLimitRank, lowest, highest), lowest, highest);

  rankSlider->SetMin(lowest);
  rankSlider->SetMax(static_cast<float>(highest));
  // Buttons and slider share the one value in accelerateButton. A drag to 12.7 is cut to 12 and
  // passed there; OnValueChanged then writes the published value to the label and back to the
  // slider. The slider's range is set before this, so that it can take the value.
  accelerateButton->NowValue().Subscribe([this](int value) { OnValueChanged(value); }).AddTo(Disposables());
  rankSlider->OnValueChanged()
      .Subscribe([this](float value) { accelerateButton->RefreshValue(static_cast<int>(value)); })
      .AddTo(Disposables());
  WhenClicked(yesButton, [this] { OpenRoom(); });
  WhenClicked(noButton, [this] { OnClickedBackButton(); });
}

void RoomJoinSettingPopup::OnValueChanged(int value) const {
  rank->SetText(std::to_string(value));
  rankSlider->SetValue(static_cast<float>(value));
  // At either end of the range the button that would leave it is disabled.
  increaseButton->SetInteractable(value < Models::RankParams::UserMaxRank());
  decreaseButton->SetInteractable(value > Coop::ArenaSetting::DefaultLowerLimitRank);
}

void RoomJoinSettingPopup::OnClickedBackButton() {
  // Both answers and the back button come through here, so the stepping of the buttons is ended
  // whichever way the popup closes.
  accelerateButton->Dispose();
  PopupBase::OnClickedBackButton();
}

void RoomJoinSettingPopup::OpenRoom() {
  OnClickedBackButton();
  const Ref<Coop::ArenaController>& arena = Coop::ArenaController::Instance();
  // The limit is sent before the switch, so that the room does not open with the former one. The
  // switch takes no target and relies on the room being private, which OnClickedOnlineButton has
  // tested.
  arena->ChangeRoomJoinSetting(accelerateButton->NowValue().Value());
  arena->SwitchRoomDisclosureRange();
}

// --- Invitations ---

void RoomInvitePopup::Initialize(const RoomInvitePopupInitializeData& data) {
  roomId = data.RoomId;
  questId = data.QuestId;
  roomNumber->SetText(roomId);
  WhenClicked(onlineButton, [this] { OnClickedOnlineButton(); });
  WhenClicked(lineButton, [this] { CopyLink().AddTo(Disposables()); });
  WhenClicked(twitterButton, [this] { OnClickedTwitterButton().AddTo(Disposables()); });
  WhenClicked(closeButton, [this] { OnClickedBackButton(); });
  twitterButton->Host()->SetActive(Networking::Hosts::Get().HasPosts);
  // The login is read once, when the popup opens.
  twitterButton->SetInteractable(Social::ShareSNS::TwitterConnector::IsLogin());
  RefreshDisclosureRange();
  Postman::SceneBroker().Receive<Events::ArenaRoomRefreshEvent>().Subscribe([this] { RefreshDisclosureRange(); }).AddTo(Disposables());
}

void RoomInvitePopup::RefreshDisclosureRange() const { ShowDisclosureRange(*changeDisclosureRange); }

void RoomInvitePopup::OnClickedOnlineButton() {
  // Only opening needs a rank, so the way back to private asks nothing.
  if (Coop::RoomInfo::Current().Disclosure == Coop::DisclosureRangeType::Private)
    Show<RoomJoinSettingPopup>(PopupInitializeBaseData(roomJoinSettingPopup)).Subscribe().AddTo(Disposables());
  else
    Coop::ArenaController::Instance()->SwitchRoomDisclosureRange();
}

Routine RoomInvitePopup::CopyLink() {
  // Without a link, nothing is copied.
  if (const auto link = co_await Social::ShareUri::GeneratePvEUri(roomId, questId)) Social::ShareSNS::CopyLink(*link);
}

Routine RoomInvitePopup::OnClickedTwitterButton() {
  const auto link = co_await Social::ShareUri::GeneratePvEUri(roomId, questId);
  // An id that is not a number is looked up as 0. If no quest is found, boss stays null and the
  // test below ends the routine before quest is dereferenced.
  const auto quest = Models::Quests::First<&Models::Quest::Id>(Engine::Parse<std::uint32_t>(questId).value_or(0));
  const auto boss = quest ? QuestCellData(quest, false).BossEnemy : nullptr;
  if (!link || !boss) co_return;
  const std::string text =
      Engine::Localize("Messages/PvE_TwitterInvite", *link, roomId, quest->Name, boss->Enemy()->Name, quest->DifficultyName());
  Social::ShareSNS::TwitterConnector::Tweet(text, {"#Gravelhorn", "#Gravelhorn共闘"}).Subscribe();
}

}  // namespace Radez::QV::UI::Popup
