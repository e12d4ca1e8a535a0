/*
 * Leads the player from the title into the game by what is known of him. With an account on the
 * device Start logs in first; without one it goes straight to OnLoginSuccess, where the progress
 * of the tutorial picks the next scene. A refused login or account creation goes to OnStartFailed,
 * which may forget the account and load the title anew. Start and CreateAccount share isStarting,
 * which is up while either of them waits, so that further taps do nothing.
 */
#include "game/menus/title/TitleLogin.h"

#include "engine/core/RaisedFlag.h"
#include "engine/data/Localization.h"
#include "game/app/bundles/AssetBundleManager.h"
#include "game/app/scenes/SceneArguments.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/data/account/Currencies.h"
#include "game/data/account/UserDevice.h"
#include "game/data/account/Users.h"
#include "game/foundation/events/App.h"
#include "game/menus/TutorialManager.h"
#include "game/menus/inbox/ReapingRewardsPopup.h"
#include "game/net/ApiRequest.h"
#include "game/net/QVResponseException.h"
#include "game/net/Trackings.h"
#include "game/screens/worldmap/QuestSceneArguments.h"
#include "game/ui/popup/CommonPopupUtility.h"
#include "game/ui/popup/PopupManager.h"
#include "protocol/api/Account.h"
#include "protocol/api/Syncs.h"

namespace Radez::QV::UI {

using Engine::Localize;
using Models::Users;
using SceneManagements::SceneRootManager;
using Tutorial::TutorialManager;
namespace SceneNames = SceneManagements::SceneNames;

namespace {

// What to ask a player whose account the server no longer knows, or only on another device. Empty for every other error.
std::string QuestionAboutAccount(const std::exception_ptr& error) {
  // An exception_ptr can be looked into only by throwing it again. The last catch keeps unrelated
  // errors from escaping, and they end in the empty text just like a refusal with another code.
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
  // The icon has to be loaded before the popup that shows it opens.
  co_await AssetManagements::AssetBundleManager::Instance().LoadAll({jewels->IconInfo.AssetBundleName});
  Popup::ReapingRewardsPopupInitializeData present(ReapingRewardsPopup::RewardType::NewbiePresent, {*jewels});
  present.IgnoreOpenSE();
  if (co_await Popup::Show<ReapingRewardsPopup>(present)) SceneRootManager::Instance().LoadNextScene(SceneNames::Gacha);
}

}  // namespace

Routine TitleLogin::Start() {
  if (isStarting) co_return;
  // True from the start, so that a player without an account passes on to OnLoginSuccess.
  bool isLoggedIn = true;
  if (Users::HasAccount()) {
    // Lowered again at the end of this block, before OnLoginSuccess runs. CreateAccount, which may
    // be called from there, returns at once while the flag is up.
    const Engine::RaisedFlag starting(isStarting);
    // Outcome turns a thrown error into a value, so that a failed login can be dealt with below
    // instead of ending the routine.
    const auto login = co_await Engine::Outcome(Networking::Send(Protocol::UsersLoginRequest{}));
    isLoggedIn = static_cast<bool>(login);
    if (isLoggedIn) {
      Networking::Trackings::LogLogin();
      Models::UserDevice::Send();
    }
    // The flag is still up here: while the player reads the message or the question, another tap
    // starts nothing.
    if (login.Error) co_await OnStartFailed(login.Error);
  }
  if (isLoggedIn) co_await OnLoginSuccess();
}

// Afterwards the player may tap again.
Routine TitleLogin::OnStartFailed(std::exception_ptr error) {
  co_await Networking::TellUnexpected(error);
  const std::string question = QuestionAboutAccount(error);
  if (question.empty()) co_return;
  const auto answer = co_await Popup::CommonPopupUtility::OpenDoubleButtonPopup("", question, Localize("Words/No"), Localize("Words/Yes"));
  // Yes is the right button. Every other answer keeps the account.
  if (answer != Popup::CommonPopupButtonPosition::Right) co_return;
  // The local user data goes first and the tutorial is set back after it; the title is loaded
  // last, so that it starts from the cleared state.
  Users::Truncate();
  TutorialManager::Instance().Initialize();
  SceneRootManager::Instance().LoadNextScene(SceneNames::Title);
}

Routine TitleLogin::OnLoginSuccess() {
  const TutorialManager& tutorial = TutorialManager::Instance();
  // The order of the questions matters: a finished tutorial wins over everything, then a finished
  // gacha, and only then does the name count.
  if (Users::IsTutorialCompleted()) {
    Events::CompletedTutorialEvent::Get().PublishGlobal();
    SceneRootManager::Instance().LoadNextScene(SceneNames::Home);
  } else if (tutorial.IsFinishedGacha()) {
    // Someone can have drawn the gacha and still have no login, because the account is made only
    // after that draw.
    if (Users::IsLogin())
      OpenFirstWorld();
    else
      co_await CreateAccount();
  } else if (!tutorial.IsFinishedUserNameRegister()) {
    co_await OpenTutorialTalk();
  } else {
    // The name is registered but the gacha is not finished, so the player goes on there.
    SceneRootManager::Instance().LoadNextScene(SceneNames::Gacha);
  }
}

Routine TitleLogin::CreateAccount() {
  if (isStarting) co_return;
  bool isCreated = false;
  {
    // The inner block ends the flag's life before the next scene is asked for, whatever came of
    // the request.
    const Engine::RaisedFlag starting(isStarting);
    const auto created = co_await Engine::Outcome(TutorialManager::Instance().CreateUser());
    if (created.Error) co_await OnStartFailed(created.Error);
    isCreated = static_cast<bool>(created);
  }
  if (isCreated && Users::IsLogin()) OpenFirstWorld();
}

// A new player first sees the islands from afar.
void TitleLogin::OpenFirstWorld() {
  // Asked again because CreateAccount also leads here, and the answer may have changed since
  // OnLoginSuccess asked.
  if (Users::IsTutorialCompleted()) Events::CompletedTutorialEvent::Get().PublishGlobal();
  using SceneManagements::QuestSceneArgument;
  SceneRootManager::Instance().LoadNextScene(SceneNames::Quest,
                                             std::make_shared<QuestSceneArgument>(nullptr, QuestSceneArgument::OpenType::Region));
}

Routine TitleLogin::OpenTutorialTalk() {
  // Without an answer to this request the player stays on the title and may tap again.
  if (!co_await Networking::Ask(Protocol::SyncsAssetBundleKeyRequest{})) co_return;
  // The function passed along captures nothing, so it can still be called after the title and this
  // object are gone.
  SceneRootManager::Instance().LoadNextScene(SceneNames::Talk, std::make_shared<SceneManagements::PlayTalkArgument>(
                                                                   TutorialManager::TutorialStoryCode, [] { GiveNewbiePresent(); }));
}

}  // namespace Radez::QV::UI
