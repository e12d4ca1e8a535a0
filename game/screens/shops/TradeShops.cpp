/*
 * Lists the shops in session and leads from a click on one into its products. The list opens from
 * code or by a link; a cell's click runs OpenTradeShop, which asks the server before it shows the
 * shop's popup. Each cell renews the holdings it displays after a trade in the scene and when the
 * player gains something.
 */
#include "game/screens/shops/TradeShops.h"

#include "game/app/links/SchemaController.h"
#include "game/foundation/events/Inbox.h"
#include "game/net/WebAsset.h"
#include "game/screens/shops/TradeShopPopup.h"
#include "game/ui/popup/CommonPopupPresets.h"
#include "protocol/api/Shops.h"

namespace Radez::QV::UI {

REGISTER(TradeShopCellView)
REGISTER(TradeShopListPopup)

namespace {

// Constructed when the program starts, so the link works without any call from elsewhere.
const UriSchema::PopupLink tradeLink("Shop", "Trade", [](const UriSchema::UriSchema&) { OpenTradeShopList(); });

}  // namespace

void OpenTradeShopList() { Popup::Show<TradeShopListPopup>({}).Subscribe(); }

Routine OpenTradeShop(Models::RowPtr<Models::Shop> shop) {
  // An empty shop passes this line and is stopped by the next condition, so it opens no popup at
  // all.
  if (shop && !shop->InSession()) co_return Popup::CommonPopupPresets::OpenNotInSessionPopup();
  if (shop && co_await Networking::Ask(Protocol::ShopsInitRequest{shop->Id}))
    Popup::Show<TradeShopPopup>(TradeShopPopupInitializeData(shop)).Subscribe();
}

void TradeShopCellView::Prepare() {
  Button()->OnClick().Subscribe([this] { OpenTradeShop(Shop()); }).AddTo(this);
  Postman::SceneBroker().Receive<Events::FinishedTradeEvent>().Subscribe([this] { RefreshShop(); }).AddTo(this);
  WhenHoldingsGrow().Subscribe([this] { RefreshShop(); }).AddTo(this);
}

void TradeShopCellView::SetData(std::shared_ptr<const ICellData> data) {
  TermCellViewBase::SetData(std::move(data));
  RefreshShop();
  Networking::WebAsset::Show(Banner(), Shop()->BannerPath()).AddTo(bannerDisposable);
  ViewRemainingTimer(Shop()->PublishedAt, Shop()->ExpiredAt);
}

void TradeShopCellView::RefreshShop() {
  // Events can arrive before the cell has data, and Shop dereferences that data.
  if (CellData()) possession->Show(Models::HoldingsFor(*Shop()));
}

void TradeShopCellView::OnFrame() {
  // The light is shown only where there is a shared tween to follow and the button can be pressed.
  flash->Host()->SetActive(sharedFlashTween && Button()->Interactable());
  if (sharedFlashTween) flash->SetLocalPosition(sharedFlashTween->LocalPosition());
}

void TradeShopScrollerController::Fill(TradeShopCellView& view, const CellData& data) {
  view.SetData(data);
  // All cells get the same transform and copy its position at each frame, which keeps them in
  // step.
  view.SetFlashTween(sharedFlashTween);
}

void TradeShopListPopup::Initialize(const TradeShopListPopupInitializeData& /*data*/) {
  std::vector<std::shared_ptr<const ICellData>> cells;
  // Chosen once on opening; a shop that closes later is caught by OpenTradeShop.
  for (const auto shop : Models::Shops::All())
    if (shop->InSession()) cells.push_back(std::make_shared<TradeShopCellData>(shop));
  scrollerController.Initialize();
  scrollerController.Register(std::move(cells));
}

}  // namespace Radez::QV::UI
