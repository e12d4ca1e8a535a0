#pragma once
// The Zadezede that carry items. The server lets them come, one after the other, until the town is full; those that hold only gold and
// mana are the device's own affair.
#include "game/data/Table.h"
#include "protocol/records/Town.h"
#include "protocol/tables/Town.h"

namespace Radez::QV::Models {

struct Zadezede : Protocol::Zadezede {
  Protocol::ZadezedeKind ToZadezedeType() const { return static_cast<Protocol::ZadezedeKind>(ZadezedeType); }
};
struct Zadezedes : Table<Zadezede> {
  using Zadezede = Models::Zadezede;
  using ZadezedeType = Protocol::ZadezedeKind;
};

struct UserZadezede : Protocol::UserZadezede {
  static std::int32_t Count();
  RowPtr<Models::Zadezede> Zadezede() const;
};
struct UserZadezedes : Table<UserZadezede> {
  using UserZadezede = Models::UserZadezede;
};

struct UserZadezedeSchedule : Protocol::UserZadezedeSchedule {
  // Below 0 in a town that holds too many. A limit that is missing counts as 0.
  static std::int32_t SpawnableRemainingCount();
  static std::int32_t MaxZadezedeRemainingSeconds();
  static std::optional<Engine::DateTime> MaxZadezedeTime();  // when the town is full; none without a schedule
};
struct UserZadezedeSchedules : Table<UserZadezedeSchedule> {
  using UserZadezedeSchedule = Models::UserZadezedeSchedule;
};

}  // namespace Radez::QV::Models
