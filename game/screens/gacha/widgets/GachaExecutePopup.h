#pragma once
#include "game/screens/gacha/GachaSceneModel.h"
#include "game/ui/icons/Icon.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI {

struct GachaExecuteInitializeData : Popup::PopupInitializeBaseData {
  GachaExecuteInitializeData(GachaPlanPtr plan, GachaCostBundle focused, GachaCostBundles all)
      : PopupInitializeBaseData("Gacha", "Execute"),
        GachaPlan(std::move(plan)),
        FocusCostBundle(std::move(focused)),
        CostBundles(std::move(all)) {}

  GachaPlanPtr GachaPlan;
  GachaCostBundle FocusCostBundle;
  GachaCostBundles CostBundles;
};

namespace Popup {

// Asks whether the player means it. The draw that follows outlives the popup, and leads into the scene that shows it.
class GachaExecutePopup : public PopupOf<GachaExecuteInitializeData> {
  FIELDS(GachaExecutePopup, (Ref<Engine::Button>, executeButton), (Ref<Engine::Button>, closeButton), (Ref<Icons::IconView>, costIcon),
         (Ref<Engine::Label>, message), (Ref<Engine::Label>, ownCost), (Ref<Engine::Label>, shortage))  // how much is missing

protected:
  void Initialize(const GachaExecuteInitializeData& data) override;

private:
  void Confirm(const GachaExecuteInitializeData& data);
};

}  // namespace Popup
}  // namespace Radez::QV::UI
