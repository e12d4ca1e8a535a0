#pragma once
// What the server keeps of a player and the game never sees as a table.
#include "engine/data/Bytes.h"
#include "engine/data/DateTime.h"

namespace Radez::QV::Server {

struct StoredPresent {
  static constexpr std::string_view ShortName = "box";
  FIELDS(StoredPresent, (std::uint64_t, Id), (std::uint8_t, Type), (std::uint32_t, ThingId), (std::uint32_t, Amount),
         (std::uint8_t, ReasonType), (std::uint32_t, ReasonId), (Engine::DateTime, ExpiredAt))
};

struct StoredMission {
  static constexpr std::string_view ShortName = "tasks";
  FIELDS(StoredMission, (std::uint64_t, Id), (std::uint32_t, MissionId), (std::uint32_t, Amount), (bool, IsSeen), (bool, IsPaid),
         (std::int64_t, Cycle))
};

// How often and when the player came.
struct Visits {
  static constexpr std::string_view ShortName = "visits";
  FIELDS(Visits, (std::int64_t, LastDay), (std::uint32_t, Days), (std::int64_t, LastBonusDay), (std::uint32_t, Stamps))
};

// A login sheet's stamps in one season, which is told by its beginning. Visits counts those of the endless one.
struct StampedSheet {
  static constexpr std::string_view ShortName = "sheets";
  FIELDS(StampedSheet, (std::uint64_t, Id), (std::uint32_t, Stamps), (Engine::DateTime, Season))
};

// The round in which the player began to trade a product.
struct TradeRound {
  static constexpr std::string_view ShortName = "trade rounds";
  FIELDS(TradeRound, (std::uint64_t, ProductId), (std::int64_t, FirstDay))
};

// Until when the player's transfer code serves.
struct IssuedCode {
  static constexpr std::string_view ShortName = "code";
  FIELDS(IssuedCode, (std::int64_t, EndsAt, std::numeric_limits<std::int64_t>::max()))  // those of older servers never end
};

// The keys of devices that the account has left, so that these can be told.
struct FormerKey {
  static constexpr std::string_view ShortName = "former keys";
  static constexpr std::size_t MostKept = 10;
  FIELDS(FormerKey, (Engine::Bytes, Pad))
};

// The first row in which the column has the value, or null.
template <class Rows, class Column>
auto* FindRow(Rows& rows, Column column, std::uint64_t value) {
  const auto found = std::find_if(rows.begin(), rows.end(), [&](const auto& row) { return row.*column == value; });
  return found == rows.end() ? nullptr : &*found;
}

// For columns that hold the number of an enumeration's member.
template <class Enum>
constexpr auto NumberOf(Enum member) {
  return static_cast<std::underlying_type_t<Enum>>(member);
}

template <class Row>
std::uint64_t NextId(const std::vector<Row>& rows) {
  std::uint64_t last = 0;
  for (const Row& row : rows) last = std::max<std::uint64_t>(last, row.Id);
  return last + 1;
}

}  // namespace Radez::QV::Server
