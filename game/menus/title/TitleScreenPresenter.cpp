/*
 * Runs the title screen from its entrance to its exit: loads the world behind the logo, fills in
 * the labels, plays the tweens and starts the login. Two flags tie the steps together: the start
 * of a move sets its tweens going, and the end of that move waits until the flag says they are
 * done. EndEntranceByTap runs beside the entrance and can cut it short. The start button and a
 * StartGameEvent both end in login.Start.
 */
#include "game/menus/title/TitleScreenPresenter.h"

#include "engine/data/Localization.h"
#include "engine/data/content/BuiltIn.h"
#include "engine/device/App.h"
#include "engine/input/Input.h"
#include "game/app/boot/AppInfo.h"
#include "game/app/links/SchemaController.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/data/account/Users.h"
#include "game/net/Trackings.h"
#include "game/net/WebAsset.h"
#include "game/ui/media/UiSounds.h"
#include "game/ui/popup/CommonPopupUtility.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI {

REGISTER(TitleScreenPresenter)

using Engine::Localize;
using Models::Users;
using SceneManagements::SceneRootManager;

Routine TitleScreenPresenter::OnStartMoveIn(bool /*isBack*/) {
  // No previous scene means that the game has just been started, and then the cache is kept.
  if (!SceneRootManager::Instance().PreviousSceneName().empty()) Networking::WebAsset::DeleteCache(false);
  // Must be lowered before EndEntranceByTap starts, which would take a flag left up by an earlier
  // visit for a finished entrance.
  isFinishedEffectInwardTween = false;
  // Not awaited, so that it notices a tap while ShowWorld is still loading.
  EndEntranceByTap();
  co_await ShowWorld();
  SetAccountId();
  SetClientVersion();
  WhenClicked(startButton, [this] { login.Start().AddTo(this); });
  Postman::GlobalBroker()
      .Receive<UriSchema::StartGameEvent>()
      .Subscribe([this] {
        // The event may come while a popup lies over the title.
        Popup::PopupManager::Instance().CloseAll(true);
        login.Start().AddTo(this);
      })
      .AddTo(Disposable());
  WhenClicked(titleMenuButton, [this] { OnClickedTitleMenu(); });
  Media::PlayBuiltin("BGM_009");
  // Without tweens nothing would ever raise the flag, and OnEndMoveIn would wait forever.
  isFinishedEffectInwardTween = effectTweenGroup->IsEmptyInwardTween();
  if (!isFinishedEffectInwardTween)
    effectTweenGroup->PlayInwardTweens().Subscribe([this] { isFinishedEffectInwardTween = true; }).AddTo(this);
}

// Who cannot wait taps: the entrance is over, and the next tap starts the game. The first may come while the world still loads.
Routine TitleScreenPresenter::EndEntranceByTap() {
  co_await Engine::Until{[this] { return isFinishedEffectInwardTween || Engine::Input::Primary().WentDown; }};
  // An early tap is kept until the screen's own tweens are playing, because before that there is
  // nothing to complete.
  co_await Engine::Until{[this] { return isFinishedEffectInwardTween || UITweenGroup()->IsPlayingInwardTweens(); }};
  effectTweenGroup->ForceCompleteInwardTweens();
  UITweenGroup()->ForceCompleteInwardTweens();
}

Routine TitleScreenPresenter::OnEndMoveIn(bool /*isBack*/) {
  co_await Engine::Until{[this] { return isFinishedEffectInwardTween; }};
}

void TitleScreenPresenter::OnStartScreen() { Networking::Trackings::LogTutorialEvent("tutorial_title"); }

Routine TitleScreenPresenter::OnStartMoveOut(bool /*isBack*/) {
  // As with the entrance: an empty group counts as finished, or OnEndMoveOut would never return.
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
  // Each language needs a picture under its own name in this folder.
  logo->SetTexture(Engine::BuiltIn::Load<Engine::Texture>("Textures/Title/" + Engine::Localization::Language()));
  co_await SceneRootManager::Instance().LoadAdditiveScene(worldSceneName);
  // Only a loaded scene can be made the active one, so this has to follow the wait.
  SceneRootManager::Instance().ChangeActiveScene(worldSceneName);  // for its light
  // Hidden last, so that the background covers the screen until the world is there.
  background->Host()->SetActive(false);
}

void TitleScreenPresenter::SetAccountId() {
  // Without a login there is no account to ask for its number, and the label stays as it is.
  if (Users::IsLogin()) accountId->SetText(std::to_string(Users::My()->AccountId));
}

void TitleScreenPresenter::SetClientVersion() { clientVersion->SetText(AppInfo::Version()); }

void TitleScreenPresenter::OnClickedBackButton() {
  using namespace Popup;
  // Only yes, on the right, quits; every other answer is filtered out and changes nothing.
  CommonPopupUtility::OpenDoubleButtonPopup("", Localize("Messages/ApplicationQuit"), Localize("Words/No"), Localize("Words/Yes"))
      .Where([](CommonPopupButtonPosition pressed) { return pressed == CommonPopupButtonPosition::Right; })
      .Subscribe([] { Engine::App::Quit(); });
}

void TitleScreenPresenter::OnClickedTitleMenu() {
  // The popup is given by reference from a field of this screen, not by category and label as the
  // option pages are.
  Popup::PopupManager::Instance()
      .OpenPopup<TitleMenuPopup>(Popup::PopupInitializeBaseData(Ref<Popup::PopupBase>(titleMenuPopup)))
      .Subscribe();
}

}  // namespace Radez::QV::UI
