#include "server/rooms/RoomBroker.h"

#include "engine/data/Json.h"
#include "engine/data/Log.h"
#include "engine/data/Text.h"
#include "engine/net/RoomWire.h"
#include "engine/net/broker/RoomSubjects.h"
#include "protocol/api/Rooms.h"
#include "server/Call.h"

namespace Radez::QV::Server {
namespace {

using namespace std::chrono_literals;
namespace Subjects = Engine::RoomSubjects;

const Engine::BrokerStream roomLogs{"logs", Subjects::Log("*", "*"), 12h, 768 << 20, 200'000};
// More than one of a subject: else a card that is renewed while somebody reads the list would be missing from it.
const Engine::BrokerStream roomCards{"cards", Subjects::Card("*", "*"), Subjects::CardLifetime, 32 << 20, 4};

// What the broker writes once it listens.
struct BrokerPorts {
  FIELDS(BrokerPorts, (std::vector<std::string>, nats))
};

// A reader costs the broker much more than the wish for it costs a player, and all wait in one queue.
class ReaderAllowance {
public:
  bool Grants(const std::string& account) {
    if (const auto now = std::chrono::steady_clock::now(); now - since > period) {
      since = now;
      wishes.clear();
    }
    return ++wishes[account] <= mostWishes;
  }

private:
  static constexpr auto period = 10s;
  static constexpr int mostWishes = 30;  // a player needs one for each lobby and each room
  std::chrono::steady_clock::time_point since;
  std::map<std::string, int> wishes;
};

// Its package puts it where only an administrator's path leads.
Engine::Path FindBroker() {
  const char* path = std::getenv("PATH");
  std::istringstream folders(std::string(path ? path : "") + ":/usr/sbin");
  for (std::string folder; std::getline(folders, folder, ':');)
    if (std::error_code error; !folder.empty() && std::filesystem::exists(folder + "/nats-server", error)) return folder + "/nats-server";
  throw std::runtime_error("nats-server is not installed");
}

Protocol::RoomsLoginResponse LogInToRooms(Call& call, const Protocol::RoomsLoginRequest&) {
  if (!call.Broker) Refuse("NoRooms");
  const Engine::BrokerLogin login = call.Broker->LoginOf(call.Account);
  Protocol::RoomsLoginResponse response;
  response.Payload.Login = Engine::Pack(
      Protocol::RoomsLogin{.Address = login.Address, .Token = login.Token, .Seconds = static_cast<std::uint32_t>(login.Lifetime.count())});
  return response;
}
const Answers<Protocol::RoomsLoginRequest> logInToRooms(&LogInToRooms);

}  // namespace

std::string UrlOf(const std::string& scheme, const std::string& host, int port) {
  return scheme + "://" + (host.find(':') == std::string::npos ? host : '[' + host + ']') + ':' + std::to_string(port);
}

RoomBroker::RoomBroker(Settings given) : settings(std::move(given)) {
  Start();
  AwaitPort();
  connection.emplace(Engine::BrokerLogin{AddressAt(settings.Where.ListensOn()), keys.ServerToken()},
                     Engine::BrokerConnection::Trust{.IsOwnProcess = true});
  wishesToRead = connection->Subscribe(Subjects::Read("*", "*", "*"));
  connection->AddStream(roomLogs);
  connection->AddStream(roomCards);
  thread = std::jthread([this](const std::stop_token& stop) { ServeReaders(stop); });
}

void RoomBroker::Start() {
  const Engine::Path file = settings.Folder / "broker.conf";
  // Without headers: with one a player could pass for the broker, and say that the others' line has failed.
  Engine::WriteFile(file, keys.BrokerSettings() + "max_payload: " + std::to_string(Engine::LongestRoomMessage) +
                              "\nno_header_support: true\nauthorization: {timeout: 5}\njetstream: {max_memory_store: 1GB}\n");
  std::vector<std::string> arguments{"--config",         file,
                                     "--store_dir",      settings.Folder,
                                     "--ports_file_dir", settings.Folder,
                                     "--addr",           settings.Where.ListensOn(),
                                     "--port",           std::to_string(settings.Port == 0 ? -1 : settings.Port)};
  if (settings.Where.IsSecure())
    arguments.insert(arguments.end(), {"--tls", "--tlscert", settings.Where.Certificate, "--tlskey", settings.Where.Key});
  process.emplace(FindBroker(), arguments, settings.Folder / "broker.log");
}

void RoomBroker::AwaitPort() {
  const Engine::Path file = settings.Folder / ("nats-server_" + std::to_string(process->Id()) + ".ports");
  const auto end = std::chrono::steady_clock::now() + 60s;
  for (; !process->ExitCode() && std::chrono::steady_clock::now() < end; std::this_thread::sleep_for(10ms)) {
    const std::string text = std::filesystem::exists(file) ? Engine::ReadText(file) : "";
    if (!text.ends_with('}')) continue;
    const std::string address = Engine::FromJson<BrokerPorts>(text).nats.at(0);
    settings.Port = Engine::Parse<int>(address.substr(address.rfind(':') + 1)).value();
    Engine::DeleteIfThere(file);
    return;
  }
  throw std::runtime_error("The broker did not start; see " + (settings.Folder / "broker.log").native());
}

std::string RoomBroker::AddressAt(const std::string& host) const {
  return UrlOf(settings.Where.IsSecure() ? "tls" : "nats", host, settings.Port);
}

Engine::BrokerLogin RoomBroker::LoginOf(std::uint64_t account) const {
  return {AddressAt(settings.Where.Address), keys.PlayerToken(account, settings.LoginLifetime), settings.LoginLifetime};
}

void RoomBroker::ServeReaders(const std::stop_token& stop) {
  const auto isPlain = [](const std::string& word) {
    return std::ranges::all_of(word, [](unsigned char letter) { return std::isalnum(letter); });
  };
  ReaderAllowance allowance;
  while (!stop.stop_requested() && !connection->IsBroken()) {
    try {
      const auto wish = wishesToRead->Next(100ms);
      if (!wish) continue;
      const std::vector<std::string> words = Subjects::Words(wish->Subject);
      if (words.size() != 4 || !std::ranges::all_of(words, isPlain) || !allowance.Grants(words[3])) continue;
      const std::string inbox = Subjects::Inbox(words[2], words[3]);
      if (words[1] == Subjects::AllCards)
        connection->AddReader(roomCards.Name, roomCards.Subjects, inbox);
      else
        connection->AddReader(roomLogs.Name, Subjects::Log(words[1], "*"), inbox);
    } catch (const Engine::BrokerError& error) {
      if (!connection->IsBroken()) Engine::Log::Warn("The broker did not take a reader: {}", error.what());
    }
  }
  isServing = false;
}

}  // namespace Radez::QV::Server
