#pragma once
#include "game/app/scenes/ScreenPresenterBase.h"
#include "game/screens/quests/QuestCells.h"
#include "game/screens/quests/QuestPartyCarousel.h"

namespace Radez::QV::UI {

// With which party the player goes to a quest for several, and into which room: a new one, any that is open, or the one whose number he
// brings. It is entered with a PvEPartySelectScreenArgument.
class PvEPartySelectScreenPresenter : public SceneManagements::ScreenPresenterBase {
  FIELDS(PvEPartySelectScreenPresenter, (Ref<Engine::Button>, createRoomButton), (Ref<Engine::Button>, joinRoomButton),
         (Ref<Engine::Button>, enterRoomButton), (Ref<Engine::Label>, guidance), (Ref<Engine::Button>, snsSettingButton),
         (Ref<Engine::Label>, snsStatus), (Ref<Engine::Button>, backButton), (Ref<PvEQuestView>, pveQuestView),
         (Ref<Engine::Label>, costStamina), (QuestPartyScrollerController, scrollerController))

public:
  void SetupScreen(bool isBack, const ScreenArgument& argument) override;
  Routine OnStartMoveIn(bool isBack) override;
  Routine OnEndMoveIn(bool isBack) override;
  void OnStartScreen() override;
  Routine OnStartMoveOut(bool isBack) override;
  void OnClickedBackButton() override;

private:
  enum class RoomAccessActionType : std::uint8_t { Create, Join };

  void BindButtons();
  void ShowQuest() const;
  void ShowParties();
  void RefreshSnsStatus(bool isLinked) const;

  bool AccessibleCheck();
  Routine AccessRoom(RoomAccessActionType action);

  std::string roomName;  // empty: none in particular
  std::optional<QuestCellData> selectedQuestCellData;
  Models::RowPtr<Models::UserParty> focusParty;
  SubscriptionSlot access;
};

}  // namespace Radez::QV::UI
