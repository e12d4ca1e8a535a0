#pragma once
// Where a draw is bought, in the lobby and below the results: a tab for each currency, and two buttons for the chosen one.
#include "engine/ui/Layout.h"
#include "game/screens/gacha/GachaSceneModel.h"
#include "game/ui/TabGroup.h"
#include "game/ui/icons/Icon.h"

namespace Radez::QV::UI {

// What one plan gives and costs.
class GachaButton {
  FIELDS(GachaButton, (Ref<Engine::Button>, button), (Ref<Icons::IconView>, costIcon), (Ref<Engine::Label>, costOrigin),
         (Ref<Engine::Label>, cost), (Ref<Engine::Label>, lot), (Ref<Engine::Transform>, popRoot), (Ref<Engine::Label>, popText))

public:
  void SetData(const Models::GachaPlan& plan, std::uint64_t possession) const;
  const Ref<Engine::Button>& Button() const { return button; }

private:
  void SetLotAmount(const Models::GachaPlan& plan) const;
  void SetCost(const Models::GachaPlan& plan) const;
  void SetButtonPop(const Models::GachaPlan& plan) const;
  void SetInteractable(const Models::GachaPlan& plan, std::uint64_t possession) const;
};

class CostButtonGroup : public Engine::Component {
  FIELDS(CostButtonGroup, (Ref<Engine::ContentFit>, sizeFitter), (GachaButton, leftButton), (GachaButton, rightButton))

public:
  void RefreshGachaButtons(const GachaCostBundle& focused, const GachaCostBundles& all);
  const GachaButton& LeftButton() const { return leftButton; }

private:
  Subscriptions clicks;
};

class CostTypeTabButton : public Engine::Component {
  FIELDS(CostTypeTabButton, (Ref<Icons::IconView>, costIcon), (Ref<Engine::Label>, costName), (Ref<Engine::Label>, possessionValue))

public:
  void Refresh(const GachaCostBundle& bundle);
};

// The tabs and the buttons together. They always name the same currency.
class CostArea : public Engine::Component {
  FIELDS(CostArea, (Ref<TabGroup>, costTypeTabGroup), (std::vector<Ref<CostTypeTabButton>>, costTypeTabButtons),
         (Ref<CostButtonGroup>, costButtonGroup))

public:
  // Without currencies it is hidden. Without a tab, the chosen one stays.
  void Show(GachaCostBundles currencies, std::optional<int> tab = {});
  void RefreshPossessions();  // on the tabs
  const Ref<Engine::Button>& LeftButton() const { return costButtonGroup->LeftButton().Button(); }

private:
  void RefreshButtons(int tab);

  GachaCostBundles bundles;
  SubscriptionSlot tabChanges;
};

}  // namespace Radez::QV::UI
