#pragma once
// Events: groups of quests that are offered for a while, on some days of the week, or always.
#include "game/data/Fwd.h"
#include "game/data/Table.h"
#include "protocol/api/Announces.h"
#include "protocol/tables/Quests.h"
#include "protocol/tables/Worlds.h"

namespace Radez::QV::Models {

struct EventQuest : Protocol::EventQuest {
  bool IsMatchEventCategory(Protocol::EventCategory category) const { return IsMember(EventCategory, category); }
  bool IsMatchEventType(Protocol::EventType type) const { return IsMember(EventType, type); }
  bool IsMultiplayEvent() const { return IsMatchEventCategory(Protocol::EventCategory::CategoryPve); }

  // The period is one span of time; inside it, terms may open and close the event each week.
  bool InSession() const;
  bool HasPeriod() const { return StartedAt.Ticks > 0 && EndedAt.Ticks > 0; }
  bool IsFinished() const;
  bool HasTerm() const { return !EventQuestOpenTerms().empty(); }
  bool IsOpen() const;
  bool IsAccessible() const { return InSession() && IsOpen(); }
  // The one that is open, or opens next. None when the event ends before.
  RowPtr<EventQuestOpenTerm> NearestOpenTerm() const;

  // On the content server.
  std::string EventAssetPath(std::string_view fileName) const;
  std::string TopicBannerPath() const;
  std::string ListBannerPath() const;
  std::optional<Protocol::Announce> Announce() const;  // the page that tells about it

  RowList<EventQuestOpenTerm> EventQuestOpenTerms() const;
  RowList<NoAreaEventQuestLevel> NoAreaEventQuestLevels() const;
  RowPtr<Models::Area> Area() const;
  RowPtr<Models::Shop> Shop() const;
};
struct EventQuests : Table<EventQuest> {
  using EventQuest = Models::EventQuest;
  using EventCategory = Protocol::EventCategory;
  using EventType = Protocol::EventType;

  // Those inside their period. Of a tab, the ones that are open come first.
  static RowList<EventQuest> InSessionQuests();
  static RowList<EventQuest> EventTabQuests();
  static RowList<EventQuest> DayOfWeekTabQuests();
  static RowList<EventQuest> PvEQuests();
  static RowList<EventQuest> DisplayTopicSoloEventQuests();
  static RowList<EventQuest> DisplayTopicPvEEventQuests();
};

// A window that opens once a week, by the player's clock. Its hours count from midnight, and may be 24 or more; yet it closes with its day.
struct EventQuestOpenTerm : Protocol::EventQuestOpenTerm {
  // Of today's window until it has ended, then of the next one.
  Engine::DateTime NearestStartedAt() const { return ConvertNearestDateTime(FromHour, FromMinute); }
  Engine::DateTime NearestEndedAt() const { return ConvertNearestDateTime(ToHour, ToMinute); }
  Engine::DateTime ConvertNearestDateTime(std::uint8_t hour, std::uint8_t minute) const;
  bool IsMatchDayOfWeek(Protocol::DayOfWeek day) const { return IsMember(DayOfWeek, day); }
  RowPtr<Models::EventQuest> EventQuest() const;
};
struct EventQuestOpenTerms : Table<EventQuestOpenTerm> {
  using EventQuestOpenTerm = Models::EventQuestOpenTerm;
  using DayOfWeek = Protocol::DayOfWeek;

  static int ConvertDayOfWeek(std::uint8_t dayOfWeek);
  static Engine::DateTime NearestDayOfWeekDateTime(Engine::DateTime targetDay, int weekday, bool skipTargetDay);
};

// The difficulties of an event that has no area on the map: its quests hang on them.
struct NoAreaEventQuestLevel : Protocol::NoAreaEventQuestLevel {
  bool IsMatchLevelType(Protocol::LevelType type) const { return IsMember(LevelType, type); }
  RowPtr<Models::EventQuest> EventQuest() const;
  RowList<Quest> Quests() const;
};
struct NoAreaEventQuestLevels : Table<NoAreaEventQuestLevel> {
  using NoAreaEventQuestLevel = Models::NoAreaEventQuestLevel;
  using LevelType = Protocol::LevelType;
};

}  // namespace Radez::QV::Models
