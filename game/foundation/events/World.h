/*
 * Declares message types for the world map, quest rooms and the arena. Each hands itself to
 * QVEvent and so has one shared message of its own, which Get fills and PublishScene sends. Those
 * without values only signal that something happened.
 */
#pragma once
// The world map, and the rooms in which players meet for a quest. All of the scene.
#include "game/foundation/QVEvent.h"

namespace Radez::QV::Events {

struct AirshipTakeOffOrderEvent : QVEvent<AirshipTakeOffOrderEvent> {};
struct ImmigrationAreaEvent : QVEvent<ImmigrationAreaEvent> {};
struct DepartureAreaEvent : QVEvent<DepartureAreaEvent> {};
struct MoveIntoTargetLocationEvent : QVEvent<MoveIntoTargetLocationEvent> {};
// Two bools in a row: Get(true, false) means visible with the tween not skipped. Swapped arguments
// would still compile.
struct ChangeLocationPointEvent : QVEvent<ChangeLocationPointEvent, bool, bool> {
  PARAMETERS(IsVisible, IsSkipTween)
};
struct RegionBeginScrollEvent : QVEvent<RegionBeginScrollEvent> {};
struct RegionEndScrollEvent : QVEvent<RegionEndScrollEvent> {};

struct PvECreateRoomFailedEvent : QVEvent<PvECreateRoomFailedEvent> {};
struct PvEJoinRoomFailedEvent : QVEvent<PvEJoinRoomFailedEvent> {};
struct PvERandomJoinRoomFailedEvent : QVEvent<PvERandomJoinRoomFailedEvent> {};
struct PvELeftRoomEvent : QVEvent<PvELeftRoomEvent, std::string> {
  PARAMETERS(UserId)
};
struct PvESwitchRoomMaster : QVEvent<PvESwitchRoomMaster, std::string> {
  PARAMETERS(MasterUserAccountId)
};
// The text is copied into the shared message and the next Get overwrites it, so a receiver that
// needs it later takes its own copy.
struct PvEStartBattleEvent : QVEvent<PvEStartBattleEvent, std::uint32_t, std::string> {
  PARAMETERS(NewSeed, NewBid)
};
struct PvERoomNumberFoundEvent : QVEvent<PvERoomNumberFoundEvent, std::string, std::int64_t> {
  PARAMETERS(RoomName, TargetQuestId)
};
struct ArenaRoomRefreshEvent : QVEvent<ArenaRoomRefreshEvent> {};
struct ArenaPlayerRefreshEvent : QVEvent<ArenaPlayerRefreshEvent> {};
struct ArenaDisconnectedRoomServiceEvent : QVEvent<ArenaDisconnectedRoomServiceEvent> {};

}  // namespace Radez::QV::Events
