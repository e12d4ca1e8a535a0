#pragma once
// The other players: those with an account here, and the server's own residents, so that nobody is ever alone.
#include "protocol/api/Battle.h"
#include "server/Call.h"

namespace Radez::QV::Server {

// With his leader, and with what he is to the player. None for an unknown account, and for the player's own.
std::optional<Protocol::Battle::User> OtherPlayer(const Call& call, std::uint64_t account);
// The residents whom the player does not follow yet, those of about his rank first.
std::vector<std::uint64_t> Strangers(const Call& call);
// Those whom the player follows, then some strangers of about his rank.
std::vector<Protocol::Battle::User> OfferedHelpers(const Call& call);
// What the two are to each other.
Protocol::Battle::FollowType RelationTo(const Call& call, std::uint64_t account);
// A few residents follow every newcomer.
void WelcomeNewcomer(Call& call);

}  // namespace Radez::QV::Server
