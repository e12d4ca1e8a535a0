/*
 * Takes the player from the opened home scene to its top screen. The first screen fetches bundles
 * and news, builds the town and hands the login bonus sheets on; the second flies the camera in
 * and picks the next screen; the third shows the sheets one after another. Each passes on through
 * its screen argument what the next one needs. Where Prepare cannot go on, it leads back to the
 * title, and what it throws ends in a popup that does the same.
 */
#include "game/town/home/HomeEntryScreens.h"

#include "engine/data/Log.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/battle/effects/EffectSpawner.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/data/account/Users.h"
#include "game/foundation/events/App.h"
#include "game/menus/notices/Announces.h"
#include "game/menus/notices/ForceShowAnnounceScreenPresenter.h"
#include "game/net/ApiRequest.h"
#include "game/net/WebAsset.h"
#include "game/town/TownController.h"
#include "game/town/home/TownCamera.h"
#include "game/ui/WaitingUI.h"
#include "game/ui/icons/Pictures.h"
#include "game/ui/menu/GlobalMenuUI.h"
#include "game/ui/popup/ApiPopupUtility.h"
#include "game/ui/popup/PopupManager.h"
#include "game/world/pickups/ItemSpawner.h"
#include "protocol/api/Town.h"

namespace Radez::QV::UI {

REGISTER(HomePrepareScreenPresenter)
REGISTER(HomeIntroductionScreenPresenter)
REGISTER(LoginBonusScreenPresenter)

using AssetManagements::AssetBundleManager;
using Networking::Ask;
using Popup::LoginBonusPopupInitializeData;

namespace {

Observable<Unit> LoadSheetPictures(const std::vector<LoginBonusPopupInitializeData>& sheets) {
  std::vector<Observable<Unit>> loads;
  for (const LoginBonusPopupInitializeData& sheet : sheets) {
    // A sheet can do without its banner, which is fetched for ever. Blank stamps would say nothing.
    loads.push_back(Networking::WebAsset::LoadTextureFromCacheOrDownload(sheet.BannerPath).AsUnit().Timeout(3s).Catch([] {
      return Engine::ReturnUnit();
    }));
    // Nothing is caught here, so an error in loading the stamps goes on to the caller, unlike one
    // of the banner.
    loads.push_back(LoadPictures(sheet.Icons()));
  }
  return Engine::WhenAll(loads).AsUnit();
}

// Those of a campaign come first, and of these the one that ends first.
std::vector<LoginBonusPopupInitializeData> InOrder(std::vector<Protocol::LoginBonusSheetViewModelData> sheets) {
  // The type is negated to sort it downwards: types 0 and 1 give the keys 0 and -1, so 1 comes
  // first. Sheets equal in type and end keep the server's order.
  std::ranges::stable_sort(sheets, {}, [](const auto& sheet) { return std::tuple(-sheet.LoginBonusType, sheet.EndedOn); });
  return {sheets.begin(), sheets.end()};
}

// The player has been told why there is no home. An error that leads elsewhere goes first.
void LeaveForTitle() {
  // The scene is looked at after the two frames and not before, so that a change made in between
  // is respected.
  Engine::EveryFrames(2).First().Subscribe([] {
    auto& scenes = SceneManagements::SceneRootManager::Instance();
    if (scenes.NowSceneName().Value() == SceneManagements::SceneNames::Home) scenes.LoadNextScene(SceneManagements::SceneNames::Title);
  });
}

// The rules of the game never lie on the device, where they could be changed.
AssetManagements::AssetBundleList TownAndItsRules() {
  using Names = AssetManagements::AssetNamingConventions;
  AssetManagements::AssetBundleList bundles{Home::TownController::AssetBundleName, std::string(Names::ItemSpawnerAdjuster),
                                            std::string(Names::EffectSpawner)};
  bundles.push_back(std::make_shared<AssetManagements::AssetBundleDescriptor>(Battle::BattleAdjusters::AssetBundleName(), true));
  return bundles;
}

// The list is taken by value, so the routine has its own copy for as long as it runs.
Routine Load(AssetManagements::AssetBundleList bundles) { co_await AssetBundleManager::Instance().LoadAll(bundles); }

// Since the game was started.
struct Flight {
  // Fly sets this at the first flight and cuts every later one short.
  bool wasSeen = false;
};

Routine CloseMenu() {
  if (const auto& menu = GlobalMenuUI::Instance()) co_await Engine::Ended(menu->CloseAll(GlobalMenuUIFadeType::Tween));
}

}  // namespace

// --- Building the town ---

Routine HomePrepareScreenPresenter::OnStartMoveIn(bool /*isBack*/) {
  // Stays up during the whole of Prepare and goes only when this screen has moved out.
  WaitingUI::Enable(Models::Tips::Category::Home, true);
  SceneManagements::SceneRootManager::Instance().TransitionAllow();
  co_await CloseMenu();
  // Or the way back to the title would be refused.
  co_await Engine::Until{[] { return !SceneManagements::SceneRootManager::Instance().IsLoading().Value(); }};
}

Routine HomePrepareScreenPresenter::OnEndMoveOut(bool /*isBack*/) {
  WaitingUI::Disable();
  co_return;
}

Routine HomePrepareScreenPresenter::Start() {
  // Only what Prepare throws comes out as an error. Where it calls LeaveForTitle it ends normally,
  // and no second message is opened.
  const auto outcome = co_await Engine::Outcome(Engine::FromRoutine([this] { return Prepare(); }));
  if (outcome) co_return;
  Engine::Log::Exception(outcome.Error, "the town");
  co_await Engine::Ended(ApiPopupUtility::OpenBackToTitlePopup("", Engine::Localize("Messages/UnexpectedError_Message")));
}

Routine HomePrepareScreenPresenter::Prepare() {
  if (!Models::Users::IsLogin()) co_return LeaveForTitle();  // the scene was opened by itself
  AssetBundleManager& bundles = AssetBundleManager::Instance();
  const AssetManagements::AssetBundleList needed = TownAndItsRules();
  // Kept here and awaited only after the requests, so that these are not held up by the bundles.
  const Routine loading = Load(needed);
  const auto news = co_await Ask(Protocol::TownInitRequest{});
  if (!news) co_return LeaveForTitle();
  const auto argument = std::make_shared<Screens::HomeIntroductionScreenArgument>();
  // On any other day the list stays empty, and the flight then leads past the bonus screen.
  if (news->Payload.NewDay) {
    const auto dawn = co_await Ask(Protocol::UsersDawnRequest{});
    if (!dawn) co_return LeaveForTitle();
    argument->LoginBonusPopups = InOrder(dawn->Payload.LoginBonusSheets);
  }

  co_await loading;
  // Each bundle is looked up after the load, since the town is instantiated right below and the
  // setups follow. A single missing one leads back to the title.
  if (std::ranges::any_of(needed, [&](const auto& each) { return !bundles.Loaded<Engine::Object>(each->Path()); }))
    co_return LeaveForTitle();
  // The order matters: there is no Instance before the prefab is in the scene, and Initialize has
  // to lay out the town before its bundles can be named.
  Engine::Instantiate(bundles.Loaded<SceneObject>(Home::TownController::AssetBundleName));
  const Ref<Home::TownController> town = Home::TownController::Instance();
  town->Initialize(news->Payload.MiniBanners);
  co_await bundles.LoadAll(town->AssetBundleNames());
  co_await Engine::Ended(LoadSheetPictures(argument->LoginBonusPopups));

  co_await Maps::ItemSpawner::Instance()->Setup();
  co_await Battle::BattleAdjusters::Setup();
  co_await Battle::EffectSpawner::Setup();
  town->PrepareTown();
  ChangeScreen("HomeIntroductionScreen", false, argument);
}

// --- Flying in ---

void HomeIntroductionScreenPresenter::SetupScreen(bool /*isBack*/, const ScreenArgument& argument) {
  // Without an argument, or with one of another kind, there are simply no sheets to show.
  if (const auto own = std::dynamic_pointer_cast<Screens::HomeIntroductionScreenArgument>(argument))
    loginBonusPopups = own->LoginBonusPopups;
}

Routine HomeIntroductionScreenPresenter::Fly() {
  const Ref<Home::TownCamera> camera = Home::TownController::Instance()->TownCamera();
  // Wired before the flight starts, so that a tap counts from its first moment. A skip only
  // shortens the flight: the wait below still decides when to go on.
  WhenClicked(skipButton, [camera] { camera->SkipIntroduction(); });
  const Routine flight = camera->StartIntroduction();
  // Who comes back has seen it: the camera is there.
  if (std::exchange(Engine::Single<Flight>().wasSeen, true)) camera->SkipIntroduction();
  co_await flight;

  const auto way = std::make_shared<Screens::LoginBonusScreenArgument>();
  way->NextScreenName = "HomeTopScreen";
  // With announcements still to be shown, the exchange puts their screen next and hands them the
  // old name. The way is then bonus, announcements, top; otherwise bonus, top.
  if (!AnnounceViewStatus::IsFinished())
    way->NextScreenArgument =
        std::make_shared<ForceShowAnnounceScreenArgument>(std::exchange(way->NextScreenName, "RecommendAnnounceScreen"));
  way->LoginBonusPopups = std::exchange(loginBonusPopups, {});
  // Without sheets the bonus screen is left out, and its next screen and argument are used
  // directly.
  if (way->LoginBonusPopups.empty())
    ChangeScreen(way->NextScreenName, false, way->NextScreenArgument);
  else
    ChangeScreen("LoginBonusScreen", false, way);
}

// --- The login bonus ---

Observable<std::shared_ptr<Screens::LoginBonusScreenArgument>> WayPastNewSheets() {
  // Asks for sheets while the player is already at home. Without new ones it yields no value, so a
  // subscriber hears of a way only when there is something to show, and then with the pictures
  // loaded. The announcements have no part in this way.
  return Ask(Protocol::UsersDawnRequest{})
      .Where([](const Protocol::UsersDawnResponse& dawn) { return !dawn.Payload.LoginBonusSheets.empty(); })
      .SelectMany([](const Protocol::UsersDawnResponse& dawn) {
        const auto way = std::make_shared<Screens::LoginBonusScreenArgument>();
        way->LoginBonusPopups = InOrder(dawn.Payload.LoginBonusSheets);
        way->NextScreenName = "HomeTopScreen";
        return LoadSheetPictures(way->LoginBonusPopups).Select([way](Unit) { return way; });
      });
}

Routine LoginBonusScreenPresenter::OnStartMoveIn(bool /*isBack*/) { return CloseMenu(); }

void LoginBonusScreenPresenter::SetupScreen(bool /*isBack*/, const ScreenArgument& argument) {
  // Here the argument is required: one of another kind throws.
  const auto& own = dynamic_cast<const Screens::LoginBonusScreenArgument&>(*argument);
  nextScreenName = own.NextScreenName;
  nextScreenArgument = own.NextScreenArgument;
  // Each sheet is copied, since the argument is const and the call below changes the sheet.
  for (LoginBonusPopupInitializeData sheet : own.LoginBonusPopups) {
    sheet.IgnoreOpenSE();
    loginBonusPopups.push_back(std::move(sheet));
  }
}

void LoginBonusScreenPresenter::OnStartScreen() {
  // Subscribed before the first sheet opens. Each closing opens the next one, and this is what
  // drives the whole row.
  Postman::SceneBroker().Receive<Events::ClosedLoginBonusPopup>().Subscribe([this] { OpenLoginBonusPopup(); }).AddTo(Disposable());
  OpenLoginBonusPopup();
}

void LoginBonusScreenPresenter::OpenLoginBonusPopup() {
  // The end of the row, and also the way on if it was empty from the start.
  if (loginBonusPopups.empty()) return ChangeScreen(nextScreenName, false, nextScreenArgument);
  // Taken off the row before it opens, so that a sheet that fails is not tried again.
  const LoginBonusPopupInitializeData sheet = std::move(loginBonusPopups.front());
  loginBonusPopups.pop_front();
  // Defer turns an exception thrown while opening into an error of the stream. A sheet that failed
  // may never report its closing, so the handler itself goes on to the next. The subscription is
  // not tied to the screen, hence the check that the screen still exists.
  Engine::Defer([sheet] { return Popup::PopupManager::Instance().OpenPopup<Popup::LoginBonusPopup>(sheet); })
      .Subscribe([] {},
                 [self = Ref<LoginBonusScreenPresenter>(this)](const std::exception_ptr& error) {
                   Engine::Log::Exception(error, "a sheet of the login bonus");
                   if (self) self->OpenLoginBonusPopup();
                 });
}

}  // namespace Radez::QV::UI
