#pragma once
#include "game/data/Fwd.h"
#include "game/data/Table.h"
#include "game/ui/icons/Icon.h"
#include "game/ui/lists/ScrollerControllerBase.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI {

struct ItemGettableQuestCellData {
  // Those that the player has come to, and of events only the ones that are being held.
  static std::vector<ItemGettableQuestCellData> SourcesOf(const Models::Item& item);

  Models::RowPtr<Models::Quest> Quest;
  Models::RowPtr<Models::EventQuest> EventQuest;  // none for a quest of the story
};

// A quest in which an item is found. A tap goes there.
class ItemGettableQuestCellView : public ScrollerCellViewBase {
  FIELDS(ItemGettableQuestCellView, (Ref<Engine::Label>, questName), (Ref<Engine::Label>, subtitle), (Ref<Engine::Label>, stamina),
         (Ref<SceneObject>, mainHeader), (Ref<SceneObject>, eventHeader), (Ref<SceneObject>, coopHeader), (Ref<Engine::Button>, button))

public:
  void OnCreated() override;
  void SetData(const ItemGettableQuestCellData& data);

private:
  static Routine JumpQuest(ItemGettableQuestCellData data);

  ItemGettableQuestCellData cellData;
};

struct ItemGettableQuestScrollerController : ScrollerControllerBase<ItemGettableQuestCellView, ItemGettableQuestCellData> {};

namespace Popup {

struct ItemDetailPopupInitializeData : PopupInitializeBaseData {
  ItemDetailPopupInitializeData(Models::RowPtr<Models::Item> item, Icons::IconInfo iconInfo)
      : PopupInitializeBaseData("Detail", "Item"), Item(std::move(item)), IconInfo(std::move(iconInfo)) {}

  Models::RowPtr<Models::Item> Item;
  Icons::IconInfo IconInfo;
};

// What an item is, and where it is found.
class ItemDetailPopup : public PopupOf<ItemDetailPopupInitializeData> {
  FIELDS(ItemDetailPopup, (Ref<Icons::IconView>, icon), (Ref<Engine::Label>, nameText), (Ref<Engine::Label>, description),
         (Ref<SceneObject>, questListRoot), (ItemGettableQuestScrollerController, scrollerController))

protected:
  void Initialize(const ItemDetailPopupInitializeData& data) override;
};

}  // namespace Popup
}  // namespace Radez::QV::UI
