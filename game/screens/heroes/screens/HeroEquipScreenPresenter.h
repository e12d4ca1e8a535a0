#pragma once
#include "game/screens/heroes/HeroScreens.h"
#include "game/screens/heroes/details/SpecViews.h"
#include "game/screens/heroes/lists/EquipGrid.h"
#include "game/screens/heroes/lists/SortFilterPopup.h"
#include "game/screens/heroes/screens/HeroScreenBase.h"
#include "game/screens/party/model/PartyEditModel.h"

namespace Radez::QV::UI {

// A hero of the edited party chooses his weapon and his accessory. Each choice goes into that party at once, and into his hand; leaving by
// the back button without saving takes them all back.
class HeroEquipScreenPresenter : public HeroScreenBase {
  FIELDS(HeroEquipScreenPresenter, (Ref<PartyEditModel>, model), (HeroSpecView, specView), (EquipStatusView, equipStatusView),
         (EquipGridScrollerController, equipGridController), (Button, decideButton), (Button, backButton), (Ref<TabGroup>, tabGroup),
         (Button, sortFilterButton), (Text, sortLabel), (Text, nowPossessionNum), (Text, maxPossessionNum),
         (Button, expansionPossessionButton), (Ref<Engine::Image>, possessionMarkIcon), (Button, heroClickArea))

public:
  void SetupScreen(bool isBack, const ScreenArgument& argument) override;
  Routine OnStartMoveIn(bool isBack) override;
  Routine OnStartMoveOut(bool isBack) override;
  void OnClickedBackButton() override;

private:
  void BindControls();
  bool IsWeaponTab() const { return tabGroup->CurrentTabIndex().Value() == 0; }
  const ListOrder& CurrentOrder() const { return IsWeaponTab() ? *weaponOrder : *accessoryOrder; }
  void CreateCells();
  Routine Choose(EquipGridColumn column);

  Routine AskAndLeave();
  Routine SaveAndLeave();
  void RestoreSnapshot();
  void Leave();

  Models::RowPtr<Models::UserHero> targetHero;
  Screens::Character mannequinCharacter;
  int targetIndex = 0;
  bool isRequestAPI = false;
  std::vector<HeroEquipSubmissionBunlde> snapshot;  // the members as the screen found them
  bool beforeChanged = false;
  std::optional<ListOrder> weaponOrder, accessoryOrder;
};

}  // namespace Radez::QV::UI
