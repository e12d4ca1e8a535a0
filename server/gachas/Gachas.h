#pragma once
#include "server/Call.h"

namespace Radez::QV::Server {

// A new account gets what its player drew before he had one. A token that is not known here brings nothing.
void BringFirstDraw(Call& call, const std::string& token);

}  // namespace Radez::QV::Server
