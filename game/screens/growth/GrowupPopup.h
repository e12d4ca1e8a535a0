#pragma once
#include "engine/ui/Label.h"
#include "game/screens/growth/GrowupRequest.h"
#include "game/ui/icons/Icon.h"
#include "game/ui/popup/SendingPopup.h"

namespace Radez::QV::UI {

// Icons of what is given or won, in the order of its layout.
class PopupGrowupItems : public Engine::Component {
  FIELDS(PopupGrowupItems, (Ref<Icons::IconView>, cellView))

public:
  void CreateItemCells(const std::vector<Icons::IconInfo>& icons);  // once
};

namespace Popup {

struct GrowupPopupInitializeData : PopupInitializeBaseData {
  static constexpr std::string_view GrowupCategory = "Growup";

  static GrowupPopupInitializeData Of(const EnhanceModel& model);
  static GrowupPopupInitializeData Of(const AwakenModel& model);
  static GrowupPopupInitializeData Of(const EvolveModel& model);
  GrowupPopupInitializeData(std::string label, std::vector<Icons::IconInfo> materials, std::int64_t goldCost,
                            GrowupRequest::Result request);

  std::vector<Icons::IconInfo> Materials;
  std::int64_t GoldCost;
  GrowupRequest::Result Request;  // sent each time it is subscribed
};

// Shows what a growth takes, sends it, and leads to its show.
class GrowupPopup : public SendingPopup<GrowupPopupInitializeData> {
  FIELDS(GrowupPopup, (Ref<Engine::Button>, decideButton), (Ref<PopupGrowupItems>, itemsRoot), (Ref<Engine::Label>, goldText))

protected:
  void Initialize(const GrowupPopupInitializeData& data) override;

private:
  Routine Grow(GrowupRequest::Result request);
};

}  // namespace Popup
}  // namespace Radez::QV::UI
