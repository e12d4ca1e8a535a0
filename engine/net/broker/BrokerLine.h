#pragma once
#include <thread>

#include "engine/net/Rooms.h"
#include "engine/net/broker/BrokerConnection.h"

namespace Engine {

// A connection to the broker for the main thread: no call waits, a thread beside the frames does them in their order.
class BrokerLine {
public:
  struct Arrival {
    std::string Subscription;
    BrokerMessage Message;
  };

  // All that is published is held back by the delay.
  BrokerLine(Path authority, Seconds delay);
  ~BrokerLine();  // what was published still goes out

  // Again, with another login: the line moves over and loses nothing, though some messages may come twice. What is asked for afterwards
  // needs the rights of the new one, or only goes on.
  enum class For : bool { NewRights, Renewal };
  void Open(BrokerLogin login, For purpose = For::NewRights);
  bool IsOpen() const;
  std::optional<RoomFailure> Failure() const;
  void Fail(RoomFailure failure, const std::string& reason);

  void Subscribe(std::string subject);
  void Unsubscribe(std::string subject);
  void Publish(std::string subject, Bytes body = {});
  // Publishes now and after each pause. It goes on through a long frame, but not for a game that has stopped asking for arrivals.
  void Repeat(std::string subject, Bytes body, Seconds pause);
  void StopRepeating(std::string subject);
  std::vector<Arrival> TakeArrivals();
  // The game stands still: nothing is repeated until it asks for arrivals again.
  void Rest();

  static Seconds Now();

private:
  class Worker;
  std::shared_ptr<Worker> worker;
  std::jthread thread;
};

}  // namespace Engine
