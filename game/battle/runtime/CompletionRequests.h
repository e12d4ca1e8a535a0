#pragma once
// What the server is told of a battle that was won, as it stands at this moment. In a room each player tells his own.
#include "protocol/api/Coop.h"
#include "protocol/api/Quests.h"

namespace Radez::QV::Battle {

Protocol::QuestsCompleteRequest GetSoloQuestCompleteParameter();
Protocol::PveCompleteRequest GetPvEQuestCompleteParameter();

}  // namespace Radez::QV::Battle
