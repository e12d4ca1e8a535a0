#pragma once
#include <httplib.h>

#include <atomic>
#include <condition_variable>
#include <map>

#include "engine/data/Files.h"

namespace Radez::QV::Server {

// The web library's server behind a door, since the library lets a visitor take as long, and as much, as he likes. All bytes pass through
// here: that bounds whatever the library does with them, in one place.
class Door final : public httplib::Server {
public:
  // Speaks TLS, if a certificate is given.
  Door(const Engine::Path& certificate, const Engine::Path& key);
  // Nobody is heard any more. Answers that are on their way have a moment left to arrive.
  void Close();

private:
  class Line;
  struct Guest {
    explicit Guest(std::string address) : Address(std::move(address)) {}
    std::string Address;
    std::atomic<std::int64_t> KeepsWaitingSince = 0;  // by the clock, or 0 while it is the server's turn
  };
  // Who is served at the moment, of one address, and who waits for that.
  struct Party {
    std::size_t Served = 0;
    std::deque<socket_t> Waiting;
  };

  bool process_and_close_socket(socket_t socket) override;
  Guest* Enter(const std::string& address, socket_t socket);
  void MakeRoom();
  void Serve(socket_t socket, Guest& guest);
  bool IsAwaited(const std::string& address);
  Guest* Next(const std::string& address, socket_t& socket);

  std::unique_ptr<SSL_CTX, decltype(&SSL_CTX_free)> tls{nullptr, &SSL_CTX_free};
  std::mutex mutex;
  std::condition_variable hasLeft;
  std::unordered_map<std::string, Party> parties;  // by address
  std::map<socket_t, Guest> open;
  bool isClosing = false;
};

}  // namespace Radez::QV::Server
