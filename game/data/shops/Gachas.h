#pragma once
// The draws on offer, what they cost and what they can give. The server draws; the game reads these rules to tell the player of them.
#include "game/data/Fwd.h"
#include "game/data/Table.h"
#include "protocol/records/Gachas.h"
#include "protocol/tables/Gachas.h"
#include "protocol/tables/Kinds.h"

namespace Radez::QV::Protocol {
struct Announce;
}

namespace Radez::QV::Models {

struct GachaFixWeight;
struct GachaGift;
struct GachaGiftRewardWeight;
struct GachaModifyWeight;
struct GachaPlan;
struct GachaPoint;
struct GachaPointReward;
struct GachaRewardRarity;
struct GachaRewardWeight;
struct GachaWeightBonus;
struct GachaWeightBonusWeight;
struct UserGachaAddRate;
struct UserGachaCount;

struct Gacha : Protocol::Gacha {
  // How far the player is from the next guarantee.
  struct FixWeightParameter {
    bool Enabled = false;  // one lies ahead
    RowPtr<Models::GachaFixWeight> GachaFixWeight;
    std::int64_t CurrentCount = 0;  // rewards drawn so far, by all plans
  };
  using HeroWithEquip = std::pair<RowPtr<HeroEvolution>, RowPtr<EquipEvolution>>;  // the second may be none

  bool InSession() const;
  bool CanExecute() const;  // by one of its plans
  bool IsDisplay() const { return CanExecute() || DisplayCompleted; }
  bool IsNew() const;

  bool IsMatchRewardKind(Protocol::GachaRewardKind kind) const { return IsMember(RewardKind, kind); }
  bool IsAllGacha() const { return IsMatchRewardKind(Protocol::GachaRewardKind::Any); }
  bool IsHeroGacha() const { return IsMatchRewardKind(Protocol::GachaRewardKind::Hero); }
  bool IsEquipGacha() const { return IsMatchRewardKind(Protocol::GachaRewardKind::Equip); }
  bool IsItemGacha() const { return IsMatchRewardKind(Protocol::GachaRewardKind::Item); }
  bool IsMatchGachaPlanType(Protocol::GachaPlanType type) const { return IsMember(GachaPlanType, type); }
  bool IsUIAddonGacha() const;  // it has a panel of its own, as long as all its plans can be drawn
  bool IsEffectAddonGacha() const { return EffectPatternCode != 0 && EffectCode != 0; }

  FixWeightParameter GetFixWeight() const;
  // What poses in the lobby, in that order. Each stands once, and what no table knows is left out.
  std::vector<HeroWithEquip> PreviewHeroEquipEvolutionSets() const;
  RowList<EquipEvolution> PreviewEquipEvolutions() const;
  std::optional<Protocol::Announce> Announce() const;  // none, too, when it cannot be read

  std::string GachaBannerAssetPath(std::string_view fileName) const;
  std::string TopicBannerPath() const;
  std::string AddonTopUIAssetPath() const;
  std::string AddonEffectAssetPath() const;
  std::string AnimationPackageAssetPath() const;

  RowList<GachaPlan> GachaPlans() const;
  RowList<Models::GachaFixWeight> GachaFixWeights() const;
  RowList<GachaRewardRarity> GachaRewardRarities() const;
  RowPtr<Models::GachaWeightBonus> GachaWeightBonus() const;
};
struct Gachas : Table<Gacha> {
  using Gacha = Models::Gacha;
  using GachaPlanType = Protocol::GachaPlanType;
  using RewardKind = Protocol::GachaRewardKind;
  static RowList<Gacha> InSessionGachas();
  static RowList<Gacha> InSessionDisplayGachas();
};

// One of the ways to draw: how many at once, and for what.
struct GachaPlan : Protocol::GachaPlan {
  bool IsMatchGachaType(Protocol::GachaType type) const { return IsMember(GachaType, type); }
  bool IsMatchCostType(Protocol::GachaCostType type) const { return IsMember(CostType, type); }
  bool IsMatchLotLimitType(Protocol::LotLimitType type) const { return IsMember(LotLimitType, type); }
  bool CanExecute() const;  // as far as its limit goes
  bool IsFree() const { return CostAmount == 0; }
  bool IsCostChanged() const { return CostAmount != CostAmountOrigin; }
  bool IsLotChanged() const { return LotAmount != LotAmountOrigin; }

  // The first two raise for an item that no table knows.
  std::optional<std::string> CostName() const;
  std::string CostIconAssetBundleName() const;
  std::int64_t OwnCostAmount() const;

  // What stands in the bubble on its button.
  std::optional<std::string> PopText() const;
  std::optional<std::string> LotFixRewardText() const;
  std::string WeightBonusText() const;

  RowPtr<GachaPlan> RefreshedInstance() const;
  RowPtr<Models::Gacha> Gacha() const;
  RowList<UserGachaCount> UserGachaCounts() const;  // only the first counts
  RowList<GachaGift> GachaGifts() const;
  RowList<GachaModifyWeight> GachaModifyWeights() const;
  RowPtr<Models::GachaPoint> GachaPoint() const;
};
struct GachaPlans : Table<GachaPlan> {
  using GachaPlan = Models::GachaPlan;
  using CostType = Protocol::GachaCostType;
  using GachaType = Protocol::GachaType;
  using LotLimitType = Protocol::LotLimitType;
  static std::optional<std::string> GetCostName(std::uint8_t costType, std::uint32_t costId);
  // The usual price in jewels of so many draws at once. Raises when nobody offers them.
  static std::uint16_t GetRegularJewelCost(std::uint8_t lotAmount) { return RegularJewelPlan(lotAmount)->CostAmount; }
  static RowPtr<GachaPlan> RegularJewelPlan(std::uint8_t lotAmount);
};

struct UserGachaCount : Protocol::UserGachaCount {
  RowPtr<Models::GachaPlan> GachaPlan() const;
};
struct UserGachaCounts : Table<UserGachaCount> {
  using UserGachaCount = Models::UserGachaCount;
};

// --- What can come: first a band of rarity is drawn, then a reward in it ---

struct GachaRewardRarity : Protocol::GachaRewardRarity {
  RowPtr<Models::Gacha> Gacha() const;
  RowList<GachaRewardWeight> GachaRewardWeights() const;
  RowList<GachaWeightBonus> GachaWeightBonuses() const;
  RowList<GachaModifyWeight> GachaModifyWeights() const;
  RowList<GachaFixWeight> GachaFixWeights() const;
};
struct GachaRewardRarities : Table<GachaRewardRarity> {
  using GachaRewardRarity = Models::GachaRewardRarity;
};

struct GachaReward : Protocol::GachaReward {
  bool IsMatchPresentType(Protocol::PresentType type) const { return IsMember(PresentType, type); }
  RowList<GachaRewardWeight> GachaRewardWeights() const;
  RowList<GachaGiftRewardWeight> GachaGiftRewardWeights() const;
  RowList<GachaPointReward> GachaPointRewards() const;
};
struct GachaRewards : Table<GachaReward> {
  using GachaReward = Models::GachaReward;
  using PresentType = Protocol::PresentType;
};

struct GachaRewardWeight : Protocol::GachaRewardWeight {
  RowPtr<Models::GachaReward> GachaReward() const;
  RowPtr<Models::GachaRewardRarity> GachaRewardRarity() const;
  RowPtr<Models::GachaRewardPreviewEquip> GachaRewardPreviewEquip() const;
};
struct GachaRewardWeights : Table<GachaRewardWeight> {
  using GachaRewardWeight = Models::GachaRewardWeight;
};

// What a hero holds while he poses in the lobby.
struct GachaRewardPreviewEquip : Protocol::GachaRewardPreviewEquip {
  RowPtr<Models::GachaRewardWeight> GachaRewardWeight() const;
  RowPtr<Models::EquipEvolution> EquipEvolution() const;
};
struct GachaRewardPreviewEquips : Table<GachaRewardPreviewEquip> {
  using GachaRewardPreviewEquip = Models::GachaRewardPreviewEquip;
};

// --- What bends the odds ---

// A band's weight for some of the rewards of one draw: the last of ten is better.
struct GachaModifyWeight : Protocol::GachaModifyWeight {
  RowPtr<Models::GachaPlan> GachaPlan() const;
  RowPtr<Models::GachaRewardRarity> GachaRewardRarity() const;
};
struct GachaModifyWeights : Table<GachaModifyWeight> {
  using GachaModifyWeight = Models::GachaModifyWeight;
};

// A guarantee: the reward of that number is of that band.
struct GachaFixWeight : Protocol::GachaFixWeight {
  RowPtr<Models::Gacha> Gacha() const;
  RowPtr<Models::GachaRewardRarity> GachaRewardRarity() const;
};
struct GachaFixWeights : Table<GachaFixWeight> {
  using GachaFixWeight = Models::GachaFixWeight;
};

// A band's rate grows from draw to draw, up to a ceiling.
struct GachaWeightBonus : Protocol::GachaWeightBonus {
  bool IsMatchUpType(Protocol::WeightBonusUpType type) const { return IsMember(UpType, type); }
  bool IsMatchResetType(Protocol::WeightBonusResetType type) const { return IsMember(ResetType, type); }
  RowPtr<UserGachaAddRate> RaisedRate() const;  // the player's; none while it is about the usual one
  bool IsAtMax(const UserGachaAddRate& rate) const;

  RowPtr<Models::Gacha> Gacha() const;
  RowPtr<Models::GachaRewardRarity> GachaRewardRarity() const;
  RowList<GachaWeightBonusWeight> GachaWeightBonusWeights() const;
  RowList<UserGachaAddRate> UserGachaAddRates() const;
};
struct GachaWeightBonuses : Table<GachaWeightBonus> {
  using GachaWeightBonus = Models::GachaWeightBonus;
  using UpType = Protocol::WeightBonusUpType;
  using ResetType = Protocol::WeightBonusResetType;
};

struct GachaWeightBonusWeight : Protocol::GachaWeightBonusWeight {
  RowPtr<Models::GachaWeightBonus> GachaWeightBonus() const;
};
struct GachaWeightBonusWeights : Table<GachaWeightBonusWeight> {
  using GachaWeightBonusWeight = Models::GachaWeightBonusWeight;
};

struct UserGachaAddRate : Protocol::UserGachaAddRate {
  std::string AddRateText() const;  // "1.56"
  RowPtr<Models::GachaWeightBonus> GachaWeightBonus() const;
};
struct UserGachaAddRates : Table<UserGachaAddRate> {
  using UserGachaAddRate = Models::UserGachaAddRate;
};

// --- What a plan may bring on top ---

struct GachaGift : Protocol::GachaGift {
  RowPtr<Models::GachaPlan> GachaPlan() const;
  RowList<GachaGiftRewardWeight> GachaGiftRewardWeights() const;
};
struct GachaGifts : Table<GachaGift> {
  using GachaGift = Models::GachaGift;
};

struct GachaGiftRewardWeight : Protocol::GachaGiftRewardWeight {
  RowPtr<Models::GachaGift> GachaGift() const;
  RowPtr<Models::GachaReward> GachaReward() const;
};
struct GachaGiftRewardWeights : Table<GachaGiftRewardWeight> {
  using GachaGiftRewardWeight = Models::GachaGiftRewardWeight;
};

struct GachaPoint : Protocol::GachaPoint {
  RowPtr<Models::GachaPlan> GachaPlan() const;
};
struct GachaPoints : Table<GachaPoint> {
  using GachaPoint = Models::GachaPoint;
};

struct GachaPointReward : Protocol::GachaPointReward {
  RowPtr<Models::GachaReward> GachaReward() const;
};
struct GachaPointRewards : Table<GachaPointReward> {
  using GachaPointReward = Models::GachaPointReward;
};

struct UserGachaPoint : Protocol::UserGachaPoint {};
struct UserGachaPoints : Table<UserGachaPoint> {
  using UserGachaPoint = Models::UserGachaPoint;
};

}  // namespace Radez::QV::Models
