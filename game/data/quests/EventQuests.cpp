/*
 * Decides which events the player can see and enter now, and in what order they are listed. An
 * event must be inside its period and, if it has weekly terms, inside the nearest of them;
 * IsAccessible joins the two tests. The lists start from the events in session, narrow them by
 * category and sort them by falling rank. The answers depend on the clock at the moment of the
 * call, so a list has to be asked for again to follow the time.
 */
#include "game/data/quests/EventQuests.h"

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
// Zero ticks mean that no end is set. Without the first test such an event would count as long
// over.
bool EventQuest::IsFinished() const { return EndedAt.Ticks != 0 && Times::IsPast(EndedAt); }
bool EventQuest::IsOpen() const {
  // An event without terms is open at any hour; its period is tested apart, by InSession.
  if (!HasTerm()) return true;
  // No term is left when each has run out or starts only after the event's end, and then the event
  // is closed.
  const RowPtr<EventQuestOpenTerm> term = NearestOpenTerm();
  return term && term->IsOpenAt(Times::Now());
}
RowPtr<EventQuestOpenTerm> EventQuest::NearestOpenTerm() const {
  return EventQuestOpenTerms()
      .Where([this](const EventQuestOpenTerm& term) {
        const DateTime start = term.NearestStartedAt();
        // Only a window whose start and end both lie behind is dropped. One that is running has a
        // past start too, but its end is still to come.
        if (Times::IsPast(start) && Times::IsPast(term.NearestEndedAt())) return false;
        // Without a full period EndedAt may be zero, and the comparison would then throw out every
        // term. With one, a window that starts at the very end is already too late.
        return !HasPeriod() || start < EndedAt;
      })
      .OrderBy([](const EventQuestOpenTerm& term) { return static_cast<std::uint64_t>(term.NearestStartedAt().Ticks); })
      .First();
}

std::string EventQuest::EventAssetPath(std::string_view fileName) const {
  return AssetNamingConventions::EventQuestAsset(Digest, Id, fileName);
}
std::string EventQuest::TopicBannerPath() const { return EventAssetPath(AssetNamingConventions::EventQuestTopicBanner()); }
std::string EventQuest::ListBannerPath() const { return EventAssetPath(AssetNamingConventions::EventQuestListBanner()); }
std::optional<Protocol::Announce> EventQuest::Announce() const {
  // An event may come without a page; otherwise the page is unpacked from the row at each call.
  if (!Information) return std::nullopt;
  return Engine::Unpack<Protocol::Announce>(*Information);
}

RowList<EventQuestOpenTerm> EventQuest::EventQuestOpenTerms() const {
  return EventQuestOpenTerms::Every<&EventQuestOpenTerm::EventQuestId>(Id);
}
RowList<NoAreaEventQuestLevel> EventQuest::NoAreaEventQuestLevels() const {
  return NoAreaEventQuestLevels::Every<&NoAreaEventQuestLevel::EventQuestId>(Id);
}
// The link runs the other way here: the area names its event, while for the shop below the event
// names the shop.
RowPtr<Area> EventQuest::Area() const { return Areas::First<&Area::EventQuestId>(Id); }
RowPtr<Shop> EventQuest::Shop() const { return Shops::First<&Shop::Id>(ShopId); }

namespace {

// Orders go upwards, ranks downwards.
std::uint64_t Falling(std::uint16_t rank) { return UINT16_MAX - rank; }

RowList<EventQuest> InTabOrder(const RowList<EventQuest>& events) {
  // Open events come first, and within each group the higher EventOrder. Orders 10 and 3 give the
  // keys 65525 and 65532, so 10 stands before 3, but an open event with order 3 still stands
  // before a closed one with 10.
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
  // Sorted by rank alone: unlike in the tabs, a closed event keeps its place among the open ones.
  return InSessionQuests().Where(std::mem_fn(&EventQuest::IsMultiplayEvent)).OrderBy([](const EventQuest& event) {
    return Falling(event.EventOrder);
  });
}
RowList<EventQuest> EventQuests::DisplayTopicSoloEventQuests() { return Topics(false); }
RowList<EventQuest> EventQuests::DisplayTopicPvEEventQuests() { return Topics(true); }

DateTime EventQuestOpenTerm::ConvertNearestDateTime(std::uint8_t hour, std::uint8_t minute) const {
  return OnNearestDay(Times::Now(), hour, minute);
}
RowPtr<EventQuest> EventQuestOpenTerm::EventQuest() const { return EventQuests::First<&EventQuest::Id>(EventQuestId); }

int EventQuestOpenTerms::ConvertDayOfWeek(std::uint8_t dayOfWeek) { return EventQuestOpenTerm::WeekdayOf(dayOfWeek); }
DateTime EventQuestOpenTerms::NearestDayOfWeekDateTime(DateTime targetDay, int weekday, bool skipTargetDay) {
  // A day that already falls on the weekday is given back unchanged, with its time of day, unless
  // the caller wants it skipped.
  if (targetDay.Weekday() == weekday && !skipTargetDay) return targetDay;
  return EventQuestOpenTerm::NextWeekday(targetDay, weekday);
}

RowPtr<EventQuest> NoAreaEventQuestLevel::EventQuest() const { return EventQuests::First<&EventQuest::Id>(EventQuestId); }
RowList<Quest> NoAreaEventQuestLevel::Quests() const { return Quests::Every<&Quest::NoAreaEventQuestLevelId>(Id); }

}  // namespace Radez::QV::Models
