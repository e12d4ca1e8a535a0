#pragma once
// A player's days begin at four in the morning by the clock of his device, his weeks on Monday. Times are seconds since 1970.
#include <cstdint>
#include <optional>

#include "engine/data/DateTime.h"

namespace Radez::QV::Server {

// The day, week or month that a mission or a shop's limit counts in. It is known by its first day: its end moves with the player's zone and
// with summer time. One that is left as it is made never ends.
struct Round {
  std::int64_t FirstDay = 0;
  std::optional<std::int64_t> EndsAt;
};

// Which day a player has. One lasts twenty hours at least, so that no journey, and no hand at the device's clock, opens a second one.
struct PlayerClock {
  static constexpr std::string_view ShortName = "clock";
  FIELDS(PlayerClock, (std::int32_t, UtcOffset), (std::int64_t, Today), (std::int64_t, BeganAt))
  bool operator==(const PlayerClock&) const = default;

  // What it shows at a later moment, on a device with that offset.
  PlayerClock At(std::int64_t now, std::int32_t utcOffset) const;

  Round Day() const { return {Today, BeginningOf(Today + 1)}; }
  Round Week() const;
  Round Month() const;

private:
  std::int64_t BeginningOf(std::int64_t day) const;  // of one to come
};

}  // namespace Radez::QV::Server
