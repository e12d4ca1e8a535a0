#include "game/screens/quests/QuestEnemyList.h"

#include "game/data/battle/Enemies.h"
#include "game/ui/icons/RowIcons.h"

namespace Radez::QV::UI {

REGISTER(QuestEnemyCellView)

std::vector<QuestEnemyCellData> QuestEnemyCellData::ListOf(const Models::Quest& quest) {
  std::vector<QuestEnemyCellData> cells;
  for (const auto row : Models::QuestEnemies::GetEnemies(quest))
    if (const auto enemy = row->Enemy(); enemy && enemy->IsMatchInfoType(Protocol::InfoType::Display)) cells.push_back({row});
  std::ranges::stable_sort(cells, {}, [](const QuestEnemyCellData& cell) {
    const Models::QuestEnemy& row = *cell.QuestEnemy;
    return std::tuple(!row.IsMatchEnemyRank(Protocol::EnemyRank::Boss), row.Enemy()->ElementType, -row.EnemyRank);
  });
  return cells;
}

void QuestEnemyCellView::SetData(const QuestEnemyCellData& data) {
  iconView->Icon().SetupBasicParts(Icons::IconOf(*data.QuestEnemy));
  type->SetActive(data.QuestEnemy->IsMatchEnemyRank(Protocol::EnemyRank::Boss));
}

void QuestEnemyScrollerController::Register(std::vector<QuestEnemyCellData> enemies) {
  ScrollerControllerBase::Register(std::move(enemies));
  std::vector<std::uint8_t> elements;
  for (const QuestEnemyCellData& cell : cells) elements.push_back(cell.QuestEnemy->Enemy()->ElementType);
  elementCounter.Refresh(elements);
}

}  // namespace Radez::QV::UI
