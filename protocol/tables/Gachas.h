/*
 * Describes draws as master data linked by ids. A Gacha is the offer, and its GachaPlan rows are
 * the ways to pay for it; GachaRewardRarity splits a gacha into weighted bands, and
 * GachaRewardWeight puts GachaReward rows into them. Further tables add changed or fixed weights,
 * bonuses, gifts and points, and hang on a plan, a gacha or a PointId. There is no drawing logic
 * here, only the rows it needs.
 */
#pragma once
// Draws: what they offer, at which odds, and the player's counters.
#include "protocol/tables/Table.h"

namespace Radez::QV::Protocol {

enum class GachaPlanType : std::uint8_t { Normal = 1, Tutorial };
enum class GachaRewardKind : std::uint8_t { Any = 1, Hero, Equip, Item };
enum class GachaCostType : std::uint8_t { Item = 1, Jewel, Wallet };
// FixWeight is set to 7, which leaves 6 unused and makes WeightBonusGift 8. GachaPlan stores these
// numbers, so keep them when adding a kind.
enum class GachaType : std::uint8_t { Normal = 1, ModifyWeight, Gift, Point, WeightBonus, FixWeight = 7, WeightBonusGift };
enum class LotLimitType : std::uint8_t { Free = 1, Day, Account };
// When a bonus raises its band's rate: after every draw, or after one that missed the band. And when the rate falls back.
enum class WeightBonusUpType : std::uint8_t { UpAny = 1, UpLoss };
enum class WeightBonusResetType : std::uint8_t { ResetCount = 1, ResetWin };

struct Gacha {
  TABLE(Gachas, "g", Master)
  FIELDS(Gacha, (std::uint32_t, Id), (std::string, Name), (std::uint8_t, GachaPlanType), (std::uint8_t, RewardKind),
         (Engine::DateTime, PublishedAt), (Engine::DateTime, ExpiredAt), (bool, DisplayCompleted), (std::uint16_t, UiPatternCode),
         (std::uint16_t, UiCode), (std::uint16_t, EffectPatternCode), (std::uint16_t, EffectCode), (std::string, Digest),
         (std::optional<Engine::Bytes>, Information), (std::uint16_t, AnimPatternCode), (std::uint16_t, AnimCode),
         (std::uint16_t, DisplayPriority))
};

// The columns GachaType and LotLimitType hide the enums of the same names inside this struct;
// there the enums need the Protocol:: prefix.
struct GachaPlan {
  TABLE(GachaPlans, "gp", Master)
  FIELDS(GachaPlan, (std::uint32_t, Id), (std::uint32_t, GachaId), (std::uint8_t, LotAmount), (std::uint8_t, LotAmountOrigin),
         (std::uint8_t, CostType), (std::uint32_t, CostId), (std::uint16_t, CostAmount), (std::uint16_t, CostAmountOrigin),
         (std::uint8_t, GachaType), (std::uint8_t, LotLimitType), (std::uint8_t, LotLimit), (std::optional<std::string>, ButtonPop))
};

struct GachaRewardRarity {
  TABLE(GachaRewardRarities, "grr", Master)
  FIELDS(GachaRewardRarity, (std::uint32_t, Id), (std::uint32_t, GachaId), (std::uint32_t, Weight), (std::string, Rarity))
};

// PresentId has to be read together with PresentType. The row names no band, so one reward can
// serve several bands, gifts and point rewards.
struct GachaReward {
  TABLE(GachaRewards, "gr", Master)
  FIELDS(GachaReward, (std::uint32_t, Id), (std::uint8_t, PresentType), (std::uint32_t, PresentId), (std::uint8_t, Amount),
         (std::optional<Engine::Bytes>, OptionalData))
};

// The weight belongs to the pair of band and reward, so the same reward can weigh differently in
// two bands.
struct GachaRewardWeight {
  TABLE(GachaRewardWeights, "grw", Master)
  FIELDS(GachaRewardWeight, (std::uint32_t, Id), (std::uint32_t, GachaRewardRarityId), (std::uint32_t, GachaRewardId),
         (std::uint32_t, Weight), (std::uint8_t, Preview))
};

// Bound to a plan, whereas the weights in GachaRewardRarity and GachaFixWeight belong to the whole
// gacha. FromCount and ToCount have 8 bits, so no range goes beyond 255, though the player's Count
// has 32.
struct GachaModifyWeight {
  TABLE(GachaModifyWeights, "gmw", Master)
  FIELDS(GachaModifyWeight, (std::uint32_t, Id), (std::uint32_t, GachaPlanId), (std::uint32_t, GachaRewardRarityId),
         (std::uint8_t, FromCount), (std::uint8_t, ToCount), (std::uint32_t, Weight))
};

struct GachaFixWeight {
  TABLE(GachaFixWeights, "gfw", Master)
  FIELDS(GachaFixWeight, (std::uint32_t, Id), (std::uint32_t, GachaId), (std::uint32_t, GachaRewardRarityId), (std::uint32_t, Weight),
         (std::uint32_t, Count))
};

struct GachaRewardPreviewEquip {
  TABLE(GachaRewardPreviewEquips, "grp", Master)
  FIELDS(GachaRewardPreviewEquip, (std::uint32_t, Id), (std::uint32_t, GachaRewardWeightId), (std::uint32_t, EquipEvolutionId))
};

struct GachaWeightBonus {
  TABLE(GachaWeightBonuses, "gwb", Master)
  FIELDS(GachaWeightBonus, (std::uint32_t, Id), (std::uint32_t, GachaId), (std::uint32_t, GachaRewardRarityId), (float, MaxAddRate),
         (std::uint16_t, CountToReset), (std::uint8_t, UpType), (std::uint8_t, ResetType), (std::uint32_t, SacrificeGachaRewardRarityId))
};

// A bonus can have several of these rows, each pairing an AddRate with a weight, so its step need
// not be one fixed rate.
struct GachaWeightBonusWeight {
  TABLE(GachaWeightBonusWeights, "gww", Master)
  FIELDS(GachaWeightBonusWeight, (std::uint32_t, Id), (std::uint32_t, GachaWeightBonusId), (float, AddRate), (std::uint32_t, Weight))
};

// Gifts hang on a plan, and GachaGiftRewardWeight weighs their rewards directly, without rarity
// bands.
struct GachaGift {
  TABLE(GachaGifts, "gg", Master)
  FIELDS(GachaGift, (std::uint32_t, Id), (std::uint32_t, GachaPlanId), (std::uint8_t, Amount))
};

struct GachaGiftRewardWeight {
  TABLE(GachaGiftRewardWeights, "ggr", Master)
  FIELDS(GachaGiftRewardWeight, (std::uint32_t, Id), (std::uint32_t, GachaGiftId), (std::uint32_t, GachaRewardId), (std::uint32_t, Weight))
};

struct GachaPoint {
  TABLE(GachaPoints, "gpo", Master)
  FIELDS(GachaPoint, (std::uint32_t, Id), (std::uint32_t, GachaPlanId), (std::uint16_t, PointId), (std::uint32_t, Amount))
};

// Refers to a PointId and not to a plan: plans whose GachaPoint rows share a PointId lead to the
// same rewards.
struct GachaPointReward {
  TABLE(GachaPointRewards, "gpr", Master)
  FIELDS(GachaPointReward, (std::uint32_t, Id), (std::uint16_t, PointId), (std::uint32_t, GachaRewardId), (std::uint32_t, RequiredPoint))
};

}  // namespace Radez::QV::Protocol
