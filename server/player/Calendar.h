#pragma once
// The game's days begin at four in the morning, its weeks on Monday. Times are seconds since 1970.
#include <cstdint>
#include <optional>

namespace Radez::QV::Server {

std::int64_t GameDay(std::int64_t time);

// The day, week or month that a mission or a shop's limit counts in. One that is left as it is made never ends.
struct Round {
  static Round Day(std::int64_t time);
  static Round Week(std::int64_t time);
  static Round Month(std::int64_t time);

  std::int64_t FirstDay = 0;
  std::optional<std::int64_t> EndsAt;
};

}  // namespace Radez::QV::Server
