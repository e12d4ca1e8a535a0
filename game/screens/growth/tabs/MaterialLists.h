#pragma once
// The materials of a growth: those to choose from, and those that an evolution asks for.
#include "game/screens/growth/models/EvolveModel.h"
#include "game/screens/growth/models/GrowupModels.h"
#include "game/screens/growth/tabs/AccelerateButton.h"
#include "game/ui/icons/Icon.h"
#include "game/ui/lists/ScrollerControllerBase.h"

namespace Radez::QV::UI {

// Of the scene, between the list and the open tab.
struct GrowupItemSelectedEvent : QVEvent<GrowupItemSelectedEvent, Models::RowPtr<Models::UserItem>, std::int64_t> {
  PARAMETERS(SelectedItem, Amount)  // one more, or one less
};
struct OnChangeCanAddItemStatus : QVEvent<OnChangeCanAddItemStatus, bool> {
  PARAMETERS(CanAddItem)
};

// An icon that tells about its item when it is tapped.
class MaterialIcon : public Engine::Component {
  FIELDS(MaterialIcon)

public:
  void OnCreated() override;
  void Show(Models::RowPtr<Models::Item> shown, const Icons::IconInfo& picture);  // without an item it tells nothing

private:
  Models::RowPtr<Models::Item> item;
};

class GrowupItemCellView : public ScrollerCellViewBase {
  FIELDS(GrowupItemCellView, (Ref<MaterialIcon>, iconView), (Ref<Engine::Label>, itemName), (Ref<Engine::Label>, amount),
         (Ref<Engine::Label>, selectedAmount), (Ref<Engine::Button>, removeButton), (Ref<Engine::Button>, addButton),
         (Ref<SceneObject>, chosenMark), (Ref<AccelerateButtonSetting>, setting))

public:
  void OnCreated() override;
  void OnDisabled() override;
  void SetData(const GrowupItem& data, const ReadOnlyProperty<bool>& canAddItem);

private:
  bool FluctuationSelectedAmount(int change) const;
  void RefreshSelectedAmount(std::int64_t chosen, bool canAddItem) const;

  GrowupItem cellData;
  StepButtons buttons;
  SubscriptionSlot following;
};

class GrowupItemScrollerController : public ScrollerControllerBase<GrowupItemCellView, GrowupItem> {
public:
  void Initialize() override;

private:
  void Fill(GrowupItemCellView& view, const GrowupItem& data) override { view.SetData(data, canAddItem); }

  ReactiveProperty<bool> canAddItem{true};
  Subscriptions listening;
};

class EvolveItemCellView : public Engine::Component {
  FIELDS(EvolveItemCellView, (Ref<MaterialIcon>, iconView), (Ref<Engine::Label>, needAmountText), (Ref<Engine::Label>, amountText),
         (Colour, originColor), (Colour, nonItemTextColor))

public:
  void Initialize(const EvolveItem& item);
};

class EvolveItemsView : public Engine::Component {
  FIELDS(EvolveItemsView, (Ref<EvolveItemCellView>, cellView))

public:
  void Initialize(const std::vector<EvolveItem>& data);

private:
  std::vector<Ref<EvolveItemCellView>> cells;
};

}  // namespace Radez::QV::UI
