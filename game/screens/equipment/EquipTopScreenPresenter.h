#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "game/screens/heroes/screens/HeroScreenBase.h"

namespace Radez::QV::UI {

// Berta's counter: the ways to growing and to parting with equipment, to her shop and to a larger box.
class EquipTopScreenPresenter : public HeroScreenBase {
  FIELDS(EquipTopScreenPresenter, (Button, weaponGrowupButton), (Button, accessoryGrowupButton), (Button, equipDismantleButton),
         (Button, npcButton), (Button, tradeShopButton), (Button, slotEnhanceButton), (Button, backButton), (Text, awakeSellPoint),
         (Text, nowPossessionWeaponCount), (Text, nowPossessionAccessoryCount), (Text, nowPossessionEquipCount),
         (Text, maxPossessionEquipCount))

public:
  void SetupScreen(bool isBack, const ScreenArgument& argument) override;
  Routine OnStartMoveIn(bool isBack) override;
  Routine OnEndMoveIn(bool isBack) override;
  void OnClickedBackButton() override;

  void SetGrowupExecuted(bool isExecuted) { isExecutedGrowup = isExecuted; }

private:
  void BindButtons();
  void ShowPossessions() const;

  bool isExecutedGrowup = false;  // she has something to say about it
};

}  // namespace Radez::QV::UI
