#include "server/rooms/BrokerKeys.h"

#include "engine/data/Crypto.h"
#include "engine/net/broker/RoomSubjects.h"
#include "server/Limits.h"

namespace Radez::QV::Server {
namespace {

using Engine::SigningKey;

// The broker's three levels; the values are the first letters of their keys' names.
enum class KeyRole : char { Operator = 'O', Account = 'A', User = 'U' };

// The role, the public half and a CRC-16 of both, in Base32.
std::string KeyName(Engine::Bytes bytes, KeyRole role) {
  bytes.insert(bytes.begin(), static_cast<std::byte>((static_cast<char>(role) - 'A') << 3));
  std::uint16_t sum = 0;
  for (const std::byte byte : bytes) {
    sum ^= std::to_integer<int>(byte) << 8;
    for (int bit = 0; bit < 8; ++bit) sum = static_cast<std::uint16_t>(sum & 0x8000 ? sum << 1 ^ 0x1021 : sum << 1);
  }
  bytes.insert(bytes.end(), {static_cast<std::byte>(sum & 0xFF), static_cast<std::byte>(sum >> 8)});

  std::string name;
  unsigned waiting = 0, bits = 0;
  for (const std::byte byte : bytes) {
    waiting = waiting << 8 | std::to_integer<unsigned>(byte);
    for (bits += 8; bits >= 5; bits -= 5) name += "ABCDEFGHIJKLMNOPQRSTUVWXYZ234567"[waiting >> (bits - 5) & 31];
  }
  return name;
}

std::string KeyName(const SigningKey& key, KeyRole role) { return KeyName(key.PublicHalf(), role); }

// No text here needs escaping: all are names of our own making, or numbers.
std::string JsonText(const std::string& text) { return '"' + text + '"'; }

// A JSON Web Token. Its times are the machine's, since the broker reads them.
std::string SignedToken(const SigningKey& issuer, KeyRole issuerRole, const std::string& subject, const std::string& claims,
                        const std::string& name = "", std::optional<Engine::Seconds> lifetime = {}) {
  const std::int64_t now = std::chrono::system_clock::to_time_t(std::chrono::system_clock::now());
  const std::string end = lifetime ? R"("exp":)" + std::to_string(now + std::llround(lifetime->count())) + ',' : "";
  const std::string body = '{' + end + R"("iat":)" + std::to_string(now) + R"(,"iss":)" + JsonText(KeyName(issuer, issuerRole)) +
                           R"(,"sub":)" + JsonText(subject) + R"(,"name":)" + JsonText(name) + R"(,"nats":{"version":2,)" + claims + "}}";
  const std::string content =
      Engine::Base64Url(Engine::AsBytes(R"({"typ":"JWT","alg":"ed25519-nkey"})")) + '.' + Engine::Base64Url(Engine::AsBytes(body));
  return content + '.' + Engine::Base64Url(issuer.Sign(Engine::AsBytes(content)));
}

// The broker tells the user's name to who asks for its connections.
std::string UserToken(const SigningKey& key, const std::string& account, const std::string& rights,
                      const std::string& userKey = KeyName(SigningKey(), KeyRole::User), const std::string& user = "",
                      std::optional<Engine::Seconds> lifetime = {}) {
  return SignedToken(key, KeyRole::Account, userKey,
                     R"("type":"user","bearer_token":true,"data":-1,"payload":-1,"issuer_account":)" + JsonText(account) + ',' + rights,
                     user, lifetime);
}

std::string Allowed(const std::vector<std::string>& subjects) {
  std::string list;
  for (const std::string& subject : subjects) list += (list.empty() ? "" : ",") + JsonText(subject);
  return R"({"allow":[)" + list + "]}";
}

const std::string unlimited =
    R"("type":"account","limits":{"subs":-1,"conn":-1,"data":-1,"payload":-1,"imports":-1,"exports":-1,"wildcards":true)";

}  // namespace

std::string BrokerKeys::NewName() { return KeyName(SigningKey(), KeyRole::Account); }

std::string BrokerKeys::BrokerSettings(const Withdrawn& withdrawn) const {
  const std::string system = KeyName(systemKey, KeyRole::Account);
  const std::string operators =
      SignedToken(operatorKey, KeyRole::Operator, KeyName(operatorKey, KeyRole::Operator), R"("type":"operator")");
  const std::string systems = SignedToken(operatorKey, KeyRole::Operator, system, unlimited + "}");
  return "operator: " + JsonText(operators) + "\nsystem_account: " + system + "\nresolver: MEMORY\nresolver_preload: {" +  //
         "\n  " + system + ": " + JsonText(systems) +                                                                      //
         "\n  " + name + ": " + JsonText(PlayersSettings(withdrawn)) + "\n}\n";
}

std::string BrokerKeys::PlayersSettings(const Withdrawn& withdrawn) const {
  std::string keys;
  for (const auto& [key, until] : withdrawn) keys += (keys.empty() ? "" : ",") + JsonText(key) + ':' + std::to_string(until);
  return SignedToken(operatorKey, KeyRole::Operator, name,
                     unlimited + R"(,"mem_storage":-1,"disk_storage":-1,"streams":-1,"consumer":-1},"signing_keys":[)" +
                         JsonText(KeyName(gameKey, KeyRole::Account)) + R"(],"revocations":{)" + keys + '}');
}

std::string BrokerKeys::PlayerToken(const std::string& account, const std::string& room, Engine::Seconds lifetime) const {
  using namespace Engine::RoomSubjects;
  std::vector<std::string> says{Read(std::string(AllCards), "*", account)}, hears{Inbox("*", account)};
  if (!room.empty()) {
    says.insert(says.end(), {Say(Log(room, account)), Say(Live(room, account)), Read(room, "*", account)});
    hears.push_back(Live(room, "*"));
  }
  const std::string rights = R"("subs":)" + std::to_string(Limits::RoomEars) + R"(,"pub":)" + Allowed(says) + R"(,"sub":)" + Allowed(hears);
  return UserToken(gameKey, name, rights, PlayerKey(account), account, lifetime);
}

// His token is enough to come in, so nobody needs the other half of the key.
std::string BrokerKeys::PlayerKey(const std::string& account) { return KeyName(Engine::Sha256(Engine::AsBytes(account)), KeyRole::User); }

std::string BrokerKeys::ServerToken() const { return UserToken(gameKey, name, R"("subs":-1)"); }
std::string BrokerKeys::SystemToken() const { return UserToken(systemKey, "", R"("subs":-1)"); }

}  // namespace Radez::QV::Server
