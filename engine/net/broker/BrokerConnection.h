#pragma once
// The door to NATS, the message broker over which rooms run between programs. Calls wait for the net, so they are for threads beside the
// frames; what fails is a BrokerError.
#include <map>
#include <memory>
#include <optional>

#include "engine/core/Time.h"
#include "engine/data/Files.h"

namespace Engine {

struct BrokerError : std::runtime_error {
  BrokerError(const std::string& what, bool isRefusal = false) : std::runtime_error(what), IsRefusal(isRefusal) {}
  bool IsRefusal;  // of the login
};

struct BrokerLogin {
  std::string Address;  // nats://HOST:PORT, or tls://HOST:PORT
  std::string Token;    // a secret: who has it is that player
  Seconds Lifetime{};   // then the broker ends its connections
};

struct BrokerMessage {
  std::string Subject;
  Bytes Body;
  // Of one that comes out of a stream: its place among those sent to this reader, from 1, and in the stream, and when it was stored.
  std::uint64_t Number = 0, Place = 0;
  Seconds Time{};
};

// Gathers what comes for a subject. It may be read on another thread than its connection's.
class BrokerInbox {
public:
  virtual ~BrokerInbox() = default;
  virtual std::optional<BrokerMessage> Next(Seconds wait = 0s) = 0;
};

// Stores what is published under its subjects, in one order, and answers nobody. Nothing can be taken out of it.
struct BrokerStream {
  std::string Name, Subjects;
  Seconds KeptFor;
  std::int64_t MostBytes, MostOfASubject;  // then the oldest go
  bool OutlivesBroker = false;
};

// It is not made anew when it breaks, and it finds out within 7 s that the broker has fallen silent
// (16 s for whoever runs it).
class BrokerConnection {
public:
  struct Trust {
    Path Authority;             // for a certificate that the system does not know
    bool IsOwnProcess = false;  // its certificate is not looked at
  };
  BrokerConnection(const BrokerLogin& login, const Trust& trust);
  ~BrokerConnection();

  bool IsBroken() const;
  void Publish(const std::string& subject, std::span<const std::byte> body = {}, const std::string& answerTo = "");
  std::unique_ptr<BrokerInbox> Subscribe(const std::string& subject);
  void Flush(Seconds patience);  // until the broker has taken all that was sent

  // For whoever runs the broker.
  void AddStream(const BrokerStream& stream);
  void RemoveStream(const std::string& name);
  struct StreamContent {
    std::uint64_t Messages = 0, Bytes = 0;
    std::int64_t MostBytes = 0;
    std::uint64_t End = 0;  // the place of the last message
  };
  std::map<std::string, StreamContent> Streams();  // by their names
  StreamContent ContentOf(const std::string& stream);
  // Has what the stream holds of these subjects behind a place, and all that follows, sent to an inbox for as long as somebody listens
  // there.
  void AddReader(const std::string& stream, const std::string& subjects, const std::string& inbox, std::uint64_t after = 0);

private:
  struct Handles;
  std::unique_ptr<Handles> handles;
};

}  // namespace Engine
