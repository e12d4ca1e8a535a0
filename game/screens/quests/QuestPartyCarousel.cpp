#include "game/screens/quests/QuestPartyCarousel.h"

#include "game/battle/skills/AdditionalEffect.h"
#include "game/data/battle/Skills.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/foundation/Extensions.h"
#include "game/screens/heroes/details/SkillDetailPopup.h"
#include "game/screens/quests/QuestHelperSlot.h"

namespace Radez::QV::UI {

REGISTER(QuestPartyCellView)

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
}

void QuestPartyCellView::SetData(const QuestPartyCellData& data) {
  cellData = data;
  RefreshCellView();
}

void QuestPartyCellView::RefreshCellView() {
  partyName->SetText(cellData.Party->Name);
  skillButton->SetInteractable(static_cast<bool>(cellData.Party->LeaderPartyHero()));
  RefreshMembers();
  RefreshElementCounter(helperSlot ? helperSlot->Show(*cellData.Party, *cellData.SelectedQuest) : std::nullopt);
  cellData.IsEffectActive.Subscribe([this](bool isActive) { SetEffects(isActive); }).AddTo(this).AddTo(followingEffects);
}

void QuestPartyCellView::RefreshMembers() const {
  const Models::RowList<Models::UserPartyHero> members = cellData.Party->UserPartyHeroes();
  std::vector<Battle::BaseHeroSpec> specs;
  for (const auto member : members) specs.push_back(Battle::BaseHeroSpec::Of(*member->UserHero()));
  for (std::size_t i = 0; i < userHeroViews.size(); ++i)
    userHeroViews[i]->SetIcons(members[i], i < specs.size() && Battle::Formation::GetFormationNumber(specs[i], specs) > 1);
}

void QuestPartyCellView::RefreshElementCounter(const std::optional<Models::Battle::User>& helper) const {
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

Observable<Models::RowPtr<Models::UserParty>> QuestPartyScrollerController::ChosenParty() const {
  return ChosenPage().Select([this](int page) { return cells[static_cast<std::size_t>(page)].Party; });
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
