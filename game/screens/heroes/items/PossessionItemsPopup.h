/*
 * Shows the stacks of items that the player owns, one cell to a stack, in a popup that swaps the
 * whole list when the tab changes.
 */
#pragma once
#include "game/data/Fwd.h"
#include "game/data/Table.h"
#include "game/ui/TabGroup.h"
#include "game/ui/icons/Icon.h"
#include "game/ui/lists/ScrollerControllerBase.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI {

class PossessionItemCellView : public ScrollerCellViewBase {
  FIELDS(PossessionItemCellView, (Ref<Icons::IconView>, iconView), (Ref<Engine::Label>, nameText), (Ref<Engine::Label>, description))

public:
  // Const because it changes only the widgets that the fields refer to; the cell keeps no stack of
  // its own.
  void SetData(const Models::RowPtr<Models::UserItem>& stack) const;
};

struct PossessionItemsScrollerController : ScrollerControllerBase<PossessionItemCellView, Models::RowPtr<Models::UserItem>> {};

namespace Popup {

// The player's bag: supplies on one tab, what heroes and equipment grow by on the other.
class PossessionItemsPopup : public PopupOf<PopupInitializeBaseData> {
  // emptyCaution is shown while the chosen tab has no stack with an amount above zero.
  FIELDS(PossessionItemsPopup, (Ref<TabGroup>, tabGroup), (PossessionItemsScrollerController, scrollerController),
         (Ref<SceneObject>, emptyCaution))

protected:
  void Initialize(const PopupInitializeBaseData& data) override;

private:
  // Replaces all cells, so it can be called again with another list at any tab change.
  void ShowList(const Models::RowList<Models::UserItem>& stacks);
};

}  // namespace Popup
}  // namespace Radez::QV::UI
