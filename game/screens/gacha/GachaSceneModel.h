#pragma once
// What the lobby offers, and in which currencies.
#include "game/data/shops/Gachas.h"
#include "game/ui/SceneModelBase.h"
#include "protocol/api/Gachas.h"

namespace Radez::QV::UI {

using GachaPtr = Models::RowPtr<Models::Gacha>;
using GachaPlanPtr = Models::RowPtr<Models::GachaPlan>;
using GachaPlanList = Models::RowList<Models::GachaPlan>;

// The plans of one currency, shared out among the two buttons: the smaller draw on the left, the larger on the right.
class GachaPositionBundle {
public:
  explicit GachaPositionBundle(const GachaPlanList& plans);

  // Each may be none.
  GachaPlanPtr LeftGacha() const { return DetectActiveGacha(leftGachaPlans); }
  GachaPlanPtr RightGacha() const { return DetectActiveGacha(rightGachaPlans); }
  // The cheapest that can still be drawn, or else the cheapest.
  static GachaPlanPtr DetectActiveGacha(const GachaPlanList& plans);

private:
  GachaPlanList leftGachaPlans, rightGachaPlans;
};

// One currency in which a gacha can be drawn.
class GachaCostBundle {
public:
  explicit GachaCostBundle(const GachaPlanList& plans);  // all of one currency, and at least one
  void RefreshPossesion() { PossessionValue = static_cast<std::uint64_t>(firstPlan->OwnCostAmount()); }

  std::uint8_t CostType;
  std::uint32_t CostId;
  std::string CostName, CostIconAssetBundleName;
  std::uint64_t PossessionValue = 0;
  GachaPositionBundle PositionBundle;

private:
  GachaPlanPtr firstPlan;
};
using GachaCostBundles = std::vector<GachaCostBundle>;

class GachaSceneModel : public SceneModelBase {
  FIELDS(GachaSceneModel)

public:
  using RewardKind = Models::Gachas::RewardKind;

  void Initialize() override {}
  // In the tutorial its own gachas, later all others.
  void RefreshGachas();
  const Models::RowList<Models::Gacha>& InSessionHeroGachas() const { return heroGachas; }
  const Models::RowList<Models::Gacha>& InSessionEquipGachas() const { return equipGachas; }

  RewardKind SelectedRewardkind() const { return selectedRewardkind; }
  bool IsHero() const { return selectedRewardkind == RewardKind::Hero; }
  const Models::RowList<Models::Gacha>& SelectedGachas() const { return IsHero() ? heroGachas : equipGachas; }
  void ChangeRewardKind(RewardKind type);
  Observable<RewardKind> OnChangeRewardKind() const { return onChangeRewardKind; }  // also when it stays the same

  // In the order of the plans. An item that no table knows is no currency.
  static GachaCostBundles GetCostBundle(const Models::Gacha& gacha);

private:
  RewardKind selectedRewardkind{};
  Models::RowList<Models::Gacha> heroGachas, equipGachas;
  Subject<RewardKind> onChangeRewardKind;
};

// Each gives the answer, or none after the player has seen the error.
struct GachaRequest {
  static Observable<Protocol::ResponseBase> ExecuteInitRequest();
  static Observable<Protocol::GachasLotResponse> ExecuteLotRequest(const Models::GachaPlan& plan);
  static Observable<Protocol::GachasTutorialResponse> ExecuteTutorialRequest();
};

}  // namespace Radez::QV::UI
