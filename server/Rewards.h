#pragma once
#include "protocol/tables/Items.h"
#include "server/Call.h"

namespace Radez::QV::Server {

using Protocol::PresentType;
enum class PresentReason : std::uint8_t { Mission = 1, LoginBonus = 24, StartCampaign = 32 };

struct Reward {
  std::uint8_t Type;
  std::uint32_t Id;
  std::uint32_t Amount;
};

// Gives the player what he has won. False when the game has no such thing.
bool Pay(Call& call, const Reward& reward);
// Puts it into the present box, where it waits.
void PutIntoBox(Call& call, const Reward& reward, PresentReason reason, std::uint32_t reasonId = 0);
// The days by which missions and bonuses count begin at four in the morning.
std::int64_t GameDay(std::int64_t unixSeconds);

}  // namespace Radez::QV::Server
