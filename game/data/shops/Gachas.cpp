/*
 * Works out what the player is told about draws: which gachas run and can still be drawn, what a
 * plan costs and how much of that he owns, what poses as a preview, and how far off the next
 * guarantee is. A gacha leads to its plans, rarity bands, guarantees and bonus through id lookups,
 * and no result is kept here, so answers follow the tables at the time of the call. The player's
 * own counters and rates feed these rules, and a missing row reads as nothing drawn or no raised
 * rate.
 */
#include "game/data/shops/Gachas.h"

#include "engine/data/Localization.h"
#include "engine/data/Log.h"
#include "engine/maths/Rounding.h"
#include "game/data/account/Currencies.h"
#include "game/data/account/Items.h"
#include "game/data/account/UserItems.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/foundation/time/Times.h"
#include "protocol/AssetNamingConventions.h"
#include "protocol/api/Announces.h"

namespace Radez::QV::Models {

REGISTER_TABLE(Gacha)
REGISTER_TABLE(GachaPlan)
REGISTER_TABLE(UserGachaCount)
REGISTER_TABLE(GachaRewardRarity)
REGISTER_TABLE(GachaReward)
REGISTER_TABLE(GachaRewardWeight)
REGISTER_TABLE(GachaRewardPreviewEquip)
REGISTER_TABLE(GachaModifyWeight)
REGISTER_TABLE(GachaFixWeight)
REGISTER_TABLE(GachaWeightBonus)
REGISTER_TABLE(GachaWeightBonusWeight)
REGISTER_TABLE(UserGachaAddRate)
REGISTER_TABLE(GachaGift)
REGISTER_TABLE(GachaGiftRewardWeight)
REGISTER_TABLE(GachaPoint)
REGISTER_TABLE(GachaPointReward)
REGISTER_TABLE(UserGachaPoint)

namespace {

using AssetManagements::AssetNamingConventions;
using Engine::Localize;

// Only so many of the latest are marked as new, and only for so long.
constexpr std::size_t newGachaCount = 3;
constexpr std::chrono::days newDuration{3};
// Rates that are no further apart count as equal.
constexpr float floatErrorRange = 0.1f;

// Walks the bands and their weights and keeps the rewards of the wanted type that have a preview
// number. Zero means no preview, and the others are sorted by it: 2, 0, 1 gives 1, 2. Weights
// whose reward is not found are dropped here, which is why the callers below use GachaReward()
// without testing it.
RowList<GachaRewardWeight> PreviewsOf(const Gacha& gacha, Protocol::PresentType type) {
  RowList<GachaRewardWeight> previews;
  for (const auto band : gacha.GachaRewardRarities())
    for (const auto weight : band->GachaRewardWeights())
      if (const auto reward = weight->GachaReward(); weight->Preview != 0 && reward && reward->IsMatchPresentType(type))
        previews.Add(weight);
  return previews.OrderBy([](const GachaRewardWeight& weight) { return weight.Preview; });
}

// Counts draws, not rewards: ten at once adds one. A plan without a counter row has not been drawn
// yet.
std::uint32_t TimesDrawn(const GachaPlan& plan) {
  const auto counter = plan.UserGachaCounts().First();
  return counter ? counter->Count : 0;
}

}  // namespace

// --- Gachas ---

RowList<Gacha> Gachas::InSessionGachas() { return All().Where(std::mem_fn(&Gacha::InSession)); }
// A gacha that is used up leaves the list unless DisplayCompleted keeps it there.
RowList<Gacha> Gachas::InSessionDisplayGachas() { return InSessionGachas().Where(std::mem_fn(&Gacha::IsDisplay)); }

bool Gacha::InSession() const { return TimeManagements::Session::IsIn(PublishedAt, ExpiredAt); }
// False as well for a gacha without plans, since there is none to find.
bool Gacha::CanExecute() const { return static_cast<bool>(GachaPlans().First(std::mem_fn(&GachaPlan::CanExecute))); }

// Both limits must hold: published within newDuration, and among the newest newGachaCount of those
// in session. If five came out yesterday, the two oldest of them are not marked. One that has
// already ended is not in the list and so is never new.
bool Gacha::IsNew() const {
  if (!TimeManagements::Session::IsNew(PublishedAt, newDuration)) return false;
  // OrderBy sorts upwards, so the ticks are inverted to bring the newest to the front: 9 is
  // greater than 5, but ~9 is less than ~5.
  const auto latest =
      Gachas::InSessionGachas().OrderBy([](const Gacha& each) { return ~static_cast<std::uint64_t>(each.PublishedAt.Ticks); });
  // The smaller of the two bounds keeps the index inside the list when fewer than three gachas are
  // in session.
  for (std::size_t place = 0; place < std::min(newGachaCount, latest.size()); ++place)
    if (latest[place]->Id == Id) return true;
  return false;
}

// Looks for a plan that cannot be drawn and wants none. One exhausted plan is enough to take the
// panel away, whereas CanExecute is content with one plan that is left.
bool Gacha::IsUIAddonGacha() const {
  return UiPatternCode != 0 && UiCode != 0 && !GachaPlans().First([](const GachaPlan& plan) { return !plan.CanExecute(); });
}

// Finds the lowest guarantee that the player has not reached yet. Past the last one, Enabled is
// false and the row is null, but CurrentCount is still filled in.
Gacha::FixWeightParameter Gacha::GetFixWeight() const {
  std::int64_t drawn = 0;
  // Draws are turned into rewards, over all plans together: three single draws and two draws of
  // ten make 3 * 1 + 2 * 10 = 23.
  for (const auto plan : GachaPlans()) drawn += TimesDrawn(*plan) * plan->LotAmount;
  // Sorting comes first, so that the first match is also the nearest. The test is strict: with
  // guarantees at 10, 30 and 50, a count of 23 leads to 30, and a count of exactly 30 already
  // leads to 50.
  const auto next = GachaFixWeights().OrderBy(std::mem_fn(&Models::GachaFixWeight::Count)).First([drawn](const auto& threshold) {
    return threshold.Count > drawn;
  });
  return {static_cast<bool>(next), next, drawn};
}

std::vector<Gacha::HeroWithEquip> Gacha::PreviewHeroEquipEvolutionSets() const {
  std::vector<HeroWithEquip> sets;
  for (const auto weight : PreviewsOf(*this, Protocol::PresentType::Hero)) {
    const auto hero = HeroEvolutions::First<&HeroEvolution::Id>(weight->GachaReward()->PresentId);
    // A hero may stand in several weights. The one with the lowest preview number wins, and with
    // it the equipment he is shown with.
    if (!hero || std::ranges::count(sets, hero, &HeroWithEquip::first) > 0) continue;
    const auto held = weight->GachaRewardPreviewEquip();
    // The pair is added even without equipment, so the second member has to be tested before use.
    sets.emplace_back(hero, held ? held->EquipEvolution() : nullptr);
  }
  return sets;
}

RowList<EquipEvolution> Gacha::PreviewEquipEvolutions() const {
  RowList<EquipEvolution> equips;
  for (const auto weight : PreviewsOf(*this, Protocol::PresentType::Equip)) {
    const auto equip = EquipEvolutions::First<&EquipEvolution::Id>(weight->GachaReward()->PresentId);
    // Duplicates are told by id, and the first in preview order keeps its place.
    if (equip && !equips.First([&](const EquipEvolution& other) { return other.Id == equip->Id; })) equips.Add(equip);
  }
  return equips;
}

std::optional<Protocol::Announce> Gacha::Announce() const {
  if (!Information) return {};
  // A notice that cannot be unpacked costs only the notice: the error is logged and the caller
  // sees none, as if there had been no Information. Only DataError is caught, and other exceptions
  // pass through.
  try {
    return Engine::Unpack<Protocol::Announce>(*Information);
  } catch (const Engine::DataError& error) {
    Engine::Log::Warn("The notice of the gacha {} cannot be read: {}", Id, error.what());
    return {};
  }
}

std::string Gacha::GachaBannerAssetPath(std::string_view fileName) const {
  // Digest "ab12", id 7 and file "top.png" give "/gachas/ab12-7/top.png".
  return Engine::Format("/gachas/{0}-{1}/{2}", Digest, Id, fileName);
}
std::string Gacha::TopicBannerPath() const { return GachaBannerAssetPath(AssetNamingConventions::GachaTopicBanner()); }
std::string Gacha::AddonTopUIAssetPath() const { return AssetNamingConventions::GachaAddonTopUI(UiPatternCode, UiCode); }
std::string Gacha::AddonEffectAssetPath() const { return AssetNamingConventions::GachaAddonEffect(EffectPatternCode, EffectCode); }
// The two codes go in crosswise: the files are named so.
std::string Gacha::AnimationPackageAssetPath() const {
  return AssetNamingConventions::GachaAnimationPackage(IsHeroGacha(), AnimCode, AnimPatternCode);
}

RowList<GachaPlan> Gacha::GachaPlans() const { return GachaPlans::Every<&GachaPlan::GachaId>(Id); }
RowList<GachaFixWeight> Gacha::GachaFixWeights() const { return GachaFixWeights::Every<&GachaFixWeight::GachaId>(Id); }
RowList<GachaRewardRarity> Gacha::GachaRewardRarities() const { return GachaRewardRarities::Every<&GachaRewardRarity::GachaId>(Id); }
RowPtr<GachaWeightBonus> Gacha::GachaWeightBonus() const { return GachaWeightBonuses::First<&GachaWeightBonus::GachaId>(Id); }

// --- Plans ---

std::optional<std::string> GachaPlans::GetCostName(std::uint8_t costType, std::uint32_t costId) {
  // A cost type outside the three cases, or a wallet out of range, ends in an empty optional and
  // not in an error.
  switch (static_cast<CostType>(costType)) {
    case CostType::Item: return Items::First<&Item::Id>(costId)->Name;
    case CostType::Jewel: return Localize("Words/Jewel");
    case CostType::Wallet:
      // The range is tested on the full id, before the cast cuts it down to eight bits. Zero is no
      // wallet.
      if (costId >= 1 && costId <= static_cast<std::uint32_t>(UserWallets::WalletType::AwakeSellPoint))
        return UserWallets::WalletName(static_cast<std::uint8_t>(costId));
  }
  return {};
}

// Searches the plans of every gacha, not just those in session, and takes the first that fits. The
// size is compared with LotAmountOrigin, so a plan whose LotAmount has been changed is still found
// under its original size. May return none.
RowPtr<GachaPlan> GachaPlans::RegularJewelPlan(std::uint8_t lotAmount) {
  return All().First([lotAmount](const GachaPlan& plan) {
    return plan.IsMatchGachaType(GachaType::Normal) && plan.IsMatchCostType(CostType::Jewel) &&
           plan.IsMatchLotLimitType(LotLimitType::Free) && plan.LotAmountOrigin == lotAmount;
  });
}

// It is the server that begins a day's count anew.
bool GachaPlan::CanExecute() const {
  switch (static_cast<Protocol::LotLimitType>(LotLimitType)) {
    case Protocol::LotLimitType::Free: return true;
    case Protocol::LotLimitType::Day:
    // Both kinds of limit read the same counter. With a limit of 3, a count of 2 still allows a
    // draw and a count of 3 does not. No counter row at all means that nothing has been drawn, and
    // the draw is allowed.
    case Protocol::LotLimitType::Account: return UserGachaCounts().empty() || TimesDrawn(*this) < LotLimit;
  }
  // A limit type that is not known here closes the plan.
  return false;
}

std::optional<std::string> GachaPlan::CostName() const { return GachaPlans::GetCostName(CostType, CostId); }

std::string GachaPlan::CostIconAssetBundleName() const {
  switch (static_cast<Protocol::GachaCostType>(CostType)) {
    case Protocol::GachaCostType::Item: return Items::First<&Item::Id>(CostId)->IconAssetBundleName();
    case Protocol::GachaCostType::Jewel: return AssetNamingConventions::JewelIconTexture(1);
    case Protocol::GachaCostType::Wallet: return UserWallets::WalletIconAssetBundleName(CostId);
  }
  return "";
}

std::int64_t GachaPlan::OwnCostAmount() const {
  // Generic because items and wallets are different row types. The player has no row for what he
  // never owned, and that counts as zero.
  const auto amountOf = [](const auto& stack) { return stack ? static_cast<std::int64_t>(stack->Amount) : 0; };
  switch (static_cast<Protocol::GachaCostType>(CostType)) {
    case Protocol::GachaCostType::Item: return amountOf(UserItems::First<&UserItem::ItemId>(CostId));
    case Protocol::GachaCostType::Jewel: return UserJewels::TotalJewels();
    case Protocol::GachaCostType::Wallet: return amountOf(UserWallets::First<&UserWallet::WalletType>(CostId));
  }
  return 0;
}

// Chooses by the plan's type. None means that there is nothing to say, which also covers a
// guarantee no longer ahead and a type that is not listed.
std::optional<std::string> GachaPlan::PopText() const {
  using enum Protocol::GachaType;
  switch (static_cast<Protocol::GachaType>(GachaType)) {
    case Normal:
    case ModifyWeight:
    case Gift:
    case Point:
    case WeightBonusGift: return ButtonPop;
    case FixWeight: return LotFixRewardText();
    case WeightBonus:
      // An empty bonus text leaves the switch and becomes none, so the caller does not get an
      // empty string to show.
      if (std::string text = WeightBonusText(); !text.empty()) return text;
  }
  return {};
}

std::optional<std::string> GachaPlan::LotFixRewardText() const {
  const auto guarantee = Gacha()->GetFixWeight();
  // Both tests protect what follows: without a guarantee ahead its row is null, and LotAmount is a
  // divisor below.
  if (!guarantee.Enabled || LotAmount == 0) return {};
  // At least 1, because GetFixWeight only gives a guarantee above the current count.
  const std::int64_t missing = guarantee.GachaFixWeight->Count - guarantee.CurrentCount;
  // This very draw reaches the guarantee. With 30 as the goal and 23 drawn, 7 are missing, and a
  // plan of ten covers them.
  if (missing <= LotAmount) return Localize("Messages/Gacha_FixReward");
  // Rounds up to whole draws: 25 missing at ten a draw gives (25 + 9) / 10 = 3. A plan of one with
  // 7 missing gives 7.
  return Localize("Messages/Gacha_FixReward_WithTimes", (missing + LotAmount - 1) / LotAmount);
}

// Empty when the gacha has no bonus or the player's rate is about the usual one. PopText relies on
// that to show nothing.
std::string GachaPlan::WeightBonusText() const {
  const auto bonus = Gacha()->GachaWeightBonus();
  const auto rate = bonus ? bonus->RaisedRate() : nullptr;
  if (!rate) return "";
  // Only a plan of several draws says how many the rate applies to. A single draw starts straight
  // with the rate.
  const std::string all = LotAmount > 1 ? Localize("Words/Times", LotAmount) + Localize("Words/All") : "";
  return all + Localize("Words/Rate") + rate->AddRateText() + Localize("Words/OnAddRate") + Localize("Words/Exclaimed");
}

// Looks the plan up again by its own id. A caller that has held on to a row gets what the table
// has now, or none if the plan is gone.
RowPtr<GachaPlan> GachaPlan::RefreshedInstance() const { return GachaPlans::First<&GachaPlan::Id>(Id); }
RowPtr<Gacha> GachaPlan::Gacha() const { return Gachas::First<&Gacha::Id>(GachaId); }
RowList<UserGachaCount> GachaPlan::UserGachaCounts() const { return UserGachaCounts::Every<&UserGachaCount::GachaPlanId>(Id); }
RowList<GachaGift> GachaPlan::GachaGifts() const { return GachaGifts::Every<&GachaGift::GachaPlanId>(Id); }
RowList<GachaModifyWeight> GachaPlan::GachaModifyWeights() const { return GachaModifyWeights::Every<&GachaModifyWeight::GachaPlanId>(Id); }
RowPtr<GachaPoint> GachaPlan::GachaPoint() const { return GachaPoints::First<&GachaPoint::GachaPlanId>(Id); }
RowPtr<GachaPlan> UserGachaCount::GachaPlan() const { return GachaPlans::First<&GachaPlan::Id>(GachaPlanId); }

// --- What can come ---

RowPtr<Gacha> GachaRewardRarity::Gacha() const { return Gachas::First<&Gacha::Id>(GachaId); }
RowList<GachaRewardWeight> GachaRewardRarity::GachaRewardWeights() const {
  return GachaRewardWeights::Every<&GachaRewardWeight::GachaRewardRarityId>(Id);
}
RowList<GachaWeightBonus> GachaRewardRarity::GachaWeightBonuses() const {
  return GachaWeightBonuses::Every<&GachaWeightBonus::GachaRewardRarityId>(Id);
}
RowList<GachaModifyWeight> GachaRewardRarity::GachaModifyWeights() const {
  return GachaModifyWeights::Every<&GachaModifyWeight::GachaRewardRarityId>(Id);
}
RowList<GachaFixWeight> GachaRewardRarity::GachaFixWeights() const {
  return GachaFixWeights::Every<&GachaFixWeight::GachaRewardRarityId>(Id);
}

// The same reward may be offered by several weights, gifts and point rewards, so the ways back
// from it are lists, while each of those rows names one reward.
RowList<GachaRewardWeight> GachaReward::GachaRewardWeights() const {
  return GachaRewardWeights::Every<&GachaRewardWeight::GachaRewardId>(Id);
}
RowList<GachaGiftRewardWeight> GachaReward::GachaGiftRewardWeights() const {
  return GachaGiftRewardWeights::Every<&GachaGiftRewardWeight::GachaRewardId>(Id);
}
RowList<GachaPointReward> GachaReward::GachaPointRewards() const { return GachaPointRewards::Every<&GachaPointReward::GachaRewardId>(Id); }

RowPtr<GachaReward> GachaRewardWeight::GachaReward() const { return GachaRewards::First<&GachaReward::Id>(GachaRewardId); }
RowPtr<GachaRewardRarity> GachaRewardWeight::GachaRewardRarity() const {
  return GachaRewardRarities::First<&GachaRewardRarity::Id>(GachaRewardRarityId);
}
// The equipment belongs to the weight row, not to the reward, so one hero can hold different
// things in different gachas.
RowPtr<GachaRewardPreviewEquip> GachaRewardWeight::GachaRewardPreviewEquip() const {
  return GachaRewardPreviewEquips::First<&GachaRewardPreviewEquip::GachaRewardWeightId>(Id);
}

RowPtr<GachaRewardWeight> GachaRewardPreviewEquip::GachaRewardWeight() const {
  return GachaRewardWeights::First<&GachaRewardWeight::Id>(GachaRewardWeightId);
}
RowPtr<EquipEvolution> GachaRewardPreviewEquip::EquipEvolution() const {
  return EquipEvolutions::First<&EquipEvolution::Id>(EquipEvolutionId);
}

// --- What bends the odds ---

RowPtr<GachaPlan> GachaModifyWeight::GachaPlan() const { return GachaPlans::First<&GachaPlan::Id>(GachaPlanId); }
RowPtr<GachaRewardRarity> GachaModifyWeight::GachaRewardRarity() const {
  return GachaRewardRarities::First<&GachaRewardRarity::Id>(GachaRewardRarityId);
}
RowPtr<Gacha> GachaFixWeight::Gacha() const { return Gachas::First<&Gacha::Id>(GachaId); }
RowPtr<GachaRewardRarity> GachaFixWeight::GachaRewardRarity() const {
  return GachaRewardRarities::First<&GachaRewardRarity::Id>(GachaRewardRarityId);
}

RowPtr<UserGachaAddRate> GachaWeightBonus::RaisedRate() const {
  const auto rate = UserGachaAddRates().First();
  return rate && std::abs(rate->AddRate - 1) > floatErrorRange ? rate : nullptr;
}
// The margin makes up for float rounding, but it also lets a near miss count: with a ceiling of 3,
// a rate of 2.95 is at the maximum.
bool GachaWeightBonus::IsAtMax(const UserGachaAddRate& rate) const { return std::abs(MaxAddRate - rate.AddRate) <= floatErrorRange; }
// Rounded for display only. RaisedRate and IsAtMax compare the stored value.
std::string UserGachaAddRate::AddRateText() const { return Engine::Format("{0}", Engine::RoundAway(AddRate, 2)); }

RowPtr<Gacha> GachaWeightBonus::Gacha() const { return Gachas::First<&Gacha::Id>(GachaId); }
RowPtr<GachaRewardRarity> GachaWeightBonus::GachaRewardRarity() const {
  return GachaRewardRarities::First<&GachaRewardRarity::Id>(GachaRewardRarityId);
}
RowList<GachaWeightBonusWeight> GachaWeightBonus::GachaWeightBonusWeights() const {
  return GachaWeightBonusWeights::Every<&GachaWeightBonusWeight::GachaWeightBonusId>(Id);
}
// No rows for a player whose rate has not been recorded, which RaisedRate treats like the usual
// rate.
RowList<UserGachaAddRate> GachaWeightBonus::UserGachaAddRates() const {
  return UserGachaAddRates::Every<&UserGachaAddRate::GachaWeightBonusId>(Id);
}
RowPtr<GachaWeightBonus> GachaWeightBonusWeight::GachaWeightBonus() const {
  return GachaWeightBonuses::First<&GachaWeightBonus::Id>(GachaWeightBonusId);
}
RowPtr<GachaWeightBonus> UserGachaAddRate::GachaWeightBonus() const {
  return GachaWeightBonuses::First<&GachaWeightBonus::Id>(GachaWeightBonusId);
}

// --- What a plan may bring on top ---

RowPtr<GachaPlan> GachaGift::GachaPlan() const { return GachaPlans::First<&GachaPlan::Id>(GachaPlanId); }
RowList<GachaGiftRewardWeight> GachaGift::GachaGiftRewardWeights() const {
  return GachaGiftRewardWeights::Every<&GachaGiftRewardWeight::GachaGiftId>(Id);
}
RowPtr<GachaGift> GachaGiftRewardWeight::GachaGift() const { return GachaGifts::First<&GachaGift::Id>(GachaGiftId); }
// Gifts and points refer to the same reward table as ordinary draws, so a change to a reward row
// shows in all three.
RowPtr<GachaReward> GachaGiftRewardWeight::GachaReward() const { return GachaRewards::First<&GachaReward::Id>(GachaRewardId); }
RowPtr<GachaPlan> GachaPoint::GachaPlan() const { return GachaPlans::First<&GachaPlan::Id>(GachaPlanId); }
RowPtr<GachaReward> GachaPointReward::GachaReward() const { return GachaRewards::First<&GachaReward::Id>(GachaRewardId); }

}  // namespace Radez::QV::Models
