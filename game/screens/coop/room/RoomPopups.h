#pragma once
// How others reach a room. All three stand in the screens that open them (templates/arena/room).
#include "engine/ui/Label.h"
#include "engine/ui/controls/Slider.h"
#include "game/screens/growth/tabs/AccelerateButton.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI::Popup {

// For a room that is missing, full, in a battle or above the player's rank; without a name, for none that was found. One value when he has
// read it.
[[nodiscard]] Observable<Unit> TellRoomNotFound(const std::string& roomName = "");
// Whether the player's room is private or open.
void ShowDisclosureRange(Engine::Label& label);

// Takes a room's number. When there is such a room with a place for the player, it tells the scene (PvERoomNumberFoundEvent) and closes.
//
//   Show<RoomNumberPadPopup>(PopupInitializeBaseData(numberPadPopup)).Subscribe().AddTo(Disposable());
class RoomNumberPadPopup : public PopupOf<PopupInitializeBaseData> {
  FIELDS(RoomNumberPadPopup, (std::vector<Ref<Engine::Label>>, inputNumberTexts), (std::vector<Ref<Engine::Button>>, numberButtons),
         (Ref<Engine::Button>, clearButton), (Ref<Engine::Button>, joinButton), (Ref<Engine::Button>, cancelButton))

protected:
  void Initialize(const PopupInitializeBaseData& data) override;

private:
  void AddNumber(std::size_t digit);
  void ClearInputNumber();
  void ShowNumber() const;
  Routine SearchRoom();

  std::string inputNumbers;
  SubscriptionSlot search;
};

// From which rank on strangers may come. Agreeing opens the room to them.
class RoomJoinSettingPopup : public PopupOf<PopupInitializeBaseData> {
  FIELDS(RoomJoinSettingPopup, (Ref<Engine::Label>, rank), (Ref<Engine::Button>, increaseButton), (Ref<Engine::Button>, decreaseButton),
         (Ref<Engine::Slider>, rankSlider), (Ref<Engine::Button>, yesButton), (Ref<Engine::Button>, noButton),
         (Ref<AccelerateButtonSetting>, accelerateButtonSetting))

protected:
  void Initialize(const PopupInitializeBaseData& data) override;
  void OnClickedBackButton() override;

private:
  void OnValueChanged(int value) const;
  void OpenRoom();

  std::optional<AccelerateButton> accelerateButton;
};

struct RoomInvitePopupInitializeData : PopupInitializeBaseData {
  RoomInvitePopupInitializeData(Ref<PopupBase> popup, std::string roomId, std::string questId)
      : PopupInitializeBaseData(std::move(popup)), RoomId(std::move(roomId)), QuestId(std::move(questId)) {}
  std::string RoomId, QuestId;
};

// The master's: opens the room to everybody or makes it private again, and posts an invitation.
class RoomInvitePopup : public PopupOf<RoomInvitePopupInitializeData> {
  FIELDS(RoomInvitePopup, (Ref<Engine::Button>, onlineButton), (Ref<Engine::Button>, lineButton), (Ref<Engine::Button>, twitterButton),
         (Ref<Engine::Button>, closeButton), (Ref<Engine::Label>, roomNumber), (Ref<Engine::Label>, changeDisclosureRange),
         (Ref<RoomJoinSettingPopup>, roomJoinSettingPopup))

protected:
  void Initialize(const RoomInvitePopupInitializeData& data) override;

private:
  void RefreshDisclosureRange() const;
  void OnClickedOnlineButton();
  Routine CopyLink();
  Routine OnClickedTwitterButton();

  std::string roomId, questId;
};

}  // namespace Radez::QV::UI::Popup
