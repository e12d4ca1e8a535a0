#pragma once
// The one place that connects the game to rooms with other players: over the broker of a shared server, or else over a hub in this
// process, on which nobody is but the player and whom a road adds.
#include <memory>
#include <string>

#include "engine/core/Time.h"
#include "game/foundation/EngineNames.h"

namespace Engine {
class RoomHub;
class RoomService;
}  // namespace Engine

namespace Radez::QV::Coop {

struct RoomLine {
  // Whether other players can be met.
  static bool IsShared();
  // RoomService::Get() is connecting when this returns; how it ends is told to its listeners.
  static void Connect();
  // For the way into a battle, on which all wait for the slowest: a player who leaves an error's popup unanswered gives up his place.
  [[nodiscard]] static Engine::Subscription HangUpWhenStuck();
  // In a room whose line is down, each true; false once the player is back in its present, or out of it.
  static Observable<bool> Reconnecting();
  // Says so over whatever stands there, with a way out, for as long as its owner lives.
  static Routine TellOfBreaks();
  // Whether he took it: who left by himself needs no word of the lost connection.
  static bool IsGivenUp();
  // For measurements: what later connections to a broker say is held back so long.
  static void SetDelay(Engine::Seconds delay);

  // A scripted member: connected at once, and from then on served once a frame.
  static std::shared_ptr<Engine::RoomService> AddPeer(const std::string& account);
  static Engine::RoomHub& Hub();
};

}  // namespace Radez::QV::Coop
