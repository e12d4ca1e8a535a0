/*
 * Builds the entries of a quest list from the player's records or from bare quests, and shows each
 * in the look that fits its type. A scroller cell holds all three looks, switches on the matching
 * one and passes it the entry; a tap sends the player's record to the scene. The scroller asks its
 * prefab for each row's height, because the looks differ in size. LoadIcons covers the cells
 * registered so far, so registration comes first.
 */
#include "game/screens/quests/QuestCells.h"

#include "engine/data/Localization.h"
#include "engine/data/Log.h"
#include "game/app/bundles/AssetBundleManager.h"
#include "game/app/scenes/SceneRoot.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/app/scenes/ScreenChanger.h"
#include "game/data/battle/Enemies.h"
#include "game/data/quests/UserQuests.h"
#include "game/foundation/events/App.h"
#include "game/screens/worldmap/WorldMessages.h"
#include "game/ui/icons/RowIcons.h"
#include "game/ui/icons/SpritePackages.h"
#include "protocol/tables/Kinds.h"

namespace Radez::QV::UI {

REGISTER(StoryQuestView)
REGISTER(BattleQuestView)
REGISTER(PvEQuestView)
REGISTER(QuestCellView)

QuestCellData::QuestCellData(const Models::RowPtr<Models::UserQuest>& userQuest, bool isConsumeStamina)
    : QuestCellData(userQuest->Quest(), isConsumeStamina) {
  // The other constructor has already set the quest and its boss. Presents are filled only here,
  // so an entry without a record has none.
  UserQuest = userQuest;
  Presents = Present::PresentInfoGenerator::Generate(userQuest->ClearRewards());
}

QuestCellData::QuestCellData(Models::RowPtr<Models::Quest> quest, bool isConsumeStamina)
    : Quest(std::move(quest)), IsConsumeStamina(isConsumeStamina) {
  // A boss whose enemy row is not known is passed over, which lets the code below read Enemy() on
  // any BossEnemy without testing it.
  BossEnemy = Quest->QuestEnemies().First(
      [](const Models::QuestEnemy& enemy) { return enemy.IsMatchEnemyRank(Protocol::EnemyRank::Boss) && enemy.Enemy(); });
}

std::vector<QuestCellData> QuestCellData::ListOf(const Models::RowList<Models::UserQuest>& userQuests) {
  std::vector<QuestCellData> cells;
  for (const auto userQuest : userQuests) {
    // Tested before the entry is built, since its constructor reads through the quest at once.
    if (userQuest->Quest())
      cells.emplace_back(userQuest, true);
    else
      Engine::Log::Warn("the quest {} is not known, and is left out of the list", userQuest->QuestId);
  }
  // Stable, so quests of equal order keep the sequence of the records: orders 10, 30, 10 become
  // 30, then the first 10, then the second.
  std::ranges::stable_sort(cells, std::greater(), [](const QuestCellData& cell) { return cell.Quest->ListOrder; });
  return cells;
}

// --- The three looks of a quest ---

void QuestViewBase::Initialize(const QuestCellData& data) {
  questName->SetText(data.Quest->Name);
  RefreshStatus(data.UserQuest);
  // Without a record the reward counts as that of a first clear.
  questClearReward.Initialize(data.UserQuest ? data.UserQuest->NowRewardType() : Models::UserQuests::RewardType::FirstClear, data.Presents);
}

float QuestViewBase::Height() const { return Engine::RectTransform::Of(Transform())->SizeDelta().y; }

void QuestViewBase::RefreshStatus(const Models::RowPtr<Models::UserQuest>& userQuest) const {
  using enum Protocol::QuestStatus;
  // Without a record all marks go off, which also clears what an earlier entry left on.
  for (const auto& [mark, status] : {std::pair(statusNew, Newed), std::pair(statusClear, Cleared), std::pair(statusComplete, Completed)})
    if (mark) mark->SetActive(userQuest && userQuest->IsMatchStatus(status));
}

std::string QuestViewBase::AverageClearTime(const Models::Quest& quest) {
  // Whole minutes, rounded down: 59 stays in seconds, while 60 and 119 both read as 1 minute.
  return quest.ClearTime < 60 ? Engine::Localize("Words/AboutSeconds", quest.ClearTime)
                              : Engine::Localize("Words/AboutMinutes", quest.ClearTime / 60);
}

void StoryQuestView::Initialize(const QuestCellData& data) {
  QuestViewBase::Initialize(data);
  averageClearTime->SetText(AverageClearTime(*data.Quest));
}

void BattleQuestView::Initialize(const QuestCellData& data) {
  QuestViewBase::Initialize(data);
  stamina->SetText(std::to_string(data.Quest->StaminaCost));
  averageClearTime->SetText(AverageClearTime(*data.Quest));
  missionStatus.Refresh(data.UserQuest);
}

void PvEQuestView::Initialize(const QuestCellData& data) {
  QuestViewBase::Initialize(data);
  // Where the entry consumes no stamina the label reads 0, whatever the quest's own cost is.
  stamina->SetText(std::to_string(data.IsConsumeStamina ? data.Quest->StaminaCost : 0));
  questLevel->SetText(std::to_string(data.Quest->QuestLevel));
  missionStatus.Refresh(data.UserQuest);
  ShowBoss(data.BossEnemy);
}

void PvEQuestView::ShowBoss(const Models::RowPtr<Models::QuestEnemy>& boss) const {
  bossIconView->Host()->SetActive(static_cast<bool>(boss));
  if (boss) bossIconView->Icon().SetupBasicParts(Icons::IconOf(*boss));
  // Without a boss the frames are those of ElementNone, so both sprites are set anew on every call
  // and no colour of an earlier boss remains.
  const int element = boss ? boss->Enemy()->ElementType : static_cast<int>(Protocol::ElementType::ElementNone);
  backgroundFrame->SetSprite(SpritePackageManager::Instance().FindSprite(SpritePackageHash::PvEQuestBackgroundFrames, element));
  missionFrame->SetSprite(SpritePackageManager::Instance().FindSprite(SpritePackageHash::PvEQuestMissionFrames, element));
}

// --- The list ---

namespace {

Ref<SceneManagements::ScreenPresenterBase> PresentScreen() {
  const auto& root = SceneManagements::SceneRootManager::Instance().NowSceneRoot();
  return root ? root->ScreenChanger().NowScreen() : nullptr;
}

}  // namespace

void QuestCellView::OnCreated() {
  ScrollerCellViewBase::OnCreated();
  button->OnClick().Subscribe([this] { Events::SelectQuestEvent::Get(userQuest).PublishScene(); }).AddTo(this);
}

void QuestCellView::OnDestroyed() {
  // Only a cell that switched the guide on switches it off, so other cells going away leave it in
  // place.
  if (isGuided) Events::DisableGuideSymbolEvent::Get(PresentScreen()).PublishGlobal();
}

Ref<QuestViewBase> QuestCellView::ViewFor(const Models::Quest& quest) const {
  switch (static_cast<Protocol::QuestType>(quest.QuestType)) {
    case Protocol::QuestType::Story: return storyQuest;
    case Protocol::QuestType::Battle: return battleQuest;
    case Protocol::QuestType::Pve: return pveQuest;
  }
  // An empty view makes HeightFor fall back on the plain cell height, and SetData hide all three
  // looks.
  return {};
}

float QuestCellView::HeightFor(const Models::Quest& quest) const {
  const Ref<QuestViewBase> view = ViewFor(quest);
  return view ? view->Height() : CellHeight();
}

void QuestCellView::SetData(const QuestCellData& data) {
  userQuest = data.UserQuest;
  const Ref<QuestViewBase> shown = ViewFor(*data.Quest);
  for (const Ref<QuestViewBase>& view : std::initializer_list<Ref<QuestViewBase>>{storyQuest, battleQuest, pveQuest})
    view->Host()->SetActive(view == shown);
  if (shown) shown->Initialize(data);

  using enum Protocol::QuestStatus;
  // The guide points only at a tutorial battle that the player has a record of and that is still
  // new or opened; once cleared, it no longer qualifies.
  isGuided = data.Quest->IsMatchQuestType(Protocol::QuestType::Battle) && data.Quest->IsTutorial() && userQuest &&
             (userQuest->IsMatchStatus(Newed) || userQuest->IsMatchStatus(Opened));
  if (isGuided) Events::EnableGuideSymbolEvent::Get(PresentScreen(), Transform()).PublishGlobal();
}

float QuestScrollerController::GetCellViewSize(Engine::ListView&, int dataIndex) {
  // Measured on the prefab by the quest's type, so no cell has to be filled with the data first.
  return cellViewPrefab->HeightFor(*cells[static_cast<std::size_t>(dataIndex)].Quest);
}

Observable<Unit> QuestScrollerController::LoadIcons() const {
  std::vector<std::string> names;
  for (const QuestCellData& cell : cells) {
    for (const Present::PresentInfo& present : cell.Presents) names.push_back(present.IconInfo.AssetBundleName);
    if (cell.BossEnemy) names.push_back(cell.BossEnemy->Enemy()->IconAssetBundleName());
  }
  // With no names it completes at once, without going to the bundle manager.
  return names.empty() ? Engine::ReturnUnit() : AssetManagements::AssetBundleManager::Instance().LoadAll(names);
}

}  // namespace Radez::QV::UI
