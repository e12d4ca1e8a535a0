#pragma once
// A list of quests, as the map's places, the events and the arena show it (templates/quests/QuestList).
#include "engine/ui/controls/Button.h"
#include "game/screens/quests/QuestClearReward.h"
#include "game/screens/quests/QuestMission.h"
#include "game/ui/lists/ScrollerControllerBase.h"

namespace Radez::QV::UI {

struct QuestCellData {
  QuestCellData(const Models::RowPtr<Models::UserQuest>& userQuest, bool isConsumeStamina);
  QuestCellData(Models::RowPtr<Models::Quest> quest, bool isConsumeStamina);  // one that the player has no record of

  // The highest list order first. A record whose quest the tables do not know is left out.
  static std::vector<QuestCellData> ListOf(const Models::RowList<Models::UserQuest>& userQuests);

  Models::RowPtr<Models::UserQuest> UserQuest;
  Models::RowPtr<Models::Quest> Quest;
  Present::PresentInfos Presents;  // for clearing it now
  Models::RowPtr<Models::QuestEnemy> BossEnemy;
  bool IsConsumeStamina;
};

// --- The three looks of a quest ---

class QuestViewBase : public Engine::Component {
  FIELDS(QuestViewBase, (Ref<Engine::Label>, questName), (QuestClearReward, questClearReward), (Ref<SceneObject>, statusNew),
         (Ref<SceneObject>, statusClear), (Ref<SceneObject>, statusComplete))  // each may be missing

public:
  virtual void Initialize(const QuestCellData& data);
  float Height() const;

protected:
  static std::string AverageClearTime(const Models::Quest& quest);

private:
  void RefreshStatus(const Models::RowPtr<Models::UserQuest>& userQuest) const;
};

class StoryQuestView : public QuestViewBase {
  FIELDS(StoryQuestView, (Ref<Engine::Label>, averageClearTime))

public:
  void Initialize(const QuestCellData& data) override;
};

class BattleQuestView : public QuestViewBase {
  FIELDS(BattleQuestView, (Ref<Engine::Label>, stamina), (Ref<Engine::Label>, averageClearTime), (QuestMissionStatus, missionStatus))

public:
  void Initialize(const QuestCellData& data) override;
};

// In the colour of its boss.
class PvEQuestView : public QuestViewBase {
  FIELDS(PvEQuestView, (Ref<Icons::IconView>, bossIconView), (Ref<Engine::Label>, stamina), (Ref<Engine::Label>, questLevel),
         (QuestMissionStatus, missionStatus), (Ref<Engine::Image>, backgroundFrame), (Ref<Engine::Image>, missionFrame))

public:
  void Initialize(const QuestCellData& data) override;

private:
  void ShowBoss(const Models::RowPtr<Models::QuestEnemy>& boss) const;
};

// --- The list ---

// A tap is told to the scene, as SelectQuestEvent.
class QuestCellView : public ScrollerCellViewBase {
  FIELDS(QuestCellView, (Ref<Engine::Button>, button), (Ref<BattleQuestView>, battleQuest), (Ref<PvEQuestView>, pveQuest),
         (Ref<StoryQuestView>, storyQuest))

public:
  void OnCreated() override;
  void OnDestroyed() override;
  void SetData(const QuestCellData& data);
  float HeightFor(const Models::Quest& quest) const;

private:
  Ref<QuestViewBase> ViewFor(const Models::Quest& quest) const;  // none for a kind that is not known

  Models::RowPtr<Models::UserQuest> userQuest;
  bool isGuided = false;  // the tutorial points at it
};

class QuestScrollerController : public ScrollerControllerBase<QuestCellView, QuestCellData> {
public:
  float GetCellViewSize(Engine::ListView& list, int dataIndex) override;
  Observable<Unit> LoadIcons() const;  // of the registered quests: their rewards and bosses
};

}  // namespace Radez::QV::UI
