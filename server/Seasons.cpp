#include "server/Seasons.h"

namespace Radez::QV::Server {

bool TurnSeason(Engine::DateTime& start, Engine::DateTime& end, std::int64_t now) {
  const Engine::DateTime firstStart = start.ToUniversal(), firstEnd = end.ToUniversal();
  if (start.Ticks == 0 || end.Ticks == 0 || firstEnd > firstStart.AddMonths(12)) return false;
  for (int year = 1; end.ToUnixSeconds() <= static_cast<double>(now) && firstEnd.AddMonths(12 * year) < Engine::DateTime::Latest; ++year) {
    start = firstStart.AddMonths(12 * year);
    end = firstEnd.AddMonths(12 * year);
  }
  return true;
}

}  // namespace Radez::QV::Server
