#pragma once
#include "game/app/scenes/ScreenPresenterBase.h"
#include "game/screens/coop/arena/ArenaCamera.h"
#include "game/screens/coop/room/RoomPlayerSlot.h"
#include "game/screens/coop/room/RoomPopups.h"
#include "game/screens/quests/QuestCells.h"
#include "game/screens/quests/QuestDetailPopup.h"

namespace Radez::QV::UI {

// Where the members of a room see each other and get ready, before a battle and after it. When the master gives the order, each of them
// asks the server for the same battle.
class PvERoomScreenPresenter : public SceneManagements::ScreenPresenterBase {
  FIELDS(PvERoomScreenPresenter, (Ref<Coop::ArenaCamera>, arenaCamera), (Ref<SceneObject>, stands), (Ref<Engine::Button>, startButton),
         (Ref<Engine::Label>, startButtonText), (Ref<Engine::Button>, readyButton), (Ref<Engine::Label>, readyButtonText),
         (Ref<Engine::Button>, changeDisclosureRangeButton), (Ref<Engine::Label>, nowDisclosureRangeText),
         (Ref<Engine::Button>, backButton), (Ref<Engine::Label>, questWinCondition), (Ref<Engine::Button>, questDetailButton),
         (Ref<Popup::QuestDetailPopup>, questDetailPopup), (Ref<Engine::Label>, roomNumber), (Ref<Engine::Label>, needStaminaValue),
         (Ref<Popup::RoomInvitePopup>, roomInvitePopup), (Ref<PvEQuestView>, questView), (std::vector<Ref<RoomPlayerSlot>>, players))

public:
  Routine OnStartMoveIn(bool isBack) override;
  void OnStartScreen() override;
  Routine OnEndMoveOut(bool isBack) override;
  void OnClickedBackButton() override;

private:
  void BindButtons();
  void FollowRoom();
  void AwaitTheLast();
  Routine MoveCamera(Coop::ArenaCamera::ModeType mode);
  Routine OnRoomLost();

  // --- The members ---
  Ref<RoomPlayerSlot> FindSlot(std::string_view accountId) const;
  void RefreshPlayerSlot();
  void ResetPlayerSlot() const;
  void OnJoinedPlayer(const Engine::RoomMemberPtr& member) const;
  void OnLeftPlayer(const std::string& userId) const;

  // --- The room ---
  void RefreshRoomInfo() const;
  void RefreshQuestInfo();
  bool CanStart() const;
  void RefreshStartButton() const;

  // --- The start ---
  Routine OnClickedStartButton();
  Routine StartBattle();
  Routine StayBehind();

  void Leave();

  Models::RowPtr<Models::UserQuest> selectUserQuest;  // none for a quest that the player has not come to yet
  Models::RowPtr<Models::Quest> selectQuest;          // none for one that this game does not know
  bool isWaitingForAll = true;
  bool isStarted = false;
  bool isLeftRoom = false;
};

}  // namespace Radez::QV::UI
