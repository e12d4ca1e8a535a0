#include "game/screens/quests/UserPartyHeroView.h"

#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/Equips.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/screens/party/popups/PartySkillEffectPopup.h"
#include "game/ui/icons/RowIcons.h"
#include "game/ui/icons/SpritePackages.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI {

REGISTER(UserPartyHeroView)

void UserPartyHeroView::EquipSlot::ShowOnly(const Ref<Engine::Component>& shown) const {
  for (const Ref<Engine::Component>& part : std::initializer_list<Ref<Engine::Component>>{emptyMark, equipTypeMark, iconView})
    part->Host()->SetActive(part == shown);
}

void UserPartyHeroView::EquipSlot::SetEquipTypeMark(int markNo) const {
  ShowOnly(equipTypeMark);
  equipTypeMark->SetSprite(SpritePackageManager::Instance().FindSprite(SpritePackageHash::EquipMarkIcons, markNo));
}

void UserPartyHeroView::EquipSlot::SetIconView(const Icons::IconInfo& icon) const {
  ShowOnly(iconView);
  iconView->Icon().SetupBasicParts(icon);
}

void UserPartyHeroView::OnCreated() {
  if (partySkillButton) partySkillButton->OnClick().Subscribe([this] { OpenPartySkillEffect(); }).AddTo(this);
}

void UserPartyHeroView::SetIcons(const Models::RowPtr<Models::UserPartyHero>& partyHero, bool isElementBonus) {
  member = partyHero;
  partySkillButton->Host()->SetActive(static_cast<bool>(member));
  iconElementEffect.Refresh(member && isElementBonus ? member->UserHero()->Hero()->ElementType : 0);
  if (!member) return EmptyIcons();
  const auto carried = [](const Models::RowPtr<Models::UserPartyHeroEquip>& slot) {
    const Models::RowPtr<Models::UserEquip> piece = slot ? slot->UserEquip() : nullptr;
    return piece ? piece->EquipEvolution() : nullptr;
  };
  RefreshIcons(*member->UserHero()->HeroEvolution(), carried(member->Weapon()), carried(member->Accesssory()));
}

void UserPartyHeroView::SetIcons(const std::optional<Models::Battle::User>& helper) const {
  if (!helper) return EmptyIcons();
  const Models::Battle::Hero& leader = helper->LeaderHero();
  RefreshIcons(*leader.HeroEvolution(), leader.Weapon.EquipEvolution(),
               leader.Accessories.empty() ? nullptr : leader.Accessories.front().EquipEvolution());
}

void UserPartyHeroView::EmptyIcons() const {
  heroIcon->Icon().ChangeVisible(false);
  weaponIcon.SetEmptyMark();
  accessoryIcon.SetEmptyMark();
}

void UserPartyHeroView::RefreshIcons(const Models::HeroEvolution& hero, const Equipment& weapon, const Equipment& accessory) const {
  constexpr int accessoryMark = 99;
  heroIcon->Icon().SetupBasicParts(Icons::IconOf(hero));
  if (weapon && !Models::EquipEvolutions::IsDefaultWeapon(weapon->Id, weapon->Equip()->EquipType))
    weaponIcon.SetIconView(Icons::MiniIconOf(*weapon));
  else
    weaponIcon.SetEquipTypeMark(hero.Hero()->JobType);
  if (accessory)
    accessoryIcon.SetIconView(Icons::MiniIconOf(*accessory));
  else
    accessoryIcon.SetEquipTypeMark(accessoryMark);
}

void UserPartyHeroView::OpenPartySkillEffect() const {
  const Models::RowList<Models::UserHero> party = member->UserParty()->UserHeroes();
  Popup::Show<Popup::PartySkillEffectPopup>({{party.begin(), party.end()}, member->UserHero()}).Subscribe();
}

}  // namespace Radez::QV::UI
