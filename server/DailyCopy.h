#pragma once
// The players' records are one file. A copy of it lies beside it, new each day and made while the server goes on.
#include "server/Database.h"

namespace Radez::QV::Server::DailyCopy {

inline constexpr std::chrono::hours Age{20};  // from which on it is made anew: who plays each evening has one of the last

void Make(const Engine::Path& records);
bool IsDue(const Engine::Path& records);

// Damaged records are set aside, and the copy takes their place; without one all players begin anew. So it is with records that a power cut
// has emptied or lost, which would pass for those of a new server.
struct Opened {
  Database Records;
  bool AreOfTheCopy = false;
};
Opened Open(const Engine::Path& records);

}  // namespace Radez::QV::Server::DailyCopy
