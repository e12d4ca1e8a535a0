#pragma once
// The shops that are open, and the way into one of them.
#include "game/screens/shops/CurrencyView.h"
#include "game/ui/lists/ScrollerControllerBase.h"
#include "game/ui/lists/TermCellViewBase.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI {

void OpenTradeShopList();
// Once the server has told how the player's trades stand. Nothing happens for none.
Routine OpenTradeShop(Models::RowPtr<Models::Shop> shop);

struct TradeShopCellData : ICellData {
  explicit TradeShopCellData(Models::RowPtr<Models::Shop> shop) : Shop(std::move(shop)) {}
  Models::RowPtr<Models::Shop> Shop;
};

class TradeShopCellView : public TermCellViewBase {
  FIELDS(TradeShopCellView, (Ref<CurrencyView>, possession), (Ref<Engine::Transform>, flash))

public:
  void SetData(std::shared_ptr<const ICellData> data) override;
  // One light passes over all cells in step.
  void SetFlashTween(const Ref<Engine::Transform>& value) { sharedFlashTween = value; }
  void OnFrame() override;

protected:
  void Prepare() override;

private:
  const Models::RowPtr<Models::Shop>& Shop() const { return static_cast<const TradeShopCellData&>(*CellData()).Shop; }
  void RefreshShop();

  Ref<Engine::Transform> sharedFlashTween;
};

class TradeShopScrollerController : public ScrollerControllerBase<TradeShopCellView, std::shared_ptr<const ICellData>> {
  FIELDS(TradeShopScrollerController, (Ref<Engine::Transform>, sharedFlashTween))

protected:
  void Fill(TradeShopCellView& view, const CellData& data) override;
};

struct TradeShopListPopupInitializeData : Popup::PopupInitializeBaseData {
  TradeShopListPopupInitializeData() : PopupInitializeBaseData("Shop", "TradeShopList") {}
};

class TradeShopListPopup : public Popup::PopupOf<TradeShopListPopupInitializeData> {
  FIELDS(TradeShopListPopup, (TradeShopScrollerController, scrollerController))

protected:
  void Initialize(const TradeShopListPopupInitializeData& data) override;
};

}  // namespace Radez::QV::UI
