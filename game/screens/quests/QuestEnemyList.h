#pragma once
// Whom the player will meet in a quest.
#include "game/data/quests/Quests.h"
#include "game/screens/quests/ElementCounter.h"
#include "game/ui/icons/Icon.h"
#include "game/ui/lists/ScrollerControllerBase.h"

namespace Radez::QV::UI {

struct QuestEnemyCellData {
  // Those that are shown beforehand: the bosses first, then element by element, the higher rank first.
  static std::vector<QuestEnemyCellData> ListOf(const Models::Quest& quest);

  Models::RowPtr<Models::QuestEnemy> QuestEnemy;
};

class QuestEnemyCellView : public ScrollerCellViewBase {
  FIELDS(QuestEnemyCellView, (Ref<Icons::IconView>, iconView), (Ref<SceneObject>, type))  // the mark of a boss

public:
  void SetData(const QuestEnemyCellData& data);
};

class QuestEnemyScrollerController : public ScrollerControllerBase<QuestEnemyCellView, QuestEnemyCellData> {
  FIELDS(QuestEnemyScrollerController, (ElementCounter, elementCounter))

public:
  void Register(std::vector<QuestEnemyCellData> enemies) override;
};

}  // namespace Radez::QV::UI
