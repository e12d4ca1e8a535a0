#pragma once
#include "game/screens/heroes/HeroScreens.h"
#include "game/screens/heroes/details/DetailPages.h"
#include "game/screens/heroes/details/SpecViews.h"
#include "game/screens/heroes/screens/HeroScreenBase.h"
#include "game/screens/party/model/PartyEditModel.h"

namespace Radez::QV::UI {

// One of the player's heroes from close by, with the pages about him. One of the edited party also shows what he carries, and may change
// it.
class HeroDetailScreenPresenter : public HeroScreenBase {
  FIELDS(HeroDetailScreenPresenter, (HeroDetailScrollerController, pages), (Button, backButton), (Button, growupButton),
         (Button, equipButton), (FavoriteButton, favoriteButton), (Ref<HeroMannequinManager>, heroMannequinManager),
         (Ref<PartyEditModel>, model), (Button, heroClickArea))

public:
  void SetupScreen(bool isBack, const ScreenArgument& argument) override;
  Routine OnStartMoveIn(bool isBack) override;
  Routine OnStartMoveOut(bool isBack) override;
  Routine OnEndMoveOut(bool isBack) override;
  void OnClickedBackButton() override;

  // An evolution has given the hero a new look.
  void SetMannequinCharacter(const Screens::Character& character);

private:
  UserDataDetail Details() const;
  void BindButtons();

  Models::RowPtr<Models::UserHero> targetHero;
  Screens::Character mannequinCharacter;
  bool isInParty = false;
  bool isResetModel = false;
};

}  // namespace Radez::QV::UI
