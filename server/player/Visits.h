#pragma once
#include "server/Call.h"

namespace Radez::QV::Server {

// A day counts once, whether it begins with a login or finds the game open.
void CountVisit(Call& call);

}  // namespace Radez::QV::Server
