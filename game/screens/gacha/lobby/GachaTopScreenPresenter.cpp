#include "game/screens/gacha/lobby/GachaTopScreenPresenter.h"

#include "engine/data/Localization.h"
#include "game/app/scenes/SceneArguments.h"
#include "game/app/scenes/SceneRoot.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/battle/models/UniqueClipPackage.h"
#include "game/data/account/Users.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/shops/Trades.h"
#include "game/foundation/events/App.h"
#include "game/foundation/events/Inbox.h"
#include "game/screens/gacha/GachaSceneArguments.h"
#include "game/screens/gacha/lobby/TopPanels.h"
#include "game/screens/shops/TradeShops.h"
#include "game/ui/WaitingUI.h"
#include "game/ui/icons/SpritePackages.h"
#include "game/ui/media/UiSounds.h"
#include "game/ui/menu/GlobalMenuUI.h"
#include "game/ui/popup/CommonPopupUtility.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI {

REGISTER(GachaTopScreenPresenter)

using Engine::Localize;
using SceneManagements::GachaSceneArgument;
using SceneManagements::SceneRootManager;

namespace {

std::shared_ptr<GachaSceneArgument> LobbyArgument() {
  return SceneRootManager::Instance().NowSceneRoot()->TransferredDataAs<GachaSceneArgument>();
}
void LeaveLobby() { SceneRootManager::Instance().LoadNextScene(SceneManagements::SceneNames::Home); }

}  // namespace

template <class Action>
void GachaTopScreenPresenter::WithRow(Action action) const {
  if (model->SelectedGachas().empty()) return;
  if (model->IsHero())
    action(*heroListAlignController);
  else
    action(*equipAlignController);
}

Routine GachaTopScreenPresenter::OnStartMoveIn(bool isBack) {
  co_await GlobalMenuUI::Instance()->SwitchAll(true, false, GlobalMenuUIFadeType::Tween);
  if (std::exchange(isNeedInitRequest, true) && Models::Users::IsLogin()) co_await GachaRequest::ExecuteInitRequest();
  topScrollerController.Initialize();
  BindKindTabs();
  BindControls();
  const GachaPtr earlier = lastSnappedGacha;
  RefreshTabs();
  if (earlier) MoveTopScroller(*earlier);
  if (!isBack) OpenWhereAsked();
}

Routine GachaTopScreenPresenter::OnEndMoveIn(bool isBack) {
  Events::EnableGuideSymbolEvent::Get(this, costArea->LeftButton()->Transform()).PublishGlobal();
  WaitingUI::Disable();
  if (!LobbyArgument() && !isBack && model->IsHero()) heroListAlignController->DoSpawnCurrentHero();
  return {};
}

Routine GachaTopScreenPresenter::OnStartMoveOut(bool) {
  Events::DisableGuideSymbolEvent::Get(this).PublishGlobal();
  addonLoad.Clear();
  previewClock.Clear();
  return {};
}

Routine GachaTopScreenPresenter::OnEndMoveOut(bool) {
  ChangePreviewVisible::Get(false).PublishScene();
  return {};
}

void GachaTopScreenPresenter::OnClickedBackButton() {
  if (Models::Users::IsTutorialCompleted()) LeaveLobby();
}

void GachaTopScreenPresenter::BindKindTabs() {
  using enum GachaSceneModel::RewardKind;
  const bool hasBoth = !model->InSessionHeroGachas().empty() && !model->InSessionEquipGachas().empty();
  gachaTypeTabGroup->Host()->SetActive(hasBoth);
  if (!hasBoth) return;
  gachaTypeTabGroup->InitializeTab(model->IsHero() ? 0 : 1);
  WhenClicked(gachaTypeTab1, [this] { model->ChangeRewardKind(Hero); });
  WhenClicked(gachaTypeTab2, [this] { model->ChangeRewardKind(Equip); });
  model->OnChangeRewardKind().Subscribe([this] { RefreshTabs(); }).AddTo(Disposable());
}

void GachaTopScreenPresenter::BindControls() {
  WhenClicked(changeButton, [this] { NextModel(); });
  WhenClicked(scenarioButton, [this] { OfferScenario().AddTo(Disposable()); });
  WhenClicked(itemPurchaseButton, [] { OpenTradeShop(Models::ShopTaking(Protocol::ShopJewelType::Every)); });
  WhenClicked(backButton, LeaveLobby);

  Engine::Merge(handler->OnFlickAsObservable(), handler->OnSwipeAsObservable())
      .Where([this] { return topScrollerController.CellCount() > 1; })
      .Subscribe([this](bool isForward) {
        Media::PlayBuiltin("SE_0004");
        topScrollerController.MoveNext(isForward);
      })
      .AddTo(Disposable());
  topScrollerController.SnappedGacha()
      .Where([this](const GachaPtr& gacha) { return !lastSnappedGacha || gacha->Id != lastSnappedGacha->Id; })
      .Subscribe([this](const GachaPtr& gacha) { AdjustToGacha(gacha); })
      .AddTo(Disposable());

  Broker& broker = Postman::GlobalBroker();
  broker.Receive<Events::PresentReceivedEvent>().Subscribe([this] { RefreshCostButtons({}); }).AddTo(Disposable());
  broker.Receive<Events::UserJewelsReloaded>().Subscribe([this] { RefreshCostButtons({}); }).AddTo(Disposable());
}

void GachaTopScreenPresenter::OpenWhereAsked() {
  const auto argument = LobbyArgument();
  if (!argument || !argument->Gacha || !argument->Gacha->CanExecute()) return;
  WithRow([&](auto& row) {
    auto* place = row.FindByGacha(*argument->Gacha);
    if (!place) return;
    place->Data.FocusToIndex(argument->FocusPreviewIndex);
    place->Cell->ShowFocused(place->Data);
    MoveTopScroller(*argument->Gacha);
    AdjustToGacha(argument->Gacha);
  });
}

// --- The gacha ---

void GachaTopScreenPresenter::RefreshTabs() {
  topScrollerController.SetGachas(model->SelectedGachas());
  heroListAlignController->Host()->SetActive(model->IsHero());
  equipAlignController->Host()->SetActive(!model->IsHero());
  AdjustToGacha(model->SelectedGachas().First());
}

// Also with none, when nothing is on offer.
void GachaTopScreenPresenter::AdjustToGacha(const GachaPtr& gacha) {
  lastSnappedGacha = gacha;
  if (gacha) MoveToGacha(gacha).AddTo(Disposable());
  ChangePreviewVisible::Get(true).PublishScene();
  AddTopUI(gacha);
  RefreshCostButtons(0);
  RefreshSpecView();
  RestartPreviewClock();
}

void GachaTopScreenPresenter::MoveTopScroller(const Models::Gacha& gacha) const {
  if (const int index = topScrollerController.DataIndexByGacha(gacha); index >= 0) topScrollerController.MoveToIndex(index);
}

Routine GachaTopScreenPresenter::MoveToGacha(GachaPtr gacha) {
  Observable<Unit> move;
  WithRow([&](auto& row) { move = row.MoveToIndexImmediate(row.FindByGacha(*gacha)->Id); });
  co_await move;
  if (gacha->IsHeroGacha()) {
    heroListAlignController->BindToHeroes();
    heroListAlignController->DoSpawnCurrentHero();
  } else {
    equipAlignController->BindToEquips();
  }
}

void GachaTopScreenPresenter::AddTopUI(const GachaPtr& gacha) {
  addonLoad.Clear();
  gachaTopCamera->ResetPosition();
  if (addon) Engine::Destroy(std::exchange(addon, {}));
  if (!gacha || !gacha->IsUIAddonGacha() || !gacha->CanExecute()) return;
  AssetManagements::AssetBundleManager::Instance()
      .ReserveAssetBundle(gacha->AddonTopUIAssetPath())
      .First()
      .Subscribe([this, gacha](const AssetManagements::AssetBundleReferenceDataPtr& bundle) {
        addon = Engine::Instantiate(bundle->GetObject<SceneObject>(), addonRoot);
        const auto panel = addon->GetComponent<TopUIView>();
        if (!panel) return;
        panel->Draw(*gacha);
        if (addon->ActiveSelf()) gachaTopCamera->MoveToSpawnPosition(panel->PositionOffset(gacha->IsHeroGacha()));
      })
      .AddTo(addonLoad);
}

void GachaTopScreenPresenter::RefreshCostButtons(std::optional<int> tab) const {
  costArea->Show(lastSnappedGacha ? GachaSceneModel::GetCostBundle(*lastSnappedGacha) : GachaCostBundles(), tab);
}

// --- Who poses ---

void GachaTopScreenPresenter::NextModel() {
  WithRow([](auto& row) { row.FocusElement().Data.NextModel(); });
  RefreshSpecView();
  RestartPreviewClock();
}

void GachaTopScreenPresenter::RefreshSpecView() const {
  bool isShown = false, isOriginal = true;
  WithRow([&](auto& row) {
    const auto& data = row.FocusElement().Data;
    if (!data.Focused()) return;
    isShown = true;
    isOriginal = data.IsCurrentOriginal();
    ShowSpec(data);
  });
  specView->Host()->SetActive(isShown);
  changeButton->Host()->SetActive(isShown);
  scenarioButton->Host()->SetActive(isShown && model->IsHero());
  changeButtonBG->SetSprite(SpritePackageManager::Instance().FindSprite(SpritePackageHash::GachaPreviewButtonBackgrounds, isOriginal));
  changeButtonEvolve->SetActive(isOriginal);
  for (const Ref<SceneObject>& part : {changeButtonNext, rarityLotCaution, pop}) part->SetActive(!isOriginal);
}

void GachaTopScreenPresenter::ShowSpec(const GachaHeroListAlignData& data) const {
  specView->SetSpec(data.Focused());
  gachaTopCamera->SetHeroCameraAnimation(data.Focused()->HeroSkin()->BoneType);
  scenarioButton->SetInteractable(Models::Users::IsTutorialCompleted() && !data.Focused()->Hero()->HeroScenarios().empty());
}

void GachaTopScreenPresenter::ShowSpec(const GachaEquipListAlignData& data) const {
  specView->SetSpec(data.Focused());
  gachaTopCamera->SetEquipCameraAnimation();
}

// Nobody leaves the stage behind a popup: it may be about him.
void GachaTopScreenPresenter::RestartPreviewClock() {
  Engine::Interval(PreviewDuration())
      .First([] { return !Popup::PopupManager::Instance().IsOpened(); })
      .Subscribe([this] { NextModel(); })
      .AddTo(previewClock);
}

// A hero in his finery stays for his one pose.
Seconds GachaTopScreenPresenter::PreviewDuration() const {
  if (!model->IsHero() || model->SelectedGachas().empty()) return modelPreviewDuration;
  const auto& place = heroListAlignController->FocusElement();
  const auto& hero = place.Cell->CurrentPreviewMnnequin();
  if (place.Data.IsCurrentOriginal() || !hero || !hero->LoadedUniqueClipPackage()) return modelPreviewDuration;
  const auto& pose = hero->LoadedUniqueClipPackage()->CommonAppealStart();
  return pose && pose->Length() > 0 ? Seconds(pose->Length()) : modelPreviewDuration;
}

Routine GachaTopScreenPresenter::OfferScenario() {
  const GachaHeroListAlignData& shown = heroListAlignController->FocusElement().Data;
  const auto scenario = shown.Focused()->Hero()->HeroScenarios().OrderBy(std::mem_fn(&Models::HeroScenario::ScenarioPhase)).First();
  if (!scenario) co_return;
  const auto wayBack =
      std::make_shared<GachaSceneArgument>(GachaSceneArgument::OpenType::GachaTop, lastSnappedGacha, shown.SelectedIndex());
  const auto answer = co_await Popup::CommonPopupUtility::OpenDoubleButtonPopup(
      Localize("Words/Scenario"), Localize("Messages/ScenarioTransition_GachaTop"), Localize("Words/No"), Localize("Words/Yes"));
  if (answer != Popup::CommonPopupButtonPosition::Right) co_return;
  const auto comeBack = [wayBack] { SceneRootManager::Instance().LoadNextScene(SceneManagements::SceneNames::Gacha, wayBack); };
  SceneRootManager::Instance().LoadNextScene(SceneManagements::SceneNames::Talk,
                                             std::make_shared<SceneManagements::PlayTalkArgument>(scenario->StoryCode, comeBack));
}

}  // namespace Radez::QV::UI
