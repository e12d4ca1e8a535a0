#pragma once
// How far the player has come on the map, and what a cleared quest opens.
#include "protocol/api/Quests.h"
#include "protocol/tables/Quests.h"
#include "server/Call.h"

namespace Radez::QV::Server {

// The player may begin it now: it has been opened for him, and its event is on.
bool IsOpen(const Call& call, const Protocol::Quest& quest);
bool IsOn(const Call& call, const Protocol::EventQuest& event);
Engine::DateTime ClosesAt(const Call& call, const Protocol::EventQuest& event);  // of one that is on: its end, or that of today's hours
std::uint32_t EventOf(const Call& call, const Protocol::Quest& quest);           // 0 for none
Protocol::QuestCompleteAddressViewModelData AddressOf(const Call& call, const Protocol::Quest& quest);

// What was tried is no longer new.
void NoteStart(Call& call, const Protocol::Quest& quest);

struct Clearing {
  bool IsFirst = false;
  std::int64_t QuestsCleared = 0;   // with this one
  std::uint8_t MissionsBefore = 0;  // a bit for each
  bool CompletesMissions = false;
  // The last quest of its place that was left to clear, or of its area's level, shrines aside.
  bool FinishesPlace = false, FinishesArea = false;
  const Protocol::Quest* Next = nullptr;  // of those that it has opened, the one that the road goes on with
  std::vector<std::uint32_t> OpenedShrines;
};
Clearing Clear(Call& call, const Protocol::Quest& quest, std::uint8_t achievedMissions);

// Every battle of the road at its lowest difficulty, shrines aside. Stories and side quests may wait.
bool HasWonRoad(const Call& call);
// The first quest of that level that is open and not won yet; may be none.
const Protocol::Quest* NextIn(const Call& call, std::uint32_t levelId);

// The first quests of the events, and what lies behind a cleared quest, also where the content is younger than the account.
void OpenEvents(Call& call);

// The places that show the player's quests, and the locked shrines beside them. For a new player too.
void RefreshPlaces(Call& call);

}  // namespace Radez::QV::Server
