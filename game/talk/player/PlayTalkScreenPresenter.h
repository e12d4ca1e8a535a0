#pragma once
#include "engine/ui/Fwd.h"
#include "game/app/scenes/SceneArguments.h"
#include "game/app/scenes/ScreenPresenterBase.h"
#include "game/talk/Fwd.h"

namespace Radez::QV::Talk {

// Plays one story, and hands on to whoever opened the scene. The script runs once and only describes the story; then all that it names is
// loaded, and its timeline plays. The whole screen is where one taps to read on.
class PlayTalkScreenPresenter : public SceneManagements::ScreenPresenterBase {
  FIELDS(PlayTalkScreenPresenter, (Ref<Engine::CanvasGroup>, uiGroup), (Ref<Engine::Button>, pauseButon),
         (Ref<Engine::Button>, storySkipButton), (Ref<Engine::Button>, openTalkLogButton), (Ref<Engine::Button>, autoModeButton),
         (Ref<SceneObject>, enableAutoMode), (Ref<SceneObject>, disableAutoMode), (Ref<TalkLogPresenter>, talkLog),
         (Ref<ChoicePresenter>, choice), (Ref<TextBoxPresenter>, textBox), (Ref<Engine::Image>, curtainImage))

public:
  PlayTalkScreenPresenter();
  ~PlayTalkScreenPresenter() override;

  void SetupScreen(bool isBack, const ScreenArgument& argument) override;
  Routine OnStartMoveIn(bool isBack) override;
  void OnStartScreen() override;
  void OnClickedBackButton() override;
  void OnAppPaused(bool isPaused) override;
  void OnDestroyed() override;

private:
  struct Performance;

  bool IsPlayingTutorialTalk() const { return playTalkArgument->StoryId == SceneManagements::PlayTalkArgument::TutorialStory; }
  void InitializeUI();
  void InitializeTutorial();
  Routine LoadStory();
  void OpenStorySkipPopup(bool isWished);
  void Finish();
  // The story is not counted as played.
  void BreakOff(const std::exception_ptr& error);

  std::shared_ptr<SceneManagements::PlayTalkArgument> playTalkArgument;
  std::unique_ptr<Performance> performance;
  std::exception_ptr failure;
};

}  // namespace Radez::QV::Talk
