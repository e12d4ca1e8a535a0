#include "server/quests/Progress.h"

#include "protocol/records/Quests.h"
#include "protocol/records/Worlds.h"
#include "protocol/tables/Worlds.h"
#include "server/player/Missions.h"

namespace Radez::QV::Server {

using namespace Protocol;

namespace {

using Records = std::vector<UserQuest>;

bool IsCleared(const UserQuest* record) { return record && record->Status >= NumberOf(QuestStatus::Cleared); }
bool IsShrine(const Location& place) { return place.LocationType == NumberOf(LocationType::Shrine); }

std::uint8_t MissionsOf(const Quest& quest) {
  return static_cast<std::uint8_t>((quest.QuestMission1Id ? 1 : 0) | (quest.QuestMission2Id ? 2 : 0) | (quest.QuestMission3Id ? 4 : 0));
}

// The cleared share of a level's quests; shrines do not count.
float ShareCleared(const Call& call, const Records& records, std::uint16_t levelId) {
  int all = 0, cleared = 0;
  for (const Quest& quest : call.Masters.Rows<Quest>()) {
    const Location* place = call.Masters.Find<Location>(quest.LocationId);
    if (!place || place->AreaLevelId != levelId || IsShrine(*place)) continue;
    ++all;
    cleared += IsCleared(FindRow(records, &UserQuest::QuestId, quest.Id));
  }
  return all == 0 ? 0 : static_cast<float>(cleared) / static_cast<float>(all);
}

// None for a place where the player has no quest yet.
std::optional<LocationStatus> StatusOf(const Call& call, const Records& records, const Location& place) {
  int open = 0, fresh = 0, cleared = 0, completed = 0;
  for (const UserQuest& record : records) {
    const Quest* quest = call.Masters.Find<Quest>(record.QuestId);
    if (!quest || quest->LocationId != place.Id) continue;
    ++open;
    fresh += record.Status == NumberOf(QuestStatus::Newed);
    cleared += IsCleared(&record);
    completed += record.Status == NumberOf(QuestStatus::Completed);
  }
  if (open == 0) return std::nullopt;
  using enum LocationStatus;
  return completed == open ? Completed : cleared == open ? Cleared : fresh > 0 ? Newed : Opened;
}

// The road goes on with the next battle, at the lowest difficulty; stories and side quests lie beside it.
auto OrderOnRoad(const Quest& quest) {
  return std::tuple(quest.Difficulty, quest.QuestType == NumberOf(QuestType::Story), quest.ListOrder);
}

bool IsBesideRoad(const Call& call, const Quest& quest) {
  return quest.FromQuestId != 0 && std::ranges::any_of(call.Masters.Rows<Quest>(), [&](const Quest& other) {
           return other.FromQuestId == quest.FromQuestId && OrderOnRoad(other) < OrderOnRoad(quest);
         });
}

bool Open(Records& records, const Quest& quest) {
  if (FindRow(records, &UserQuest::QuestId, quest.Id)) return false;
  records.push_back({quest.Id, NumberOf(QuestStatus::Newed), 0});
  return true;
}

}  // namespace

bool IsOn(const Call& call, const EventQuest& event) {
  bool hasTerms = false, isInTerm = false;
  const Engine::DateTime now = call.LocalTime();
  for (const EventQuestOpenTerm& term : call.Masters.Rows<EventQuestOpenTerm>()) {
    hasTerms |= term.EventQuestId == event.Id;
    isInTerm |= term.EventQuestId == event.Id && term.IsOpenAt(now);
  }
  return call.IsWithin(event.StartedAt, event.EndedAt) && (isInTerm || !hasTerms);
}

Engine::DateTime ClosesAt(const Call& call, const EventQuest& event) {
  constexpr std::int64_t day = 24 * 3600;
  Engine::DateTime end = event.EndedAt.Ticks > 0 ? event.EndedAt.ToUniversal() : call.Time(day);
  const Engine::DateTime now = call.LocalTime();
  for (const EventQuestOpenTerm& term : call.Masters.Rows<EventQuestOpenTerm>())
    if (term.EventQuestId == event.Id && term.IsOpenAt(now))
      end = std::min(end, call.Time() + (term.OnNearestDay(now, term.ToHour, term.ToMinute) - now));
  return end;
}

std::uint32_t EventOf(const Call& call, const Quest& quest) {
  if (const auto* level = call.Masters.Find<NoAreaEventQuestLevel>(quest.NoAreaEventQuestLevelId)) return level->EventQuestId;
  const Area* area = call.Masters.Find<Area>(AddressOf(call, quest).AreaId);
  return area ? area->EventQuestId : 0;
}

bool IsOpen(const Call& call, const Quest& quest) {
  const Records records = call.Load<UserQuest>();
  const UserQuest* record = FindRow(records, &UserQuest::QuestId, quest.Id);
  // The tutorial's world is left for good. Its battle costs nothing, and would pay on and on.
  if (!record || (quest.Id == TutorialQuestId && IsCleared(record))) return false;
  const EventQuest* event = call.Masters.Find<EventQuest>(EventOf(call, quest));
  return !event || IsOn(call, *event);
}

QuestCompleteAddressViewModelData AddressOf(const Call& call, const Quest& quest) {
  const Location* place = call.Masters.Find<Location>(quest.LocationId);
  if (!place) return {.QuestId = quest.Id};
  return {quest.Id, place->Id, place->AreaLevelId, call.Masters.Get<AreaLevel>(place->AreaLevelId).AreaId};
}

void NoteStart(Call& call, const Quest& quest) {
  Records records = call.Load<UserQuest>();
  UserQuest* record = FindRow(records, &UserQuest::QuestId, quest.Id);
  if (!record || record->Status != NumberOf(QuestStatus::Newed)) return;
  record->Status = NumberOf(QuestStatus::Opened);
  call.Save(records);
  RefreshPlaces(call);
}

Clearing Clear(Call& call, const Quest& quest, std::uint8_t achievedMissions) {
  Records records = call.Load<UserQuest>();
  Open(records, quest);
  UserQuest& record = *FindRow(records, &UserQuest::QuestId, quest.Id);
  Clearing clearing{.IsFirst = !IsCleared(&record), .MissionsBefore = record.MissionStatuses};
  record.MissionStatuses |= achievedMissions;
  const bool hasAll = record.MissionStatuses == MissionsOf(quest);
  clearing.CompletesMissions = hasAll && record.MissionStatuses != clearing.MissionsBefore;
  record.Status = NumberOf(hasAll ? QuestStatus::Completed : QuestStatus::Cleared);
  clearing.QuestsCleared = std::ranges::count_if(records, [](const UserQuest& each) { return IsCleared(&each); });

  for (const Quest& next : call.Masters.Rows<Quest>())
    if (next.FromQuestId == quest.Id && Open(records, next) && (!clearing.Next || OrderOnRoad(next) < OrderOnRoad(*clearing.Next)))
      clearing.Next = &next;

  for (const ShrineCondition& condition : call.Masters.Rows<ShrineCondition>()) {
    if (100 * ShareCleared(call, records, condition.AreaLevelId) < condition.ProgressPercent) continue;
    bool hasOpened = false;
    for (const Quest& trial : call.Masters.Rows<Quest>())
      hasOpened |= trial.LocationId == condition.LocationId && trial.FromQuestId == 0 && Open(records, trial);
    if (hasOpened) clearing.OpenedShrines.push_back(condition.LocationId);
  }
  call.Save(records);
  RefreshPlaces(call);
  if (const Location* place = call.Masters.Find<Location>(quest.LocationId)) {
    const float share = ShareCleared(call, records, place->AreaLevelId);
    ReachMission(call, MissionType::MaxTargetAreaLevelProgress, static_cast<std::uint32_t>(100 * share), place->AreaLevelId);
    clearing.FinishesArea = clearing.IsFirst && share == 1 && !IsShrine(*place);
    clearing.FinishesPlace = clearing.IsFirst && std::ranges::all_of(call.Masters.Rows<Quest>(), [&](const Quest& each) {
                               return each.LocationId != place->Id || IsCleared(FindRow(records, &UserQuest::QuestId, each.Id));
                             });
  }
  return clearing;
}

bool HasWonRoad(const Call& call) {
  const Records records = call.Load<UserQuest>();
  return std::ranges::all_of(call.Masters.Rows<Quest>(), [&](const Quest& quest) {
    const Location* place = call.Masters.Find<Location>(quest.LocationId);
    const bool isOnRoad = place && !IsShrine(*place) && quest.Difficulty == 1 && quest.QuestType == NumberOf(QuestType::Battle);
    return !isOnRoad || EventOf(call, quest) != 0 || IsCleared(FindRow(records, &UserQuest::QuestId, quest.Id)) ||
           IsBesideRoad(call, quest);
  });
}

const Quest* NextIn(const Call& call, std::uint32_t levelId) {
  const Records records = call.Load<UserQuest>();
  for (const Quest& quest : call.Masters.Rows<Quest>()) {
    const UserQuest* record = FindRow(records, &UserQuest::QuestId, quest.Id);
    const Location* place = record && !IsCleared(record) ? call.Masters.Find<Location>(quest.LocationId) : nullptr;
    if (place && place->AreaLevelId == levelId && !IsShrine(*place)) return &quest;
  }
  return nullptr;
}

void OpenEvents(Call& call) {
  Records records = call.Load<UserQuest>();
  const auto isFirst = [&](const Quest& quest) { return quest.FromQuestId == 0 && quest.NoAreaEventQuestLevelId != 0; };
  bool hasChanged = std::erase_if(records, [&](const UserQuest& record) { return !call.Masters.Find<Quest>(record.QuestId); }) > 0;
  for (const Quest& quest : call.Masters.Rows<Quest>())
    hasChanged |= (isFirst(quest) || IsCleared(FindRow(records, &UserQuest::QuestId, quest.FromQuestId))) && Open(records, quest);
  // Who stands behind a quest has won it, although it may have had another id then.
  for (const Quest& quest : call.Masters.Rows<Quest>()) {
    UserQuest* before = FindRow(records, &UserQuest::QuestId, quest.FromQuestId);
    if (!before || IsCleared(before) || !FindRow(records, &UserQuest::QuestId, quest.Id)) continue;
    before->Status = NumberOf(QuestStatus::Cleared);
    hasChanged = true;
  }
  if (!hasChanged) return;
  call.Save(records);
  RefreshPlaces(call);
}

void RefreshPlaces(Call& call) {
  const Records records = call.Load<UserQuest>();
  std::vector<UserLocation> places;
  std::vector<UserAreaLevel> levels;
  for (const Location& place : call.Masters.Rows<Location>()) {
    const std::optional<LocationStatus> status = StatusOf(call, records, place);
    if (!status) continue;
    places.push_back({place.Id, NumberOf(*status)});
    if (FindRow(levels, &UserAreaLevel::AreaLevelId, place.AreaLevelId)) continue;
    const float whole = call.Masters.Get<AreaLevel>(place.AreaLevelId).ProgressAmount;
    levels.push_back({place.AreaLevelId, static_cast<std::uint16_t>(whole * ShareCleared(call, records, place.AreaLevelId))});
  }
  for (const Location& place : call.Masters.Rows<Location>())
    if (IsShrine(place) && FindRow(levels, &UserAreaLevel::AreaLevelId, place.AreaLevelId) &&
        !FindRow(places, &UserLocation::LocationId, place.Id))
      places.push_back({place.Id, NumberOf(LocationStatus::Locked)});
  call.Save(places);
  call.Save(levels);
}

}  // namespace Radez::QV::Server
