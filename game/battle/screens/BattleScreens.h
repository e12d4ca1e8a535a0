#pragma once
// The screens of a battle, in their order: loading, the start sequence, playing, the victory. Each is entered once, and none leads back.
#include "game/app/scenes/ScreenPresenterBase.h"
#include "game/foundation/QVEvent.h"

namespace Radez::QV::Battle {

class BattleScreenPresenter : public SceneManagements::ScreenPresenterBase {
public:
  static constexpr std::string_view StartEffectScreen = "BattleStartEffect", PlayingScreen = "Playing", VictoryScreen = "FinishPhaseB";
  static void Show(std::string_view screenName);

  void OnClickedBackButton() override {}

protected:
  void WatchTheLine();  // for as long as the screen stands

private:
  Routine OnDisconnectedRoomService();
};

// Shows a tip while the battle loads.
class BattleStartPresenter : public BattleScreenPresenter {
  FIELDS(BattleStartPresenter)

public:
  void SetupScreen(bool isBack, const ScreenArgument& argument) override;
  Routine OnStartMoveOut(bool isBack) override;
};

class BattleStartEffectPresenter : public BattleScreenPresenter {
  FIELDS(BattleStartEffectPresenter)
};

// The HUD is no part of what the screen switches on: it is at work from the loading on, unseen.
class BattlePlayingPresenter : public BattleScreenPresenter {
  FIELDS(BattlePlayingPresenter)

public:
  void OnCreated() override;
  void OnStartScreen() override;
  Routine OnEndMoveOut(bool isBack) override;

private:
  static void BeginPlay();
  static void OnPartyDestroyed();
};

class BattleFinishPhaseBPresenter : public BattleScreenPresenter {
  FIELDS(BattleFinishPhaseBPresenter)

public:
  struct OnEndMoveInEvent : QVEvent<OnEndMoveInEvent> {};
  Routine OnEndMoveIn(bool isBack) override;
};

}  // namespace Radez::QV::Battle
