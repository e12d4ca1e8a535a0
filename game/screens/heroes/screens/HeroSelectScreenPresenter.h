#pragma once
#include "game/data/heroes/UserHeroes.h"
#include "game/screens/heroes/HeroScreens.h"
#include "game/screens/heroes/details/SpecViews.h"
#include "game/screens/heroes/lists/HeroGrid.h"
#include "game/screens/heroes/lists/SortFilterPopup.h"
#include "game/screens/heroes/screens/HeroScreenBase.h"

namespace Radez::QV::UI {

// All the player's heroes, to choose one who is to grow. He steps onto the stage, which the party has left to him.
class HeroSelectScreenPresenter : public HeroScreenBase {
  FIELDS(HeroSelectScreenPresenter, (HeroSpecView, heroSpecView), (Ref<SceneObject>, specCard), (Ref<SceneObject>, hint),
         (Ref<HeroMannequinManager>, heroMannequinManager), (HeroGridScrollerController, heroGridController), (Button, backButton),
         (Button, decideButton), (Text, nowPossessionNum), (Button, sortFilterButton), (Text, sortLabel), (Button, heroClickArea))

public:
  void SetupScreen(bool isBack, const ScreenArgument& argument) override;
  Routine OnStartMoveIn(bool isBack) override;
  Routine OnEndMoveOut(bool isBack) override;
  void OnClickedBackButton() override;

private:
  void ShowList();
  void Select(const Models::RowPtr<Models::UserHero>& hero);
  bool IsSelected(const Models::UserHero& hero) const { return selectedHero && selectedHero->Id == hero.Id; }
  void CallOntoStage();
  const Screens::Character& Standalone() const { return heroMannequinManager->GeneratedStandaloneMannequinCharacter(); }

  std::optional<ListOrder> order;
  Models::RowPtr<Models::UserHero> selectedHero;  // also while a filter hides him
  SubscriptionSlot arrival;
  bool isLeaving = false;  // the party has the stage again
};

}  // namespace Radez::QV::UI
