/*
 * Works out how many more Zadezede fit into the town and when it will be full, from the server's
 * limits and the rows at hand.
 */
#include "game/data/town/Zadezedes.h"

#include "game/data/account/GlobalLimits.h"

namespace Radez::QV::Models {

REGISTER_TABLE(Zadezede)
REGISTER_TABLE(UserZadezede)
REGISTER_TABLE(UserZadezedeSchedule)

namespace {

std::int64_t LimitOrZero(Protocol::LimitKey key) {
  const auto limit = GlobalLimit::Get(key);
  return limit ? limit->Value : 0;
}

}  // namespace

std::int32_t UserZadezede::Count() { return static_cast<std::int32_t>(UserZadezedes::All().size()); }
RowPtr<Zadezede> UserZadezede::Zadezede() const { return Zadezedes::First<&Zadezede::Id>(ZadezedeId); }

std::int32_t UserZadezedeSchedule::SpawnableRemainingCount() {
  return static_cast<std::int32_t>(LimitOrZero(Protocol::LimitKey::ZadezedeMaxCount) - UserZadezede::Count());
}

std::int32_t UserZadezedeSchedule::MaxZadezedeRemainingSeconds() {
  // With a limit of 10, 7 present and 600 seconds between them, 3 × 600 gives 1800. A full town
  // gives 0, an overfull one a negative number.
  return static_cast<std::int32_t>(LimitOrZero(Protocol::LimitKey::ZadezedeIntervalSec) * SpawnableRemainingCount());
}

std::optional<Engine::DateTime> UserZadezedeSchedule::MaxZadezedeTime() {
  // Only the first schedule row is used.
  const auto schedule = UserZadezedeSchedules::All().First();
  if (!schedule) return {};
  return schedule->AppearedAt + std::chrono::seconds(MaxZadezedeRemainingSeconds());
}

}  // namespace Radez::QV::Models
