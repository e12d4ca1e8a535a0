#pragma once
#include "game/app/scenes/SceneArguments.h"
#include "game/app/scenes/ScreenPresenterBase.h"
#include "game/screens/party/stage/PartyListAlignController.h"

namespace Radez::QV::UI {

// The door between a quest's preparation and the editing of its party. It shows nothing: on the way in it sets the stage for that one
// party, on the way back it returns to the same quest.
class PartyEditParlorScreenPresenter : public SceneManagements::ScreenPresenterBase {
  FIELDS(PartyEditParlorScreenPresenter, (Ref<PartyListAlignController>, partyListController), (Ref<HeroCamera>, heroCamera))

public:
  void SetupScreen(bool isBack, const ScreenArgument& argument) override;
  Routine OnStartMoveIn(bool isBack) override;
  Routine OnEndMoveIn(bool isBack) override;
  Routine OnEndMoveOut(bool isBack) override;

private:
  void PlaceStage();
  Routine HandOver();
  void ReturnToQuest() const;

  std::shared_ptr<SceneManagements::QuestPartyEditSceneArgument> cachedSceneArgumentData;
};

}  // namespace Radez::QV::UI
