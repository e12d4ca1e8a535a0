/*
 * Runs the screen on which one party is edited. The edits live in the model: slots and lists write
 * into it, its events reach the cost display and the stage, and nothing is sent until Save or a
 * check before leaving asks for it. `editingParty` is the stored party the model was last reset
 * to. Bindings are made anew at each move-in, while the party and the tab are set only on the
 * first, so that edits outlast a visit to a hero's details.
 */
#include "game/screens/party/edit/PartyEditScreenPresenter.h"

#include "game/app/scenes/SceneNames.h"
#include "game/app/scenes/SceneRoot.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/foundation/events/App.h"
#include "game/menus/tutorial/MiniTutorial.h"
#include "game/screens/heroes/HeroBundles.h"
#include "game/screens/heroes/HeroPopup.h"
#include "game/screens/heroes/HeroRequest.h"
#include "game/screens/party/popups/PartyNameEditPopup.h"
#include "game/ui/media/UiSounds.h"
#include "game/ui/menu/GlobalMenuUI.h"
#include "game/ui/popup/CommonPopupUtility.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI {

using AssetManagements::AssetBundleManager;
using Engine::Localize;
using SceneManagements::SceneRootManager;

namespace {

const Colour costOverTextColor = *Colour::FromHex("#e83750");

std::string CostOverPicture() { return AssetManagements::AssetNamingConventions::PopupImage(1); }

}  // namespace

REGISTER(PartyEditScreenPresenter)

void PartyEditScreenPresenter::OnCreated() { costNormalTextColor = nowPartyCost->Color(); }

void PartyEditScreenPresenter::SetupScreen(bool, const ScreenArgument& argument) {
  // Any other argument, or none, leaves the flag as it was, so it still holds after a return from
  // another screen.
  if (const auto given = std::dynamic_pointer_cast<Screens::PartyEditArgument>(argument)) isDirectOpen = given->IsDirectOpen;
}

Routine PartyEditScreenPresenter::OnStartMoveIn(bool isBack) {
  // Whatever is dragged onto a slot is to stand there without a wait.
  co_await Engine::WhenAll(GlobalMenuUI::Instance()->CloseAll(GlobalMenuUIFadeType::Tween), HeroBundles::DownloadOwned(),
                           HeroBundles::LoadHeroIcons(), HeroBundles::LoadEquipIcons(),
                           AssetBundleManager::Instance().LoadAll({CostOverPicture()}));
  CameraScreenModeChanged::Get(HeroCamera::ScreenType::PartyEdit).PublishScene();
  FocusReset::Get().PublishScene();

  // Resetting the model on the way back would throw away edits that are not saved yet, so this is
  // done on a fresh entry only.
  if (!isBack) {
    InitializeParty();
    if (partyListController->IsMultiple()) partyIndicator.Initialize(partyListController);
    tabGroup->ChangeTab(static_cast<int>(PartyEditTabType::Hero));
  }
  // The slots come before the tabs: BindTabs calls ChangeFocus on the views, and that uses the
  // screen root they receive in BindSlot.
  for (int index = 0; index < PartyEditModel::SlotCount; ++index) BindSlot(index);
  BindTabs();
  // Has to follow BindTabs, which fills the hero list again; only then is there a row to return
  // to.
  if (isBack) heroTab->HeroGridController().Snap(endHeroGridIndex);
  BindStage();
  BindRemovalArea();
  BindControls();
}

Routine PartyEditScreenPresenter::OnEndMoveIn(bool) {
  Tutorial::MiniTutorial::Instance().OpenIfNeeded(Tutorial::MiniTutorial::TutorialType::PartyEdit).AddTo(Disposable());
  co_return;
}

Routine PartyEditScreenPresenter::OnStartMoveOut(bool) {
  // Remembered for the Snap in OnStartMoveIn when the screen is returned to.
  endHeroGridIndex = heroTab->HeroGridController().CurrentIndex();
  for (const Ref<PartyHeroView>& view : partyHeroViews) view->Release();
  for (const Ref<ElementBonusTooltip>& tooltip : tooltips) tooltip->Close();
  co_return;
}

void PartyEditScreenPresenter::BindControls() {
  WhenClicked(PartyLeftButton, [this] { ChangeParty(false); });
  WhenClicked(PartyRightButton, [this] { ChangeParty(true); });
  WhenClicked(partyNameEditButton,
              [this] { Popup::Show<Popup::PartyNameEditPopup>(Popup::PartyNameEditInitializeData(editingParty)).Subscribe(); });
  WhenClicked(decideButton, [this] { Save(); });
  WhenClicked(backButton, [this] { Leave(); });
  // A flick beyond the first or last party is filtered out before the sound. The two arrow buttons
  // need no such test, since InitializeParty hides them at the ends.
  partyListHandler->OnFlickAsObservable()
      .Where([this](bool isNext) { return !(isNext ? partyListController->IsFocusLast() : partyListController->IsFocusFirst()); })
      .Subscribe([this](bool isNext) {
        Media::PlayBuiltin("SE_0004");
        ChangeParty(isNext);
      })
      .AddTo(Disposable());
  Postman::GlobalBroker().Receive<Events::PartyNameEditedEvent>().Subscribe([this] { RefreshPartyName(); }).AddTo(Disposable());
  // Each change of the party counts the cost anew, which also locks or frees the decide button.
  Postman::SceneBroker().Receive<PartyChangeEvent>().Subscribe([this] { ChangeCostText(); }).AddTo(Disposable());
}

// --- The party in focus ---

void PartyEditScreenPresenter::InitializeParty() {
  editingParty = partyListController->FocusParty();
  // Besides the label this renews `editingParty` itself, so it comes before the model is reset to
  // it.
  RefreshPartyName();
  model->Reset(editingParty);
  ChangeCostText();
  // With a single party on the stage the focus is both first and last, and both arrows vanish.
  PartyLeftButton->Host()->SetActive(!partyListController->IsFocusFirst());
  PartyRightButton->Host()->SetActive(!partyListController->IsFocusLast());
}

void PartyEditScreenPresenter::RefreshPartyName() {
  editingParty = editingParty->RefreshedInstance();
  partyName->SetText(editingParty->Name);
}

void PartyEditScreenPresenter::ChangeCostText() {
  const bool isOver = model->IsOverCost();
  nowPartyCost->SetText(std::to_string(model->CurrentCost()));
  nowPartyCost->SetColor(isOver ? costOverTextColor : costNormalTextColor);
  // The limit may be absent, in which case a dash is shown.
  maxPartyCost->SetText(model->MaxPartyCost() ? std::to_string(*model->MaxPartyCost()) : "-");
  costOverText->SetActive(isOver);
  decideButton->SetInteractable(!isOver);
  // Asked at each call that finds the party over its limit, so also when a further edit leaves it
  // there.
  if (isOver) OpenCostOverPopup();
}

Routine PartyEditScreenPresenter::OpenCostOverPopup() {
  auto question =
      Popup::CommonPopupInitializeData::DoubleButtonPopup(Localize("Words/CostOver"), Localize("Messages/GoHomeToCostup"),
                                                          Localize("Words/EnhancePartyCost"), Localize("Words/ContinuePartyEdit"), false);
  // Only looked up here, not loaded: OnStartMoveIn has fetched the picture before InitializeParty
  // can first lead here.
  question.Texture = AssetBundleManager::Instance().Loaded<Engine::Texture>(CostOverPicture());
  if (co_await Popup::CommonPopupUtility::Open(question) == Popup::CommonPopupButtonPosition::Left)
    SceneRootManager::Instance().LoadNextScene(SceneManagements::SceneNames::Home);
}

// --- Leaving it ---

Routine PartyEditScreenPresenter::ChangeParty(bool isNext) {
  // Anything but a plain yes keeps the present party in focus with its edits.
  if (co_await HeroPopup::CheckTransitionWithAPIObservable(model, true) != true) co_return;
  for (const Ref<ElementBonusTooltip>& tooltip : tooltips) tooltip->Close();
  // While the islands slide, the cards are those of the party that comes.
  const Observable<Unit> slide = partyListController->MoveNext(isNext);
  // InitializeParty takes the party from the controller's focus, so MoveNext has to be called
  // before it; the slide itself is awaited last.
  partyListController->Refresh(true);
  InitializeParty();
  ChangeAlign::Get(PartyListAlignForm::Linear, false).PublishScene();
  co_await slide;
}

Routine PartyEditScreenPresenter::Save() {
  // If the request does not succeed, the screen stays open and the edits remain in the model.
  if (co_await HeroRequest::ExecutePartyRequest(model)) Back();
}

Routine PartyEditScreenPresenter::Leave() {
  if (co_await HeroPopup::CheckTransitionWithAPIObservable(model, true) == true) Back();
}

void PartyEditScreenPresenter::Back() {
  // After a direct open the scene goes together with this screen, so the stage needs no restoring.
  // Otherwise the model is set back to `editingParty` and the stage refreshed before the islands
  // and the camera return to the view of all parties.
  if (!isDirectOpen) {
    model->Reset(editingParty);
    partyListController->Refresh(true);
    ChangeAlign::Get(PartyListAlignForm::Diamond, true).PublishScene();
    CameraScreenModeChanged::Get(HeroCamera::ScreenType::Top).PublishScene();  // together with the heroes
  }
  ScreenPresenterBase::OnClickedBackButton();
}

}  // namespace Radez::QV::UI
