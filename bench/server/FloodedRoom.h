#pragma once
#include <list>
#include <thread>

#include "engine/net/RoomWire.h"
#include "engine/net/broker/BrokerConnection.h"
#include "engine/net/broker/RoomSubjects.h"

namespace Radez::QV::Server {

// The first of its members sends what he can, until he is put out. The others' games would only slow down this one, so they just listen.
class FloodedRoom {
public:
  static constexpr const char* Name = "ff";                    // as it stands in subjects
  using Member = std::pair<std::string, Engine::BrokerLogin>;  // by account

  explicit FloodedRoom(const std::vector<Member>& members) {
    for (const auto& [account, login] : members) {
      Engine::BrokerConnection& line = lines.emplace_back(login, Engine::BrokerConnection::Trust{});
      logs.push_back(line.Subscribe(Engine::RoomSubjects::Inbox("log", account)));
      line.Publish(Engine::RoomSubjects::Read(Name, "log", account));
    }
    const Engine::RoomEvent event{.What = Engine::RoomEvent::Kind::Here, .Properties = {{"a", Engine::Bytes(200)}}};
    Run([this, subject = Engine::RoomSubjects::Say(Engine::RoomSubjects::Log(Name, members.front().first)),
         body = Engine::WriteRoomMessage(event)] { lines.front().Publish(subject, body); });
    Run([this] {
      for (std::size_t listener = 1; listener < logs.size(); ++listener) logs[listener]->Next(std::chrono::milliseconds(1));
    });
  }

private:
  void Run(std::function<void()> act) {
    threads.emplace_back([act = std::move(act)](const std::stop_token& stop) {
      try {
        while (!stop.stop_requested()) act();
      } catch (const Engine::BrokerError&) {}
    });
  }

  std::list<Engine::BrokerConnection> lines;
  std::vector<std::unique_ptr<Engine::BrokerInbox>> logs;
  std::vector<std::jthread> threads;
};

}  // namespace Radez::QV::Server
