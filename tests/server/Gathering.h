/*
 * Lets several room clients meet at a broker and drives them by hand. Add connects a client, and
 * Until then dispatches all of them in turn, frame by frame, before it checks the condition.
 * Settle is Until with the condition that no client is busy.
 */
#pragma once
#include <thread>

#include "engine/net/broker/BrokerLink.h"
#include "server/rooms/RoomBroker.h"

namespace Radez::QV::Server {

// Clients of a real broker, served as by frames, in real time.
class Gathering {
public:
  Engine::RoomService& Add(const std::string& account, std::function<Engine::BrokerLogin(const std::string& room)> login,
                           Engine::BrokerLinkSettings settings = {}) {
    settings.Account = account;
    settings.AskForLogin = [login](const std::string& room) { return Engine::Return(login(room)); };
    return Add(std::move(settings));
  }
  Engine::RoomService& Add(Engine::BrokerLinkSettings settings) {
    // Copied first, since settings is moved into the link in the same call that needs the account.
    const std::string account = settings.Account;
    Engine::RoomService& client = Clients.emplace_back();
    client.Connect(Engine::MakeBrokerLink(std::move(settings)), account, "1");
    return client;
  }
  // The broker is held by reference and asked at each login, so it must outlive the clients.
  Engine::RoomService& Add(RoomBroker& broker, std::uint64_t account, Engine::BrokerLinkSettings settings = {}) {
    return Add(
        std::to_string(account), [&broker, account](const std::string& room) { return broker.Admit(account, room); }, std::move(settings));
  }

  // False when it has not come about after a long while.
  [[nodiscard]] bool Until(const std::function<bool()>& hasHappened, Engine::Seconds frame = std::chrono::milliseconds(5)) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(40);
    for (; std::chrono::steady_clock::now() < end; std::this_thread::sleep_for(frame)) {
      for (Engine::RoomService& client : Clients) client.Dispatch();
      if (hasHappened()) return true;
    }
    return false;
  }
  [[nodiscard]] bool Settle() {
    return Until([this] { return std::ranges::none_of(Clients, &Engine::RoomService::IsBusy); });
  }

  // A list, so that the references Add returned stay valid when more clients join.
  std::list<Engine::RoomService> Clients;
};

}  // namespace Radez::QV::Server
