#pragma once
#include "game/menus/friends/OtherUserView.h"
#include "game/ui/lists/ScrollerControllerBase.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI {

struct QuestHelperCellData {
  Models::Battle::User Helper;
};

// The choice is told to the scene, as SelectQuestHelperEvent.
class QuestHelperCellView : public ScrollerCellViewBase {
  FIELDS(QuestHelperCellView, (OtherUserView, otherUserView), (OtherUserView::ButtonView, selectButtonView),
         (Ref<Engine::Button>, heroButton))

public:
  void OnCreated() override;
  void SetData(const QuestHelperCellData& data);

private:
  void OpenDetail() const;

  QuestHelperCellData cellData;
};

struct QuestHelperScrollerController : ScrollerControllerBase<QuestHelperCellView, QuestHelperCellData> {};

namespace Popup {

// Whose hero comes along. It stands in the quest scene.
class HelperSelectPopup : public PopupOf<PopupInitializeBaseData> {
  FIELDS(HelperSelectPopup, (QuestHelperScrollerController, scrollerController), (Ref<SceneObject>, emptyCaution))

protected:
  void Initialize(const PopupInitializeBaseData& data) override;

private:
  void RefreshHelperList();
};

}  // namespace Popup
}  // namespace Radez::QV::UI
