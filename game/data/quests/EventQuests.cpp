#include "game/data/quests/EventQuests.h"

#include "engine/data/Text.h"
#include "game/data/quests/Quests.h"
#include "game/data/quests/Worlds.h"
#include "game/data/shops/Shops.h"
#include "game/foundation/time/Times.h"
#include "protocol/AssetNamingConventions.h"

namespace Radez::QV::Models {

REGISTER_TABLE(EventQuest)
REGISTER_TABLE(EventQuestOpenTerm)
REGISTER_TABLE(NoAreaEventQuestLevel)

using AssetManagements::AssetNamingConventions;
using Engine::DateTime;
using TimeManagements::Times;

bool EventQuest::InSession() const { return TimeManagements::Session::IsIn(StartedAt, EndedAt); }
bool EventQuest::IsFinished() const { return EndedAt.Ticks != 0 && Times::IsPast(EndedAt); }
bool EventQuest::IsOpen() const {
  if (!HasTerm()) return true;
  const RowPtr<EventQuestOpenTerm> term = NearestOpenTerm();
  return term && Times::IsBetween(term->NearestStartedAt(), term->NearestEndedAt());
}
RowPtr<EventQuestOpenTerm> EventQuest::NearestOpenTerm() const {
  return EventQuestOpenTerms()
      .Where([this](const EventQuestOpenTerm& term) {
        const DateTime start = term.NearestStartedAt();
        if (Times::IsPast(start) && Times::IsPast(term.NearestEndedAt())) return false;
        return !HasPeriod() || start < EndedAt;
      })
      .OrderBy([](const EventQuestOpenTerm& term) { return static_cast<std::uint64_t>(term.NearestStartedAt().Ticks); })
      .First();
}

std::string EventQuest::EventAssetPath(std::string_view fileName) const {
  return Engine::Format("/{0}/{1}-{2}/{3}", "event_quests", Digest, Id, fileName);
}
std::string EventQuest::TopicBannerPath() const { return EventAssetPath(AssetNamingConventions::EventQuestTopicBanner()); }
std::string EventQuest::ListBannerPath() const { return EventAssetPath(AssetNamingConventions::EventQuestListBanner()); }
std::optional<Protocol::Announce> EventQuest::Announce() const {
  if (!Information) return std::nullopt;
  return Engine::Unpack<Protocol::Announce>(*Information);
}

RowList<EventQuestOpenTerm> EventQuest::EventQuestOpenTerms() const {
  return EventQuestOpenTerms::Every<&EventQuestOpenTerm::EventQuestId>(Id);
}
RowList<NoAreaEventQuestLevel> EventQuest::NoAreaEventQuestLevels() const {
  return NoAreaEventQuestLevels::Every<&NoAreaEventQuestLevel::EventQuestId>(Id);
}
RowPtr<Area> EventQuest::Area() const { return Areas::First<&Area::EventQuestId>(Id); }
RowPtr<Shop> EventQuest::Shop() const { return Shops::First<&Shop::Id>(ShopId); }

namespace {

// Orders go upwards, ranks downwards.
std::uint64_t Falling(std::uint16_t rank) { return UINT16_MAX - rank; }

RowList<EventQuest> InTabOrder(const RowList<EventQuest>& events) {
  return events.OrderBy([](const EventQuest& event) { return SortKey{event.IsAccessible() ? 0u : 1u, Falling(event.EventOrder)}; });
}
RowList<EventQuest> Topics(bool isMultiplay) {
  return EventQuests::InSessionQuests()
      .Where(
          [=](const EventQuest& event) { return event.TopicOrder != 0 && event.IsMultiplayEvent() == isMultiplay && event.IsAccessible(); })
      .OrderBy([](const EventQuest& event) { return Falling(event.TopicOrder); });
}

}  // namespace

RowList<EventQuest> EventQuests::InSessionQuests() { return All().Where(std::mem_fn(&EventQuest::InSession)); }
RowList<EventQuest> EventQuests::EventTabQuests() {
  return InTabOrder(InSessionQuests().Where([](const EventQuest& event) {
    using enum Protocol::EventCategory;
    return event.IsMatchEventCategory(CategoryPermanent) || event.IsMatchEventCategory(CategoryEvent) ||
           event.IsMatchEventCategory(CategoryAdvent);
  }));
}
RowList<EventQuest> EventQuests::DayOfWeekTabQuests() {
  return InTabOrder(
      InSessionQuests().Where([](const EventQuest& event) { return event.IsMatchEventCategory(EventCategory::CategoryDayOfWeek); }));
}
RowList<EventQuest> EventQuests::PvEQuests() {
  return InSessionQuests().Where(std::mem_fn(&EventQuest::IsMultiplayEvent)).OrderBy([](const EventQuest& event) {
    return Falling(event.EventOrder);
  });
}
RowList<EventQuest> EventQuests::DisplayTopicSoloEventQuests() { return Topics(false); }
RowList<EventQuest> EventQuests::DisplayTopicPvEEventQuests() { return Topics(true); }

DateTime EventQuestOpenTerm::ConvertNearestDateTime(std::uint8_t hour, std::uint8_t minute) const {
  const DateTime now = Times::Now();
  const int weekday = EventQuestOpenTerms::ConvertDayOfWeek(DayOfWeek);
  const auto on = [](DateTime day, std::uint8_t hours, std::uint8_t minutes) {
    DateTime time = day.Midnight() + std::chrono::hours(hours) + std::chrono::minutes(minutes);
    time.Kind = Engine::ClockKind::Unspecified;
    return time;
  };
  if (now.Weekday() == weekday && !Times::IsPast(on(now, ToHour, ToMinute))) return on(now, hour, minute);
  return on(EventQuestOpenTerms::NearestDayOfWeekDateTime(now, weekday, true), hour, minute);
}
RowPtr<EventQuest> EventQuestOpenTerm::EventQuest() const { return EventQuests::First<&EventQuest::Id>(EventQuestId); }

int EventQuestOpenTerms::ConvertDayOfWeek(std::uint8_t dayOfWeek) { return dayOfWeek <= 6 ? dayOfWeek : 0; }
DateTime EventQuestOpenTerms::NearestDayOfWeekDateTime(DateTime targetDay, int weekday, bool skipTargetDay) {
  if (targetDay.Weekday() == weekday && !skipTargetDay) return targetDay;
  return targetDay.AddDays((weekday - targetDay.Weekday() + 6) % 7 + 1);
}

RowPtr<EventQuest> NoAreaEventQuestLevel::EventQuest() const { return EventQuests::First<&EventQuest::Id>(EventQuestId); }
RowList<Quest> NoAreaEventQuestLevel::Quests() const { return Quests::Every<&Quest::NoAreaEventQuestLevelId>(Id); }

}  // namespace Radez::QV::Models
