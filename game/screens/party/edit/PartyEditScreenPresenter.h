#pragma once
#include "game/app/scenes/ScreenPresenterBase.h"
#include "game/screens/party/edit/ElementBonusTooltip.h"
#include "game/screens/party/edit/PartyHeroView.h"
#include "game/screens/party/stage/PartyListAlignController.h"
#include "game/ui/lists/ScrollGestureHandler.h"

namespace Radez::QV::Screens {

struct PartyEditArgument : IScreenArgument {
  explicit PartyEditArgument(bool isDirectOpen) : IsDirectOpen(isDirectOpen) {}
  bool IsDirectOpen;  // from a quest's preparation: one party stands on the stage, and the scene is left with the screen
};

}  // namespace Radez::QV::Screens

namespace Radez::QV::UI {

// The party in focus, side by side above its four cards, and below them the lists from which heroes and equipment are dragged onto these.
class PartyEditScreenPresenter : public SceneManagements::ScreenPresenterBase {
  using Text = Ref<Engine::Label>;
  using Button = Ref<Engine::Button>;
  FIELDS(PartyEditScreenPresenter, (Ref<PartyEditModel>, model), (Ref<PartyListAlignController>, partyListController),
         (ListAlignPageIndicator, partyIndicator), (std::vector<Button>, partyHeroClickAreas),
         (std::vector<Ref<ElementBonusTooltip>>, tooltips), (std::vector<Ref<PartyHeroView>>, partyHeroViews),
         (Ref<SceneObject>, partyResetArea), (Button, PartyLeftButton), (Button, PartyRightButton),
         (Ref<PointerScrollHandler>, partyListHandler), (Text, partyName), (Button, partyNameEditButton), (Text, nowPartyCost),
         (Text, maxPartyCost), (Ref<SceneObject>, costOverText), (Ref<TabGroup>, tabGroup), (Ref<HeroPartyEditTab>, heroTab),
         (Ref<EquipPartyEditTab>, weaponTab), (Ref<EquipPartyEditTab>, accessoryTab), (Button, backButton), (Button, decideButton))

public:
  void OnCreated() override;
  void SetupScreen(bool isBack, const ScreenArgument& argument) override;
  Routine OnStartMoveIn(bool isBack) override;
  Routine OnEndMoveIn(bool isBack) override;
  Routine OnStartMoveOut(bool isBack) override;
  void OnClickedBackButton() override { Leave(); }

private:
  std::array<Ref<PartyEditTab>, 3> Tabs() const { return {heroTab, weaponTab, accessoryTab}; }

  // --- The party: PartyEditScreenPresenter.cpp ---
  void BindControls();
  void InitializeParty();
  void RefreshPartyName();
  void ChangeCostText();
  Routine OpenCostOverPopup();
  Routine ChangeParty(bool isNext);
  Routine Save();
  Routine Leave();
  void Back();

  // --- Its slots: PartyEditSlots.cpp ---
  void BindTabs();
  void BindSlot(int index);
  void BindStage();
  void BindRemovalArea();
  void TapStage(int index) const;
  void RemoveHero(const UserHeroPtr& hero) const;
  void ShowDiffSkillGauge(int index, const UserHeroPtr& dragHero) const;
  void HideDiffSkillGauge() const;

  bool isDirectOpen = false;
  Models::RowPtr<Models::UserParty> editingParty;
  int endHeroGridIndex = 0;
  Colour costNormalTextColor;
};

}  // namespace Radez::QV::UI
