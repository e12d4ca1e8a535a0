#include "game/menus/title/TitleScreenPresenter.h"

#include "engine/core/RaisedFlag.h"
#include "engine/data/Localization.h"
#include "engine/data/content/BuiltIn.h"
#include "engine/device/App.h"
#include "engine/input/Input.h"
#include "game/app/boot/AppInfo.h"
#include "game/app/bundles/AssetBundleManager.h"
#include "game/app/scenes/SceneArguments.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/data/account/Currencies.h"
#include "game/data/account/Users.h"
#include "game/foundation/events/App.h"
#include "game/menus/TutorialManager.h"
#include "game/menus/inbox/ReapingRewardsPopup.h"
#include "game/net/ApiRequest.h"
#include "game/net/QVResponseException.h"
#include "game/net/Trackings.h"
#include "game/net/WebAsset.h"
#include "game/screens/worldmap/QuestSceneArguments.h"
#include "game/ui/media/UiSounds.h"
#include "game/ui/popup/CommonPopupUtility.h"
#include "game/ui/popup/PopupManager.h"
#include "protocol/api/Account.h"
#include "protocol/api/Syncs.h"

namespace Radez::QV::UI {

REGISTER(TitleScreenPresenter)

using Engine::Localize;
using Models::Users;
using SceneManagements::SceneRootManager;
using Tutorial::TutorialManager;
namespace SceneNames = SceneManagements::SceneNames;

namespace {

// What to ask a player whose account the server no longer knows, or only on another device. Empty for every other error.
std::string QuestionAboutAccount(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (const Exceptions::QVResponseException& refusal) {
    if (refusal.Error.Code == Protocol::UnknownAccount) return Localize("Messages/UnknownAccount");
    if (refusal.Error.Code == Protocol::MovedAccount) return Localize("Messages/MovedAccount");
  } catch (...) {}
  return "";
}

// Just enough for the first draw.
Routine GiveNewbiePresent() {
  using Popup::ReapingRewardsPopup;
  Popup::PopupManager::Instance().CloseAll(true);
  const auto jewels = Present::PresentInfoGenerator::Generate(static_cast<std::uint8_t>(Protocol::PresentType::Jewel), 0,
                                                              Models::UserJewels::TutorialPresentJewel);
  co_await AssetManagements::AssetBundleManager::Instance().LoadAll({jewels->IconInfo.AssetBundleName});
  Popup::ReapingRewardsPopupInitializeData present(ReapingRewardsPopup::RewardType::NewbiePresent, {*jewels});
  present.IgnoreOpenSE();
  if (co_await Popup::Show<ReapingRewardsPopup>(present)) SceneRootManager::Instance().LoadNextScene(SceneNames::Gacha);
}

}  // namespace

// --- Coming and going ---

Routine TitleScreenPresenter::OnStartMoveIn(bool /*isBack*/) {
  if (!SceneRootManager::Instance().PreviousSceneName().empty()) Networking::WebAsset::DeleteCache(false);
  co_await ShowWorld();
  SetAccountId();
  SetClientVersion();
  WhenClicked(startButton, [this] { OnClickedScreen(); });
  WhenClicked(titleMenuButton, [this] { OnClickedTitleMenu(); });
  Media::PlayBuiltin("BGM_009");
  isFinishedEffectInwardTween = effectTweenGroup->IsEmptyInwardTween();
  if (!isFinishedEffectInwardTween)
    effectTweenGroup->PlayInwardTweens().Subscribe([this] { isFinishedEffectInwardTween = true; }).AddTo(this);
  EndEntranceByTap();
}

// Who cannot wait taps: the entrance is over, and the next tap starts the game.
Routine TitleScreenPresenter::EndEntranceByTap() {
  co_await Engine::Until{[this] { return isFinishedEffectInwardTween || Engine::Input::Primary().WentDown; }};
  effectTweenGroup->ForceCompleteInwardTweens();
  UITweenGroup()->ForceCompleteInwardTweens();
}

Routine TitleScreenPresenter::OnEndMoveIn(bool /*isBack*/) {
  co_await Engine::Until{[this] { return isFinishedEffectInwardTween; }};
}

void TitleScreenPresenter::OnStartScreen() { Networking::Trackings::LogTutorialEvent("tutorial_title"); }

Routine TitleScreenPresenter::OnStartMoveOut(bool /*isBack*/) {
  isFinishedEffectOutwardTween = effectTweenGroup->IsEmptyOutwardTween();
  if (!isFinishedEffectOutwardTween)
    effectTweenGroup->PlayOutwardTweens().Subscribe([this] { isFinishedEffectOutwardTween = true; }).AddTo(this);
  co_return;
}

Routine TitleScreenPresenter::OnEndMoveOut(bool /*isBack*/) {
  co_await Engine::Until{[this] { return isFinishedEffectOutwardTween; }};
}

// The island of the first opening, in a scene of its own: who has not seen the opening does not wait for it.
Routine TitleScreenPresenter::ShowWorld() {
  logo->SetTexture(Engine::BuiltIn::Load<Engine::Texture>("Textures/Title/" + Engine::Localization::Language()));
  co_await SceneRootManager::Instance().LoadAdditiveScene(worldSceneName);
  SceneRootManager::Instance().ChangeActiveScene(worldSceneName);  // for its light
  background->Host()->SetActive(false);
}

void TitleScreenPresenter::SetAccountId() {
  if (Users::IsLogin()) accountId->SetText(std::to_string(Users::My()->AccountId));
}

void TitleScreenPresenter::SetClientVersion() { clientVersion->SetText(AppInfo::Version()); }

void TitleScreenPresenter::OnClickedBackButton() {
  using namespace Popup;
  CommonPopupUtility::OpenDoubleButtonPopup("", Localize("Messages/ApplicationQuit"), Localize("Words/No"), Localize("Words/Yes"))
      .Where([](CommonPopupButtonPosition pressed) { return pressed == CommonPopupButtonPosition::Right; })
      .Subscribe([] { Engine::App::Quit(); });
}

void TitleScreenPresenter::OnClickedTitleMenu() {
  Popup::PopupManager::Instance()
      .OpenPopup<TitleMenuPopup>(Popup::PopupInitializeBaseData(Ref<Popup::PopupBase>(titleMenuPopup)))
      .Subscribe();
}

// --- Into the game ---

Routine TitleScreenPresenter::OnClickedScreen() {
  if (isStarting) co_return;
  bool isLoggedIn = true;
  if (Users::HasAccount()) {
    const Engine::RaisedFlag starting(isStarting);
    const auto login = co_await Engine::Outcome(Networking::Send(Protocol::UsersLoginRequest{}));
    isLoggedIn = static_cast<bool>(login);
    if (isLoggedIn) Networking::Trackings::LogLogin();
    if (login.Error) co_await OnStartFailed(login.Error);
  }
  if (isLoggedIn) OnLoginSuccess();
}

// Afterwards the player may tap again.
Routine TitleScreenPresenter::OnStartFailed(std::exception_ptr error) {
  co_await Networking::TellUnexpected(error);
  const std::string question = QuestionAboutAccount(error);
  if (question.empty()) co_return;
  const auto answer = co_await Popup::CommonPopupUtility::OpenDoubleButtonPopup("", question, Localize("Words/No"), Localize("Words/Yes"));
  if (answer != Popup::CommonPopupButtonPosition::Right) co_return;
  Users::Truncate();
  TutorialManager::Instance().Initialize();
  SceneRootManager::Instance().LoadNextScene(SceneNames::Title);
}

void TitleScreenPresenter::OnLoginSuccess() {
  const TutorialManager& tutorial = TutorialManager::Instance();
  if (Users::IsTutorialCompleted()) {
    Events::CompletedTutorialEvent::Get().PublishGlobal();
    SceneRootManager::Instance().LoadNextScene(SceneNames::Home);
  } else if (tutorial.IsFinishedGacha()) {
    if (Users::IsLogin())
      OpenFirstWorld();
    else
      CreateAccount();
  } else if (!tutorial.IsFinishedUserNameRegister()) {
    OpenTutorialTalk();
  } else {
    SceneRootManager::Instance().LoadNextScene(SceneNames::Gacha);
  }
}

Routine TitleScreenPresenter::CreateAccount() {
  if (isStarting) co_return;
  bool isCreated = false;
  {
    const Engine::RaisedFlag starting(isStarting);
    const auto created = co_await Engine::Outcome(TutorialManager::Instance().CreateUser());
    if (created.Error) co_await OnStartFailed(created.Error);
    isCreated = static_cast<bool>(created);
  }
  if (isCreated && Users::IsLogin()) OpenFirstWorld();
}

// A new player first sees the islands from afar.
void TitleScreenPresenter::OpenFirstWorld() {
  if (Users::IsTutorialCompleted()) Events::CompletedTutorialEvent::Get().PublishGlobal();
  using SceneManagements::QuestSceneArgument;
  SceneRootManager::Instance().LoadNextScene(SceneNames::Quest,
                                             std::make_shared<QuestSceneArgument>(nullptr, QuestSceneArgument::OpenType::Region));
}

Routine TitleScreenPresenter::OpenTutorialTalk() {
  if (!co_await Networking::Ask(Protocol::SyncsAssetBundleKeyRequest{})) co_return;
  SceneRootManager::Instance().LoadNextScene(SceneNames::Talk, std::make_shared<SceneManagements::PlayTalkArgument>(
                                                                   TutorialManager::TutorialStoryCode, [] { GiveNewbiePresent(); }));
}

}  // namespace Radez::QV::UI
