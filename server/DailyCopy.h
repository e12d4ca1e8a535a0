#pragma once
// The players' records are one file. A copy of it lies beside it, new each day and made while the server goes on.
#include "server/Database.h"

namespace Radez::QV::Server::DailyCopy {

inline constexpr std::chrono::hours Age{20};  // from which on it is made anew: who plays each evening has one of the last

void Make(const Engine::Path& records);
bool IsDue(const Engine::Path& records);

// Damaged records are set aside, and the copy takes their place; without one all players begin anew. Records without a player are damaged
// too, as there is a copy only of those with one: a power cut may empty the file or its journal.
struct Opened {
  Database Records;
  bool AreOfTheCopy = false;
};
Opened Open(const Engine::Path& records);

}  // namespace Radez::QV::Server::DailyCopy
