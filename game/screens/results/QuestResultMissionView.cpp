/*
 * Shows how a battle went and what its missions brought. Setup fills three steps and queues them
 * in playing order: the record moves in and leads on by itself, the mission card waits for a tap,
 * and the reward popup comes last. Story quests do not get this view.
 */
#include "game/screens/results/QuestResultMissionView.h"

#include "engine/data/Localization.h"

namespace Radez::QV::UI {

REGISTER(QuestResultMissionView)

bool QuestResultMissionView::Setup(const ResultPopupInitializeData& data) {
  if (IsStory(data)) return false;
  const auto& payload = data.Response.Payload;
  recordGroup.Setup(payload.ClearTime, payload.KnockoutEnemyCount);
  missionStatusGroup.Setup(payload.Missions);
  missionCompleteGroup.Setup(data, Protocol::RewardReason::QuestAllMissionsClear);
  AddSubView(recordGroup, Afterwards::GoOn);
  AddSubView(missionStatusGroup, Afterwards::WaitForTap);
  AddSubView(missionCompleteGroup, Afterwards::GoOn);
  return true;
}

void QuestResultMissionView::RecordGroup::Setup(std::uint32_t seconds, std::uint16_t knockouts) const {
  // 125 seconds are shown as minutes 2 and seconds 05, while 59 stays in seconds alone.
  clearTime->SetText(seconds < 60 ? Engine::Localize("Words/Second", seconds)
                                  : Engine::Localize("Words/MinuteSecond", seconds / 60, Engine::Format("{0:D2}", seconds % 60)));
  knockoutEnemyCount->SetText(std::to_string(knockouts));
}

void QuestResultMissionView::MissionStatusGroup::Setup(const std::vector<Protocol::QuestCompleteMissionViewModelData>& missions) {
  using enum Protocol::QuestsCompleteResponse::MissionClearType;
  // The widgets are filled by index, so any count but three drops the whole card; its step then
  // ends without moving in, yet the view still waits for the tap.
  isEmptyMission = missions.size() != Widgets().size();
  if (isEmptyMission) return;
  for (std::size_t i = 0; i < missions.size(); ++i) {
    const std::uint8_t status = missions[i].ClearStatus;
    if (const auto mission = Models::QuestMissions::First<&Models::QuestMission::Id>(missions[i].QuestMissionId))
      Widgets()[i]->Initialize(*mission, !Models::IsMember(status, NotCleared), Models::IsMember(status, ClearJustNow));
  }
}

Routine QuestResultMissionView::MissionStatusGroup::WaitForPlaying() {
  if (isEmptyMission) co_return;
  co_await MoveIn();
  for (const Ref<QuestMissionResult>& widget : Widgets()) {
    widget->PlayStamp();
    co_await UntilOrSkipped([widget] { return widget->IsStamped().Value(); });
    // A skip ends the wait before the stamp is down, and it holds for the rest of the loop, so
    // each remaining stamp is played and completed at once.
    if (!widget->IsStamped().Value()) widget->ForceCompleteStamp();
  }
}

}  // namespace Radez::QV::UI
