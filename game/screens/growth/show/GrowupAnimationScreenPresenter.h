#pragma once
#include <deque>

#include "game/app/scenes/ScreenPresenterBase.h"
#include "game/screens/growth/show/CountingViews.h"
#include "game/screens/growth/show/FlyingMaterials.h"
#include "game/screens/growth/show/GrowupEffects.h"
#include "game/screens/growth/show/ResultViews.h"

namespace Radez::QV::UI {

class EquipTopScreenPresenter;
class HeroDetailScreenPresenter;
class HeroGrowupScreenPresenter;
class PartyEditModel;
class SmithMachine;

// The show after a growth: page after page, over the hero or the weapon that it borrows from the growth screen, and then back there.
class GrowupAnimationScreenPresenter : public SceneManagements::ScreenPresenterBase {
  FIELDS(GrowupAnimationScreenPresenter, (Ref<EquipTopScreenPresenter>, equipTopScreenPresenter),
         (Ref<HeroGrowupScreenPresenter>, heroGrowupScreenPresenter), (Ref<HeroDetailScreenPresenter>, heroDetailScreenPresenter),
         (Ref<PartyEditModel>, partyEditModel), (Ref<SmithMachine>, smithMachine), (Ref<GrowupAnimationResultView>, startView),
         (Ref<GrowupAnimationLevelUpView>, levelView), (Ref<GrowupAnimationAwakenLevelUpView>, awakenLevelUpView),
         (Ref<GrowupAnimationParametersUpView>, parametersView), (Ref<GrowupAnimationRarityUpView>, rarityView),
         (Ref<GrowupAnimationSkillView>, skillView), (Ref<GrowupAnimationMaxLevelUpView>, maxLevelUpView),
         (Ref<Icons::IconView>, accessoryIcon), (GrowupAnimationItemManager, itemManager),
         (GrowupAnimationEffectController, effectController), (vec3, stopWeponRotate), (float, changeBlendWeightDuration, 1))

public:
  void SetupScreen(bool isBack, const ScreenArgument& argument) override;
  Routine OnStartMoveIn(bool isBack) override;
  void OnStartScreen() override;
  Routine OnStartMoveOut(bool isBack) override;
  Routine OnEndMoveOut(bool isBack) override;
  void OnClickedBackButton() override {}

private:
  // --- The pages ---
  std::array<Ref<GrowupAnimationView>, 7> AllViews() const;
  void PrepareEnhancement();
  void PrepareAwakening();
  void PrepareEvolution();
  void OnFinishedResultView();

  // --- Who is seen behind them ---
  const Screens::Character& Character() const;
  void StageHero();
  void StageEquip();
  void Appeal() const;
  void ChangeHeroSkin();
  void ChangeWeaponSkin();

  std::shared_ptr<Screens::GrowupArgument> grown;  // none: there is nothing to show
  std::deque<Ref<GrowupAnimationView>> views;      // those that are still to come
  bool isBounse = false;                           // the hero had the light of an element bonus
};

}  // namespace Radez::QV::UI
