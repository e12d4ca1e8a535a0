#pragma once
#include "game/screens/heroes/screens/HeroScreenBase.h"
#include "game/ui/icons/BadgeIcon.h"
#include "game/ui/lists/ScrollGestureHandler.h"

namespace Radez::QV::UI {

// The home of the hero scene: one party after the other on the stage, and the ways to editing, growing, the smithy and the heroes' stories.
class HeroTopScreenPresenter : public HeroScreenBase {
  FIELDS(HeroTopScreenPresenter, (Text, partyName), (Button, partyNameEditButton), (Text, nowPartyCost), (Text, maxPartyCost),
         (Button, partyButton), (Button, heroGrowupButton), (Button, equipButton), (Button, scenarioButton),
         (Icons::BadgeIcon, opendScenarioCountBadge), (ListAlignPageIndicator, indicator), (Button, rightButton), (Button, leftButton),
         (Ref<PointerScrollHandler>, handler), (std::vector<Button>, heroClickAreas))  // by slot

public:
  Routine OnStartMoveIn(bool isBack) override;
  Routine OnEndMoveIn(bool isBack) override;
  void OnStartScreen() override;
  void OnClickedBackButton() override;

private:
  void BindToTransitionButtons();
  void RefreshScenarioBadge() const;

  void BindToPartyList();
  void TurnPage(bool isForward);
  void UpdatePartyButtons();
  void OpenDetails(int slot);

  Routine FinishStory(Models::RowPtr<Models::UserHero> hero, Models::RowPtr<Models::UserHeroScenario> story);

  bool hasStarted = false;
};

}  // namespace Radez::QV::UI
