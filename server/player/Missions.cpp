#include "server/player/Missions.h"

#include "protocol/api/Missions.h"
#include "protocol/records/Account.h"
#include "protocol/records/Heroes.h"
#include "protocol/records/Items.h"
#include "protocol/records/Quests.h"
#include "protocol/records/Worlds.h"
#include "protocol/tables/Account.h"
#include "protocol/tables/Heroes.h"
#include "protocol/tables/Missions.h"
#include "protocol/tables/Quests.h"
#include "server/Records.h"
#include "server/friends/Friends.h"
#include "server/player/Rewards.h"
#include "server/player/Visits.h"
#include "server/quests/Progress.h"

namespace Radez::QV::Server {

using namespace Protocol;

namespace {

Round RoundOf(const PlayerClock& clock, const Mission& mission) {
  switch (static_cast<CycleType>(mission.CycleType)) {
    case CycleType::CycleDaily:
    case CycleType::CycleEventDaily: return clock.Day();
    case CycleType::CycleWeekly: return clock.Week();
    case CycleType::CycleMonthly: return clock.Month();
    default: return {};
  }
}

Engine::DateTime ExpiryOf(const Call& call, const PlayerClock& clock, const Mission& mission) {
  const std::optional<std::int64_t> roundEnd = RoundOf(clock, mission).EndsAt;
  const Engine::DateTime end = mission.EndedAt.Ticks == 0 ? Engine::DateTime::Latest : mission.EndedAt;
  if (!roundEnd || (mission.EndedAt.Ticks != 0 && end.ToUnixSeconds() < static_cast<double>(*roundEnd))) return end;
  return call.Time(*roundEnd - call.Now);
}

// The player's missions as they stand now: new ones join, those of a past round begin anew, and one that follows another waits for its
// reward. It goes on from where that one stood, if both count the same.
std::vector<StoredMission> Current(Call& call) {
  std::vector<StoredMission> stored = call.Load<StoredMission>();
  std::erase_if(stored, [&](const StoredMission& each) {
    const Mission* mission = call.Masters.Find<Mission>(each.MissionId);
    return !mission || !call.IsWithin(mission->StartedAt, mission->EndedAt);
  });
  const PlayerClock clock = call.Clock();
  const std::vector<UserAreaLevel> levels = call.Load<UserAreaLevel>();
  for (const Mission& mission : call.Masters.Rows<Mission>()) {
    const StoredMission* before = FindRow(stored, &StoredMission::MissionId, mission.FromMissionId);
    if (!call.IsWithin(mission.StartedAt, mission.EndedAt) || (mission.FromMissionId != 0 && (!before || !before->IsPaid))) continue;
    const std::int64_t cycle = RoundOf(clock, mission).FirstDay;
    StoredMission* found = FindRow(stored, &StoredMission::MissionId, mission.Id);
    if (!found) {
      const bool goesOn = before && mission.Inherited;
      const std::uint32_t amount = goesOn ? before->Amount : 0;
      found = &stored.emplace_back(StoredMission{.Id = NextId(stored), .MissionId = mission.Id, .Amount = amount, .Cycle = cycle});
    } else if (found->Cycle != cycle) {
      *found = {.Id = found->Id, .MissionId = mission.Id, .Cycle = cycle};
    }
    // What was won before the mission came counts as well.
    if (mission.MissionType == NumberOf(MissionType::MaxTargetAreaLevelProgress))
      if (const UserAreaLevel* level = FindRow(levels, &UserAreaLevel::AreaLevelId, mission.MissionTargetId))
        found->Amount = std::max<std::uint32_t>(found->Amount, level->ProgressAmount);
  }
  return stored;
}

bool Waits(const Call& call, const StoredMission& stored) {
  return !stored.IsPaid && stored.Amount >= call.Masters.Get<Mission>(stored.MissionId).GoalAmount;
}

bool HasSetOut(Call& call) {
  return std::ranges::any_of(call.Load<UserQuest>(), [](const UserQuest& quest) {
    return quest.QuestId != TutorialQuestId && quest.Status >= NumberOf(QuestStatus::Cleared);
  });
}

// Only who has come to the last level of his stage, and has all that the next one asks for.
bool CanEvolve(const Call& call, const UserHero& hero) {
  const HeroEvolution& stage = call.Masters.Get<HeroEvolution>(hero.HeroEvolutionId);
  if (hero.Level < call.Masters.Get<HeroLevelupExp>(stage.HeroLevelupExpId).MaxLevel) return false;
  const auto& stages = call.Masters.Rows<HeroEvolution>();
  const auto next = std::ranges::find_if(
      stages, [&](const HeroEvolution& each) { return each.HeroId == hero.HeroId && each.EvolutionLevel == stage.EvolutionLevel + 1; });
  if (next == stages.end()) return false;
  const std::vector<UserWallet> wallets = call.Load<UserWallet>();
  const UserWallet* gold = FindRow(wallets, &UserWallet::WalletType, NumberOf(WalletType::Gold));
  const std::vector<UserItem> items = call.Load<UserItem>();
  return gold && gold->Amount >= next->GoldCost &&
         std::ranges::all_of(call.Masters.Rows<HeroEvolutionItem>(), [&](const HeroEvolutionItem& need) {
           const UserItem* stack = FindRow(items, &UserItem::ItemId, need.ItemId);
           return need.HeroEvolutionId != next->Id || (stack && stack->Amount >= need.Amount);
         });
}

bool CanBeDone(Call& call, const Mission& mission) {
  switch (static_cast<MissionType>(mission.MissionType)) {
    case MissionType::CountEvolveHero:
      return std::ranges::any_of(call.Load<UserHero>(), [&](const UserHero& hero) { return CanEvolve(call, hero); });
    case MissionType::MaxTargetAreaLevelProgress: return HasWonRoad(call) && NextIn(call, mission.MissionTargetId);
    default: return true;
  }
}

// What the button of the missions shows: the first that has a picture and can be done now. 0 for none: then the road calls, as it does
// until the first quest on it is won.
std::uint16_t PickupOf(Call& call, const std::vector<StoredMission>& stored) {
  if (!HasSetOut(call)) return 0;
  for (const Mission& mission : call.Masters.Rows<Mission>()) {
    const StoredMission* found = mission.PickupId ? FindRow(stored, &StoredMission::MissionId, mission.Id) : nullptr;
    if (!found || found->IsPaid || Waits(call, *found)) continue;
    if (CanBeDone(call, mission)) return mission.PickupId;
  }
  return 0;
}

// The header's badge counts what waits to be taken.
void Keep(Call& call, const std::vector<StoredMission>& stored) {
  call.Save(stored);
  const auto waiting = std::ranges::count_if(stored, [&](const StoredMission& each) { return Waits(call, each); });
  call.Change<UserParam>([&](UserParam& params) {
    params.AchievedMissionsCount = static_cast<std::uint16_t>(waiting);
    params.NewMission = std::ranges::any_of(stored, [](const StoredMission& each) { return !each.IsSeen; });
    params.MissionPickupId = PickupOf(call, stored);
  });
}

// What is paid goes on counting, for the mission that follows it.
void Advance(Call& call, MissionType type, std::uint32_t target, const std::function<std::uint32_t(std::uint32_t)>& next) {
  std::vector<StoredMission> stored = Current(call);
  for (StoredMission& each : stored) {
    const Mission& mission = call.Masters.Get<Mission>(each.MissionId);
    if (mission.MissionType == NumberOf(type) && (mission.MissionTargetId == 0 || mission.MissionTargetId == target))
      each.Amount = next(each.Amount);
  }
  Keep(call, stored);
}

// Where the player can see to it; empty when that is nowhere in particular.
std::string LinkTo(const Call& call, const Mission& mission) {
  using enum MissionType;
  const auto type = static_cast<MissionType>(mission.MissionType);
  if (type == MaxFollowsCount) {
    const std::vector<std::uint64_t> strangers = Strangers(call);  // the search begins with one whom the player can find there
    return "popup?category=Friend&label=IDSearch&account_id=" + (strangers.empty() ? "" : std::to_string(strangers.front()));
  }
  if (type == CountBatchDownload) return "popup?category=Option&label=BatchDownload";
  if (type == MaxHeroesCount || type == CountLotGacha) return "scene?name=GachaScene&type=Top";
  if (type >= CountEnhancePlacement && type <= MaxTargetPlacementLevel) return "scene?name=HomeScene&type=TownEdit";
  if (type == CountGainZadezede) return "scene?name=HomeScene&type=Top";
  if (type == CountUpdateParty) return "scene?name=HeroScene&type=HeroTop";
  if (type >= CountEnhanceHero && type <= MaxHeroAwakeningLevel) return "scene?name=HeroScene&type=HeroSelect";
  if (type == CountExchangeWeapon) return "scene?name=HeroScene&type=EquipTop";
  if (type == CountEvolveAccessory) return "scene?name=HeroScene&type=AccessoryGrowup";
  if (type >= CountEnhanceWeapon && type <= MaxWeaponAwakeningLevel) return "scene?name=HeroScene&type=WeaponGrowup";
  if (type == MaxTargetAreaLevelProgress)
    if (const Quest* next = NextIn(call, mission.MissionTargetId))
      return "scene?name=QuestScene&type=QuestSelect&id=" + std::to_string(next->Id);
  const bool isFought = (type >= CountClearBattle && type <= RecordMaxDamage) || type == MaxTargetAreaLevelProgress;
  return isFought || type == MaxUserRank || type == CountConsumeStamina ? "scene?name=QuestScene&type=Top" : "";
}

MissionsListResponse List(Call& call, const MissionsListRequest&) {
  CountVisit(call);
  const std::vector<StoredMission> stored = Current(call);
  Keep(call, stored);
  const PlayerClock clock = call.Clock();
  MissionsListResponse response;
  for (const StoredMission& each : stored) {
    if (each.IsPaid) continue;
    const Mission& mission = call.Masters.Get<Mission>(each.MissionId);
    response.Payload.Missions.push_back({.UserMissionId = each.Id,
                                         .MissionId = each.MissionId,
                                         .Amount = std::min(each.Amount, mission.GoalAmount),
                                         .ExpiredAt = ExpiryOf(call, clock, mission),
                                         .Newed = !each.IsSeen,
                                         .Acceptable = Waits(call, each),
                                         .Scheme = LinkTo(call, mission)});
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

// For the one deed that only the device knows of.
ResponseBase Progress(Call& call, const MissionsProgressRequest& request) {
  if (request.MissionType != "batch_download") Refuse("BadCall");
  CountMission(call, MissionType::CountBatchDownload);
  return {};
}
const Answers<MissionsProgressRequest> progress(&Progress);

ResponseBase AcceptRewards(Call& call, const MissionsAcceptRewardsRequest& request) {
  std::vector<StoredMission> stored = Current(call);
  bool hasPaid = false;
  for (StoredMission& each : stored) {
    if (std::ranges::count(request.UserMissionIds, each.Id) == 0 || !Waits(call, each)) continue;
    const Mission& mission = call.Masters.Get<Mission>(each.MissionId);
    hasPaid = each.IsPaid = true;
    PutIntoBox(call, {mission.PresentType, mission.PresentId, mission.Amount}, PresentReason::Mission, mission.Id);
  }
  if (!hasPaid) Refuse("MissionOver");
  call.Save(stored);
  Keep(call, Current(call));
  return {};
}
const Answers<MissionsAcceptRewardsRequest> acceptRewards(&AcceptRewards);

}  // namespace

void CountMission(Call& call, MissionType type, std::uint32_t amount, std::uint32_t target) {
  Advance(call, type, target, [amount](std::uint32_t before) { return before + amount; });
}

void ReachMission(Call& call, MissionType type, std::uint32_t value, std::uint32_t target) {
  Advance(call, type, target, [value](std::uint32_t before) { return std::max(before, value); });
}

void PickMissionAnew(Call& call) { Keep(call, Current(call)); }

}  // namespace Radez::QV::Server
