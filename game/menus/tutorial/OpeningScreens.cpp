#include "game/menus/tutorial/OpeningScreens.h"

#include "game/app/scenes/SceneRootManager.h"
#include "game/battle/setup/BattleSetupController.h"
#include "game/data/account/Users.h"
#include "game/data/battle/BattleRecords.h"
#include "game/menus/TutorialManager.h"
#include "game/menus/tutorial/OpeningUtility.h"
#include "game/net/ApiRequest.h"
#include "game/net/Trackings.h"
#include "game/ui/WaitingUI.h"
#include "game/ui/media/CueSheetManager.h"
#include "game/ui/media/UiSounds.h"
#include "game/ui/popup/ApiPopupUtility.h"
#include "game/ui/popup/PopupManager.h"
#include "protocol/api/Quests.h"

namespace Radez::QV::UI {

REGISTER(PlayOpeningAScreenPresenter)
REGISTER(PlayOpeningBScreenPresenter)

using SceneManagements::SceneRootManager;
namespace SceneNames = SceneManagements::SceneNames;

namespace {

// The map, and those who stand on it first. The battle fetches the rest.
AssetManagements::AssetBundleList GetAssetBundleDescriptors(const Models::Battle::Quest& quest) {
  std::vector names{quest.MapCollisionSceneAssetBundleName(), quest.MapSceneAssetBundleName()};
  for (const Models::Battle::User& user : quest.Users)
    for (const Models::Battle::Hero& hero : user.Heroes) {
      names.insert(names.end(), {hero.ModelAssetBundleName(), hero.ActorAnimatorOverrideControllerAssetBundleName()});
      for (const auto& weapon : hero.Weapon.WeaponModelAssetBundleDescriptors()) names.push_back(weapon->Path());
    }
  return names;
}

}  // namespace

// --- Both ---

void OpeningScreenPresenter::SetupScreen(bool /*isBack*/, const ScreenArgument& /*argument*/) {
  Tutorial::OpeningUtility::OnceMoviePlaybackFinished()
      .Subscribe([this] {
        isMoviePlaybackFinished = true;
        OnMoviePlaybackFinished();
      })
      .AddTo(Disposable());
  WhenClicked(skipButton, [this] { OpenSkipPopup(true); });
  Engine::EveryFrame()
      .Select([] { return Popup::PopupManager::Instance().IsOpened(); })
      .DistinctUntilChanged()
      .Subscribe([this](bool isPopupOpened) { OnMovieStateChanged(isPopupOpened); })
      .AddTo(Disposable());
}

Routine OpeningScreenPresenter::OpenSkipPopup(bool isWished) {
  if (isMoviePlaybackFinished || Popup::PopupManager::Instance().IsOpened()) co_return;
  if (co_await Tutorial::OpeningUtility::OpenSkipPopup(isWished) == true) Events::Media::MoviePlaybackFinished::Get().PublishScene();
}

void OpeningScreenPresenter::Halt(bool isHalted) {
  if (isHalted == haltedTimeScale.has_value()) return;
  Media::SoundUtility::OnGamePaused(isHalted);
  const float scale = haltedTimeScale.value_or(0);
  haltedTimeScale = isHalted ? std::optional(Engine::Clock::Scale()) : std::nullopt;
  Engine::Clock::SetScale(scale);
}

// --- The first ---

void PlayOpeningAScreenPresenter::SetupScreen(bool isBack, const ScreenArgument& argument) {
  OpeningScreenPresenter::SetupScreen(isBack, argument);
  AllowSkipping(false);
  FetchQuest();
  Media::CueSheetManager::AddCueSheet(acbFile->Name(), acbFile->Bytes());
  Postman::SceneBroker()
      .Receive<Events::Media::PlaySound>()
      .Subscribe([this](const Events::Media::PlaySound& sound) { Media::Play(acbFile->Name(), sound.CueName()); })
      .AddTo(Disposable());
}

Routine PlayOpeningAScreenPresenter::OnMovieRequested() {
  co_await SceneRootManager::Instance().LoadAdditiveScene(realtimeMovieSceneName);
  SceneRootManager::Instance().ChangeActiveScene(realtimeMovieSceneName);  // for its light
  introduction->Tween().Restart();
}

void PlayOpeningAScreenPresenter::OnStartScreen() { Networking::Trackings::LogTutorialEvent("tutorial_op1"); }

// There is no way on without the quest, so it is asked for until it comes.
Routine PlayOpeningAScreenPresenter::FetchQuest() {
  while (!quest) {
    if (auto answer = co_await Networking::Ask(Protocol::QuestsTutorialRequest{}, {.IsBackgroundConnection = true}))
      quest = std::make_shared<const Models::Battle::Quest>(Protocol::TakeSealed<Models::Battle::Quest>(*answer));
    else
      co_await ApiPopupUtility::OpenRetryPopup("", Engine::Localize("Messages/NetworkError_Message"));
  }
  if (!isMoviePlaybackFinished) {
    auto& bundles = AssetManagements::AssetBundleManager::Instance();
    co_await Engine::Ended(bundles.DownloadAssetBundles(GetAssetBundleDescriptors(*quest), {.IsIgnoreError = true}));
    AllowSkipping(true);
  }
  isPreloadingFinished = true;
}

void PlayOpeningAScreenPresenter::AllowSkipping(bool isAllowed) const {
  showOnPreloadingFinished->SetAlpha(isAllowed ? 1 : 0);
  showOnPreloadingFinished->SetInteractable(isAllowed);
  showOnPreloadingFinished->SetBlocksTouches(isAllowed);
}

void PlayOpeningAScreenPresenter::OnClickedBackButton() {
  if (showOnPreloadingFinished->Interactable()) OpenSkipPopup(false);
}

// Who comes back finds the question, and the opening where he left it.
void PlayOpeningAScreenPresenter::OnAppPaused(bool isPaused) {
  if (isPaused) OnClickedBackButton();
}

Routine PlayOpeningAScreenPresenter::GoToNextScene() {
  if (!isPreloadingFinished) {
    WaitingUI::Enable(WaitingUI::Category::Every, false);
    SceneRootManager::ReceiveCleanupEvent().First().Subscribe([] { WaitingUI::Disable(); });
    co_await Engine::Until{[this] { return isPreloadingFinished; }};
  }
  SceneRootManager::Instance().LoadNextScene(SceneNames::Battle, std::make_shared<Battle::BattleSetupControllerOnTutorial>(quest));
}

// --- The second ---

Routine PlayOpeningBScreenPresenter::OnStartMoveIn(bool /*isBack*/) {
  moviePlayer->Start();
  co_return;
}

// A movie that cannot be played has ended too.
void PlayOpeningBScreenPresenter::OnStartScreen() {
  using enum Engine::MovieStatus;
  Engine::EveryFrame()
      .First([this] { return moviePlayer->Status() != Playing && moviePlayer->Status() != Preparing; })
      .Subscribe([] { Events::Media::MoviePlaybackFinished::Get().PublishScene(); })
      .AddTo(Disposable());
  Networking::Trackings::LogTutorialEvent("tutorial_op2");
}

void PlayOpeningBScreenPresenter::OnAppPaused(bool isPaused) {
  if (!isPaused) OpenSkipPopup(false);
}

void PlayOpeningBScreenPresenter::OnMoviePlaybackFinished() {
  Tutorial::TutorialManager::Instance().ChangeProgress(Tutorial::TutorialManager::ProgressType::Title);
  SceneRootManager::Instance().LoadNextScene(SceneNames::Title);
}

}  // namespace Radez::QV::UI
