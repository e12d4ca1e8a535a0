#pragma once
// The screens of the arena, what they tell each other, and what they have in common.
#include "game/app/scenes/ScreenPresenterBase.h"
#include "game/data/quests/EventQuests.h"
#include "game/screens/quests/QuestCells.h"

namespace Radez::QV::Screens {

struct PvEEventQuestScreenArgument : IScreenArgument {
  explicit PvEEventQuestScreenArgument(Models::RowPtr<Models::EventQuest> event) : SelectEventQuest(std::move(event)) {}
  Models::RowPtr<Models::EventQuest> SelectEventQuest;
};

// Without a room's name, the player opens a room or has one found.
struct PvEPartySelectScreenArgument : IScreenArgument {
  PvEPartySelectScreenArgument(std::string roomName, UI::QuestCellData quest)
      : RoomName(std::move(roomName)), SelectedQuestCellData(std::move(quest)) {}
  PvEPartySelectScreenArgument(std::string roomName, const Models::RowPtr<Models::UserQuest>& userQuest)
      : PvEPartySelectScreenArgument(std::move(roomName), UI::QuestCellData(userQuest, true)) {}
  // For what a link or another player's room says: none unless the name can be a room's number and the quest is one for several players.
  static std::shared_ptr<PvEPartySelectScreenArgument> Find(std::string roomName, std::int64_t questId);

  std::string RoomName;
  UI::QuestCellData SelectedQuestCellData;
};

}  // namespace Radez::QV::Screens

namespace Radez::QV::UI {

namespace ArenaScreens {
inline constexpr std::string_view PvETop = "PvETopScreen";
inline constexpr std::string_view PvEQuestTop = "PvEQuestTopScreen";
inline constexpr std::string_view PvEQuestSelect = "PvEQuestSelectScreen";
inline constexpr std::string_view PvEPartySelect = "PvEPartySelectScreen";
inline constexpr std::string_view PvERoom = "PvERoomScreen";
}  // namespace ArenaScreens

// Darkens the arena and takes the footer away, for a screen that lies over it. One value when the footer has gone.
Observable<Unit> CoverArena();

}  // namespace Radez::QV::UI
