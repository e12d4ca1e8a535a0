#pragma once
// What begins and ends within one year comes back each year: an event, a draw, a shop, a login sheet, a notice. What has only an end is
// over for good.
#include <optional>

#include "engine/data/DateTime.h"

namespace Radez::QV::Server {

// Moves both by whole years, until the end is still to come; what lasts all year loses its end. Tells when they move again, or nothing when
// they have no season.
std::optional<std::int64_t> TurnSeason(Engine::DateTime& start, Engine::DateTime& end, std::int64_t now);

}  // namespace Radez::QV::Server
