#pragma once
#include "engine/net/RoomLink.h"

namespace Engine {

// Several clients in one process, for tests and for a game without a shared server. The logs are lists here, all that is said goes through
// the wire form, and the clock moves only when it is told to.
class RoomHub {
public:
  RoomHub();
  // Connected. One that shares the world with a running game must make no copies of the others' objects: they would stand there twice.
  enum class Copies : bool { None, Made };
  std::shared_ptr<RoomService> AddPeer(const std::string& account, Copies copies = Copies::Made, const std::string& gameVersion = "1");
  std::shared_ptr<RoomLink> Link(const std::string& account);

  // These serve the peers and the game's own client.
  void Deliver();           // until nobody has anything new; no time passes
  void Pass(Seconds time);  // frame by frame
  // One frame of the peers alone.
  void Step(Seconds frame);

  void SetDelay(Seconds delay);                        // from saying to hearing
  void Cut(const std::shared_ptr<RoomService>& peer);  // the others know at once
  void Mute(const std::string& account);               // nothing leaves him any more, and nobody is told
  // The same for a while, in which he hears nothing either. He notices it.
  void BreakLine(const std::string& account);
  void MendLine(const std::string& account);

private:
  struct Logs;
  class HubLink;
  std::shared_ptr<Logs> logs;
  std::vector<std::shared_ptr<RoomService>> peers;
};

}  // namespace Engine
