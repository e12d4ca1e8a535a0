#pragma once
// The two openings, before and after the first battle. Both stand still under a popup, and can be skipped after a question.
#include "engine/audio/MoviePlayer.h"
#include "engine/data/content/BuiltIn.h"
#include "engine/tween/TweenAnimation.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/controls/Button.h"
#include "game/app/scenes/ScreenPresenterBase.h"
#include "game/battle/runtime/Fwd.h"

namespace Radez::QV::UI {

class OpeningScreenPresenter : public SceneManagements::ScreenPresenterBase {
  FIELDS(OpeningScreenPresenter, (Ref<Engine::Button>, skipButton))

public:
  void SetupScreen(bool isBack, const ScreenArgument& argument) override;
  void OnDestroyed() override { Halt(false); }

protected:
  void Halt(bool isHalted);  // the game's time
  virtual void OnMovieStateChanged(bool isHalted) { Halt(isHalted); }
  virtual void OnMoviePlaybackFinished() = 0;  // once, whether it ended or was skipped
  Routine OpenSkipPopup(bool isWished);

  bool isMoviePlaybackFinished = false;

private:
  std::optional<float> haltedTimeScale;
};

// The lanterns go out: a scene that is played. Meanwhile the first battle is fetched.
class PlayOpeningAScreenPresenter : public OpeningScreenPresenter {
  FIELDS(PlayOpeningAScreenPresenter, (Ref<Engine::CanvasGroup>, showOnPreloadingFinished), (std::string, realtimeMovieSceneName),
         (Ref<Engine::TweenAnimation>, introduction), (Ref<Engine::DataFile>, acbFile))

public:
  void SetupScreen(bool isBack, const ScreenArgument& argument) override;
  Routine OnStartScene() override { return OnMovieRequested(); }
  void OnStartScreen() override;
  void OnClickedBackButton() override;
  void OnAppPaused(bool isPaused) override;

protected:
  void OnMoviePlaybackFinished() override { GoToNextScene(); }

private:
  Routine OnMovieRequested();
  Routine FetchQuest();
  void AllowSkipping(bool isAllowed) const;
  Routine GoToNextScene();

  Battle::QuestDataPtr quest;
  bool isPreloadingFinished = false;
};

// The journey begins: a movie, which ends in white.
class PlayOpeningBScreenPresenter : public OpeningScreenPresenter {
  FIELDS(PlayOpeningBScreenPresenter, (Ref<Engine::MoviePlayer>, moviePlayer))

public:
  Routine OnStartMoveIn(bool isBack) override;
  void OnStartScreen() override;
  void OnClickedBackButton() override { OpenSkipPopup(false); }
  void OnAppPaused(bool isPaused) override;

protected:
  void OnMovieStateChanged(bool isHalted) override {
    Halt(isHalted);
    moviePlayer->Pause(isHalted);
  }
  void OnMoviePlaybackFinished() override;
};

}  // namespace Radez::QV::UI
