#include "game/data/account/Missions.h"

#include "game/data/Words.h"
#include "game/foundation/time/Times.h"

namespace Radez::QV::Models {

REGISTER_TABLE(Mission)

bool Mission::InSession() const { return TimeManagements::Session::IsIn(StartedAt, EndedAt); }

// Missions without a cycle and those inside an event bear no label.
std::string Mission::CategoryName() const { return WordOf(MissionCategory - 1u, {"Daily", "Weekly", "Monthly", "Event"}); }

}  // namespace Radez::QV::Models
