#pragma once
// The player's parties, a page for each, among which he chooses before a quest (templates/quests/PartyCarousel).
#include "game/screens/quests/ElementCounter.h"
#include "game/screens/quests/UserPartyHeroView.h"
#include "game/ui/lists/PagedScrollerControllerBase.h"

namespace Radez::QV::UI {

class QuestHelperSlot;

struct QuestPartyCellData {
  static std::vector<QuestPartyCellData> ListFor(const Models::RowPtr<Models::Quest>& quest);  // all parties, their effects off
  static std::vector<std::string> PictureNames();  // of all parties, with those of the popups that open from a page

  Models::RowPtr<Models::UserParty> Party;
  Models::RowPtr<Models::Quest> SelectedQuest;  // it says who may help
  ReactiveProperty<bool> IsEffectActive{false};
};

class QuestPartyCellView : public ScrollerCellViewBase {
  FIELDS(QuestPartyCellView, (Ref<Engine::Label>, partyName), (std::vector<Ref<UserPartyHeroView>>, userHeroViews),
         (ElementCounter, elementCounter), (Ref<Engine::Button>, skillButton),
         (Ref<QuestHelperSlot>, helperSlot))  // none where the players help each other

public:
  void OnCreated() override;
  void SetData(const QuestPartyCellData& data);
  void RefreshCellView() override;

private:
  void RefreshMembers() const;
  void RefreshElementCounter(const std::optional<Models::Battle::User>& helper) const;
  void SetEffects(bool isActive) const;
  void OpenSkillDetail() const;

  QuestPartyCellData cellData;
  SubscriptionSlot followingEffects;
};

class QuestPartyScrollerController : public PagedScrollerControllerBase<QuestPartyCellView, QuestPartyCellData> {
public:
  Observable<Models::RowPtr<Models::UserParty>> ChosenParty() const;
  void JumpToParty(const Models::RowPtr<Models::UserParty>& userParty) const;  // it stays for one that has no page
  void Refresh() const { scroller->RefreshActiveCellViews(); }
  void LockScroll(bool isLocked) const { scroller->Scroll()->SetHorizontal(!isLocked); }
  void SetEffectsActive(bool isActive) const;
};

}  // namespace Radez::QV::UI
