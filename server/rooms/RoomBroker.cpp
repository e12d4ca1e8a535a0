#include "server/rooms/RoomBroker.h"

#include "engine/data/Json.h"
#include "engine/data/Log.h"
#include "engine/data/Text.h"
#include "engine/net/RoomWire.h"
#include "engine/net/broker/RoomSubjects.h"
#include "protocol/api/Rooms.h"
#include "protocol/records/Account.h"
#include "server/Call.h"

namespace Radez::QV::Server {
namespace {

using namespace std::chrono_literals;
namespace Subjects = Engine::RoomSubjects;

// More than one of a subject: else a card that is renewed while somebody reads the list would be missing from it.
const Engine::BrokerStream roomCards{"cards", Subjects::Lobby("*", "*", "*"), Subjects::CardLifetime, 32 << 20, 4};
constexpr const char *openCards = "open", *privateCards = "private";

// Each room has a log of its own, so that nobody can fill another's.
constexpr std::string_view logPrefix = "room-";
Engine::BrokerStream LogOf(const std::string& room, std::int64_t mostBytes = 0) {
  return {std::string(logPrefix) + room, Subjects::Log(room, "*"), 12h, mostBytes, 200'000, true};
}

bool IsPlain(const std::string& word) {
  return std::ranges::all_of(word, [](unsigned char letter) { return std::isalnum(letter); });
}

// The broker keeps the rooms under it.
std::string NameIn(const Engine::Path& folder) {
  const Engine::Path file = folder / "name";
  if (!std::filesystem::exists(file)) Engine::WriteFile(file, BrokerKeys::NewName());
  return Engine::ReadText(file);
}

// What the broker writes once it listens.
struct BrokerPorts {
  FIELDS(BrokerPorts, (std::vector<std::string>, nats))
};

// Its package puts it where only an administrator's path leads.
Engine::Path FindBroker() {
  const char* path = std::getenv("PATH");
  std::istringstream folders(std::string(path ? path : "") + ":/usr/sbin");
  for (std::string folder; std::getline(folders, folder, ':');)
    if (std::error_code error; !folder.empty() && std::filesystem::exists(folder + "/nats-server", error)) return folder + "/nats-server";
  throw std::runtime_error("nats-server is not installed");
}

Protocol::RoomsLoginResponse LogInToRooms(Call& call, const Protocol::RoomsLoginRequest& request) {
  if (!call.Broker) Refuse("NoRooms");
  const bool isNew = !call.Address.empty() && !call.Broker->Knows(request.Room);
  Engine::BrokerLogin login;
  if (!isNew || call.database.Strangers().NewRooms.Grants(call.Address, call.Now))
    login =
        call.Broker->Admit(call.Account, request.Room, {{Protocol::RoomProperties::MemberName, call.One<Protocol::UserProfile>().Name}});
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

RoomBroker::RoomBroker(Settings given) : settings(std::move(given)), keys(NameIn(settings.Folder)) {
  Start({});
  thread = std::jthread([this](const std::stop_token& stop) { Serve(stop); });
}

// It may run for the first time, or again over the rooms that are still there.
void RoomBroker::Start(const std::stop_token& stop) {
  floodWatch.reset();  // it comes last: until then the broker does not run
  const Engine::Path file = settings.Folder / "broker.conf";
  // Without headers: with one a player could pass for the broker, and say that the others' line has failed.
  Engine::WriteFile(file, keys.BrokerSettings(withdrawnKeys) + "max_payload: " + std::to_string(Engine::LongestRoomMessage) +
                              "\nno_header_support: true\nauthorization: {timeout: 5}\n" +
                              "jetstream: {max_memory_store: 256MB, max_file_store: " + std::to_string(Limits::RoomLogs) + "}\n");
  std::vector<std::string> arguments{"--config", file, "--store_dir", settings.Folder, "--addr", settings.Where.ListensOn()};
  if (settings.Port == 0)
    arguments.insert(arguments.end(), {"--port", "-1", "--ports_file_dir", settings.Folder});
  else
    arguments.insert(arguments.end(), {"--port", std::to_string(settings.Port)});
  if (settings.Where.IsSecure())
    arguments.insert(arguments.end(), {"--tls", "--tlscert", settings.Where.Certificate, "--tlskey", settings.Where.Key});
  process.reset();
  process.emplace(FindBroker(), arguments, settings.Folder / "broker.log");
  processId = process->Id();
  Connect(stop);
  wishesToRead = connection->Subscribe(Subjects::Read("*", "*", "*"));
  cards = connection->Subscribe(Subjects::Card("*", "*"));
  connection->AddStream(roomCards);
  const auto held = connection->Streams();
  floodWatch.emplace(Engine::BrokerLogin{AddressAt(settings.Where.ListensOn()), keys.SystemToken()});
  const std::lock_guard lock(desk->Mutex);
  desk->OnLineAt.clear();  // all have lost their lines, and some may be cut off
  logs.clear();
  for (const auto& [stream, content] : held) {
    if (!stream.starts_with(logPrefix)) continue;
    logs[stream] = content.MostBytes;
    const auto [known, isNew] = desk->Rooms.try_emplace(stream.substr(logPrefix.size()));
    Room& room = known->second;
    room.SeenAt = std::chrono::steady_clock::now();
    if (!isNew) continue;
    for (const std::string& subject : content.Subjects) room.Admitted.insert(Subjects::Words(subject).back());
    room.Present = room.Admitted;  // who has gone on to another room will be let in there anew
  }
}

// It reads the rooms that are there before it listens, and that takes as long as it takes.
void RoomBroker::Connect(const std::stop_token& stop) {
  for (; !process->ExitCode() && !stop.stop_requested(); std::this_thread::sleep_for(10ms)) try {
      if (settings.Port == 0) settings.Port = GivenPort();
      if (settings.Port == 0) continue;
      connection.emplace(Engine::BrokerLogin{AddressAt(settings.Where.ListensOn()), keys.ServerToken()},
                         Engine::BrokerConnection::Trust{.IsOwnProcess = true});
      return;
    } catch (const Engine::BrokerError&) {}
  throw std::runtime_error("The broker did not start; see " + (settings.Folder / "broker.log").native());
}

// 0: it has not written it yet.
int RoomBroker::GivenPort() {
  const Engine::Path file = settings.Folder / ("nats-server_" + std::to_string(process->Id()) + ".ports");
  const std::string text = std::filesystem::exists(file) ? Engine::ReadText(file) : "";
  if (!text.ends_with('}')) return 0;
  Engine::DeleteIfThere(file);
  const std::string address = Engine::FromJson<BrokerPorts>(text).nats.at(0);
  return Engine::Parse<int>(address.substr(address.rfind(':') + 1)).value();
}

std::string RoomBroker::AddressAt(const std::string& host) const {
  return UrlOf(settings.Where.IsSecure() ? "tls" : "nats", host, settings.Port);
}

Engine::BrokerLogin RoomBroker::Admit(std::uint64_t account, const std::string& name, const Engine::PropertyTable& vouched) const {
  Engine::BrokerLogin login{AddressAt(settings.Where.Address), "", settings.LoginLifetime};
  if (!IsPlain(name)) return login;  // else it would be good for more than that one
  const std::string player = std::to_string(account);
  const std::lock_guard lock(desk->Mutex);
  if (const auto banned = desk->BannedUntil.find(player);
      banned != desk->BannedUntil.end() && banned->second > std::chrono::steady_clock::now())
    return login;
  // Each is a line in the room's log, and any open room lets him in.
  if (!desk->Logins.Grants(player, std::chrono::steady_clock::now().time_since_epoch() / 1s)) return login;
  if (!name.empty()) {
    if (!desk->Rooms.contains(name) && desk->Rooms.size() >= Limits::Rooms) return login;
    Room& room = desk->Rooms[name];
    if (!room.IsOpen && !room.Admitted.contains(player)) return login;
    for (auto& [other, left] : desk->Rooms) left.Present.erase(player);
    room.Admitted.insert(player);
    room.Present.insert(player);
    if (const auto known = desk->OnLineAt.find(player); known != desk->OnLineAt.end()) known->second = std::chrono::steady_clock::now();
    desk->Admissions.emplace_back(name,
                                  Engine::RoomEvent{.What = Engine::RoomEvent::Kind::Vouched, .Properties = vouched, .Method = player});
  }
  login.Token = keys.PlayerToken(account, name, settings.LoginLifetime);
  return login;
}

bool RoomBroker::Knows(const std::string& room) const {
  const std::lock_guard lock(desk->Mutex);
  return room.empty() || desk->Rooms.contains(room);
}

bool RoomBroker::AreTogether(const std::vector<std::uint64_t>& accounts) const {
  const std::lock_guard lock(desk->Mutex);
  return std::ranges::any_of(desk->Rooms, [&](const auto& room) {
    return std::ranges::all_of(accounts, [&](std::uint64_t account) { return room.second.Present.contains(std::to_string(account)); });
  });
}

void RoomBroker::Dismiss(std::uint64_t account) const {
  const std::lock_guard lock(desk->Mutex);
  desk->Dismissed.push_back(account);
}

// --- On its own thread ---

void RoomBroker::Serve(const std::stop_token& stop) {
  while (!stop.stop_requested()) {
    try {
      while (!stop.stop_requested() && floodWatch && !floodWatch->IsBroken() && !connection->IsBroken()) ServePlayers();
      if (stop.stop_requested()) return;
      Engine::Log::Warn("The broker has ended, and is started again");
      Start(stop);
    } catch (const std::exception& error) {
      if (stop.stop_requested()) return;
      Engine::Log::Warn("The rooms' broker: {}", error.what());
      std::this_thread::sleep_for(1s);
    }
  }
}

void RoomBroker::ServePlayers() {
  // First, since a flood of wishes or cards can break off what follows.
  for (const FloodWatch::Flooder& flooder : floodWatch->Look()) PutOut(flooder);
  ForgetEndedGames();
  std::vector<std::uint64_t> dismissed;
  {
    const std::lock_guard lock(desk->Mutex);
    dismissed.swap(desk->Dismissed);
  }
  for (const std::uint64_t account : dismissed) Withdraw(BrokerKeys::PlayerKey(account));
  ForgetEndedRooms();
  // It writes a line for each order that it forbids.
  const Engine::Path log = settings.Folder / "broker.log";
  if (std::error_code error; std::filesystem::file_size(log, error) > Limits::BrokerLogSize && !error)
    std::filesystem::resize_file(log, 0, error);

  constexpr int mostOfATurn = 100;
  for (int count = 0; count < mostOfATurn; ++count) {
    const auto wish = wishesToRead->Next(count == 0 ? 100ms : 0ms);
    AnnounceAdmitted();  // who asks for a log has been let in before
    if (!wish) break;
    ServeReader(*wish);
  }
  for (int count = 0; count < mostOfATurn; ++count) {
    const auto card = cards->Next();
    if (!card) break;
    HearCard(*card);
  }
}

// His line ends, he gets no other for a while, and the members of his room hear that he is not one of them any more.
void RoomBroker::Withdraw(const std::string& key) {
  const std::int64_t now = std::chrono::system_clock::to_time_t(std::chrono::system_clock::now());
  std::erase_if(withdrawnKeys, [&](const auto& each) { return now - each.second > settings.LoginLifetime.count(); });
  withdrawnKeys[key] = now;
  floodWatch->Withdraw(keys.Name(), keys.PlayersSettings(withdrawnKeys));
}

// A game that ends speaks until its last line closes, and the others need not keep its place. Over a line that was cut nothing has come for
// a while when it closes: he may find another yet, and his room waits for him by itself.
void RoomBroker::ForgetEndedGames() {
  const auto now = std::chrono::steady_clock::now();
  const std::lock_guard lock(desk->Mutex);
  for (const auto& [player, heardAt] : floodWatch->Players())
    if (now - heardAt < Limits::RoomSilence)
      desk->OnLineAt[player] = now;
    else
      desk->OnLineAt.erase(player);
  std::erase_if(desk->OnLineAt, [&](const auto& each) {
    const auto& [player, seenAt] = each;
    if (now - seenAt < Limits::RoomAbsence) return false;
    for (const auto& [name, room] : desk->Rooms)
      if (room.Admitted.contains(player))
        desk->Admissions.emplace_back(name, Engine::RoomEvent{.What = Engine::RoomEvent::Kind::Gone, .Method = player});
    return true;
  });
}

void RoomBroker::PutOut(const FloodWatch::Flooder& flooder) {
  Engine::Log::Warn("The player {} has flooded the rooms' broker, and is put out", flooder.Account);
  Withdraw(flooder.Key);
  const std::lock_guard lock(desk->Mutex);
  desk->BannedUntil[flooder.Account] = std::chrono::steady_clock::now() + Limits::RoomBan;
  for (auto& [name, room] : desk->Rooms)
    if (room.Admitted.erase(flooder.Account) > 0)
      desk->Admissions.emplace_back(name, Engine::RoomEvent{.What = Engine::RoomEvent::Kind::Banned, .Method = flooder.Account});
}

// One at a time: where the broker refuses a room, the others still open.
void RoomBroker::AnnounceAdmitted() {
  for (;;) {
    std::unique_lock lock(desk->Mutex);
    if (desk->Admissions.empty()) return;
    const auto [room, event] = std::move(desk->Admissions.front());
    desk->Admissions.pop_front();
    lock.unlock();
    if (!logs.contains(LogOf(room).Name)) AddLog(room);
    connection->Publish(Subjects::Log(room, Engine::RoomDoorkeeper), Engine::WriteRoomMessage(event));
  }
}

void RoomBroker::AddLog(const std::string& room) {
  std::int64_t left = Limits::RoomLogs;
  for (const auto& [name, mostBytes] : logs) left -= mostBytes;
  const Engine::BrokerStream log = LogOf(room, std::max(left / Limits::PartForARoom, Limits::LeastForARoom));
  connection->AddStream(log);
  logs[log.Name] = log.MostBytes;
}

void RoomBroker::ServeReader(const Engine::BrokerMessage& wish) {
  const std::vector<std::string> words = Subjects::Words(wish.Subject);
  if (words.size() != 4 || !std::ranges::all_of(words, IsPlain)) return;
  const std::string inbox = Subjects::Inbox(words[2], words[3]);
  const std::int64_t now = std::chrono::steady_clock::now().time_since_epoch() / 1s;
  // While many wait, most have repeated their wish before its turn comes.
  if (readInboxes.IsSpent(inbox, now) || !readers.Grants(words[3], now)) return;
  const std::string which(Engine::AsText(wish.Body));
  if (words[1] == Subjects::AllCards) {
    if (which.empty()) return connection->AddReader(roomCards.Name, Subjects::Lobby(openCards, "*", "*"), inbox);
    if (!IsPlain(which)) return;
    connection->AddReader(roomCards.Name, Subjects::Lobby("*", which, "*"), inbox);
    return connection->Publish(Subjects::Lobby(privateCards, which, words[3]));
  }
  const auto after = Engine::Parse<std::uint64_t>(which);
  const Engine::BrokerStream log = LogOf(words[1]);
  if (!logs.contains(log.Name)) return;
  connection->AddReader(log.Name, log.Subjects, inbox, after.value_or(0));
  readInboxes.Count(inbox);
}

// Only who has been let into a room can show a card of it.
void RoomBroker::HearCard(const Engine::BrokerMessage& message) {
  const std::vector<std::string> words = Subjects::Words(message.Subject);
  if (words.size() != 3) return;
  bool isPrivate = false;
  if (words[1] != Subjects::EndOfCards && !message.Body.empty()) {
    const auto card = Engine::AdmitRoomMessage<Engine::RoomCard>(message.Body, words[2]);
    if (!card) return;
    const auto disclosure = card->Properties.find(Protocol::RoomProperties::Disclosure);
    isPrivate = disclosure != card->Properties.end() && disclosure->second == Engine::PropertyValue(Protocol::RoomProperties::Private);
    const std::lock_guard lock(desk->Mutex);
    const auto room = desk->Rooms.find(words[1]);
    if (room == desk->Rooms.end()) return;
    room->second.IsOpen = card->IsOpen;
    if (isPrivate && !std::exchange(room->second.IsPrivate, isPrivate)) connection->Publish(Subjects::Lobby(openCards, words[1], words[2]));
    room->second.IsPrivate = isPrivate;
    room->second.SeenAt = std::chrono::steady_clock::now();
  }
  connection->Publish(Subjects::Lobby(isPrivate ? privateCards : openCards, words[1], words[2]), message.Body);
}

void RoomBroker::ForgetEndedRooms() {
  std::vector<std::string> ended;
  {
    const std::lock_guard lock(desk->Mutex);
    const auto oldest = std::chrono::steady_clock::now() - Limits::RoomLifetime;
    std::erase_if(desk->Rooms,
                  [&](const auto& room) { return room.second.SeenAt < oldest && (ended.push_back(LogOf(room.first).Name), true); });
  }
  for (const std::string& stream : ended)
    if (logs.erase(stream) > 0) connection->RemoveStream(stream);
}

}  // namespace Radez::QV::Server
