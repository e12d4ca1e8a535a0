#include "server/Seasons.h"

namespace Radez::QV::Server {

std::optional<std::int64_t> TurnSeason(Engine::DateTime& start, Engine::DateTime& end, std::int64_t now) {
  const Engine::DateTime firstStart = start.ToUniversal(), firstEnd = end.ToUniversal();
  if (start.Ticks == 0 || end.Ticks == 0 || firstEnd > firstStart.AddMonths(12)) return {};
  int years = 0;
  const auto endsAt = [&] { return static_cast<std::int64_t>(firstEnd.AddMonths(12 * years).ToUnixSeconds()); };
  while (endsAt() <= now && firstEnd.AddMonths(12 * (years + 1)) < Engine::DateTime::Latest) ++years;
  start = firstStart.AddMonths(12 * years);
  // What lasts all year never closes: nobody counts the months until its end, nor is told in its last night that it is over.
  const bool lastsAllYear = firstEnd == firstStart.AddMonths(12);
  end = lastsAllYear ? Engine::DateTime() : firstEnd.AddMonths(12 * years);
  return endsAt();
}

}  // namespace Radez::QV::Server
