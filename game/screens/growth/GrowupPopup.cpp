/*
 * Confirms a growth and leads to its show. Each Of overload turns a model into icons, a gold cost
 * and a prepared request, and Initialize puts the first two on the popup and ties the third to the
 * decide button. Grow awaits the request, and only after an answer does it close the popup and
 * change to the animation screen with the finished argument.
 */
#include "game/screens/growth/GrowupPopup.h"

#include "game/app/scenes/SceneRoot.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/app/scenes/ScreenChanger.h"
#include "game/screens/growth/models/EvolveModel.h"
#include "game/screens/growth/models/GrowupModels.h"
#include "game/screens/growth/models/MaterialIcons.h"
#include "game/ui/BGRotater.h"

namespace Radez::QV::UI {

REGISTER(PopupGrowupItems)

void PopupGrowupItems::CreateItemCells(const std::vector<Icons::IconInfo>& icons) {
  // Cells are added and none removed, so a second call would put its icons after the first ones.
  for (const Icons::IconInfo& icon : icons) {
    const Ref<Icons::IconView> cell = Engine::Instantiate(cellView, Transform());
    // Makes the copy visible even when the template cell itself is inactive.
    cell->Host()->SetActive(true);
    cell->Icon().SetupBasicParts(icon);
  }
}

namespace Popup {

REGISTER(GrowupPopup)

namespace {

// Takes the amounts as chosen at this moment; a later change to the model doesn't reach the icons.
std::vector<Icons::IconInfo> ChosenIcons(const GrowupModel& model) {
  std::vector<Icons::IconInfo> icons;
  for (const GrowupItem& item : model.ChosenItems()) icons.push_back(MaterialIcons::Of(*item.Item, item.Amount.Value()));
  return icons;
}

}  // namespace

GrowupPopupInitializeData::GrowupPopupInitializeData(std::string label, std::vector<Icons::IconInfo> materials, std::int64_t goldCost,
                                                     GrowupRequest::Result request)
    : PopupInitializeBaseData(std::string(GrowupCategory), std::move(label)),
      Materials(std::move(materials)),
      GoldCost(goldCost),
      Request(std::move(request)) {}

GrowupPopupInitializeData GrowupPopupInitializeData::Of(const EnhanceModel& model) {
  return {"Enhance", ChosenIcons(model), model.TotalGoldCost().Value(), GrowupRequest::ExecuteEnhanceRequest(model)};
}

GrowupPopupInitializeData GrowupPopupInitializeData::Of(const AwakenModel& model) {
  // No gold is passed for an awakening, so the popup shows 0.
  return {"Awaken", ChosenIcons(model), 0, GrowupRequest::ExecuteAwakeRequest(model)};
}

GrowupPopupInitializeData GrowupPopupInitializeData::Of(const EvolveModel& model) {
  std::vector<Icons::IconInfo> icons;
  for (const EvolveItem& item : model.EvolveItems) {
    // The icon is copied into the list, so the model keeps its own unchanged. The reference holds
    // only until the next emplace_back, which may move the elements.
    Icons::IconInfo& icon = icons.emplace_back(item.IconInfo);
    icon.ValueType = Icons::IconTypes::ValueType::Amount;
    icon.Value = std::to_string(item.NeedAmount);
  }
  return {"Evolve", std::move(icons), model.GoldCost, GrowupRequest::ExecuteEvolveRequest(model)};
}

void GrowupPopup::Initialize(const GrowupPopupInitializeData& data) {
  itemsRoot->CreateItemCells(data.Materials);
  goldText->SetText(std::to_string(data.GoldCost));
  // The handler keeps its own copy of the request, independent of the data passed in.
  SendOnTap(decideButton, [this, request = data.Request] { return Grow(request); });
}

Routine GrowupPopup::Grow(GrowupRequest::Result request) {
  const auto grown = co_await request;
  // On failure the popup isn't closed here and the screen doesn't change.
  if (!grown) co_return;
  // The show is dark: so is the stage already when the popup's shade lifts.
  if ((*grown)->Base.Hero()) BackgroundColorChange::Get(0, true).PublishScene();
  CloseWhenOpened();
  SceneManagements::SceneRootManager::Instance().NowSceneRoot()->ScreenChanger().ChangeScreen(HeroScreens::GrowupAnimation, true, *grown);
}

}  // namespace Popup
}  // namespace Radez::QV::UI
