#pragma once
// The way from a battle's pause to giving up, and the popup that ends every lost battle.
#include "game/battle/runtime/BattlePopups.h"
#include "game/screens/quests/QuestMission.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI::Popup {

// Which quest it is, and how it is won.
struct QuestHeading {
  FIELDS(QuestHeading, (Ref<Engine::Label>, questName), (Ref<Engine::Label>, winCondition))
  void Show(const Models::RowPtr<Models::Quest>& quest) const;
};

// The battle goes on when it closes.
class QuestPausePopup : public PopupOf<QuestPausePopupInitializeData> {
  FIELDS(QuestPausePopup, (QuestHeading, heading), (Ref<SceneObject>, missionRoot), (QuestMissionList, missions),
         (Ref<Engine::Button>, optionSettingButton), (Ref<Engine::Button>, returnButton), (Ref<Engine::Button>, retireButton))

protected:
  void Initialize(const QuestPausePopupInitializeData& data) override;
  void OnClosed() override;

private:
  void RefreshMissions(const Models::RowPtr<Models::Quest>& quest) const;
};

// Shows what would be left behind.
class QuestRetireCheckPopup : public PopupOf<QuestRetireCheckPopupInitializeData> {
  struct DropItem {
    FIELDS(DropItem, (Ref<Engine::Image>, DisplayIcon), (Ref<Engine::Label>, Amount))
  };
  // The first of the drops stands for the treasures of display type 1.
  FIELDS(QuestRetireCheckPopup, (Ref<Engine::Label>, message), (Ref<Engine::Label>, gold), (std::vector<DropItem>, dropItems),
         (Ref<Engine::Button>, yesButton), (Ref<Engine::Button>, noButton))

public:
  static void Open(const Models::RowPtr<Models::Quest>& quest);

protected:
  void Initialize(const QuestRetireCheckPopupInitializeData& data) override;

private:
  static void ExecuteRetire();
};

// Only its button closes it, and that leads out of the battle.
class QuestFailedPopup : public PopupOf<QuestFailedPopupInitializeData> {
  FIELDS(QuestFailedPopup, (Ref<Engine::Label>, description), (Ref<Engine::Button>, button), (Ref<Engine::Transform>, effectRoot),
         (Ref<SceneObject>, effectTemplate))

protected:
  void Initialize(const QuestFailedPopupInitializeData& data) override;
  void OnOpened() override;
  void OnClosed() override { LeaveBattle(); }
  void OnClickedBackButton() override {}

private:
  static void LeaveBattle();
};

}  // namespace Radez::QV::UI::Popup
