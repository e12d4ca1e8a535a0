#include "game/screens/heroes/screens/HeroTopScreenPresenter.h"

#include "game/app/scenes/SceneArguments.h"
#include "game/app/scenes/SceneRoot.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/data/account/Missions.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/foundation/events/App.h"
#include "game/foundation/events/Inbox.h"
#include "game/menus/inbox/ReapingRewardsPopup.h"
#include "game/menus/tutorial/MiniTutorial.h"
#include "game/net/ApiRequest.h"
#include "game/screens/heroes/HeroScreens.h"
#include "game/screens/party/model/PartyEditModel.h"
#include "game/screens/party/popups/PartyNameEditPopup.h"
#include "game/screens/party/stage/StageMessages.h"
#include "game/talk/scenario/ScenarioPopupInitializeData.h"
#include "game/ui/ButtonFace.h"
#include "game/ui/icons/Pictures.h"
#include "game/ui/lists/GridScrollerControllerBase.h"
#include "game/ui/media/UiSounds.h"
#include "game/ui/menu/GlobalMenuUI.h"
#include "game/ui/popup/OpenPopup.h"
#include "game/ui/popup/PopupManager.h"
#include "protocol/api/Parties.h"

namespace Radez::QV::UI {

REGISTER(HeroTopScreenPresenter)

using SceneManagements::SceneRootManager;

Routine HeroTopScreenPresenter::OnStartMoveIn(bool isBack) {
  CameraScreenModeChanged::Get(HeroCamera::ScreenType::Top).PublishScene();
  if (isBack) FocusReset::Get().PublishScene();  // at the start nobody is in focus, and the player need not wait for the camera
  co_await Engine::Until{[] { return !HeroCamera::Instance()->IsMoving(); }};
  Events::GlobalMenu::RefreshFooterArenaIconEvent::Get().PublishGlobal();
  GlobalMenuUI::Instance()->OpenAll(GlobalMenuUIFadeType::Tween).Subscribe().AddTo(this);  // they come in together with the screen
  BindToTransitionButtons();
  BindToPartyList();
}

Routine HeroTopScreenPresenter::OnEndMoveIn(bool /*isBack*/) {
  Tutorial::MiniTutorial::Instance().OpenIfNeeded(Tutorial::MiniTutorial::TutorialType::HeroTop).AddTo(Disposable());
  return {};
}

void HeroTopScreenPresenter::OnClickedBackButton() { SceneRootManager::Instance().LoadNextScene(SceneManagements::SceneNames::Home); }

// --- The ways from here ---

void HeroTopScreenPresenter::BindToTransitionButtons() {
  WhenClicked(partyButton, [this] {
    ChangeAlign::Get(PartyListAlignForm::Linear, true).PublishScene();
    CameraScreenModeChanged::Get(HeroCamera::ScreenType::PartyEdit).PublishScene();
    ChangeScreen(HeroScreens::PartyEdit, true);
  });
  partyListController->IsCompleteLoad().Subscribe([this](bool isLoaded) { partyButton->SetInteractable(isLoaded); }).AddTo(Disposable());
  WhenClicked(heroGrowupButton, [this] { ChangeScreen(HeroScreens::HeroSelect, true); });
  WhenClicked(equipButton, [this] { ChangeScreen(HeroScreens::EquipTop, true); });
  const auto next = Models::Missions::PickedOut();
  const bool isTimeToTrain = next && next->IsAboutGrowingHeroes();
  GoldButton::Set(partyButton, !isTimeToTrain);
  GoldButton::Set(heroGrowupButton, isTimeToTrain);
  WhenClicked(scenarioButton, [] { Popup::Open(Popup::ScenarioPopupInitializeData::ScenarioListPopup()); });
  RefreshScenarioBadge();
  Postman::GlobalBroker().Receive<Events::PresentReceivedEvent>().Subscribe([this] { RefreshScenarioBadge(); }).AddTo(Disposable());
}

void HeroTopScreenPresenter::RefreshScenarioBadge() const {
  int unread = 0;
  for (const auto hero : Models::UserHeroes::All()) unread += hero->OpenedScenarioCount();
  opendScenarioCountBadge.ChangeValue(unread);
}

// --- The parties ---

void HeroTopScreenPresenter::BindToPartyList() {
  UpdatePartyButtons();
  const std::optional<int> limit = PartyEditModel::CostLimitOfTown();
  maxPartyCost->SetText(limit ? std::to_string(*limit) : "-");
  indicator.Initialize(partyListController);

  WhenClicked(partyNameEditButton,
              [this] { Popup::Open(Popup::PartyNameEditInitializeData::Generate(partyListController->FocusParty())); });
  Postman::GlobalBroker()
      .Receive<Events::PartyNameEditedEvent>()
      .Subscribe([this] {
        partyListController->FocusElement().Data.RefreshParty(partyListController->FocusParty()->RefreshedInstance());
        UpdatePartyButtons();
      })
      .AddTo(Disposable());

  WhenClicked(rightButton, [this] { TurnPage(true); });
  WhenClicked(leftButton, [this] { TurnPage(false); });
  Merge(handler->OnFlickAsObservable(), handler->OnSwipeAsObservable())
      .Where([this](bool isForward) { return isForward ? !partyListController->IsFocusLast() : !partyListController->IsFocusFirst(); })
      .Subscribe([this](bool isForward) {
        Media::PlayBuiltin("SE_0004");
        TurnPage(isForward);
      })
      .AddTo(Disposable());

  for (int slot = 0; const Button& area : heroClickAreas) {
    HandOnTouches(area, handler->Host()).AddTo(Disposable());
    WhenClicked(area, [this, slot] { OpenDetails(slot); });
    ++slot;
  }
}

void HeroTopScreenPresenter::TurnPage(bool isForward) {
  partyListController->MoveNext(isForward).Subscribe().AddTo(this);
  UpdatePartyButtons();
}

void HeroTopScreenPresenter::UpdatePartyButtons() {
  const auto party = partyListController->FocusParty()->RefreshedInstance();
  int cost = 0;
  for (const auto hero : party->UserHeroes()) cost += hero->Hero()->Cost;
  partyName->SetText(party->Name);
  nowPartyCost->SetText(std::to_string(cost));
  rightButton->Host()->SetActive(!partyListController->IsFocusLast());
  leftButton->Host()->SetActive(!partyListController->IsFocusFirst());
}

void HeroTopScreenPresenter::OpenDetails(int slot) {
  const auto member = partyListController->FocusParty()->UserPartyHeroes()[static_cast<std::size_t>(slot)];
  if (!member || partyListController->IsMoving().Value()) return;
  OnAppeal::Get(slot).PublishScene();
  ChangeScreen(
      HeroScreens::HeroDetail, true,
      std::make_shared<Screens::HeroDetailArgument>(member->UserHero(), partyListController->CurrentMannequinByIndex(slot), true, true));
}

// --- Back from a hero's story ---

void HeroTopScreenPresenter::OnStartScreen() {
  if (std::exchange(hasStarted, true)) return;
  const auto argument = SceneRootManager::Instance().NowSceneRoot()->TransferredDataAs<SceneManagements::HeroSceneArgument>();
  if (argument && argument->UserHeroScenario) FinishStory(argument->PlayTalkedHero, argument->UserHeroScenario);
}

Routine HeroTopScreenPresenter::FinishStory(Models::RowPtr<Models::UserHero> hero, Models::RowPtr<Models::UserHeroScenario> story) {
  if (story->IsMatchStatus(Protocol::HeroScenarioStatus::Opened)) {
    const auto answer = co_await Networking::Ask(Protocol::HeroScenariosCompleteRequest{.HeroScenarioId = story->HeroScenarioId});
    if (!answer) co_return;
    RefreshScenarioBadge();

    Popup::ReapingRewardsPopupInitializeData rewards(Popup::ReapingRewardsPopup::RewardType::ScenarioComplete,
                                                     Present::PresentInfoGenerator::Generate(answer->Payload.Rewards));
    rewards.IgnoreOpenSE();
    std::vector<Icons::IconInfo> icons;
    for (const Present::PresentInfo& reward : rewards.PresentInfos) icons.push_back(reward.IconInfo);
    LoadPictures(icons).Subscribe().AddTo(Disposable());
    if (!icons.empty() && !co_await Popup::Show<Popup::ReapingRewardsPopup>(rewards)) co_return;
  }
  Popup::Open(Popup::ScenarioPopupInitializeData::ScenarioListPopup(hero));
}

}  // namespace Radez::QV::UI
