/*
 * Declares a popup with a scrolling list and the cell that fills it. The scroller hands each cell
 * one RecoveryItem through SetData, and the cell does the rest by itself, from choosing its button
 * to asking the server.
 */
#pragma once
// What brings stamina back: it is used when the player has one, and bought for jewels when not.
#include "game/data/account/UserParams.h"
#include "game/screens/shops/CurrencyView.h"
#include "game/ui/lists/ScrollerControllerBase.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI {

using RecoveryItem = Models::RowPtr<Models::StaminaGainItem>;

class StaminaRecoveryItemCellView : public ScrollerCellViewBase {
  FIELDS(StaminaRecoveryItemCellView, (Ref<Icons::IconView>, iconView), (Ref<Engine::Label>, itemName), (Ref<Engine::Label>, recoveryValue),
         (Ref<Engine::Button>, useButton), (Ref<Engine::Button>, buyButton), (Ref<CurrencyView>, needCost))

public:
  void OnCreated() override;
  void SetData(const RecoveryItem& data);

private:
  // Reads the amount held afresh each time, so it may be called at any moment, even before
  // SetData.
  void Refresh();
  Routine OnClickedUseItemButton();
  Routine OnClickedBuyItemButton();
  // Takes the text by value, so that the coroutine has its own while the box is open.
  Routine TellSuccess(std::string message);

  // Empty until the first SetData; the click handlers use it unchecked.
  RecoveryItem recoveryItem;
};
using StaminaRecoveryItemScrollerController = ScrollerControllerBase<StaminaRecoveryItemCellView, RecoveryItem>;

class StaminaRecoveryItemPopup : public Popup::PopupOf<Popup::PopupInitializeBaseData> {
  FIELDS(StaminaRecoveryItemPopup, (Ref<CurrencyView>, possessionJewel), (StaminaRecoveryItemScrollerController, scrollerController))

protected:
  void Initialize(const Popup::PopupInitializeBaseData& data) override;
};

}  // namespace Radez::QV::UI
