#include "server/Seasons.h"

namespace Radez::QV::Server {

std::optional<std::int64_t> TurnSeason(Engine::DateTime& start, Engine::DateTime& end, std::int64_t now) {
  constexpr std::int64_t month = 30 * 24 * 3600;
  const Engine::DateTime firstStart = start.ToUniversal(), firstEnd = end.ToUniversal();
  if (start.Ticks == 0 || end.Ticks == 0 || firstEnd > firstStart.AddMonths(12)) return {};
  int years = 0;
  const auto endsAt = [&] { return static_cast<std::int64_t>(firstEnd.AddMonths(12 * years).ToUnixSeconds()); };
  while (endsAt() <= now && firstEnd.AddMonths(12 * (years + 1)) < Engine::DateTime::Latest) ++years;
  start = firstStart.AddMonths(12 * years);
  std::int64_t nextTurn = endsAt();
  // What lasts all year never closes: nobody who plays on through its last night is told that it has ended.
  if (firstEnd == firstStart.AddMonths(12)) {
    if (now < nextTurn - month)
      nextTurn -= month;
    else
      ++years;
  }
  end = firstEnd.AddMonths(12 * years);
  return nextTurn;
}

}  // namespace Radez::QV::Server
