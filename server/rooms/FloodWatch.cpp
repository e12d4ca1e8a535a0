#include "server/rooms/FloodWatch.h"

#include "engine/data/Json.h"
#include "server/Limits.h"

namespace Radez::QV::Server {
namespace {

using namespace std::chrono_literals;

constexpr auto pause = 1s;

// The broker's answer; the names are its own.
struct ConnectionFacts {
  FIELDS(ConnectionFacts, (std::uint64_t, cid), (std::int64_t, in_msgs), (std::int64_t, in_bytes), (std::string, authorized_user),
         (std::string, name_tag))
};
struct ConnectionList {
  FIELDS(ConnectionList, (std::vector<ConnectionFacts>, connections))
};
struct Answer {
  FIELDS(Answer, (ConnectionList, data))
};

}  // namespace

FloodWatch::FloodWatch(const Engine::BrokerLogin& login)
    : connection(login, Engine::BrokerConnection::Trust{.IsOwnProcess = true}), answers(connection.Subscribe("watch")) {}

void FloodWatch::Ask(const std::string& question) { connection.Publish("$SYS.REQ.SERVER.PING.CONNZ", Engine::AsBytes(question), "watch"); }

std::vector<FloodWatch::Flooder> FloodWatch::Look() {
  std::vector<Flooder> flooders;
  if (const auto now = std::chrono::steady_clock::now(); now >= nextLook) {
    nextLook = now + pause;
    Ask(R"({"limit":100000})");
  }
  while (const auto message = answers->Next()) {
    const auto answer = Engine::FromJson<Answer>(Engine::AsText(message->Body));
    std::map<std::uint64_t, Use> seen;
    for (const ConnectionFacts& each : answer.data.connections) {
      // Who it is, is asked only of a suspect: that answer holds a whole token.
      if (!each.authorized_user.empty()) {
        if (!each.name_tag.empty()) flooders.push_back({each.name_tag, each.authorized_user});
        continue;
      }
      const Use use{each.in_msgs, each.in_bytes}, before = uses.contains(each.cid) ? uses[each.cid] : Use();
      if (use.Messages - before.Messages > Limits::RoomMessages || use.Bytes - before.Bytes > Limits::RoomBytes)
        Ask(R"({"auth":true,"cid":)" + std::to_string(each.cid) + '}');
      seen[each.cid] = use;
    }
    if (!seen.empty()) uses = std::move(seen);
  }
  return flooders;
}

void FloodWatch::Withdraw(const std::string& account, const std::string& settings) {
  connection.Publish("$SYS.REQ.ACCOUNT." + account + ".CLAIMS.UPDATE", Engine::AsBytes(settings));
}

}  // namespace Radez::QV::Server
