/*
 * Declares two popups and the cell between them. TradeShopPopup is opened with a shop and fills
 * its scroller with products; a cell opens TradeConfirmPopup with its product and price. The
 * question does not call back: it reports a finished trade by an event in the scene, so neither
 * popup holds the other.
 */
#pragma once
// One shop with its products, and the question before each trade.
#include "game/screens/shops/CurrencyView.h"
#include "game/ui/lists/ScrollerControllerBase.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI {

class TradeShopProductCellView : public ScrollerCellViewBase {
  FIELDS(TradeShopProductCellView, (Ref<Icons::IconView>, iconView), (Ref<Engine::Button>, button), (Ref<Engine::Label>, productName),
         (Ref<CurrencyView>, cost), (Ref<Engine::Label>, resetTimeStatus), (Ref<Engine::Label>, tradeLimitCountStatus),
         (Ref<Engine::Label>, cautionStatus))

public:
  // Why it cannot be traded; a later one hides an earlier one.
  enum class CautionType : std::int32_t { None, ShortageItem, ShortagePoint, ShortageJewel, Expired, Limit };

  void OnCreated() override;
  void SetData(const Models::RowPtr<Models::ShopProduct>& data);

private:
  // Sets caution and button only. It runs at each tick of the time counter, while the remaining
  // texts change with SetData alone.
  void RefreshStatus();
  // Needs a product; RefreshStatus checks that there is one before calling.
  CautionType Caution() const;

  // Empty until the first SetData.
  Models::RowPtr<Models::ShopProduct> product;
  std::optional<Engine::DateTime> resetTime;  // as it was when the cell was filled
};
using ShopProductScrollerController = ScrollerControllerBase<TradeShopProductCellView, Models::RowPtr<Models::ShopProduct>>;

struct TradeShopPopupInitializeData : Popup::PopupInitializeBaseData {
  explicit TradeShopPopupInitializeData(Models::RowPtr<Models::Shop> shop)
      : PopupInitializeBaseData("Shop", "Trade"), Shop(std::move(shop)) {}
  // Must not be empty: Initialize reads its name and products at once.
  Models::RowPtr<Models::Shop> Shop;
};

class TradeShopPopup : public Popup::PopupOf<TradeShopPopupInitializeData> {
  FIELDS(TradeShopPopup, (Ref<Engine::Label>, title), (ShopProductScrollerController, scrollerController), (Ref<CurrencyView>, possession))

protected:
  void Initialize(const TradeShopPopupInitializeData& data) override;

private:
  // Takes holdings and products anew from the shop; used both on opening and after a trade.
  void Refresh();
  void OnSuccessPurchase();

  Models::RowPtr<Models::Shop> shop;
  SubscriptionSlot pictures;
};

struct TradeConfirmPopupInitializeData : Popup::PopupInitializeBaseData {
  TradeConfirmPopupInitializeData(Models::RowPtr<Models::ShopProduct> product, Models::RowPtr<Models::ShopPrice> price)
      : PopupInitializeBaseData("Shop", "TradeConfirm"), ShopProduct(std::move(product)), ShopPrice(std::move(price)) {}
  Models::RowPtr<Models::ShopProduct> ShopProduct;
  // The price current at the click. It is only displayed: the request for the trade carries the
  // product's id and no price.
  Models::RowPtr<Models::ShopPrice> ShopPrice;
};

class TradeConfirmPopup : public Popup::PopupOf<TradeConfirmPopupInitializeData> {
  FIELDS(TradeConfirmPopup, (Ref<Engine::Label>, title), (Ref<Icons::IconView>, tradeProductIconView), (Ref<Engine::Label>, productName),
         (Ref<Engine::Label>, productEffect), (Ref<Engine::Label>, description), (Ref<CurrencyView>, cost),
         (Ref<Engine::Button>, yesButton))

protected:
  void Initialize(const TradeConfirmPopupInitializeData& data) override;

private:
  // Takes the product by value, so that the coroutine still has it after its waits.
  Routine StartTrade(Models::RowPtr<Models::ShopProduct> product);
};

}  // namespace Radez::QV::UI
