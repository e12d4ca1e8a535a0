/*
 * Turns rewards, given as kind, id and amount, into names, descriptions and icons. The Generate
 * overloads bring their input into the form of a reward list, which is grouped by kind. For each
 * group AddKind picks the table, AddInOrderOf walks it, a Show overload describes the row and Add
 * puts in id and amount. Results gather in the one list handed down by reference; nothing is kept
 * between calls.
 */
#include "game/ui/icons/PresentInfo.h"

#include "engine/data/Localization.h"
#include "game/data/account/Currencies.h"
#include "game/data/account/Items.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/Equips.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/town/Town.h"
#include "game/ui/icons/RowIcons.h"
#include "protocol/AssetNamingConventions.h"

namespace Radez::QV::Present {
namespace {

using namespace Models;
using AssetManagements::AssetNamingConventions;
using Protocol::PresentType;
using Protocol::RewardViewModelData;
using Icon = UI::Icons::IconInfo;
using UI::Icons::IconTypes;

// The icon comes by value, so what goes back is a changed copy. Value holds the bare number, such
// as "12"; the value type tells that it is an amount.
Icon WithAmount(Icon icon, std::uint32_t amount) {
  icon.ValueType = IconTypes::ValueType::Amount;
  icon.Value = std::to_string(amount);
  return icon;
}

// --- A thing of each kind. Its id and amount are filled in by who asks ---

PresentInfo Show(const Item& item, std::uint32_t amount) {
  // The empty value type and text only fill the places of the parameters; WithAmount overwrites
  // both.
  return {.Name = item.Name,
          .Description = item.Description,
          .IconInfo = WithAmount(Icon::ItemIconInfo(item.IconAssetBundleName(), {}, {}, item.Rarity), amount)};
}
// The amount is not shown on heroes, equipment and buildings. The parameter stays because
// AddInOrderOf calls Show in the same way for every kind of row.
PresentInfo Show(const HeroEvolution& stage, std::uint32_t) { return {.Name = stage.DisplayName(), .IconInfo = UI::Icons::IconOf(stage)}; }
PresentInfo Show(const EquipEvolution& stage, std::uint32_t) {
  const auto equip = stage.Equip();
  return {.Name = stage.Name,
          .IconInfo = Icon::EquipIconInfo(stage.IconAssetBundleName(), equip->EquipType, stage.Rarity(), equip->MaxRarity())};
}
PresentInfo Show(const Placement& placement, std::uint32_t) {
  return {.Name = placement.Name,
          .Description = placement.Description,
          .IconInfo = Icon::TownPlacementIconInfo(placement.IconAssetBundleName())};
}
PresentInfo Show(const UserWallet& wallet, std::uint32_t amount) {
  return {.Name = wallet.Name(), .IconInfo = WithAmount(Icon::WalletIconInfo(wallet.IconAssetBundleName()), amount)};
}
// The amount goes straight into JewelIconInfo, so WithAmount is not needed here.
PresentInfo ShowJewels(std::uint32_t amount) {
  return {.Name = Engine::Localize("Words/Jewel"), .IconInfo = Icon::JewelIconInfo(AssetNamingConventions::JewelIconTexture(1), amount)};
}
// No table is asked: the id serves only to choose the picture.
PresentInfo ShowUserExp(std::uint32_t id, std::uint32_t amount) {
  return {.Name = Engine::Localize("Words/UserExp"),
          .IconInfo = WithAmount(Icon::UserExpIconInfo(AssetNamingConventions::UserExpIconTexture(id)), amount)};
}

// --- Rewards of one kind ---

using Rewards = std::vector<RewardViewModelData>;

// Id and amount are taken from the reward, not from the row, so they are set in one place for all
// kinds, also for those without a table.
void Add(PresentInfos& infos, const RewardViewModelData& reward, PresentInfo info) {
  info.Id = reward.PresentId;
  info.Amount = reward.Amount;
  infos.push_back(std::move(info));
}

// The member pointer names the field that is compared with the reward's id, which lets wallets be
// found by their type. The table is the outer loop, and that gives its order to the result;
// rewards with the same id keep their own order. With rows 1, 2, 3 and rewards 3, 1, 3, 9 the
// result is 1, 3, 3, and 9 is dropped.
template <class Table, auto id>
void AddInOrderOf(PresentInfos& infos, const Rewards& rewards) {
  for (const auto row : Table::All())
    for (const RewardViewModelData& reward : rewards)
      if (*row.*id == reward.PresentId) Add(infos, reward, Show(*row, reward.Amount));
}

// A number that matches no case falls through the switch and adds nothing.
void AddKind(PresentInfos& infos, std::uint8_t presentType, const Rewards& rewards) {
  switch (static_cast<PresentType>(presentType)) {
    case PresentType::Item: return AddInOrderOf<Items, &Item::Id>(infos, rewards);
    case PresentType::Hero: return AddInOrderOf<HeroEvolutions, &HeroEvolution::Id>(infos, rewards);
    case PresentType::Equip: return AddInOrderOf<EquipEvolutions, &EquipEvolution::Id>(infos, rewards);
    case PresentType::Building: return AddInOrderOf<Placements, &Placement::Id>(infos, rewards);
    case PresentType::Wallet: return AddInOrderOf<UserWallets, &UserWallet::WalletType>(infos, rewards);
    // Jewels and user experience have no table to walk, so these rewards stay in the order in
    // which they came.
    case PresentType::Jewel:
      for (const RewardViewModelData& reward : rewards) Add(infos, reward, ShowJewels(reward.Amount));
      return;
    case PresentType::UserExp:
      for (const RewardViewModelData& reward : rewards) Add(infos, reward, ShowUserExp(reward.PresentId, reward.Amount));
      return;
  }
}

}  // namespace

std::optional<PresentInfo> PresentInfoGenerator::Generate(std::uint8_t presentType, std::uint32_t presentId, std::uint32_t amount) {
  PresentInfos infos;
  AddKind(infos, presentType, {{presentType, presentId, amount}});
  // A list left empty means that the kind or the id was not found.
  return infos.empty() ? std::nullopt : std::optional(std::move(infos.front()));
}

PresentInfos PresentInfoGenerator::Generate(const Rewards& rewards) {
  // A vector of pairs instead of a map, since a map would sort the kinds by number. Kinds 7, 1, 7
  // become two groups: 7 with two rewards, then 1 with one.
  std::vector<std::pair<std::uint8_t, Rewards>> kinds;
  for (const RewardViewModelData& reward : rewards) {
    auto kind = std::ranges::find(kinds, reward.PresentType, &std::pair<std::uint8_t, Rewards>::first);
    // The iterator must be taken anew from insert, because growing the vector makes the old one
    // invalid.
    if (kind == kinds.end()) kind = kinds.insert(kind, {reward.PresentType, {}});
    kind->second.push_back(reward);
  }
  PresentInfos infos;
  for (const auto& [presentType, ofKind] : kinds) AddKind(infos, presentType, ofKind);
  return infos;
}

PresentInfos PresentInfoGenerator::Generate(const RowList<QuestReward>& questRewards) {
  Rewards rewards;
  // The braces fill the fields by position: kind, id, amount.
  for (const auto row : questRewards) rewards.push_back({row->PresentType, row->PresentId, row->Amount});
  return Generate(rewards);
}

PresentInfos PresentInfoGenerator::Generate(const std::vector<Protocol::GachaRewardViewModelData>& gachaRewards) {
  Rewards rewards;
  for (const auto& reward : gachaRewards) rewards.push_back({reward.RewardType, reward.RewardId, reward.RewardAmount});
  return Generate(rewards);
}

PresentInfos PresentInfoGenerator::Generate(const Protocol::GachaHeroAutoSellViewModelData& sellData) {
  // Sold heroes become a single wallet reward, which then takes the usual way through the wallet
  // table. Naming the type Rewards selects the overload for lists.
  return Generate(Rewards{{static_cast<std::uint8_t>(PresentType::Wallet),
                           static_cast<std::uint32_t>(UserWallets::WalletType::AwakeSellPoint), sellData.AwakeSellPoint}});
}

}  // namespace Radez::QV::Present
