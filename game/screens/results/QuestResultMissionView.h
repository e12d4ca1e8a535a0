#pragma once
#include "game/screens/quests/QuestMission.h"
#include "game/screens/results/QuestResultView.h"

namespace Radez::QV::UI {

// How the battle went: its time, the enemies that fell, a stamp on each mission that is achieved, and the reward for all three.
class QuestResultMissionView : public QuestResultView {
public:
  class RecordGroup : public QuestResultSubView {
    FIELDS(RecordGroup, (Ref<Engine::Label>, clearTime), (Ref<Engine::Label>, knockoutEnemyCount))

  public:
    void Setup(std::uint32_t seconds, std::uint16_t knockouts) const;

  protected:
    Routine WaitForPlaying() override { return MoveIn(); }
  };

  class MissionStatusGroup : public QuestResultSubView {
    FIELDS(MissionStatusGroup, (Ref<QuestMissionResult>, mission1), (Ref<QuestMissionResult>, mission2),
           (Ref<QuestMissionResult>, mission3))

  public:
    void Setup(const std::vector<Protocol::QuestCompleteMissionViewModelData>& missions);

  protected:
    Routine WaitForPlaying() override;

  private:
    std::array<Ref<QuestMissionResult>, 3> Widgets() const { return {mission1, mission2, mission3}; }

    bool isEmptyMission = false;  // missions come in threes, or not at all
  };

private:
  FIELDS(QuestResultMissionView, (RecordGroup, recordGroup), (MissionStatusGroup, missionStatusGroup),
         (RewardPopupGroup, missionCompleteGroup))

public:
  bool Setup(const ResultPopupInitializeData& data) override;
};

}  // namespace Radez::QV::UI
