/*
 * Registers the quest tables, tells tutorial quests by a fixed list of ids, and finds a progress
 * row's quest.
 */
#include "game/data/Quests.h"

#include <algorithm>

namespace Radez::QV::Models {

REGISTER_TABLE(Quest)
REGISTER_TABLE(UserQuest)

bool Quest::IsTutorial() const { return std::ranges::find(Quests::TutorialQuestIds, Id) != std::end(Quests::TutorialQuestIds); }

RowPtr<Quest> UserQuest::Quest() const { return Quests::First<&Quest::Id>(QuestId); }

}  // namespace Radez::QV::Models
