#pragma once
// The events that are played together, over the darkened arena.
#include "game/screens/quests/events/EventQuestSelectScreenPresenterBase.h"
#include "game/screens/quests/events/EventTopScreenPresenterBase.h"

namespace Radez::QV::UI {

// What is featured, and below it all that is on. With nothing on, it says so and leads back.
class PvEEventTopScreenPresenter : public EventTopScreenPresenterBase {
  FIELDS(PvEEventTopScreenPresenter)

public:
  Routine OnStartMoveIn(bool isBack) override;
  void OnStartScreen() override;

private:
  bool isEmptyEvents = false;
};

// It is entered with a PvEEventQuestScreenArgument.
class PvEEventQuestSelectScreenPresenter : public EventQuestSelectScreenPresenterBase {
  FIELDS(PvEEventQuestSelectScreenPresenter)

public:
  void SetupScreen(bool isBack, const ScreenArgument& argument) override;
  Routine OnStartMoveIn(bool isBack) override;
  void OnStartScreen() override;
  void OnClickedBackButton() override;

protected:
  void OnSelectQuest(const Models::RowPtr<Models::UserQuest>& userQuest) override;
};

}  // namespace Radez::QV::UI
