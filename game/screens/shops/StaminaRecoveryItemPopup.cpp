/*
 * Lists the items that restore stamina, and lets the player use one he holds or buy one he lacks.
 * The popup collects the items and hands them to the scroller, whose cells choose between the two
 * buttons by the amount held. Either click goes through ConfirmAndAsk, which puts the question
 * first and sends the request only after a yes. On success the cell refreshes itself and tells the
 * player; the global events refresh it as well.
 */
#include "game/screens/shops/StaminaRecoveryItemPopup.h"

#include "game/data/account/Currencies.h"
#include "game/data/account/Items.h"
#include "game/data/account/UserItems.h"
#include "game/foundation/events/Home.h"
#include "game/ui/icons/Pictures.h"
#include "game/ui/media/UiSounds.h"
#include "game/ui/popup/CommonPopupPresets.h"
#include "protocol/api/Parties.h"

namespace Radez::QV::UI {

REGISTER(StaminaRecoveryItemCellView)
REGISTER(StaminaRecoveryItemPopup)

using Engine::Localize;

namespace {

Models::Currency Jewels(std::uint64_t amount) {
  return {Protocol::ShopCurrency::Jewel, static_cast<std::uint32_t>(Protocol::ShopJewelType::Every), amount};
}

// The currency is built without an amount, just to ask it how many of the item the player holds.
std::uint64_t AmountHeld(const Models::StaminaGainItem& item) { return Models::Currency{Protocol::ShopCurrency::Item, item.ItemId}.Held(); }

Icons::IconInfo IconOf(const Models::StaminaGainItem& item) {
  const std::uint64_t amount = AmountHeld(item);
  // An item he has none of shows no number, rather than a 0.
  const auto valueType = amount > 0 ? Icons::Icon::ValueType::Amount : Icons::Icon::ValueType::None;
  return Icons::IconInfo::ItemIconInfo(item.Item()->IconAssetBundleName(), valueType, std::to_string(amount), item.Item()->Rarity);
}

// One value when the player has said yes and the server has done it. A request that is under way runs to its end, whoever leaves.
template <class Request>
Observable<Unit> ConfirmAndAsk(const std::string& question, const Request& request) {
  // Yes is the right button. Any other answer is filtered out, so no request goes out and the
  // callers stop after their co_await.
  return Popup::CommonPopupUtility::OpenDoubleButtonPopup("", question, Localize("Words/No"), Localize("Words/Yes"))
      .Where([](Popup::CommonPopupButtonPosition pressed) { return pressed == Popup::CommonPopupButtonPosition::Right; })
      .SelectMany([request] {
        // Share lets both subscriptions hang on one request. The bare one below keeps it going
        // when the caller's is dropped, say because the cell is gone.
        const Observable<Unit> answer = Networking::Ask(request).AsUnit().Share();
        answer.Subscribe();
        return answer;
      });
}

}  // namespace

void StaminaRecoveryItemCellView::OnCreated() {
  ScrollerCellViewBase::OnCreated();
  useButton->OnClick().Subscribe([this] { OnClickedUseItemButton(); }).AddTo(this);
  buyButton->OnClick().Subscribe([this] { OnClickedBuyItemButton(); }).AddTo(this);
  Broker& game = Postman::GlobalBroker();
  // The last Zadezede may have left him what he would buy here.
  Engine::Merge(game.Receive<Events::UserJewelsReloaded>().AsUnit(), game.Receive<Events::ZadezedeSystems::PostedZadezedeGather>().AsUnit())
      .Subscribe([this] { Refresh(); })
      .AddTo(this);
}

void StaminaRecoveryItemCellView::SetData(const RecoveryItem& data) {
  recoveryItem = data;
  itemName->SetText(data->Item()->Name);
  recoveryValue->SetText(Localize("Words/StaminaGain", data->Amount));
  Refresh();
}

void StaminaRecoveryItemCellView::Refresh() {
  // The events subscribed to in OnCreated can come before SetData has given the cell an item.
  if (!recoveryItem) return;
  // Exactly one button is on. With none held and a price of 50 jewels, the buy button and the cost
  // of 50 appear; with 2 held, the use button does, the empty cost list hides the price and the
  // icon bears a 2.
  const bool isHeld = AmountHeld(*recoveryItem) > 0;
  useButton->Host()->SetActive(isHeld);
  buyButton->Host()->SetActive(!isHeld);
  needCost->Show(isHeld ? Models::Currencies() : Models::Currencies{Jewels(recoveryItem->RequiredJewels)});
  iconView->Icon().SetupBasicParts(IconOf(*recoveryItem));
}

Routine StaminaRecoveryItemCellView::OnClickedUseItemButton() {
  // Kept in a local across the co_await, since SetData may give this cell another item while the
  // question is open.
  const Models::RowPtr<Models::Item> item = recoveryItem->Item();
  // The use button is active only while some are held, so there is a first stack to take the id
  // from.
  const Protocol::StaminasGainRequest request{item->UserItems().First()->Id};
  if (co_await ConfirmAndAsk(Localize("Messages/ConfirmUse_MultipleLine", item->Name), request))
    co_await TellSuccess(Localize("Messages/ConfirmUseSuccess", item->Name));
}

Routine StaminaRecoveryItemCellView::OnClickedBuyItemButton() {
  // Too few jewels end it here, before any question is put or request sent.
  if (Jewels(recoveryItem->RequiredJewels).IsShort()) co_return Popup::CommonPopupPresets::OpenShortageJewelPopup();
  const std::string name = recoveryItem->Item()->Name;
  if (!co_await ConfirmAndAsk(Localize("Messages/ConfirmBuy_MultipleLine", name), Protocol::StaminasBuyItemRequest{recoveryItem->Id}))
    co_return;
  Media::PlayBuiltin("SE_0029");
  co_await TellSuccess(Localize("Messages/ConfirmBuySuccess", name));
}

Routine StaminaRecoveryItemCellView::TellSuccess(std::string message) {
  // The cell is renewed before the box opens: when the last item was used, the buy button already
  // stands behind it.
  Refresh();
  co_await Popup::CommonPopupUtility::OpenSingleButtonPopup("", message, Localize("Words/OK"));
}

void StaminaRecoveryItemPopup::Initialize(const Popup::PopupInitializeBaseData& /*data*/) {
  std::vector<RecoveryItem> items;
  std::vector<Icons::IconInfo> icons;
  for (const auto item : Models::StaminaGainItems::All()) {
    // IconOf and SetData dereference the item without asking, so an entry that has none must not
    // reach the list.
    if (!item->Item()) continue;
    items.push_back(item);
    icons.push_back(IconOf(*item));
  }
  LoadPictures(icons).Subscribe().AddTo(Disposables());
  scrollerController.Initialize();
  scrollerController.Register(std::move(items));
  // StartWith gives one value at once, which shows the jewels on opening; later values follow each
  // reload.
  Postman::GlobalBroker()
      .Receive<Events::UserJewelsReloaded>()
      .AsUnit()
      .StartWith({})
      .Subscribe([this] { possessionJewel->Show({Jewels(Models::UserJewels::TotalJewels())}); })
      .AddTo(Disposables());
}

}  // namespace Radez::QV::UI
