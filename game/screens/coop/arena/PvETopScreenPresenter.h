#pragma once
#include "engine/ui/controls/Button.h"
#include "game/app/scenes/ScreenPresenterBase.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI {

// The arena, with nothing before it.
class ArenaTopScreenPresenter : public SceneManagements::ScreenPresenterBase {
  FIELDS(ArenaTopScreenPresenter)

public:
  Routine OnStartMoveIn(bool isBack) override;
};

// Where playing together begins: with a quest, or with the number of a room. Whoever stands here is off the line.
class PvETopScreenPresenter : public SceneManagements::ScreenPresenterBase {
  FIELDS(PvETopScreenPresenter, (Ref<Engine::Button>, searchQuestButton), (Ref<Engine::Button>, searchRoomButton),
         (Ref<Engine::Button>, npcTapButton), (Ref<Popup::PopupBase>, numberPadPopup), (Ref<SceneObject>, emptyEventCaution),
         (Ref<SceneObject>, aloneCaution))  // nobody else can come to this server

public:
  Routine OnStartMoveIn(bool isBack) override;
  Routine OnEndMoveIn(bool isBack) override;
  void OnStartScreen() override;
  void OnClickedBackButton() override;

private:
  void GoToQuestSelectScreen();
  void GoToPartySelectScreen(const std::string& roomName, std::int64_t targetQuestId);
};

}  // namespace Radez::QV::UI
