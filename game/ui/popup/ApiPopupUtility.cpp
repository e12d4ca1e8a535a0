/*
 * Turns a failed request into a box with one button, whose answer says whether to send the request
 * again. OpenErrorPopup chooses the box by the error's action; the boxes differ in their caption
 * and in what a press does. Only the retry box answers true, while the scene boxes start a load
 * and answer false. Each box raises a shared counter while its stream is subscribed, and OpenCount
 * lets others watch it.
 */
#include "game/ui/popup/ApiPopupUtility.h"

#include "engine/data/Localization.h"
#include "engine/device/PhoneServices.h"
#include "game/app/boot/AppInfo.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/ui/popup/CommonPopupUtility.h"

namespace Radez::QV::UI {

using Engine::Localize;
using Popup::CommonPopupUtility;
using SceneManagements::SceneRootManager;
namespace SceneNames = SceneManagements::SceneNames;

namespace {

struct OpenBoxes {
  ReactiveProperty<int> count{0};
};

Observable<bool> CountedAsOpen(const Observable<bool>& box) {
  // Defer puts the counting off until someone subscribes, so a box that is built but never shown
  // is not counted. Finally lowers the count on an end, an error or a disposal alike, so each rise
  // has its fall.
  return Engine::Defer([box] {
    // This relies on copies of a ReactiveProperty sharing one value: the lambda below keeps a
    // copy, while OpenCount reads the one in OpenBoxes.
    const ReactiveProperty<int> count = Engine::Single<OpenBoxes>().count;
    count.Set(count.Value() + 1);
    return box.Finally([count] { count.Set(count.Value() - 1); });
  });
}

Observable<bool> Open(const std::string& title, const std::string& message, const std::string& button, std::function<bool()> onPressed) {
  // onPressed runs inside Select, when the box gives its value. A scene load in it therefore waits
  // for the press, and does not happen when the box goes without one.
  const Observable<bool> answer = CommonPopupUtility::OpenSingleButtonPopup(title, message, button).Select(std::move(onPressed));
  // One that was swept away with its scene is no reason to try again.
  return CountedAsOpen(answer.Then(Engine::Return(false)).First());
}

}  // namespace

ReadOnlyProperty<int> ApiPopupUtility::OpenCount() { return Engine::Single<OpenBoxes>().count; }

Observable<bool> ApiPopupUtility::OpenErrorPopup(Text title, const Protocol::ErrorData& error) {
  using Action = Protocol::ErrorAction;
  // Code E12 with the message Failed reads as E12, an empty line and Failed. Without a code the
  // message stands alone, with no blank lines above it.
  const std::string message = error.Code.empty() ? error.Message : Engine::Format("{0}\n\n{1}", error.Code, error.Message);
  switch (error.Action) {
    case Action::Busy: return OpenRetryPopup(title, message);
    case Action::Popup: return OpenStopPopup(title, message);
    case Action::Title: return OpenBackToTitlePopup(title, message);
    case Action::Home: return OpenBackToHomePopup(title, message);
    case Action::Quest: return OpenReloadQuestPopup(title, message);
    case Action::Arena: return OpenReloadArenaPopup(title, message);
    case Action::Chara: return OpenReloadHeroPopup(title, message);
    case Action::Gacha: return OpenReloadGachaPopup(title, message);
  }
  // Reached by an action that has no case above: no box opens, and the answer is not to try again.
  return Engine::Return(false);
}

Observable<bool> ApiPopupUtility::OpenRetryPopup(Text title, Text message) {
  return Open(title, message, Localize("Words/Retry"), [] { return true; });
}
Observable<bool> ApiPopupUtility::OpenStopPopup(Text title, Text message) {
  return Open(title, message, Localize("Words/Stop"), [] { return false; });
}

Observable<bool> ApiPopupUtility::OpenBackToTitlePopup(Text title, Text message) {
  return OpenBackToScenePopup(title, message, Localize("Messages/BackToTitle"), SceneNames::Title);
}
Observable<bool> ApiPopupUtility::OpenBackToHomePopup(Text title, Text message) {
  return OpenBackToScenePopup(title, message, Localize("Messages/BackToHome"), SceneNames::Home);
}
Observable<bool> ApiPopupUtility::OpenReloadQuestPopup(Text title, Text message) {
  return OpenBackToScenePopup(title, message, Localize("Words/Back"), SceneNames::Quest);
}
Observable<bool> ApiPopupUtility::OpenReloadArenaPopup(Text title, Text message) {
  return OpenBackToScenePopup(title, message, Localize("Words/Back"), SceneNames::Arena);
}
Observable<bool> ApiPopupUtility::OpenReloadHeroPopup(Text title, Text message) {
  return OpenBackToScenePopup(title, message, Localize("Words/Back"), SceneNames::Hero);
}
Observable<bool> ApiPopupUtility::OpenReloadGachaPopup(Text title, Text message) {
  return OpenBackToScenePopup(title, message, Localize("Words/Back"), SceneNames::Gacha);
}

Observable<bool> ApiPopupUtility::OpenBackToScenePopup(Text title, Text message, Text buttonText, std::string_view targetSceneName) {
  // The name is copied into the lambda, since the text behind the view may be gone by the time the
  // button is pressed.
  return Open(title, message, buttonText, [scene = std::string(targetSceneName)] {
    SceneRootManager::Instance().LoadNextSceneAndWaitOtherLoading(scene, {}, true);
    return false;
  });
}

Observable<Unit> ApiPopupUtility::OpenForceUpdatePopup(Text message) {
  const auto toStore = [](Popup::CommonPopupButtonPosition) {
    Engine::OpenUrl(AppInfo::StoreURL());
    return Engine::Empty<Unit>();  // the box stays, for when the player comes back
  };
  const auto box =
      CommonPopupUtility::OpenSingleButtonPopup(Localize("Words/VersionUp"), message, Localize("Messages/GoToStore"), {}, true, toStore);
  // Subscribed here and not through the returned stream, so the box opens with the call and stays
  // counted even when the caller drops that stream. The Select only fits the box to the type that
  // CountedAsOpen takes.
  CountedAsOpen(box.Select([] { return false; })).Subscribe();
  return Engine::Never<Unit>();
}

}  // namespace Radez::QV::UI
