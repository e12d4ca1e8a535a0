/*
 * Turns buff records into label texts, for the whole town and for one level of a placement. Rows
 * from either source are first copied into one list type by AsBuffs, so that the same Refresh
 * methods serve both. ShowAmount then picks a single record by its parameter and AmountToString
 * gives it its form. Since only one record is picked, the order of the list decides which one
 * shows when a parameter occurs twice.
 */
#include "game/town/popups/TownBuffViews.h"

#include "engine/data/Localization.h"
#include "engine/data/Text.h"

namespace Radez::QV::Home {

REGISTER(TownBuffView)
REGISTER(TownPlacementBuffView)

using Protocol::TownBuffParameter;
using Protocol::TownBuffTarget;

namespace {

// Keeps the order of the rows, on which the choice between duplicates rests. The braces fill the
// record by position: target, parameter, amount.
template <class Row>
TownBuffViewBase::Buffs AsBuffs(const Models::RowList<Row>& rows) {
  TownBuffViewBase::Buffs buffs;
  for (const auto row : rows) buffs.push_back({row->Target, row->Parameter, row->Amount});
  return buffs;
}

TownBuffViewBase::Buffs PlayersBuffsFor(TownBuffTarget target) {
  return AsBuffs(Models::UserTownBuffs::Every<&Models::UserTownBuff::Target>(static_cast<std::uint16_t>(target)));
}

// Of the first record with that parameter, or 0, which stands back.
void ShowAmount(const Ref<Engine::Label>& text, TownBuffParameter parameter, const TownBuffViewBase::Buffs& buffs) {
  const auto found = std::ranges::find(buffs, static_cast<std::uint16_t>(parameter), &Protocol::UserTownBuff::Parameter);
  const float amount = found == buffs.end() ? 0 : found->Amount;
  text->SetText(TownBuffViewBase::AmountToString(parameter, amount));
  // The opacity is set both ways, so a label that was faint at 0 becomes full again once an amount
  // above 0 arrives.
  text->SetColor(text->Color().WithAlpha(amount > 0 ? 1 : 0.5f));
}

}  // namespace

std::string TownBuffViewBase::AmountToString(TownBuffParameter parameter, float amount) {
  using enum TownBuffParameter;
  // The comparisons go by the order of the enumerators: a new parameter placed between Item and
  // RarityItem3 would be shown as a multiplier, one between Attack and MaxHp as a percentage.
  if (parameter >= Item && parameter <= RarityItem3) return Engine::Localize("Words/Multiply_WithValue", Engine::Floor<int>(amount));
  // Rounded down before formatting, because F1 alone would round to the nearest: 12.39 becomes
  // 123.9, then 123, then 12.3, where F1 would give 12.4.
  if (parameter == Mana || parameter == Gold || (parameter >= Attack && parameter <= MaxHp))
    return Engine::Localize("Words/Percentage", Engine::Format("{0:F1}", std::floor(amount * 10) / 10));
  return std::to_string(Engine::Floor<int>(amount));
}

void TownBuffViewBase::DropItemParameter::Refresh(const Buffs& buffs) const {
  ShowAmount(item1, TownBuffParameter::RarityItem1, buffs);
  ShowAmount(item2, TownBuffParameter::RarityItem2, buffs);
  ShowAmount(item3, TownBuffParameter::RarityItem3, buffs);
}

// Of two records for one stat, the later holds.
void TownBuffViewBase::HeroParameter::Refresh(const Buffs& buffs) const {
  using enum TownBuffParameter;
  // ShowAmount takes the first match, so the list is turned round: with Attack 5 followed by
  // Attack 8, the search meets 8 first.
  const Buffs latestFirst(buffs.rbegin(), buffs.rend());
  for (const auto& [text, stat] : {std::pair(attack, Attack), {defense, Defense}, {smash, Smash}, {blast, Blast}, {maxHP, MaxHp}})
    ShowAmount(text, stat, latestFirst);
}

// Leaves heroParameter alone, as its target depends on the chosen tab; RefreshHeroParameter fills
// that part.
void TownBuffView::Refresh() const {
  ShowAmount(partyCost.value, TownBuffParameter::PartyCost, PlayersBuffsFor(TownBuffTarget::UserParameter));
  ShowAmount(maxEstablishCount.value, TownBuffParameter::MaxPlacements, PlayersBuffsFor(TownBuffTarget::UserParameter));
  ShowAmount(mana.value, TownBuffParameter::Mana, PlayersBuffsFor(TownBuffTarget::Resource));
  ShowAmount(gold.value, TownBuffParameter::Gold, PlayersBuffsFor(TownBuffTarget::Resource));
  ShowAmount(userExp.value, TownBuffParameter::Item, PlayersBuffsFor(TownBuffTarget::UserExp));
  heroExp.Refresh(PlayersBuffsFor(TownBuffTarget::HeroExp));
  weaponExp.Refresh(PlayersBuffsFor(TownBuffTarget::WeaponExp));
}

void TownBuffView::RefreshHeroParameter(TownBuffTarget jobOrElement) const { heroParameter.Refresh(PlayersBuffsFor(jobOrElement)); }

void TownPlacementBuffView::Initialize(const Models::PlacementLevel& level) const {
  using Protocol::PlacementBuffType;
  const auto buffs = level.PlacementLevelBuffs();
  const auto type = buffs.empty() ? PlacementBuffType() : static_cast<PlacementBuffType>(level.Placement()->BuffType);
  // Experience for the user has one amount and no rarities, so an item buff with that target goes
  // to the single view and not to the three counts.
  const bool hasNoRarities(buffs.First([](const Models::PlacementLevelBuff& buff) { return buff.IsMatchTarget(TownBuffTarget::UserExp); }));
  const bool isByRarity = type == PlacementBuffType::ItemZadezede && !hasNoRarities;
  const bool isSingle = type == PlacementBuffType::User || type == PlacementBuffType::ResourceZadezede ||
                        (type == PlacementBuffType::ItemZadezede && hasNoRarities);

  // The roots are switched before the early return, so they are set for a level without buffs too.
  // Below it, all three parts are filled whichever is visible; only the roots decide what the
  // player sees.
  singleParameter.root->SetActive(isSingle);
  dropRarityItemParameter.root->SetActive(isByRarity);
  heroParameter.root->SetActive(type == PlacementBuffType::Hero);
  if (buffs.empty()) return;
  const std::string name = Models::PlacementLevelBuffs::GetBuffName(*buffs.First());
  singleParameter.title->SetText(name);
  singleParameter.value->SetText(AmountToString(static_cast<TownBuffParameter>(buffs.First()->Parameter), buffs.First()->Amount));
  dropRarityItemParameter.title->SetText(name);
  dropRarityItemParameter.Refresh(AsBuffs(buffs));
  heroParameter.Refresh(AsBuffs(buffs));
}

}  // namespace Radez::QV::Home
