#pragma once
#include "game/data/quests/Quests.h"
#include "game/data/quests/UserQuests.h"
#include "game/screens/quests/QuestMission.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI::Popup {

struct QuestDetailPopupInitializeData : PopupInitializeBaseData {
  QuestDetailPopupInitializeData(Ref<PopupBase> popup, Models::RowPtr<Models::UserQuest> userQuest)
      : PopupInitializeBaseData(std::move(popup)), Quest(userQuest->Quest()), UserQuest(std::move(userQuest)) {}
  // As if nothing had been achieved.
  QuestDetailPopupInitializeData(Ref<PopupBase> popup, Models::RowPtr<Models::Quest> quest)
      : PopupInitializeBaseData(std::move(popup)), Quest(std::move(quest)) {}

  Models::RowPtr<Models::Quest> Quest;
  Models::RowPtr<Models::UserQuest> UserQuest;
};

// How a quest is won, and its missions. It stands in the screen that opens it (templates/quests/QuestDetailPopup).
class QuestDetailPopup : public PopupOf<QuestDetailPopupInitializeData> {
  FIELDS(QuestDetailPopup, (Ref<Engine::Label>, questName), (Ref<Engine::Label>, winCondition), (QuestMissionList, missions))

protected:
  void Initialize(const QuestDetailPopupInitializeData& data) override;
};

}  // namespace Radez::QV::UI::Popup
