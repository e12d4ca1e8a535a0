#pragma once
#include <algorithm>
#include <cstdint>

namespace Radez::QV::Maps::Gimmicks {

// How many enemies of one spawner are due, have been asked for, and have come. The room's master alone asks, but every player counts along,
// so that anybody can take over: the new master makes up for what the last one still had in his queue, and not for what he has made.
class SpawnCount {
public:
  // --- What the map wants ---
  void AddDue() { ++due; }
  // The ticks of an interval are each player's own. The master's alone count; the others know that the first enemy must have come.
  void AddTick(bool isMaster) { due = isMaster ? askedFor + 1 : 1; }

  // --- What the master does about it ---
  bool IsAnyDue() const { return askedFor < due; }
  // Each number is one treasure, so those on their way have theirs already.
  std::int32_t AskForNext() { return ++askedFor; }

  // --- What becomes of it, for every player ---
  // They come one by one: a number far ahead, from a master who lies and leaves, must not end the coming of all others.
  void OnComing(std::int32_t number) { askedFor = std::clamp(number, askedFor, askedFor + 1); }
  void OnSpawned() { askedFor = std::max(askedFor, ++totalSpawned); }
  // Enemies have come before this player's own map wanted any: the master's runs ahead of it.
  bool IsMasterAhead() const { return due == 0 && askedFor > 0; }

  std::int32_t AskedFor() const { return askedFor; }
  std::int32_t TotalSpawned() const { return totalSpawned; }
  std::int32_t AboutToSpawn() const { return askedFor - totalSpawned; }

private:
  std::int32_t due = 0, askedFor = 0, totalSpawned = 0;
};

}  // namespace Radez::QV::Maps::Gimmicks
