#include "game/screens/gacha/lobby/GachaTopScreenPresenter.h"

#include "game/app/scenes/SceneRoot.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/data/account/Users.h"
#include "game/data/shops/Trades.h"
#include "game/foundation/events/App.h"
#include "game/foundation/events/Inbox.h"
#include "game/foundation/time/NewDay.h"
#include "game/screens/gacha/GachaSceneArguments.h"
#include "game/screens/shops/TradeShops.h"
#include "game/ui/WaitingUI.h"
#include "game/ui/media/UiSounds.h"
#include "game/ui/menu/GlobalMenuUI.h"

namespace Radez::QV::UI {

REGISTER(GachaTopScreenPresenter)

using SceneManagements::GachaSceneArgument;
using SceneManagements::SceneRootManager;

namespace {

std::shared_ptr<GachaSceneArgument> LobbyArgument() {
  return SceneRootManager::Instance().NowSceneRoot()->TransferredDataAs<GachaSceneArgument>();
}
void LeaveLobby() { SceneRootManager::Instance().LoadNextScene(SceneManagements::SceneNames::Home); }

}  // namespace

Routine GachaTopScreenPresenter::OnStartMoveIn(bool isBack) {
  co_await GlobalMenuUI::Instance()->SwitchAll(true, false, GlobalMenuUIFadeType::Tween);
  if (std::exchange(isNeedInitRequest, true) && Models::Users::IsLogin()) co_await GachaRequest::ExecuteInitRequest();
  topScrollerController.Initialize();
  BindKindTabs();
  BindBanners();
  BindCosts();
  previewStage.Open();
  WhenClicked(backButton, LeaveLobby);
  const GachaPtr earlier = chosenGacha;
  RefreshTabs();
  if (earlier) MoveTopScroller(*earlier);
  if (!isBack) OpenWhereAsked();
}

Routine GachaTopScreenPresenter::OnEndMoveIn(bool isBack) {
  Events::EnableGuideSymbolEvent::Get(this, costArea->LeftButton()->Transform()).PublishGlobal();
  WaitingUI::Disable();
  if (!LobbyArgument() && !isBack) previewStage.DoSpawnCurrentHero();
  return {};
}

Routine GachaTopScreenPresenter::OnStartMoveOut(bool) {
  Events::DisableGuideSymbolEvent::Get(this).PublishGlobal();
  topUIRoot.Close();
  previewStage.Close();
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

void GachaTopScreenPresenter::BindBanners() {
  Engine::Merge(handler->OnFlickAsObservable(), handler->OnSwipeAsObservable())
      .Where([this] { return topScrollerController.CellCount() > 1; })
      .Subscribe([this](bool isForward) {
        Media::PlayBuiltin("SE_0004");
        topScrollerController.MoveNext(isForward);
      })
      .AddTo(Disposable());
  topScrollerController.ChosenGacha()
      .Where([this](const GachaPtr& gacha) { return !chosenGacha || gacha->Id != chosenGacha->Id; })
      .Subscribe([this](const GachaPtr& gacha) { AdjustToGacha(gacha); })
      .AddTo(Disposable());
}

void GachaTopScreenPresenter::BindCosts() {
  WhenClicked(itemPurchaseButton, [] { OpenTradeShop(Models::ShopTaking(Protocol::ShopJewelType::Every)); });
  Broker& broker = Postman::GlobalBroker();
  Engine::Merge(broker.Receive<Events::PresentReceivedEvent>().AsUnit(), broker.Receive<Events::UserJewelsReloaded>().AsUnit(),
                broker.Receive<Events::UserWalletsReloaded>().AsUnit(),
                Postman::SceneBroker().Receive<Events::FinishedTradeEvent>().AsUnit())
      .Subscribe([this](Unit) { RefreshCostButtons({}); })
      .AddTo(Disposable());
  // Each day has its own cheap draw.
  TimeManagements::NewDay()
      .Where([](Unit) { return Models::Users::IsLogin(); })
      .SelectMany([](Unit) { return GachaRequest::ExecuteInitRequest(); })
      .Subscribe([this](const auto&) { RefreshCostButtons({}); })
      .AddTo(Disposable());
}

void GachaTopScreenPresenter::OpenWhereAsked() {
  const auto argument = LobbyArgument();
  if (!argument || !argument->Gacha || !argument->Gacha->CanExecute()) return;
  if (!previewStage.FocusToIndex(*argument->Gacha, argument->FocusPreviewIndex)) return;
  MoveTopScroller(*argument->Gacha);
  AdjustToGacha(argument->Gacha);
}

void GachaTopScreenPresenter::RefreshTabs() {
  chosenGacha = model->SelectedGachas().First();  // the stage has to change before it moves to him
  topScrollerController.SetGachas(model->SelectedGachas());
  previewStage.ShowKind();
  AdjustToGacha(model->SelectedGachas().First());
}

// Also with none, when nothing is on offer.
void GachaTopScreenPresenter::AdjustToGacha(const GachaPtr& gacha) {
  chosenGacha = gacha;
  previewStage.MoveToGacha(gacha);
  topUIRoot.AddTopUI(gacha);
  RefreshCostButtons(0);
}

void GachaTopScreenPresenter::MoveTopScroller(const Models::Gacha& gacha) const {
  if (const int index = topScrollerController.DataIndexByGacha(gacha); index >= 0) topScrollerController.MoveToIndex(index);
}

void GachaTopScreenPresenter::RefreshCostButtons(std::optional<int> tab) const {
  costArea->Show(chosenGacha ? GachaSceneModel::GetCostBundle(*chosenGacha) : GachaCostBundles(), tab);
}

}  // namespace Radez::QV::UI
