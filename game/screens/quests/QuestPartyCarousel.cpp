#include "game/screens/quests/QuestPartyCarousel.h"

#include "engine/data/Localization.h"
#include "game/battle/skills/AdditionalEffect.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/Equips.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/foundation/Extensions.h"
#include "game/screens/heroes/details/SkillDetailPopup.h"
#include "game/screens/party/popups/PartySkillEffectPopup.h"
#include "game/screens/worldmap/QuestHelperManager.h"
#include "game/screens/worldmap/WorldController.h"
#include "game/ui/icons/RowIcons.h"
#include "game/ui/icons/SpritePackages.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI {

REGISTER(UserPartyHeroView)
REGISTER(QuestPartyCellView)

// --- One hero ---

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

// --- One page ---

std::vector<QuestPartyCellData> QuestPartyCellData::ListFor(const Models::RowPtr<Models::Quest>& quest) {
  std::vector<QuestPartyCellData> cells;
  for (const auto party : Models::UserParties::All()) cells.push_back({.Party = party, .SelectedQuest = quest});
  return cells;
}

std::vector<std::string> QuestPartyCellData::PictureNames() {
  std::vector<std::string> names;
  for (const auto party : Models::UserParties::All()) {
    for (const auto member : party->UserPartyHeroes()) {
      names.push_back(member->IconAssetBundleName());
      for (const auto equip : member->UserEquips()) names.push_back(equip->EquipEvolution()->IconAssetBundleName());
    }
    if (!party->LeaderPartyHero()) continue;
    for (const auto skill : party->LeaderHero()->HeroEvolution()->GetActiveSkills())
      for (const auto phase : skill->PreviewActiveSkills()) names.push_back(phase->ActiveSkillThumbnailPath());
  }
  return names;
}

void QuestPartyCellView::OnCreated() {
  ScrollerCellViewBase::OnCreated();
  skillButton->OnClick().Subscribe([this] { OpenSkillDetail(); }).AddTo(this);
  if (helperButton) helperButton->OnClick().Subscribe([] { World::WorldController::Instance()->OpenHelperSelectPopup(); }).AddTo(this);
}

void QuestPartyCellView::SetData(const QuestPartyCellData& data) {
  cellData = data;
  RefreshCellView();
}

void QuestPartyCellView::RefreshCellView() {
  partyName->SetText(cellData.Party->Name);
  skillButton->SetInteractable(static_cast<bool>(cellData.Party->LeaderPartyHero()));
  RefreshMembers();
  if (helperButton) RefreshHelper();
  RefreshElementCounter();
  cellData.IsEffectActive.Subscribe([this](bool isActive) { SetEffects(isActive); }).AddTo(this).AddTo(followingEffects);
}

void QuestPartyCellView::RefreshMembers() const {
  const Models::RowList<Models::UserPartyHero> members = cellData.Party->UserPartyHeroes();
  std::vector<Battle::BaseHeroSpec> specs;
  for (const auto member : members) specs.push_back(Battle::BaseHeroSpec::Of(*member->UserHero()));
  for (std::size_t i = 0; i < userHeroViews.size(); ++i)
    userHeroViews[i]->SetIcons(members[i], i < specs.size() && Battle::Formation::GetFormationNumber(specs[i], specs) > 1);
}

void QuestPartyCellView::RefreshHelper() {
  const bool isAlone = cellData.SelectedQuest->IsMatchHelperType(Protocol::HelperType::NoHelper);
  const bool isChosen = cellData.SelectedQuest->IsMatchHelperType(Protocol::HelperType::FriendHelper);
  helperRoot->SetActive(!isAlone);
  noHelperIcon->SetActive(isAlone);
  helperTitle->SetText(Engine::Localize(isChosen ? "Words/Friend" : "Words/Helper"));
  helperButton->SetInteractable(isChosen);
  changeMark->SetActive(isChosen);
  helper = World::QuestHelperManager::Instance().TryGetPartyAssignedHelper(*cellData.Party);
  helperView->SetIcons(helper);
}

void QuestPartyCellView::RefreshElementCounter() const {
  std::vector<std::uint8_t> elements;
  for (const auto hero : cellData.Party->UserHeroes()) elements.push_back(hero->Hero()->ElementType);
  if (helper) elements.push_back(helper->LeaderHero().HeroEvolution()->Hero()->ElementType);
  elementCounter.Refresh(elements);
}

void QuestPartyCellView::SetEffects(bool isActive) const {
  for (const Ref<UserPartyHeroView>& view : userHeroViews) view->SetEffects(isActive);
}

void QuestPartyCellView::OpenSkillDetail() const {
  constexpr int passiveTab = 1;  // where those for the party are
  Popup::SkillDetailPopupInitializeData::Of(*cellData.Party->LeaderHero()->HeroEvolution(), passiveTab).Open();
}

// --- The pages ---

Observable<Models::RowPtr<Models::UserParty>> QuestPartyScrollerController::SnappedParty() const {
  return scroller->OnSnapped().Select(
      [this](const Engine::ListSnap& snap) { return cells.at(static_cast<std::size_t>(snap.dataIndex)).Party; });
}

void QuestPartyScrollerController::JumpToParty(const Models::RowPtr<Models::UserParty>& userParty) const {
  if (!userParty) return;
  scroller->SnapTo(ExtensionMethods::IndexOf(cells, [&](const QuestPartyCellData& cell) { return cell.Party->Id == userParty->Id; }), true);
  Refresh();
}

void QuestPartyScrollerController::SetEffectsActive(bool isActive) const {
  for (const QuestPartyCellData& cell : cells) cell.IsEffectActive.Set(isActive);
}

}  // namespace Radez::QV::UI
