#include "server/Missions.h"

#include "protocol/api/Missions.h"
#include "protocol/tables/Account.h"
#include "protocol/tables/Missions.h"
#include "server/Records.h"
#include "server/Rewards.h"

namespace Radez::QV::Server {

using namespace Protocol;

namespace {

constexpr std::uint8_t dailyCycle = 2;

// The player's missions as they stand now: new ones join, daily ones begin anew, and one that follows another waits for its reward.
std::vector<StoredMission> Current(Call& call, const std::vector<Mission>& missions) {
  std::vector<StoredMission> stored = call.Load<StoredMission>();
  const std::int64_t today = GameDay(call.Now);
  const auto find = [&](std::uint32_t id) {
    return std::find_if(stored.begin(), stored.end(), [id](const StoredMission& each) { return each.MissionId == id; });
  };
  for (const Mission& mission : missions) {
    if (const auto before = find(mission.FromMissionId); mission.FromMissionId != 0 && (before == stored.end() || !before->IsPaid))
      continue;
    const auto found = find(mission.Id);
    if (found == stored.end()) {
      StoredMission added;
      added.Id = NextId(stored);
      added.MissionId = mission.Id;
      added.Day = today;
      stored.push_back(added);
    } else if (mission.CycleType == dailyCycle && found->Day != today) {
      found->Amount = 0;
      found->IsPaid = found->IsSeen = false;
      found->Day = today;
    }
  }
  return stored;
}

const Mission* Find(const std::vector<Mission>& missions, std::uint32_t id) {
  const auto found = std::find_if(missions.begin(), missions.end(), [id](const Mission& each) { return each.Id == id; });
  return found == missions.end() ? nullptr : &*found;
}

// The header's badge counts what waits to be taken.
void Keep(Call& call, const std::vector<StoredMission>& stored, const std::vector<Mission>& missions) {
  call.Save(stored);
  const auto waiting = std::count_if(stored.begin(), stored.end(), [&](const StoredMission& each) {
    const Mission* mission = Find(missions, each.MissionId);
    return mission && !each.IsPaid && each.Amount >= mission->GoalAmount;
  });
  call.Change<UserParam>([&](UserParam& params) {
    params.AchievedMissionsCount = static_cast<std::uint16_t>(waiting);
    params.NewMission = std::ranges::any_of(stored, [](const StoredMission& each) { return !each.IsSeen; });
  });
}

MissionsListResponse List(Call& call, const MissionsListRequest&) {
  const std::vector<Mission> missions = call.Masters.Rows<Mission>();
  const std::vector<StoredMission> stored = Current(call, missions);
  Keep(call, stored, missions);
  MissionsListResponse response;
  for (const StoredMission& each : stored) {
    const Mission* mission = Find(missions, each.MissionId);
    if (!mission || each.IsPaid) continue;
    response.Payload.Missions.push_back({.UserMissionId = each.Id,
                                         .MissionId = each.MissionId,
                                         .Amount = std::min(each.Amount, mission->GoalAmount),
                                         .ExpiredAt = mission->EndedAt.Ticks == 0 ? Engine::DateTime::Latest : mission->EndedAt,
                                         .Newed = !each.IsSeen,
                                         .Acceptable = each.Amount >= mission->GoalAmount,
                                         .Scheme = ""});
  }
  return response;
}
const Answers<MissionsListRequest> list(&List);

ResponseBase Confirm(Call& call, const MissionsConfirmRequest&) {
  std::vector<StoredMission> stored = call.Load<StoredMission>();
  for (StoredMission& each : stored) each.IsSeen = true;
  call.Save(stored);
  call.Change<UserParam>([&](UserParam& params) {
    params.NewMission = false;
    params.MissionConfirmedAt = call.Time();
  });
  return {};
}
const Answers<MissionsConfirmRequest> confirm(&Confirm);

ResponseBase AcceptRewards(Call& call, const MissionsAcceptRewardsRequest& request) {
  const std::vector<Mission> missions = call.Masters.Rows<Mission>();
  std::vector<StoredMission> stored = Current(call, missions);
  for (StoredMission& each : stored) {
    const Mission* mission = Find(missions, each.MissionId);
    const bool isAsked = std::find(request.UserMissionIds.begin(), request.UserMissionIds.end(), each.Id) != request.UserMissionIds.end();
    if (!isAsked || !mission || each.IsPaid || each.Amount < mission->GoalAmount) continue;
    each.IsPaid = true;
    PutIntoBox(call, {mission->PresentType, mission->PresentId, mission->Amount}, PresentReason::Mission, mission->Id);
  }
  Keep(call, stored, missions);
  return {};
}
const Answers<MissionsAcceptRewardsRequest> acceptRewards(&AcceptRewards);

}  // namespace

void CountMission(Call& call, MissionType type, std::uint32_t amount) {
  const std::vector<Mission> missions = call.Masters.Rows<Mission>();
  std::vector<StoredMission> stored = Current(call, missions);
  for (StoredMission& each : stored) {
    const Mission* mission = Find(missions, each.MissionId);
    if (mission && mission->MissionType == static_cast<std::uint16_t>(type) && !each.IsPaid) each.Amount += amount;
  }
  Keep(call, stored, missions);
}

}  // namespace Radez::QV::Server
