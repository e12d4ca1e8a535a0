#include "game/talk/player/PlayTalkScreenPresenter.h"

#include "engine/data/Localization.h"
#include "engine/data/Log.h"
#include "game/app/scenes/SceneRoot.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/app/sound/SharedSoundSource.h"
#include "game/menus/tutorial/OpeningUtility.h"
#include "game/net/Trackings.h"
#include "game/talk/dialogue/TalkWidgets.h"
#include "game/talk/player/DialogueHandlers.h"
#include "game/talk/player/PlaybackModes.h"
#include "game/talk/player/StageHandlers.h"
#include "game/talk/script/TalkEngine.h"
#include "game/talk/script/TalkScriptPackage.h"
#include "game/talk/stage/TalkStage.h"
#include "game/ui/WaitingUI.h"
#include "game/ui/media/UiSounds.h"
#include "game/ui/menu/GlobalMenuUI.h"
#include "game/ui/popup/ApiPopupUtility.h"
#include "protocol/AssetNamingConventions.h"

namespace Radez::QV::Talk {

REGISTER(PlayTalkScreenPresenter)

using Engine::Localize;
using SceneManagements::PlayTalkArgument;

// All that one story needs while it plays; the later ones work with the earlier.
struct PlayTalkScreenPresenter::Performance {
  Performance(const PlayTalkScreenPresenter& screen, Broker& provider)
      : story(provider),
        modes(story.Timeline(), screen.textBox->TextArea(), screen.choice->Visibility(), screen.talkLog->Visibility()),
        stageHandlers(provider, story, stage, screen.curtainImage),
        dialogueHandlers(provider, story, modes, {*screen.textBox, *screen.choice, *screen.talkLog}) {}

  TalkEngine story;
  TalkStage stage;
  PlaybackModes modes;
  StageHandlers stageHandlers;
  DialogueHandlers dialogueHandlers;
};

PlayTalkScreenPresenter::PlayTalkScreenPresenter() = default;
PlayTalkScreenPresenter::~PlayTalkScreenPresenter() = default;

// --- Before the curtain rises ---

void PlayTalkScreenPresenter::SetupScreen(bool /*isBack*/, const ScreenArgument& /*argument*/) {
  playTalkArgument = SceneManagements::SceneRootManager::Instance().NowSceneRoot()->TransferredDataAs<PlayTalkArgument>();
  if (!playTalkArgument) playTalkArgument = std::make_shared<PlayTalkArgument>(0);
  UI::WaitingUI::Enable(Models::Tips::Category::Talk, true);
}

Routine PlayTalkScreenPresenter::OnStartMoveIn(bool /*isBack*/) {
  performance = std::make_unique<Performance>(*this, Postman::SceneBroker());
  InitializeUI();
  if (IsPlayingTutorialTalk()) InitializeTutorial();
  if (const auto& menu = UI::GlobalMenuUI::Instance()) co_await menu->CloseAll(UI::GlobalMenuUIFadeType::None);
  try {
    co_await LoadStory();
  } catch (...) { failure = std::current_exception(); }
  Media::SendStopAll(SharedSoundSource::Instance());
}

void PlayTalkScreenPresenter::InitializeUI() {
  PlaybackModes& modes = performance->modes;
  const auto on = [this](const auto& stream, auto action) { stream.Subscribe(std::move(action)).AddTo(Disposable()); };
  talkLog->Initialize();
  on(Engine::PointerTrigger::Of(Ref<SceneObject>(Host()))->OnPointerClick(), [&modes] { modes.OnTapped(); });
  on(pauseButon->OnClick(), [&modes] { modes.IsPaused.Set(true); });
  on(autoModeButton->OnClick(), [&modes] { modes.IsAutoMode.Set(!modes.IsAutoMode.Value()); });
  on(storySkipButton->OnClick(), [this] { OpenStorySkipPopup(true); });
  on(modes.IsPaused, [this](bool isPaused) { ShowGroup(*uiGroup, !isPaused); });
  on(modes.IsAutoMode, [this](bool isAuto) {
    enableAutoMode->SetActive(isAuto);
    disableAutoMode->SetActive(!isAuto);
  });
  on(modes.IsEndOfPageReached(), [this](bool isReached) { textBox->SetEndOfPage(isReached); });
  on(modes.IsTimelinePaused(), [this](bool isPaused) { performance->stage.Pause(isPaused); });
}

// A new player reads it to its end, since it asks for his name.
void PlayTalkScreenPresenter::InitializeTutorial() {
  performance->story.InitializeTutorial();
  for (const auto& button : {pauseButon, openTalkLogButton, storySkipButton, autoModeButton}) button->Host()->SetActive(false);
  Networking::Trackings::LogTutorialEvent("tutorial_before_talk");
}

Routine PlayTalkScreenPresenter::LoadStory() {
  using Names = AssetManagements::AssetNamingConventions;
  const std::vector<std::string> scripts{std::string(Names::CommonTalkScriptPackage), Names::TalkScript(playTalkArgument->StoryId)};
  co_await LoadTalkBundles(scripts);
  const auto& bundles = AssetManagements::AssetBundleManager::Instance();
  performance->story.Run(playTalkArgument->StoryId, bundles.Loaded<TalkScriptPackage>(scripts[0])->ToString(),
                         bundles.Loaded<Engine::DataFile>(scripts[1])->Text());
  co_await performance->stage.Load(performance->story);
}

// --- While it plays ---

void PlayTalkScreenPresenter::OnStartScreen() {
  if (failure) return BreakOff(failure);
  PlaybackModes& modes = performance->modes;
  textBox->TextArea().Play(false);
  WhenSet(modes.IsDone()).Subscribe([this] { Finish(); }).AddTo(Disposable());
  performance->story.Timeline()
      .Play()
      .Subscribe([] {}, [this](const std::exception_ptr& error) { BreakOff(error); },
                 [&modes] { modes.IsTimelinePlayingFinished.Set(true); })
      .AddTo(Disposable());
}

void PlayTalkScreenPresenter::OnClickedBackButton() {
  if (performance && !IsPlayingTutorialTalk()) OpenStorySkipPopup(false);
}

void PlayTalkScreenPresenter::OnAppPaused(bool isPaused) {
  if (isPaused && performance && performance->modes.IsReadyToStart.Value()) OnClickedBackButton();
}

void PlayTalkScreenPresenter::OpenStorySkipPopup(bool isWished) {
  PlaybackModes& modes = performance->modes;
  if (failure || modes.IsDone().Value() || modes.IsStorySkipConfirmationMode.Value()) return;
  modes.IsStorySkipConfirmationMode.Set(true);
  Tutorial::OpeningUtility::OpenSkipPopup(isWished)
      .Subscribe([&modes](bool skips) { modes.IsStorySkipped.Set(skips); }, Engine::ReportError,
                 [&modes] { modes.IsStorySkipConfirmationMode.Set(false); })
      .AddTo(Disposable());
}

// --- Its end ---

void PlayTalkScreenPresenter::Finish() {
  ShowGroup(*uiGroup, false);
  if (playTalkArgument->OnTalkFinished) playTalkArgument->OnTalkFinished();
}

void PlayTalkScreenPresenter::BreakOff(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(failure = error);
  } catch (const Engine::ScriptError& mistake) {
    Engine::Log::Error("A script has failed: {0}", performance->story.Describe(mistake));
  } catch (...) { Engine::Log::Error("The story {0} cannot be loaded: {1}", playTalkArgument->StoryId, Engine::MessageOf(error)); }
  ShowGroup(*uiGroup, false);
  UI::WaitingUI::Disable();
  UI::ApiPopupUtility::OpenBackToTitlePopup("", Localize("Messages/StoryFailed")).Subscribe();
}

void PlayTalkScreenPresenter::OnDestroyed() {
  Disposable().Clear();
  performance.reset();
}

}  // namespace Radez::QV::Talk
