#include "game/data/shops/Gachas.h"

namespace Radez::QV::Models {

REGISTER_TABLE(Gacha)
REGISTER_TABLE(GachaPlan)
REGISTER_TABLE(GachaRewardPreviewEquip)

RowPtr<GachaPlan> GachaPlans::RegularJewelPlan(std::uint8_t lotAmount) {
  return All().First([lotAmount](const GachaPlan& plan) {
    return plan.IsMatchGachaType(GachaType::Normal) && plan.IsMatchCostType(CostType::Jewel) &&
           plan.IsMatchLotLimitType(LotLimitType::Free) && plan.LotAmountOrigin == lotAmount;
  });
}

}  // namespace Radez::QV::Models
