/*
 * Drives the smithy's entry screen, from which the player reaches growth, dismantling, the trade
 * shop and the larger box. Moving in waits for the menu and the camera before the buttons are
 * bound, then keeps the displayed possessions current through global events. Once it has moved in,
 * the smith speaks according to how the player arrived; isExecutedGrowup, set from outside through
 * SetGrowupExecuted, tells her whether something has been grown since.
 */
#include "game/screens/equipment/EquipTopScreenPresenter.h"

#include "engine/data/Localization.h"
#include "game/battle/display/NpcControllers.h"
#include "game/data/account/Currencies.h"
#include "game/data/account/Items.h"
#include "game/data/account/UserParams.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/shops/Trades.h"
#include "game/foundation/events/App.h"
#include "game/foundation/events/Inbox.h"
#include "game/menus/tutorial/MiniTutorial.h"
#include "game/screens/equipment/DismantlePopups.h"
#include "game/screens/equipment/SlotExpansionPopup.h"
#include "game/screens/heroes/HeroScreens.h"
#include "game/screens/party/stage/StageMessages.h"
#include "game/screens/shops/TradeShops.h"
#include "game/ui/WaitingUI.h"
#include "game/ui/menu/GlobalMenuUI.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI {

REGISTER(EquipTopScreenPresenter)

using Mannequin::SmithEmotion;

namespace {

void SmithSays(SmithEmotion emotion) { Mannequin::ReserveSmithEmotion::Get(emotion).PublishScene(); }

}  // namespace

void EquipTopScreenPresenter::SetupScreen(bool, const ScreenArgument&) {
  CameraScreenModeChanged::Get(HeroCamera::ScreenType::EquipTop).PublishScene();
}

Routine EquipTopScreenPresenter::OnStartMoveIn(bool) {
  Events::GlobalMenu::RefreshFooterArenaIconEvent::Get().PublishGlobal();
  co_await GlobalMenuUI::Instance()->SwitchAll(true, false, GlobalMenuUIFadeType::Tween);
  // Buttons are bound only after the camera has come to rest, so a tap during its movement cannot
  // start another change of screen.
  co_await Engine::Until{[] { return !HeroCamera::Instance()->IsMoving(); }};
  BindButtons();

  Broker& game = Postman::GlobalBroker();
  // Any of the three events refreshes all the figures. StartWith adds one value at the start, so
  // they are also filled in without waiting for an event.
  Engine::Merge(game.Receive<Events::UserWalletsReloaded>().AsUnit(), game.Receive<Events::UserParamsReloaded>().AsUnit(),
                game.Receive<Events::PresentReceivedEvent>().AsUnit())
      .StartWith({})
      .Subscribe([this] { ShowPossessions(); })
      .AddTo(Disposable());
}

void EquipTopScreenPresenter::BindButtons() {
  using Screens::EquipGrowupSelectArgument;
  // Builds a click handler for one kind of equipment. The type is captured by value because the
  // handler outlives this call.
  const auto choose = [this](EquipGrowupSelectArgument::EquipType type) {
    return [this, type] { ChangeScreen(HeroScreens::EquipSelect, true, std::make_shared<EquipGrowupSelectArgument>(type)); };
  };
  WhenClicked(weaponGrowupButton, choose(EquipGrowupSelectArgument::EquipType::Weapon));
  WhenClicked(accessoryGrowupButton, choose(EquipGrowupSelectArgument::EquipType::Accessory));
  WhenClicked(equipDismantleButton, [] { Popup::EquipExchangeTypeSelectPopup::Open(); });
  // The shop is looked up at the moment of the click, by the currency it takes.
  WhenClicked(tradeShopButton, [] { OpenTradeShop(Models::ShopTaking(Protocol::WalletType::AwakeSellPoint)); });
  WhenClicked(npcButton, [] { SmithSays(SmithEmotion::TapCharacter); });
  WhenClicked(slotEnhanceButton, [] { Popup::SlotExpansionPopup::Open(); });
  WhenClicked(backButton, [this] { OnClickedBackButton(); });
}

void EquipTopScreenPresenter::ShowPossessions() const {
  using Models::UserEquips;
  awakeSellPoint->SetText(std::to_string(Models::UserWallets::AwakeSellPoint()));
  nowPossessionWeaponCount->SetText(Engine::Localize("Words/Multiply_WithValue", UserEquips::UserWeapons().size()));
  nowPossessionAccessoryCount->SetText(Engine::Localize("Words/Multiply_WithValue", UserEquips::UserAccessorys().size()));
  // Weapons and accessories share one box, so the limit below is compared with the count of both
  // together.
  nowPossessionEquipCount->SetText(std::to_string(UserEquips::All().size()));
  maxPossessionEquipCount->SetText(std::to_string(Models::UserParams::My()->Inventory()->Amount));
}

Routine EquipTopScreenPresenter::OnEndMoveIn(bool isBack) {
  Tutorial::MiniTutorial::Instance().OpenIfNeeded(Tutorial::MiniTutorial::TutorialType::EquipTop).AddTo(Disposable());
  WaitingUI::Disable();
  if (!isBack) {
    SmithSays(SmithEmotion::EquipTop);
    SmithSays(SmithEmotion::Monologue);
  } else if (std::exchange(isExecutedGrowup, false)) {
    SmithSays(SmithEmotion::Recomend);
    if (Models::UserEquips::IsAnyImmatureEquip()) SmithSays(SmithEmotion::EquipAgain);
  }
  co_return;
}

void EquipTopScreenPresenter::OnClickedBackButton() {
  // The farewell is published before the base method starts leaving, while this screen is still in
  // place.
  SmithSays(SmithEmotion::Bye);
  ScreenPresenterBase::OnClickedBackButton();
}

}  // namespace Radez::QV::UI
