#pragma once
// What the popups of a battle are opened with. The popups themselves stand with the quest's screens.
#include "game/data/battle/BattleRecords.h"
#include "game/data/quests/Quests.h"
#include "game/ui/popup/PopupInitializeData.h"
#include "protocol/api/Quests.h"

namespace Radez::QV::UI::Popup {

// The quest is none in a development battle.
struct BattleQuestPopupData : PopupInitializeBaseData {
  BattleQuestPopupData(std::string label, Models::RowPtr<Models::Quest> quest)
      : PopupInitializeBaseData("Battle", std::move(label)), Quest(std::move(quest)) {}
  Models::RowPtr<Models::Quest> Quest;
};

struct QuestPausePopupInitializeData : BattleQuestPopupData {
  explicit QuestPausePopupInitializeData(Models::RowPtr<Models::Quest> quest) : BattleQuestPopupData("Pause", std::move(quest)) {}
};

struct QuestRetireCheckPopupInitializeData : BattleQuestPopupData {
  explicit QuestRetireCheckPopupInitializeData(Models::RowPtr<Models::Quest> quest)
      : BattleQuestPopupData("RetireCheck", std::move(quest)) {}
};

struct QuestContinuePopupInitializeData : BattleQuestPopupData {
  QuestContinuePopupInitializeData(Models::RowPtr<Models::Quest> quest, std::string description)
      : BattleQuestPopupData("Continue", std::move(quest)), Description(std::move(description)) {
    if (Quest && Quest->IsMatchQuestType(Protocol::QuestType::Pve)) ForceHideFilterImage();  // the others fight on
  }
  std::string Description;  // why the battle would end
};

struct QuestFailedPopupInitializeData : PopupInitializeBaseData {
  explicit QuestFailedPopupInitializeData(std::string description)
      : PopupInitializeBaseData("Battle", "Failed"), Description(std::move(description)) {}
  std::string Description;  // may be empty
};

struct ResultPopupInitializeData : PopupInitializeBaseData {
  explicit ResultPopupInitializeData(Protocol::QuestsCompleteResponse response, std::vector<Models::Battle::User> otherUsers = {},
                                     std::optional<Models::Battle::User> helper = {});

  Protocol::QuestsCompleteResponse Response;
  std::vector<Models::Battle::User> OtherUsers;
  std::optional<Models::Battle::User> Helper;
  Models::RowPtr<Models::Quest> ClearQuest;  // none when the tables do not know it
};

}  // namespace Radez::QV::UI::Popup
