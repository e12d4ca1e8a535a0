#pragma once
#include "game/app/scenes/ScreenPresenterBase.h"
#include "game/screens/quests/QuestClearReward.h"
#include "game/screens/quests/QuestDetailPopup.h"
#include "game/screens/quests/QuestEnemyList.h"
#include "game/screens/quests/QuestPartyCarousel.h"

namespace Radez::QV::UI {

// The last stop before a battle: what waits there and what it gives, and with which party and helper the player goes. It is entered with
// a SelectQuestArgument.
class QuestPrepareScreenPresenter : public SceneManagements::ScreenPresenterBase {
  FIELDS(QuestPrepareScreenPresenter, (QuestEnemyScrollerController, questEnemyScrollerController),
         (QuestPartyScrollerController, questPartyScrollerController), (QuestClearReward, questClearReward),
         (Ref<Engine::Button>, questDetailButton), (Ref<Engine::Button>, partyEditButton), (Ref<Engine::Button>, battleStartButton),
         (Ref<Engine::Button>, backButton), (Ref<Engine::RawImage>, selectQuestBanner), (Ref<SceneObject>, needStamina),
         (Ref<Engine::Label>, needStaminaValue), (Ref<Engine::Label>, selectQuestName), (Ref<SceneObject>, helperCaution),
         (Ref<Popup::QuestDetailPopup>, missionPopup), (Ref<SceneObject>, questMissionRoot), (QuestMissionList, missions))

public:
  void SetupScreen(bool isBack, const ScreenArgument& argument) override;
  Routine OnStartMoveIn(bool isBack) override;
  Routine OnEndMoveIn(bool isBack) override;
  void OnStartScreen() override;
  Routine OnStartMoveOut(bool isBack) override;
  void OnClickedBackButton() override;

private:
  void BindButtons();
  void ShowQuest();
  void InitializeEnemies();
  void InitializeParties();
  void RefreshHelperCaution() const;
  std::vector<std::string> PictureNames() const;

  void EditParty() const;
  Routine StartQuest();

  Models::RowPtr<Models::UserQuest> selectQuest;
  std::uint64_t startPartyId = 0;
  Models::RowPtr<Models::UserParty> focusParty;  // none until the carousel has come to rest
};

}  // namespace Radez::QV::UI
