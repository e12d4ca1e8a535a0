#pragma once
#include "game/data/battle/BattleRecords.h"
#include "game/data/heroes/UserParties.h"
#include "game/ui/icons/Icon.h"
#include "game/ui/icons/IconElementEffect.h"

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

}  // namespace Radez::QV::UI
