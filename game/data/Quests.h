/*
 * Adds to the protocol's quest rows the questions that the game asks of them, and leads from the
 * player's progress to the quest.
 */
#pragma once
// Quests, and the player's progress in them.
#include "game/data/Fwd.h"
#include "game/data/Table.h"
#include "protocol/tables/Quests.h"

namespace Radez::QV::Models {

struct Quest : Protocol::Quest {
  bool IsTutorial() const;
};
struct Quests : Table<Quest> {
  using Quest = Models::Quest;
  static constexpr std::uint32_t TutorialQuestIds[] = {110110501};
};

struct UserQuest : Protocol::UserQuest {
  bool IsMatchStatus(Protocol::QuestStatus status) const { return IsMember(Status, status); }
  // Models:: is needed because the method's name hides the type within the class.
  RowPtr<Models::Quest> Quest() const;
};
struct UserQuests : Table<UserQuest> {
  using UserQuest = Models::UserQuest;
  using Status = Protocol::QuestStatus;
};

}  // namespace Radez::QV::Models
