#include "server/rooms/FloodWatch.h"

#include "engine/data/Json.h"
#include "server/Limits.h"

namespace Radez::QV::Server {
namespace {

using namespace std::chrono_literals;

constexpr auto pause = 1s;
constexpr int all = 100'000;  // so an answer about all is told from one about a single line

// The broker's answer; the names are its own.
struct ConnectionFacts {
  FIELDS(ConnectionFacts, (std::uint64_t, cid), (std::int64_t, in_msgs), (std::int64_t, in_bytes), (std::string, authorized_user),
         (std::string, name_tag))
};
struct ConnectionList {
  FIELDS(ConnectionList, (std::vector<ConnectionFacts>, connections), (int, limit))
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
  const auto now = std::chrono::steady_clock::now();
  if (now >= nextLook) {
    nextLook = now + pause;
    Ask(R"({"limit":)" + std::to_string(all) + '}');
  }
  while (const auto message = answers->Next()) {
    const auto answer = Engine::FromJson<Answer>(Engine::AsText(message->Body));
    if (answer.data.limit != all) {
      for (const ConnectionFacts& each : answer.data.connections)
        if (!each.authorized_user.empty()) owners[each.cid] = {each.name_tag, each.authorized_user};
      continue;
    }
    std::map<std::uint64_t, Use> seen;
    std::map<std::string, Use> players;  // by account
    std::map<std::string, std::string> keys;
    for (const ConnectionFacts& each : answer.data.connections) {
      const Use before = uses.contains(each.cid) ? uses[each.cid] : Use();
      const auto owner = owners.find(each.cid);
      if (owner == owners.end()) {
        // That answer holds a whole token, so it is asked for once. What is sent until then counts afterwards.
        Ask(R"({"auth":true,"cid":)" + std::to_string(each.cid) + '}');
        seen[each.cid] = before;
        continue;
      }
      seen[each.cid] = {each.in_msgs, each.in_bytes};
      keys[owner->second.Account] = owner->second.Key;
      Use& his = players[owner->second.Account];
      his = {his.Messages + each.in_msgs - before.Messages, his.Bytes + each.in_bytes - before.Bytes, his.Lines + 1};
    }
    if (seen.empty()) continue;
    uses = std::move(seen);
    std::erase_if(owners, [this](const auto& owner) { return !uses.contains(owner.first); });
    players.erase("");  // the server itself
    std::erase_if(heardAt, [&](const auto& each) { return !players.contains(each.first); });
    for (const auto& [account, his] : players) {
      if (his.Messages > 0) heardAt[account] = now;
      if (his.Messages > Limits::RoomMessages || his.Bytes > Limits::RoomBytes || his.Lines > Limits::RoomLines)
        flooders.push_back({account, keys[account]});
    }
  }
  return flooders;
}

void FloodWatch::Withdraw(const std::string& account, const std::string& settings) {
  connection.Publish("$SYS.REQ.ACCOUNT." + account + ".CLAIMS.UPDATE", Engine::AsBytes(settings));
}

}  // namespace Radez::QV::Server
