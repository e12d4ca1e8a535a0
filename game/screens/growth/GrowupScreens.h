#pragma once
// Where one hero, or one piece of equipment, grows. What happens there is the matter of the three tabs.
#include "game/screens/growth/GrowupArgument.h"
#include "game/screens/heroes/details/SpecViews.h"
#include "game/screens/heroes/screens/HeroScreenBase.h"
#include "game/ui/TabGroup.h"

namespace Radez::QV::UI {

class SmithMachine;

class GrowupScreenPresenter : public HeroScreenBase {
public:
  Routine OnStartMoveIn(bool isBack) override;
  void OnStartScreen() override;
  Routine OnEndMoveOut(bool isBack) override;

protected:
  // The tabs stand in the order of GrowupType.
  FIELDS(GrowupScreenPresenter, (Button, backButton), (TabViewController, tabViewController), (Ref<SceneObject>, evolvable))

  void Enter(Grower grower, Screens::GrowupType firstTab);
  virtual Observable<Unit> LoadModel() = 0;
  // Once it has loaded. Gives where the model stands, or none.
  virtual Ref<Engine::Transform> Present(const Grower& grower) = 0;

  Grower base;  // none when the player no longer has it
};

class HeroGrowupScreenPresenter : public GrowupScreenPresenter {
  FIELDS(HeroGrowupScreenPresenter, (HeroSpecView, specView), (Button, heroClickArea), (Ref<Engine::Image>, elementIcon),
         (Ref<HeroMannequinManager>, heroMannequinManager))

public:
  void SetupScreen(bool isBack, const ScreenArgument& argument) override;
  Routine OnStartMoveOut(bool isBack) override;

  const Screens::Character& GrowupMannequinCharacter() const { return character; }
  void SetGrowupMannequinCharacter(Screens::Character evolved);

private:
  Observable<Unit> LoadModel() override;
  Ref<Engine::Transform> Present(const Grower& grower) override;
  void ResetRotate() const;

  Screens::Character character;
};

class EquipGrowupScreenPresenter : public GrowupScreenPresenter {
  FIELDS(EquipGrowupScreenPresenter, (EquipStatusView, equipStatusView), (Ref<SmithMachine>, smithMachine))

public:
  void SetupScreen(bool isBack, const ScreenArgument& argument) override;
  Routine OnEndMoveOut(bool isBack) override;

private:
  Observable<Unit> LoadModel() override;
  Ref<Engine::Transform> Present(const Grower& grower) override;
};

}  // namespace Radez::QV::UI
