#pragma once
#include "server/Call.h"

namespace Radez::QV::Server {

// What a mission counts: the numbers of its table.
enum class MissionType : std::uint16_t {
  MaxUserRank = 1,
  MaxFollowsCount,
  CountLoginDay,
  CountConsumeStamina,
  CountEditComment,
  CountUpdateParty
};

// Something that missions may wait for has happened.
void CountMission(Call& call, MissionType type, std::uint32_t amount = 1);

}  // namespace Radez::QV::Server
