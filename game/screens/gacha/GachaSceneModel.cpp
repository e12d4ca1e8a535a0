/*
 * Decides which gachas the lobby offers and groups their plans for the draw buttons. RefreshGachas
 * fills the hero and equipment lists, between which the selected kind chooses. GetCostBundle makes
 * one bundle for each currency of a gacha, and the bundle's GachaPositionBundle divides its plans
 * by draw size between left and right. The requests for drawing stand at the end.
 */
#include "game/screens/gacha/GachaSceneModel.h"

#include "engine/data/Log.h"
#include "game/data/account/Users.h"
#include "game/net/ApiRequest.h"

namespace Radez::QV::UI {

REGISTER(GachaSceneModel)

GachaPositionBundle::GachaPositionBundle(const GachaPlanList& plans) {
  // The map sorts the groups by draw size, smallest first.
  std::map<std::uint8_t, GachaPlanList> byAmount;
  for (const auto plan : plans) byAmount[plan->LotAmount].Add(plan);
  if (byAmount.empty()) return;
  auto group = byAmount.begin();
  // A lone group goes left only if it draws one. Amounts 1 and 10 fill left and right; 10 alone
  // leaves the left empty, and 1 alone the right.
  if (byAmount.size() > 1 || group->first == 1) leftGachaPlans = group++->second;
  if (group != byAmount.end()) rightGachaPlans = group->second;
}

GachaPlanPtr GachaPositionBundle::DetectActiveGacha(const GachaPlanList& plans) {
  const GachaPlanList byPrice = plans.OrderBy(std::mem_fn(&Models::GachaPlan::CostAmount));
  const GachaPlanPtr open = byPrice.First(std::mem_fn(&Models::GachaPlan::CanExecute));
  // When none can be drawn, the cheapest still gives the button something to show. An empty list
  // gives none.
  return open ? open : byPrice.First();
}

GachaCostBundle::GachaCostBundle(const GachaPlanList& plans)
    : CostType(plans[0]->CostType),
      CostId(plans[0]->CostId),
      CostName(plans[0]->CostName().value_or("")),
      CostIconAssetBundleName(plans[0]->CostIconAssetBundleName()),
      PositionBundle(plans),
      firstPlan(plans[0]) {
  // Reads firstPlan, so it has to wait until the members are set.
  RefreshPossesion();
}

void GachaSceneModel::RefreshGachas() {
  const bool isTutorial = !Models::Users::IsTutorialCompleted();
  auto offered = Models::Gachas::InSessionDisplayGachas().Where(
      [&](const Models::Gacha& gacha) { return gacha.IsMatchGachaPlanType(Models::Gachas::GachaPlanType::Tutorial) == isTutorial; });
  // The complement turns the ascending sort round: priority 5 comes before 3, and 0 comes last.
  if (!isTutorial) offered = offered.OrderBy([](const Models::Gacha& gacha) { return ~std::uint64_t{gacha.DisplayPriority}; });
  heroGachas = offered.Where(std::mem_fn(&Models::Gacha::IsHeroGacha));
  equipGachas = offered.Where(std::mem_fn(&Models::Gacha::IsEquipGacha));
}

void GachaSceneModel::ChangeRewardKind(RewardKind type) {
  selectedRewardkind = type;
  // The kind is stored first, so that listeners who ask SelectedGachas already get the new list.
  onChangeRewardKind.OnNext(type);
}

GachaCostBundles GachaSceneModel::GetCostBundle(const Models::Gacha& gacha) {
  const GachaPlanList plans = gacha.GachaPlans();
  GachaCostBundles bundles;
  for (const auto plan : plans) {
    const GachaPlanList alike =
        plans.Where([&](const auto& other) { return other.CostType == plan->CostType && other.CostId == plan->CostId; });
    // Each currency is handled once, at its first plan. Plans costing jewels, a ticket and jewels
    // again give two bundles, the first with two plans.
    if (alike.First() != plan) continue;
    try {
      bundles.emplace_back(alike);
    } catch (const Models::MissingRowException& missing) { Engine::Log::Warn("The plan {} is left out: {}", plan->Id, missing.what()); }
  }
  return bundles;
}

Observable<Protocol::ResponseBase> GachaRequest::ExecuteInitRequest() { return Networking::Ask(Protocol::GachasInitRequest{}); }
Observable<Protocol::GachasLotResponse> GachaRequest::ExecuteLotRequest(const Models::GachaPlan& plan) {
  return Networking::Ask(Protocol::GachasLotRequest{.GachaPlanId = plan.Id, .Amount = 1});
}
Observable<Protocol::GachasTutorialResponse> GachaRequest::ExecuteTutorialRequest() {
  return Networking::Ask(Protocol::GachasTutorialRequest{});
}

}  // namespace Radez::QV::UI
