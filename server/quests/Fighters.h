#pragma once
// Players and their heroes as a battle needs them: with their stats worked out.
// Every hero is sent with a weapon and all three blocks of stats, so the records need not tell a missing one from an empty one.
#include "protocol/api/Battle.h"
#include "protocol/tables/Equips.h"
#include "protocol/tables/Heroes.h"
#include "server/Call.h"

namespace Radez::QV::Server {

// With the heroes of one of his parties, or of the one that he fought with last.
Protocol::Battle::User FighterOf(const Call& call, std::uint64_t account, std::optional<std::uint64_t> partyId = {});
// A hero whom nobody owns, with the weapon that suits his level: a resident's, or one that a quest lends.
Protocol::Battle::Hero LentHero(const Call& call, std::uint16_t heroId, std::uint16_t level);

}  // namespace Radez::QV::Server
