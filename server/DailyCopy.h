#pragma once
// The players' records are one file. A copy of it lies beside it, new each day and made while the server goes on.
#include "server/Database.h"

namespace Radez::QV::Server::DailyCopy {

inline constexpr std::chrono::hours Age{24};  // from which on it is made anew

void Make(const Engine::Path& records);
bool IsDue(const Engine::Path& records);

// Damaged records are set aside, and the copy takes their place; without one all players begin anew.
struct Opened {
  Database Records;
  bool AreOfTheCopy = false;
};
Opened Open(const Engine::Path& records);

}  // namespace Radez::QV::Server::DailyCopy
