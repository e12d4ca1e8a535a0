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

using Clock = std::chrono::steady_clock;
Clock::duration HalfOf(Engine::Seconds time) { return std::chrono::duration_cast<Clock::duration>(time / 2); }

// More than one of a subject: else a card that is renewed while somebody reads the list would be missing from it.
const Engine::BrokerStream roomCards{"cards", Subjects::Lobby("*", "*", "*"), Subjects::CardLifetime, 32 << 20, 4};

// Each room has a log of its own, so that nobody can fill another's.
constexpr std::string_view logPrefix = "room-";
Engine::BrokerStream LogOf(const std::string& room, Engine::Seconds lifetime = {}, std::int64_t mostBytes = 0) {
  return {std::string(logPrefix) + room, Subjects::Log(room, "*"), lifetime, mostBytes, 200'000, true};
}

// What players say becomes part of subjects, and of files' names, only in this form.
bool IsWord(std::string_view text) {
  return text.size() <= Limits::RoomName && std::ranges::all_of(text, [](unsigned char letter) { return std::isalnum(letter); });
}

// What the broker tells of a line that opens or closes.
struct LineOwner {
  FIELDS(LineOwner, (std::string, name_tag))
};
struct LineNews {
  FIELDS(LineNews, (LineOwner, client))
};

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

RoomBroker::RoomBroker(Settings given)
    : settings(std::move(given)),
      keys(NameIn(settings.Folder)),
      book(new RoomBook([this](const std::string& subject, std::span<const std::byte> body) { connection->Publish(subject, body); })) {
  const auto free = static_cast<std::int64_t>(std::filesystem::space(settings.Folder).available);
  spaceForLogs = std::min(Limits::RoomLogs, free / Limits::PartOfTheDisk);
  book->SetMostRooms(std::min(Limits::Rooms, static_cast<std::size_t>(spaceForLogs / Limits::LeastForARoom)));
  Start({});
  office = std::jthread([this](const std::stop_token& stop) { Serve(stop); });
}

// It may run for the first time, or again over the rooms that are still there.
void RoomBroker::Start(const std::stop_token& stop) {
  relay = {};
  const Engine::Path file = settings.Folder / "broker.conf";
  // Without headers: with one a player could pass for the broker, and say that the others' line has failed.
  Engine::WriteFile(file, keys.BrokerSettings(withdrawnKeys) + "max_payload: " + std::to_string(Engine::LongestRoomMessage) +
                              "\nno_header_support: true\nauthorization: {timeout: 15}\nmax_pending: " +
                              std::to_string(Limits::RoomUnread) + "\nwrite_deadline: \"30s\"\nping_interval: \"10s\"\nping_max: 3\n" +
                              (settings.Where.IsSecure() ? "tls: {timeout: 15}\n" : "") +  // a phone's line may take that long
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
  // Before all else: players whose lines have broken come back at once, and each line counts.
  book->LoseLines();
  system.emplace(Engine::BrokerLogin{AddressAt(settings.Where.ListensOn()), keys.SystemToken()},
                 Engine::BrokerConnection::Trust{.IsOwnProcess = true});
  lines = system->Subscribe("$SYS.ACCOUNT." + keys.Name() + ".*");
  wishesToRead = connection->Subscribe(Subjects::Read("*", "*", "*"));
  words = connection->Subscribe(Subjects::Say("*.*.*"));
  connection->AddStream(roomCards);
  FindLogs();
  isRelaying = true;
  relay = std::jthread([this](const std::stop_token& end) { PassWordsOn(end); });
}

// Those of a server that has ended are read anew.
void RoomBroker::FindLogs() {
  logs.clear();
  for (const auto& [stream, content] : connection->Streams()) {
    if (!stream.starts_with(logPrefix)) continue;
    const std::string room = stream.substr(logPrefix.size()), inbox = Subjects::Inbox(room, Engine::RoomDoorkeeper);
    logs[room] = {content.MostBytes};
    if (book->Knows(room)) continue;
    const auto events = connection->Subscribe(inbox);
    connection->AddReader(stream, Subjects::Log(room, "*"), inbox);
    for (std::uint64_t count = 0; count < content.Messages; ++count) {
      const auto message = events->Next(5s);
      if (!message) break;
      const std::string sender = Subjects::Words(message->Subject).back();
      for (Engine::RoomEvent& event : Engine::AdmitRoomEvents(message->Body, sender)) {
        event.Time = message->Time;
        book->Recall(room, std::move(event));
      }
    }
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

Engine::BrokerLogin RoomBroker::Admit(std::uint64_t account, const std::string& room, const Engine::PropertyTable& vouched) const {
  Engine::BrokerLogin login{AddressAt(settings.Where.Address), "", settings.LoginLifetime};
  if (IsWord(room) && book->Admit(std::to_string(account), room, vouched))
    login.Token = keys.PlayerToken(std::to_string(account), room, settings.LoginLifetime);
  return login;
}

bool RoomBroker::Knows(const std::string& room) const { return book->Knows(room); }

bool RoomBroker::HaveMet(const std::vector<std::uint64_t>& accounts) const {
  std::vector<std::string> players;
  for (const std::uint64_t account : accounts) players.push_back(std::to_string(account));
  return book->HaveMet(players);
}

bool RoomBroker::AreTogether(std::uint64_t one, std::uint64_t other) const {
  return book->AreTogether(std::to_string(one), std::to_string(other));
}

void RoomBroker::Dismiss(std::uint64_t account) const { book->Dismiss(std::to_string(account)); }

// --- On its own threads ---

// Until the broker ends, or has dropped a word: then it is started again, and all say once more what was not heard.
void RoomBroker::PassWordsOn(const std::stop_token& stop) {
  try {
    while (!stop.stop_requested()) {
      const auto word = words->Next(20ms);
      book->PassOnLive();
      if (!word) continue;
      ForOne([&] {
        const std::vector<std::string> parts = Subjects::Words(word->Subject);
        parts[1] == "live" ? book->HearLive(parts[3], parts[2], word->Body) : book->HearEvent(parts[3], parts[2], word->Body);
      });
    }
  } catch (const std::exception& error) {
    if (!stop.stop_requested()) Engine::Log::Warn("The rooms' relay: {}", error.what());
  }
  isRelaying = false;
}

void RoomBroker::Serve(const std::stop_token& stop) {
  while (!stop.stop_requested()) {
    try {
      while (!stop.stop_requested() && isRelaying && !system->IsBroken() && !connection->IsBroken()) ServePlayers();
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
  HearLines();
  for (const std::string& player : book->TakeDismissed()) Withdraw(BrokerKeys::PlayerKey(player));
  if (const auto now = std::chrono::steady_clock::now(); now >= nextRound) {
    nextRound = now + 1s;
    book->LookRound();
    RemoveEndedLogs();
    RenewRecords();
    // It writes a line for each order that it forbids.
    const Engine::Path log = settings.Folder / "broker.log";
    if (std::error_code error; std::filesystem::file_size(log, error) > Limits::BrokerLogSize && !error)
      std::filesystem::resize_file(log, 0, error);
  }
  constexpr int mostOfATurn = 100;
  for (int count = 0; count < mostOfATurn; ++count) {
    const auto wish = wishesToRead->Next(count == 0 ? 100ms : 0ms);
    Announce();  // who asks for a log has been let in before
    if (!wish) break;
    ForOne([&] { ServeReader(*wish); });
  }
}

// What fails here is one player's, and the others are served all the same.
void RoomBroker::ForOne(const std::function<void()>& serve) {
  try {
    serve();
  } catch (const Engine::BrokerError& error) {
    if (connection->IsBroken()) throw;
    Engine::Log::Warn("The rooms' broker has refused a player's wish: {}", error.what());
  }
}

void RoomBroker::HearLines() {
  while (const auto news = lines->Next())
    book->HearLine(Engine::FromJson<LineNews>(Engine::AsText(news->Body)).client.name_tag, news->Subject.ends_with(".CONNECT"));
}

// His lines end, and his logins are good no longer.
void RoomBroker::Withdraw(const std::string& key) {
  const std::int64_t now = std::chrono::system_clock::to_time_t(std::chrono::system_clock::now());
  std::erase_if(withdrawnKeys, [&](const auto& each) { return now - each.second > settings.LoginLifetime.count(); });
  withdrawnKeys[key] = now;
  system->Publish("$SYS.REQ.ACCOUNT." + keys.Name() + ".CLAIMS.UPDATE", Engine::AsBytes(keys.PlayersSettings(withdrawnKeys)));
}

void RoomBroker::Announce() {
  while (const auto next = book->NextAnnouncement())
    ForOne([&] {
      if (!logs.contains(next->Room)) AddLog(next->Room);
      book->Announce(*next);
    });
}

void RoomBroker::AddLog(const std::string& room) {
  std::int64_t left = spaceForLogs;
  for (const auto& [name, log] : logs) left -= log.MostBytes;
  const Engine::BrokerStream log = LogOf(room, settings.LogLifetime, std::max(left / Limits::PartForARoom, Limits::LeastForARoom));
  connection->AddStream(log);
  logs[room] = {.MostBytes = log.MostBytes, .RecordIsDueAt = Clock::now() + HalfOf(settings.LogLifetime)};
}

// Who has not been inside need not read what led to the room as it stands. In a full log the oldest go, so what has come since the last
// record is not seen by how long it is: their number tells. A record goes too when it is old, and is written anew long before.
std::uint64_t RoomBroker::NewestRecord(const std::string& room) {
  Log& log = logs.at(room);
  const auto content = connection->ContentOf(LogOf(room).Name);
  const std::uint64_t lengthOfOne = content.Bytes / std::max<std::uint64_t>(content.Messages, 1);
  const bool isDue = Clock::now() >= log.RecordIsDueAt || (content.End - log.Record) * lengthOfOne > Limits::RoomRecord;
  if (isDue && book->Record(room)) {
    log.Record = content.End;
    log.RecordIsDueAt = Clock::now() + HalfOf(settings.LogLifetime);
  }
  return log.Record;
}

// Also in rooms that nobody comes to for hours.
void RoomBroker::RenewRecords() {
  for (const auto& [room, log] : logs)
    if (Clock::now() >= log.RecordIsDueAt) ForOne([&] { NewestRecord(room); });
}

void RoomBroker::ServeReader(const Engine::BrokerMessage& wish) {
  const std::vector<std::string> parts = Subjects::Words(wish.Subject);
  const std::string which(Engine::AsText(wish.Body));
  if (!std::ranges::all_of(parts, IsWord) || !IsWord(which)) return;
  const std::string inbox = Subjects::Inbox(parts[2], parts[3]);
  const std::int64_t now = std::chrono::steady_clock::now().time_since_epoch() / 1s;
  // While many wait, most have repeated their wish before its turn comes.
  if (readInboxes.IsSpent(inbox, now) || !readers.Grants(parts[3], now)) return;
  if (parts[1] == Subjects::AllCards) {
    connection->AddReader(roomCards.Name, which.empty() ? Subjects::Lobby(Subjects::OpenCards, "*", "*") : Subjects::Lobby("*", which, "*"),
                          inbox);
    // Behind all that there is he reads his own name.
    return connection->Publish(Subjects::Lobby(Subjects::OpenCards, which.empty() ? std::string(Subjects::EndOfCards) : which, parts[3]),
                               Engine::AsBytes(inbox));
  }
  if (!logs.contains(parts[1])) return;
  constexpr std::uint64_t last = std::numeric_limits<std::int64_t>::max() - 1;  // one more is the highest that the broker takes
  const bool isNewcomer = which.ends_with(Subjects::Newcomer);
  const std::string_view digits = std::string_view(which).substr(0, which.size() - isNewcomer);
  const std::uint64_t place = std::min(Engine::Parse<std::uint64_t>(digits).value_or(0), last);
  if (place != 0 && !isNewcomer && !book->HasSeat(parts[3], parts[1])) return connection->Publish(inbox);
  const Engine::BrokerStream log = LogOf(parts[1]);
  connection->AddReader(log.Name, log.Subjects, inbox, place != 0 ? place : NewestRecord(parts[1]));
  readInboxes.Count(inbox);
}

void RoomBroker::RemoveEndedLogs() {
  const std::vector<std::string> rooms = book->Rooms();
  std::erase_if(logs, [&](const auto& log) {
    if (std::ranges::binary_search(rooms, log.first)) return false;
    ForOne([&] { connection->RemoveStream(LogOf(log.first).Name); });
    return true;
  });
}

}  // namespace Radez::QV::Server
