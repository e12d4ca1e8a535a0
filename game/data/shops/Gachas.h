#pragma once
#include "game/data/Table.h"
#include "protocol/tables/Gachas.h"

namespace Radez::QV::Models {

struct Gacha : Protocol::Gacha {};
struct Gachas : Table<Gacha> {
  using Gacha = Models::Gacha;
};

// One of the ways to draw: how many at once, and for what.
struct GachaPlan : Protocol::GachaPlan {
  bool IsMatchGachaType(Protocol::GachaType type) const { return IsMember(GachaType, type); }
  bool IsMatchCostType(Protocol::GachaCostType type) const { return IsMember(CostType, type); }
  bool IsMatchLotLimitType(Protocol::LotLimitType type) const { return IsMember(LotLimitType, type); }
};
struct GachaPlans : Table<GachaPlan> {
  using GachaPlan = Models::GachaPlan;
  using CostType = Protocol::GachaCostType;
  using GachaType = Protocol::GachaType;
  using LotLimitType = Protocol::LotLimitType;
  // The usual price in jewels of so many draws at once. Raises when nobody offers them.
  static std::uint16_t GetRegularJewelCost(std::uint8_t lotAmount) { return RegularJewelPlan(lotAmount)->CostAmount; }
  static RowPtr<GachaPlan> RegularJewelPlan(std::uint8_t lotAmount);
};

struct GachaRewardPreviewEquip : Protocol::GachaRewardPreviewEquip {};
struct GachaRewardPreviewEquips : Table<GachaRewardPreviewEquip> {
  using GachaRewardPreviewEquip = Models::GachaRewardPreviewEquip;
};

}  // namespace Radez::QV::Models
