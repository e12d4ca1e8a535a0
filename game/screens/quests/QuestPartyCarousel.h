#pragma once
// The player's parties, a page for each, among which he chooses before a quest (templates/quests/PartyCarousel).
#include "game/data/battle/BattleRecords.h"
#include "game/data/heroes/UserParties.h"
#include "game/screens/quests/ElementCounter.h"
#include "game/ui/icons/Icon.h"
#include "game/ui/icons/IconElementEffect.h"
#include "game/ui/lists/PagedScrollerControllerBase.h"

namespace Radez::QV::UI {

// A member of the party, or its helper, with what he carries.
class UserPartyHeroView : public Engine::Component {
public:
  class EquipSlot {
    FIELDS(EquipSlot, (Ref<Engine::Image>, emptyMark), (Ref<Engine::Image>, equipTypeMark), (Ref<Icons::IconView>, iconView))

  public:
    void SetEmptyMark() const { ShowOnly(emptyMark); }  // nobody stands here
    void SetEquipTypeMark(int markNo) const;            // what could be carried here
    void SetIconView(const Icons::IconInfo& icon) const;

  private:
    void ShowOnly(const Ref<Engine::Component>& part) const;
  };

private:
  FIELDS(UserPartyHeroView, (Ref<Icons::IconView>, heroIcon), (EquipSlot, weaponIcon), (EquipSlot, accessoryIcon),
         (Icons::IconElementEffect, iconElementEffect), (Ref<Engine::Button>, partySkillButton))  // a helper has no button

public:
  void OnCreated() override;
  // He shines in his element while he shares it with another member.
  void SetIcons(const Models::RowPtr<Models::UserPartyHero>& partyHero, bool isElementBonus);
  void SetIcons(const std::optional<Models::Battle::User>& helper) const;
  void SetEffects(bool isActive) const { iconElementEffect.SetEffectsActive(isActive); }

private:
  using Equipment = Models::RowPtr<Models::EquipEvolution>;

  void EmptyIcons() const;
  void RefreshIcons(const Models::HeroEvolution& hero, const Equipment& weapon, const Equipment& accessory) const;
  void OpenPartySkillEffect() const;

  Models::RowPtr<Models::UserPartyHero> member;
};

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
         (Ref<Engine::Button>, helperButton),  // a page without it has none of the following
         (Ref<UserPartyHeroView>, helperView), (Ref<SceneObject>, helperRoot), (Ref<Engine::Label>, helperTitle),
         (Ref<SceneObject>, changeMark), (Ref<SceneObject>, noHelperIcon))

public:
  void OnCreated() override;
  void SetData(const QuestPartyCellData& data);
  void RefreshCellView() override;

private:
  void RefreshMembers() const;
  void RefreshHelper();
  void RefreshElementCounter() const;
  void SetEffects(bool isActive) const;
  void OpenSkillDetail() const;

  QuestPartyCellData cellData;
  std::optional<Models::Battle::User> helper;
  SubscriptionSlot followingEffects;
};

class QuestPartyScrollerController : public PagedScrollerControllerBase<QuestPartyCellView, QuestPartyCellData> {
public:
  Observable<Models::RowPtr<Models::UserParty>> SnappedParty() const;          // each time when it has come to rest
  void JumpToParty(const Models::RowPtr<Models::UserParty>& userParty) const;  // it stays for one that has no page
  void Refresh() const { scroller->RefreshActiveCellViews(); }
  void LockScroll(bool isLocked) const { scroller->Scroll()->SetHorizontal(!isLocked); }
  void SetEffectsActive(bool isActive) const;
};

}  // namespace Radez::QV::UI
