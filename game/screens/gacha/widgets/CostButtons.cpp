/*
 * Sells draws: CostArea holds a bundle for each currency, its tabs choose one, and the button
 * group shows that bundle's left and right plans. Show stores the bundles, settles the tab and
 * subscribes to the tab index; each index it receives renews the possessions first and then the
 * buttons. A pressed button opens GachaExecutePopup with the plan, the chosen bundle and all the
 * bundles. Nothing is paid here.
 */
#include "game/screens/gacha/widgets/CostButtons.h"

#include "engine/data/Localization.h"
#include "game/data/account/Users.h"
#include "game/screens/gacha/widgets/GachaExecutePopup.h"
#include "game/ui/ButtonFace.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI {

REGISTER(CostButtonGroup)
REGISTER(CostTypeTabButton)
REGISTER(CostArea)

using Engine::Localize;

void GachaButton::SetData(const Models::GachaPlan& plan, std::uint64_t possession) const {
  SetLotAmount(plan);
  SetCost(plan);
  SetButtonPop(plan);
  SetInteractable(plan, possession);
}

void GachaButton::SetLotAmount(const Models::GachaPlan& plan) const {
  // A plan of 10 draws raised to 11 passes 10 and 1 as separate numbers; an unchanged one passes
  // only its LotAmount.
  lot->SetText(plan.IsLotChanged() ? Localize("Words/AddonTimes", plan.LotAmountOrigin, plan.LotAmount - plan.LotAmountOrigin)
                                   : Localize("Words/Times", plan.LotAmount));
}

void GachaButton::SetCost(const Models::GachaPlan& plan) const {
  costIcon->Icon().SetupBasicParts(Icons::IconInfo::SimpleIconInfo(plan.CostIconAssetBundleName()));
  costOrigin->Host()->SetActive(plan.IsCostChanged());
  costOrigin->SetText(std::to_string(plan.CostAmountOrigin));
  cost->SetText(plan.IsFree() ? Localize("Words/Free") : std::to_string(plan.CostAmount));
}

void GachaButton::SetButtonPop(const Models::GachaPlan& plan) const {
  // The limit message takes the place of the plan's own pop text once the plan can't be executed.
  // With neither, the pop is hidden.
  const std::optional<std::string> text = plan.CanExecute() ? plan.PopText() : Localize("Messages/Gacha_LimitedLot");
  popRoot->Host()->SetActive(text.has_value());
  popText->SetText(text.value_or(""));
}

// With too few jewels it can still be pressed: the player is told what he lacks. The tutorial decides by itself what may be touched.
void GachaButton::SetInteractable(const Models::GachaPlan& plan, std::uint64_t possession) const {
  if (!Models::Users::IsTutorialCompleted()) return;
  // With a cost of 300 and 200 owned, a Jewel plan can be pressed and one of another currency
  // can't. A plan that can't be executed is disabled in either case.
  button->SetInteractable(plan.CanExecute() &&
                          (plan.IsMatchCostType(Models::GachaPlans::CostType::Jewel) || possession >= plan.CostAmount));
}

void CostButtonGroup::RefreshGachaButtons(const GachaCostBundle& focused, const GachaCostBundles& all) {
  // Each refresh subscribes anew. If the old clicks stayed, one tap would open a popup for every
  // refresh so far, with outdated plans.
  clicks.Clear();
  // Hides the button of a missing plan and reports whether there is one. The click handler owns
  // its data, because the references captured here end with this refresh.
  const auto offer = [&](const GachaButton& side, const GachaPlanPtr& plan) {
    side.Button()->Host()->SetActive(static_cast<bool>(plan));
    if (!plan) return false;
    side.SetData(*plan, focused.PossessionValue);
    side.Button()
        ->OnClick()
        .Subscribe([data = GachaExecuteInitializeData(plan, focused, all)] { Popup::Show<Popup::GachaExecutePopup>(data).Subscribe(); })
        .AddTo(clicks);
    return true;
  };
  // Stricter than SetInteractable, as Jewel gets no exception: a button may be open to a tap and
  // still not be gold.
  const auto canBePaid = [&](const GachaPlanPtr& plan) {
    return plan && plan->CanExecute() && focused.PossessionValue >= plan->CostAmount;
  };
  const bool hasLeft = offer(leftButton, focused.PositionBundle.LeftGacha());
  const bool hasRight = offer(rightButton, focused.PositionBundle.RightGacha());
  // Of two offers the larger is gold, as far as the player can pay it.
  const bool isRightGold = canBePaid(focused.PositionBundle.RightGacha());
  // At most one button is gold. With 300 on the left and 3000 on the right, 500 owned makes the
  // left gold, 3000 the right, and 100 neither.
  GoldButton::Set(rightButton.Button(), isRightGold);
  GoldButton::Set(leftButton.Button(), !isRightGold && canBePaid(focused.PositionBundle.LeftGacha()));
  sizeFitter->SetHorizontal(hasLeft && hasRight ? Engine::Fit::Min : Engine::Fit::Preferred);
}

void CostTypeTabButton::Refresh(const GachaCostBundle& bundle) {
  costIcon->Icon().SetupBasicParts(Icons::IconInfo::SimpleIconInfo(bundle.CostIconAssetBundleName));
  costName->SetText(bundle.CostName);
  possessionValue->SetText(std::to_string(bundle.PossessionValue));
}

void CostArea::Show(GachaCostBundles currencies, std::optional<int> tab) {
  // The old subscription goes first, so that setting the tab below can't run the previous handler
  // on the new bundles.
  tabChanges.Clear();
  bundles = std::move(currencies);
  Host()->SetActive(!bundles.empty());
  if (bundles.empty()) return;
  const ReadOnlyProperty<int>& chosen = costTypeTabGroup->CurrentTabIndex();
  const int wanted = tab.value_or(chosen.HasValue() ? chosen.Value() : 0);
  // A tab needs both a bundle and a button. With 2 bundles and 4 buttons, a wanted index of 2
  // falls back to 0.
  costTypeTabGroup->InitializeTab(wanted < static_cast<int>(std::min(bundles.size(), costTypeTabButtons.size())) ? wanted : 0);
  costTypeTabGroup->CurrentTabIndex().Subscribe([this](int index) { RefreshButtons(index); }).AddTo(tabChanges);
}

void CostArea::RefreshPossessions() {
  for (GachaCostBundle& bundle : bundles) bundle.RefreshPossesion();
  for (std::size_t index = 0; const Ref<CostTypeTabButton>& tab : costTypeTabButtons) {
    tab->Host()->SetActive(index < bundles.size());
    // The index moves only while bundles are left; then it stays at their count, and the remaining
    // tabs are hidden.
    if (index < bundles.size()) tab->Refresh(bundles[index++]);
  }
}

void CostArea::RefreshButtons(int tab) {
  // Must come before the buttons are set, since they compare their costs with the PossessionValue
  // renewed here.
  RefreshPossessions();
  costButtonGroup->RefreshGachaButtons(bundles.at(static_cast<std::size_t>(tab)), bundles);
}

}  // namespace Radez::QV::UI
