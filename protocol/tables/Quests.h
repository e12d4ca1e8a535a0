/*
 * Describes quests and what hangs on them: enemies, rewards and win conditions refer to a quest by
 * QuestId, while the quest itself names its missions. Events have weekly opening windows in rows
 * of their own, tied by EventQuestId. The windows are the part with logic: a day number is turned
 * into a calendar weekday, the nearest window is found from it, and the time is checked against
 * that window.
 */
#pragma once
// Quests, their rewards and missions, and the player's progress.
#include "protocol/tables/Kinds.h"
#include "protocol/tables/Table.h"

namespace Radez::QV::Protocol {

// The three mission columns are numbered slots, and RewardReason has a value for clearing each of
// them, 5 to 7. Moving a mission to another slot therefore changes which reason belongs to it.
struct Quest {
  TABLE(Quests, "q", Master)
  FIELDS(Quest, (std::uint32_t, Id), (std::uint32_t, LocationId), (std::uint32_t, NoAreaEventQuestLevelId), (std::string, Name),
         (std::uint8_t, QuestType), (std::uint8_t, HelperType), (std::uint32_t, FromQuestId), (std::uint16_t, QuestMission1Id),
         (std::uint16_t, QuestMission2Id), (std::uint16_t, QuestMission3Id), (std::uint16_t, ThemeNo), (std::uint16_t, GeographyNo),
         (std::uint8_t, SituationNo), (std::uint8_t, TimezoneNo), (std::uint8_t, Difficulty), (std::uint16_t, ClearTime),
         (std::uint16_t, StaminaCost), (std::uint16_t, ContinueCost), (std::uint32_t, StoryCode), (std::uint32_t, UserExp),
         (std::uint32_t, HeroExp), (std::uint16_t, QuestLevel), (std::uint16_t, GraphicNo), (std::uint32_t, ListOrder),
         (std::uint16_t, MinionBrokenLevel), (std::uint16_t, MinionLevel), (std::uint16_t, KeyLevel), (std::uint16_t, BossLevel))
};

// Gives the enemy a level of its own, besides the quest's four level columns, which follow the
// order of EnemyRank.
struct QuestEnemy {
  TABLE(QuestEnemies, "qe", Master)
  FIELDS(QuestEnemy, (std::uint32_t, Id), (std::uint32_t, QuestId), (std::uint16_t, EnemyId), (std::uint8_t, EnemyRank),
         (std::uint16_t, Amount), (std::uint16_t, Level))
};

// Id has 64 bits here, unlike the 32 or 16 of the other tables in this header, so keep it in a
// variable of that width.
struct QuestReward {
  TABLE(QuestRewards, "qr", Master)
  FIELDS(QuestReward, (std::uint64_t, Id), (std::uint32_t, QuestId), (std::uint8_t, PresentType), (std::uint32_t, PresentId),
         (std::optional<Engine::Bytes>, OptionalData), (std::uint8_t, RewardReason), (std::uint32_t, Amount))
};

// Joins quests to win conditions, so several quests can share the text of one condition.
struct QuestWinCondition {
  TABLE(QuestWinConditions, "qw", Master)
  FIELDS(QuestWinCondition, (std::uint32_t, Id), (std::uint32_t, QuestId), (std::uint16_t, WinConditionId))
};

struct WinCondition {
  TABLE(WinConditions, "wc", Master)
  FIELDS(WinCondition, (std::uint16_t, Id), (std::string, Body))
};

// Both variables are text, even where a mission needs a number, so their reader has to parse them.
// The column QuestMissionType hides the struct of that name in here.
struct QuestMission {
  TABLE(QuestMissions, "qm", Master)
  FIELDS(QuestMission, (std::uint16_t, Id), (std::string, Name), (std::uint16_t, QuestMissionType), (std::string, Variables1),
         (std::string, Variables2))
};

struct QuestMissionType {
  TABLE(QuestMissionTypes, "qmt", Master)
  FIELDS(QuestMissionType, (std::uint16_t, Id), (std::string, Name))
};

// A row can also stand for getting nothing, by DropType NoDrop.
struct TreasureLineup {
  TABLE(TreasureLineups, "tl", Master)
  FIELDS(TreasureLineup, (std::uint32_t, Id), (std::uint32_t, TreasureId), (std::uint32_t, Weight), (std::uint8_t, DropType))
};

struct EventQuest {
  TABLE(EventQuests, "eq", Master)
  FIELDS(EventQuest, (std::uint32_t, Id), (std::string, Name), (std::uint8_t, EventCategory), (std::uint8_t, EventType),
         (Engine::DateTime, StartedAt), (Engine::DateTime, EndedAt), (std::uint16_t, TopicOrder), (std::uint16_t, EventOrder),
         (std::string, Digest), (std::uint32_t, ShopId), (std::optional<Engine::Bytes>, Information))
};

struct EventQuestOpenTerm {
  TABLE(EventQuestOpenTerms, "eqo", Master)
  FIELDS(EventQuestOpenTerm, (std::uint16_t, Id), (std::uint32_t, EventQuestId), (std::uint8_t, DayOfWeek), (std::uint8_t, DayOfMonth),
         (std::uint8_t, FromHour), (std::uint8_t, FromMinute), (std::uint8_t, ToHour), (std::uint8_t, ToMinute))

  // To the calendar's days, of which Sunday is 0. What is no day is a Sunday.
  static int WeekdayOf(std::uint8_t dayOfWeek) { return dayOfWeek <= 6 ? dayOfWeek : 0; }
  // Looks strictly after the given day and expects a weekday from 0 to 6, as WeekdayOf returns it.
  static Engine::DateTime NextWeekday(Engine::DateTime after, int weekday);

  // These go by the local clock. That time on the day of today's window until it has ended, then on that of the next one.
  Engine::DateTime OnNearestDay(Engine::DateTime now, std::uint8_t hour, std::uint8_t minute) const;
  // The start belongs to the window and the end does not. With Wednesday 10:00 to 12:00, it is
  // open at 10:00 and closed at 12:00. From 12:01 both edges lie on the next Wednesday, so the
  // start is still ahead.
  bool IsOpenAt(Engine::DateTime now) const;
};

// The battle of the first run.
inline constexpr std::uint32_t TutorialQuestId = 110110501;

}  // namespace Radez::QV::Protocol
