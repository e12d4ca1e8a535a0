/*
 * Leads the player from the start of the home scene to its top screen, by way of the login bonus
 * when there is one. Prepare asks the server for the town and, on a new day, for the bonus sheets,
 * which it sorts and hands on in a LoginBonusScreenArgument. The second presenter copies them into
 * a queue and opens one popup at a time; the event of a closed popup calls for the next, and an
 * empty queue changes to the next screen.
 */
#include "game/town/HomeEntryScreens.h"

#include "game/app/scenes/SceneRootManager.h"
#include "game/data/account/Users.h"
#include "game/foundation/events/App.h"
#include "game/net/ApiRequest.h"
#include "game/net/WebAsset.h"
#include "game/town/TownController.h"
#include "game/ui/icons/Pictures.h"
#include "game/ui/menu/GlobalMenuUI.h"
#include "game/ui/popup/PopupManager.h"
#include "protocol/api/Town.h"

namespace Radez::QV::UI {

REGISTER(HomePrepareScreenPresenter)
REGISTER(LoginBonusScreenPresenter)

using Networking::Ask;
using Popup::LoginBonusPopupInitializeData;

namespace {

constexpr std::string_view homeTop = "HomeTopScreen";

Observable<Unit> LoadSheetPictures(const std::vector<LoginBonusPopupInitializeData>& sheets) {
  std::vector<Observable<Unit>> loads;
  for (const LoginBonusPopupInitializeData& sheet : sheets) {
    loads.push_back(Networking::WebAsset::LoadTextureFromCacheOrDownload(sheet.BannerPath).AsUnit());
    loads.push_back(LoadPictures(sheet.Icons()));
  }
  // One limit for all pictures together, so a slow download holds the player up for three seconds
  // at most.
  return Engine::WhenAll(loads).AsUnit().Timeout(3s);  // the sheets can do without
}

// The player has been told why there is no home. An error that leads elsewhere goes first.
void LeaveForTitle() {
  Engine::EveryFrames(2).First().Subscribe(
      [] { SceneManagements::SceneRootManager::Instance().LoadNextScene(SceneManagements::SceneNames::Title); });
}

}  // namespace

Routine HomePrepareScreenPresenter::Prepare() {
  if (!Models::Users::IsLogin()) {
    ChangeScreen(homeTop, false);  // the scene was opened by itself
    co_return;
  }
  const auto town = co_await Ask(Protocol::TownInitRequest{});
  // A request without an answer ends the preparation here, and no further screen is opened.
  if (!town) co_return LeaveForTitle();
  Home::TownController::Instance().MiniBanners = town->Payload.MiniBanners;
  if (!town->Payload.NewDay) {
    ChangeScreen(homeTop, false);
    co_return;
  }
  const auto dawn = co_await Ask(Protocol::UsersDawnRequest{});
  if (!dawn) co_return LeaveForTitle();
  auto sheets = dawn->Payload.LoginBonusSheets;
  // Those of a campaign come first, and of these the one that ends first.
  std::ranges::stable_sort(sheets, {}, [](const auto& sheet) { return std::tuple(-sheet.LoginBonusType, sheet.EndedOn); });
  const auto argument = std::make_shared<Screens::LoginBonusScreenArgument>();
  argument->NextScreenName = homeTop;
  for (const auto& sheet : sheets) argument->LoginBonusPopups.emplace_back(sheet);
  co_await Engine::Ended(LoadSheetPictures(argument->LoginBonusPopups));
  // A new day may bring no sheets, and then the bonus screen is passed over.
  ChangeScreen(argument->LoginBonusPopups.empty() ? homeTop : "LoginBonusScreen", false, argument);
}

void LoginBonusScreenPresenter::SetupScreen(bool /*isBack*/, const ScreenArgument& argument) {
  // The cast gives null when the argument is missing or of another kind; the queue then stays
  // empty, and OnStartScreen goes straight on to the home top.
  const auto own = std::dynamic_pointer_cast<Screens::LoginBonusScreenArgument>(argument);
  nextScreenName = own ? own->NextScreenName : std::string(homeTop);
  loginBonusPopups.clear();
  if (!own) return;
  // Taken by value, so that the change below does not touch the sheets in the shared argument.
  for (LoginBonusPopupInitializeData sheet : own->LoginBonusPopups) {
    sheet.IgnoreOpenSE();
    loginBonusPopups.push_back(std::move(sheet));
  }
}

Routine LoginBonusScreenPresenter::OnStartMoveIn(bool /*isBack*/) {
  if (const auto& menu = GlobalMenuUI::Instance()) co_await Engine::Ended(menu->CloseAll(GlobalMenuUIFadeType::Tween));
}

void LoginBonusScreenPresenter::OnStartScreen() {
  // Subscribed before the first popup opens, so that its closing cannot be missed.
  Postman::SceneBroker().Receive<Events::ClosedLoginBonusPopup>().Subscribe([this] { OpenLoginBonusPopup(); }).AddTo(Disposable());
  OpenLoginBonusPopup();
}

// Runs once more than there are sheets: with two, the first two calls open a popup and the third
// changes the screen.
void LoginBonusScreenPresenter::OpenLoginBonusPopup() {
  if (loginBonusPopups.empty()) return ChangeScreen(nextScreenName, false);
  // Moved out before pop_front destroys the element in the queue.
  const LoginBonusPopupInitializeData sheet = std::move(loginBonusPopups.front());
  loginBonusPopups.pop_front();
  Popup::PopupManager::Instance().OpenPopup<Popup::LoginBonusPopup>(sheet).Subscribe();
}

}  // namespace Radez::QV::UI
