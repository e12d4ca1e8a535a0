/*
 * Fills the popup with a quest's name, its win condition and its missions, the last measured
 * against the player's record.
 */
#include "game/screens/quests/QuestDetailPopup.h"

#include "game/data/quests/UserQuests.h"

namespace Radez::QV::UI::Popup {

REGISTER(QuestDetailPopup)

void QuestDetailPopup::Initialize(const QuestDetailPopupInitializeData& data) {
  questName->SetText(data.Quest->Name);
  winCondition->SetText(data.Quest->WinConditionText());
  missions.Initialize(*data.Quest, data.UserQuest);
}

}  // namespace Radez::QV::UI::Popup
