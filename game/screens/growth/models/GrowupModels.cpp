/*
 * Keeps the materials chosen for an enhancement or an awakening and works out after each change
 * what they would bring and cost. ChangeAmount and ResetItems set the amounts, then Refresh adds
 * them up, settles the gold and hands the total value to OnRefreshModel. There an enhancement
 * turns it into level and experience, an awakening into levels. Both also set canAddItem, which
 * decides whether the next ChangeAmount may add.
 */
#include "game/screens/growth/models/GrowupModels.h"

#include "game/data/account/Currencies.h"
#include "game/data/account/Items.h"
#include "game/data/account/UserItems.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/EquipGrowth.h"
#include "game/data/equipment/Equips.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/HeroGrowth.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"

namespace Radez::QV::UI {
namespace {

// `recordOf` finds what an item is worth.
template <class Kind, class RecordOf>
std::vector<GrowupItem> EnhanceMaterials(const Models::RowList<Models::UserItem>& stacks, const Kind& kind, RecordOf recordOf) {
  const auto place = [&](const Models::UserItem& stack) {
    const auto record = std::invoke(recordOf, *stack.Item());
    // A bonus shows as a difference between the experience for this kind and the plain experience.
    const bool hasBonus = record->ExpFor(kind) != record->Exp;
    // Smaller keys come first: 0 to 255 with a bonus, 256 to 511 without, and a higher rarity
    // lowers the key within its group. Rarity 3 gives 252 with a bonus and 508 without. Equal keys
    // fall back on the item id.
    return Models::SortKey{(hasBonus ? 0u : 256u) + 255u - stack.Item()->Rarity, stack.ItemId};
  };
  std::vector<GrowupItem> items;
  for (const auto stack : stacks.Where([](const Models::UserItem& each) { return each.Amount > 0; }).OrderBy(place))
    items.push_back({stack->Item(), stack, std::invoke(recordOf, *stack->Item())->ExpFor(kind)});
  return items;
}

std::vector<GrowupItem> EnhanceMaterials(const Grower& base) {
  using Models::Item, Models::UserItems;
  if (base.Hero()) return EnhanceMaterials(UserItems::HeroEnhanceItems(), *base.Hero()->Hero(), &Item::HeroEnhancementItem);
  return EnhanceMaterials(UserItems::EquipEnhanceItems(), *base.Equip()->EquipEvolution()->Equip(), &Item::EquipEnhancementItem);
}

std::vector<GrowupItem> AwakenMaterials(const Grower& base) {
  const auto listed = [](const auto& rows) {
    std::vector<GrowupItem> items;
    // A material without a stack is still listed, but its UserItem is none, so MaxAmout gives 0
    // and ChangeAmount does not find it.
    for (const auto row : rows) items.push_back({row->Item(), row->Item()->UserItems().First(), row->Amount});
    return items;
  };
  return base.Hero() ? listed(Models::HeroAwakeningItems::OfHero(*base.Hero()->Hero()))
                     : listed(Models::EquipAwakeningItems::OfEquip(*base.Equip()->EquipEvolution()->Equip()));
}

}  // namespace

std::int64_t GrowupItem::MaxAmout() const { return UserItem ? static_cast<std::int64_t>(UserItem->Amount) : 0; }

// --- The choice ---

void GrowupModel::ChangeAmount(const Models::UserItem& userItem, std::int64_t change) {
  // Only adding is stopped. Taking away must still work at the last level, or the choice could not
  // be undone piece by piece.
  if (change > 0 && !canAddItem.Value()) return;
  const auto item =
      std::ranges::find_if(growupItems, [&](const GrowupItem& each) { return each.UserItem && each.UserItem->Id == userItem.Id; });
  if (item == growupItems.end()) return;
  // Too large a step is cut, not refused: with 3 owned and 2 chosen, +5 gives 3 and -5 gives 0.
  item->Amount.Set(std::clamp<std::int64_t>(item->Amount.Value() + change, 0, item->MaxAmout()));
  Refresh();
}

// All amounts are cleared before the one Refresh, so no total is worked out from a half-cleared
// choice.
void GrowupModel::ResetItems() {
  for (const GrowupItem& item : growupItems) item.Amount.Set(0);
  Refresh();
}

std::vector<GrowupItem> GrowupModel::ChosenItems() const {
  std::vector<GrowupItem> chosen;
  std::ranges::copy_if(growupItems, std::back_inserter(chosen), [](const GrowupItem& item) { return item.Amount.Value() > 0; });
  return chosen;
}

void GrowupModel::Refresh() {
  std::int64_t units = 0, value = 0;
  for (const GrowupItem& item : growupItems) {
    units += item.Amount.Value();
    value += item.Amount.Value() * item.Value;
  }
  // An empty choice costs 0 without asking for a price. A missing price also shows as 0, but
  // canPayGold then turns false, so it does not pass as free.
  const std::optional<std::int64_t> gold = units > 0 ? GoldFor(units) : 0;
  totalGoldCost.Set(gold.value_or(0));
  isSelectAnyItem.Set(units > 0);
  canPayGold.Set(gold && *gold <= Models::UserWallets::GoldCount());
  // Comes last, so whoever listens to the level or experience finds cost and selection already up
  // to date.
  OnRefreshModel(value);
}

// --- Enhancement ---

EnhanceModel::EnhanceModel(const Grower& base)
    : GrowupModel(base, EnhanceMaterials(base)), nextLevel(base.Level()), expectedStackExp(base.Exp()) {
  // The constructor does not run Refresh, so the limit for the untouched choice is set here.
  canAddItem.Set(!base.IsMaxLevel());
}

std::optional<std::int64_t> EnhanceModel::GoldFor(std::int64_t units) const {
  // The price is looked up by rarity and depends on the present level and the number of units, not
  // on the level that would be reached. No row for the rarity means no price.
  const auto priceIn = [&](const auto& costs) -> std::optional<std::int64_t> {
    const auto cost = costs.First([&](const Protocol::GrowthCost& each) { return each.Rarity == Base().Rarity(); });
    return cost ? std::optional(cost->GoldFor(Base().Level(), units)) : std::nullopt;
  };
  return Base().Hero() ? priceIn(Models::HeroGrowupCosts::All()) : priceIn(Models::EquipGrowupCosts::All());
}

void EnhanceModel::OnRefreshModel(std::int64_t value) {
  const Protocol::LevelCurve curve = Base().Curve();
  // Kept before both are overwritten, because the event below tells what changed against the
  // previous choice.
  const std::int32_t oldLevel = nextLevel.Value(), oldExp = expectedStackExp;
  const std::int32_t most = std::max(curve.StackExpOnLevel(curve.MaxLevel), Base().Exp());
  // The sum and the comparison are in 64 bits, so a large choice is capped before it is narrowed.
  // With nothing chosen this is the present experience again.
  expectedStackExp = static_cast<std::int32_t>(std::min<std::int64_t>(Base().Exp() + value, most));

  const Protocol::LevelAndExp reached = curve.Reached(Base().Level(), expectedStackExp);
  const bool isBelowMax = reached.Level < curve.MaxLevel;
  // At the last level no further need is asked for. The 0 makes the rate 1, a full gauge, and
  // avoids dividing by zero. Below it, 30 of 120 gives 0.25.
  const std::int32_t need = isBelowMax ? curve.RequiredExpToNextLevel(reached.Level) : 0;
  canAddItem.Set(isBelowMax);
  nextLevel.Set(reached.Level);
  const bool isIncrease = isBelowMax && expectedStackExp > oldExp;
  const float rate = need > 0 ? static_cast<float>(reached.Exp) / static_cast<float>(need) : 1;
  // Sent on every refresh, after canAddItem and nextLevel are set. Taking materials away can set
  // IsLevelChange too, but not IsIncrease.
  onChangeExp.OnNext({.IsLevelChange = isBelowMax && reached.Level != oldLevel,
                      .IsIncrease = isIncrease,
                      .StackExp = expectedStackExp,
                      .RateOfExp = rate});
}

// --- Awakening ---

AwakenModel::AwakenModel(const Grower& base) : GrowupModel(base, AwakenMaterials(base)), awakenLevel(base.AwakeningLevel()) {
  canAddItem.Set(base.AwakeningLevel() < base.MaxAwakeningLevel());
}

void AwakenModel::OnRefreshModel(std::int64_t value) {
  // Here the value is in levels and is not capped: from level 3 of 5, one unit worth 3 leads to 6,
  // and canAddItem turns false. GoldFor is not overridden, so an awakening costs no gold.
  const std::int64_t level = Base().AwakeningLevel() + value;
  canAddItem.Set(level < Base().MaxAwakeningLevel());
  awakenLevel.Set(level);
}

}  // namespace Radez::QV::UI
