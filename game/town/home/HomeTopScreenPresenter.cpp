#include "game/town/home/HomeTopScreenPresenter.h"

#include "engine/data/Localization.h"
#include "engine/data/Preferences.h"
#include "engine/ui/Screen.h"
#include "game/app/links/SchemaController.h"
#include "game/app/scenes/SceneRoot.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/coop/LateShare.h"
#include "game/data/account/UserParams.h"
#include "game/data/town/Town.h"
#include "game/foundation/events/App.h"
#include "game/foundation/events/Inbox.h"
#include "game/foundation/events/InputSystems.h"
#include "game/foundation/events/Popups.h"
#include "game/foundation/time/NewDay.h"
#include "game/menus/tutorial/MiniTutorial.h"
#include "game/town/TownController.h"
#include "game/town/buildings/TownPlacement.h"
#include "game/town/home/HomeEntryScreens.h"
#include "game/town/home/TownCamera.h"
#include "game/ui/menu/FooterUI.h"
#include "game/ui/menu/GlobalMenuUI.h"
#include "game/ui/popup/CommonPopupUtility.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI {

REGISTER(HomeTopScreenPresenter)

using Engine::Localize;
using Home::TownController;
using Models::UserParams;
using SceneManagements::SceneRootManager;

namespace {

using UriSchema::SceneLink;

// Goes on to the building sites.
struct TownEditSceneArgument : SceneManagements::SceneArgumentBase {};

// Whoever is at home already need not come in again.
const SceneLink home(SceneManagements::SceneNames::Home, [](const UriSchema::UriSchema& link) {
  if (link.Text("type") != "TownEdit") return Engine::Return(SceneLink::Argument());
  SceneManagements::ScreenChanger& screens = SceneRootManager::Instance().NowSceneRoot()->ScreenChanger();
  if (screens.NowScreen()->Name() != "HomeTopScreen") return Engine::Return<SceneLink::Argument>(std::make_shared<TownEditSceneArgument>());
  Events::Mission::CloseGeneralMissionPopup::Get().PublishGlobal();
  screens.ChangeScreen("TownEditScreen", true);
  return Engine::Empty<SceneLink::Argument>();
});

}  // namespace

constexpr Seconds hideStartTimeSpan = 1s;   // a finger that stays on the town hides the interface once
constexpr Seconds hideEndTimeSpan = 500ms;  // and it comes back when the town was left alone for so long

// --- Coming in ---

Routine HomeTopScreenPresenter::OnStartMoveIn(bool /*isBack*/) {
  isHiding.Set(false);
  nowInput = false;
  FollowTouches();
  Events::GlobalMenu::RefreshFooterArenaIconEvent::Get().PublishGlobal();
  if (const auto& menu = GlobalMenuUI::Instance(); menu && !isHiding.Value())
    co_await Engine::Ended(menu->OpenAll(GlobalMenuUIFadeType::Tween));

  DestroyConstructionStatus();
  for (const Placement& placement : TownController::Instance()->PlacementInfos()) {
    if (placement->IsConstruction()) GenerateConstructionStatus(placement);
    if (!placement->IsUnused() && !placement->IsMatchCategory(Protocol::PlacementType::Infra)) GeneratePlacementNameplates(placement);
  }
  UpdateScreen();
  TownController::EventBroker()
      .Receive<Home::StartConstructionEvent>()
      .Subscribe([this](const Home::StartConstructionEvent& started) { GenerateConstructionStatus(started.TargetTownPlacement()); })
      .AddTo(Disposable());
  RefreshTownUI();
  RefreshUserParamsUI();
  miniBannerController.Initialize(TownController::Instance()->MiniBanners());
}

// Not at the very first visit: there is enough to see then.
Routine HomeTopScreenPresenter::OnEndMoveIn(bool /*isBack*/) {
  if (!Engine::Preferences::GetString(TownController::FinishedTimeKey).empty())
    Tutorial::MiniTutorial::Instance().OpenIfNeeded(Tutorial::MiniTutorial::TutorialType::Town).AddTo(Disposable());
  co_return;
}

void HomeTopScreenPresenter::OnStartScreen() {
  const Ref<SceneManagements::SceneRoot>& scene = SceneRootManager::Instance().NowSceneRoot();
  if (!std::exchange(hasStarted, true)) {
    TimeManagements::NewDay().Subscribe([this] { hasNewDay = true; }).AddTo(this);  // also while he is at the building sites
    GreetNewDays().AddTo(this);
    if (scene->TransferredDataAs<TownEditSceneArgument>()) return ChangeScreen("TownEditScreen", true);
  }
  WhenClicked(townButton, [this] { ChangeScreen("TownEditScreen", true); });
  missionButton.Initialize();
  Coop::LateShare::Collect().AddTo(Disposable());
  WhenClicked(presentButton, [] { Popup::PopupManager::Instance().OpenPopup<Popup::PopupBase>({"Menu", "PresentBox"}).Subscribe(); });
  Engine::EveryLateFrame(Engine::LateOrder::Followers).Subscribe([this] { UpdateScreen(); }).AddTo(Disposable());
  Broker& broker = Postman::GlobalBroker();
  broker.Receive<Events::UserParamsReloaded>().Subscribe([this] { RefreshUserParamsUI(); }).AddTo(Disposable());
  broker.Receive<Events::RefreshHomeFooterBadgeEvent>().Subscribe([this] { RefreshTownUI(); }).AddTo(Disposable());
  // The box also opens from the menu and the missions.
  broker.Receive<Events::PopupClosedEvent>().Subscribe([this] { RefreshPresentArrow(); }).AddTo(Disposable());
}

void HomeTopScreenPresenter::OnClickedBackButton() {
  using namespace Popup;
  CommonPopupUtility::OpenDoubleButtonPopup("", Localize("Messages/ConfirmBackToTitle"), Localize("Words/No"), Localize("Words/Yes"))
      .Where([](CommonPopupButtonPosition pressed) { return pressed == CommonPopupButtonPosition::Right; })
      .Subscribe([] { SceneRootManager::Instance().LoadNextScene(SceneManagements::SceneNames::Title); });
}

// --- Making way for the town ---

void HomeTopScreenPresenter::FollowTouches() {
  using namespace Events::InputSystems;
  Broker& broker = Postman::GlobalBroker();
  broker.Receive<Input>()
      .Do([this](const auto&) { nowInput = true; })
      .AsUnit()
      .ThrottleFirst(hideStartTimeSpan)
      .Subscribe([this] { isHiding.Set(true); })
      .AddTo(Disposable());
  Engine::Merge(broker.Receive<EndInput>().AsUnit(), broker.Receive<Aborted>().AsUnit())
      .Do([this](Unit) { nowInput = false; })
      .Debounce(hideEndTimeSpan)
      .Where([this](Unit) { return !nowInput; })
      .Subscribe([this] { isHiding.Set(false); })
      .AddTo(Disposable());
  isHiding.Subscribe([this](bool isHidden) { ChangeHidden(isHidden); }).AddTo(Disposable());
}

void HomeTopScreenPresenter::ChangeHidden(bool isHidden) {
  interface->SetBlocksTouches(!isHidden);
  (isHidden ? hideFadeTweenGroup->PlayInwardTweens() : hideFadeTweenGroup->PlayWayOut()).Subscribe().AddTo(Disposable());
  if (const auto& menu = GlobalMenuUI::Instance())
    (isHidden ? menu->Footer()->Close(GlobalMenuUIFadeType::Tween) : menu->OpenAll(GlobalMenuUIFadeType::Tween)).Subscribe();
  for (const auto& plate : generatedPlacementNameplates)
    if (plate) plate->ChangeRaycastArea(!isHidden);
}

// --- Over the buildings ---

void HomeTopScreenPresenter::UpdateScreen() const {
  const Ref<Home::TownCamera> camera = TownController::Instance()->TownCamera();
  for (const auto& plate : generatedPlacementNameplates) {
    const vec2 onScreen = camera->WorldToScreenPoint(plate->TownPlacement()->Point().NameplatePosition());
    const auto place = Engine::Ui::ScreenPointToLocal(*canvasRect, onScreen);
    if (!place) continue;
    // The edge of the screen cuts none of them.
    const float half = Engine::RectTransform::Of(plate->Transform())->Size().x / 2;
    const Engine::Rect& canvas = canvasRect->Rect();
    plate->UpdatePosition({std::clamp(place->x, canvas.min.x + half, canvas.max.x - half), place->y});
  }
}

void HomeTopScreenPresenter::GenerateConstructionStatus(const Placement& placement) {
  const auto status = Engine::Instantiate(constructionStatusPrefab, constructionStatusRoot);
  status->Host()->SetActive(true);
  status->Initialize(placement);
  generatedConstructionStatuses.push_back(status);
}

void HomeTopScreenPresenter::DestroyConstructionStatus() {
  for (const auto& status : std::exchange(generatedConstructionStatuses, {}))
    if (status) Engine::Destroy(Ref<SceneObject>(status->Host()));
}

// One for each building, for as long as the scene is there.
void HomeTopScreenPresenter::GeneratePlacementNameplates(const Placement& placement) {
  const auto isSame = [&](const auto& plate) { return plate->TownPlacement()->Placement()->Id == placement->Placement()->Id; };
  if (std::ranges::any_of(generatedPlacementNameplates, isSame)) return;
  const auto plate = Engine::Instantiate(placementNameplatePrefab, placementNameplateRoot);
  plate->Host()->SetActive(true);
  plate->Initialize(placement);
  generatedPlacementNameplates.push_back(plate);
}

// --- What waits for the player ---

// As soon as nothing lies before his town, and his finger rests; also when the sheets were long in coming, or he has gone to the building
// sites meanwhile.
Routine HomeTopScreenPresenter::GreetNewDays() {
  const auto isAtRest = [this] {
    return IsView().Value() && !SceneRootManager::Instance().NowSceneRoot()->ScreenChanger().IsChanging() && !nowInput &&
           !isHiding.Value() && !Popup::PopupManager::Instance().IsOpened();
  };
  for (;;) {
    co_await Engine::Until{[&] { return hasNewDay && isAtRest(); }};
    hasNewDay = false;
    const auto way = co_await WayPastNewSheets();
    if (!way) continue;
    co_await Engine::Until{isAtRest};
    ChangeScreen("LoginBonusScreen", false, *way);
  }
}

void HomeTopScreenPresenter::RefreshUserParamsUI() {
  const auto parameters = UserParams::My();
  missionButton.RefreshMissionUI();
  const int presents = parameters ? parameters->PresentCount : 0;
  presentButton->Host()->SetActive(presents != 0);
  presentBadgeIcon.ChangeValue(presents);
  RefreshPresentArrow();
}

// One thing calls at a time: while the arrow does, the missions and the footer are silent.
void HomeTopScreenPresenter::RefreshPresentArrow() const {
  const auto parameters = UserParams::My();
  const bool isCalling = parameters && parameters->CallsToPresents();
  arrow->Host()->SetActive(isCalling);
  missionButton.ChangePickupVisible(!isCalling);
}

void HomeTopScreenPresenter::RefreshTownUI() const { townBadgeIcon.ChangeValue(Models::UserPlacements::FinishedConstructionCount()); }

}  // namespace Radez::QV::UI
