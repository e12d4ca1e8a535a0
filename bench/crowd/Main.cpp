// A crowd on a shared server that may be killed under it; tests/crowd.py starts both. Whatever the server has answered must stay true, and
// in the rooms each must hear all that the others say, once and in its order.
#include <future>
#include <iostream>

#include "bench/server/FloodedRoom.h"
#include "bench/server/Player.h"
#include "engine/data/Files.h"
#include "engine/data/Text.h"
#include "protocol/api/Coop.h"
#include "protocol/api/Friends.h"
#include "protocol/api/Rooms.h"
#include "tests/server/Gathering.h"

namespace {

using namespace Radez::QV;
using namespace Radez::QV::Server;
using namespace std::chrono_literals;
using Engine::RoomMemberPtr;
using Engine::RoomService;
using SteadyClock = std::chrono::steady_clock;

constexpr std::size_t sizeOfParty = 4;

struct {
  std::string Url;
  std::chrono::seconds Length;
  std::size_t Parties, Rooms;
  std::chrono::milliseconds Pause;  // between two calls of a party
} options;

std::atomic<int> faults = 0, battles = 0;
void Report(const std::string& fault) {
  ++faults;
  std::cout << "FAULT: " + fault + '\n' << std::flush;
}

double Milliseconds() { return std::chrono::duration<double, std::milli>(SteadyClock::now().time_since_epoch()).count(); }

// What was waited for since it was last asked.
class Waits {
public:
  void Add(double milliseconds) {
    const std::lock_guard lock(mutex);
    waits.push_back(milliseconds);
  }
  std::string Take(Engine::Seconds during) {
    const std::lock_guard lock(mutex);
    std::vector<double> sorted = std::exchange(waits, {});
    if (sorted.empty()) return "none";
    std::ranges::sort(sorted);
    return Engine::Format("{0}, {1:F0} a second, {2:F1} ms, 99 of 100 within {3:F1} ms", sorted.size(),
                          static_cast<double>(sorted.size()) / during.count(), sorted[sorted.size() / 2], sorted[sorted.size() * 99 / 100]);
  }

private:
  std::mutex mutex;
  std::vector<double> waits;
} callWaits, roomWaits;

// Four players of one house.
class Party {
public:
  Party() : line(Player::OpenLine(options.Url, NextAddress())) {
    while (Members.size() < sizeOfParty) Members.emplace_back(*line);
  }

  // False when they are too tired.
  bool Fight() {
    constexpr std::uint32_t warden = 501001;
    constexpr auto length = 8s;
    for (Player& member : Members) {
      Ask(member, Protocol::ArenaInitRequest{});
      Ask(member, Protocol::RoomsLoginRequest{std::to_string(Members.front().Account())});
    }
    for (Player& master : Members) {
      std::vector<Player*> all{&master};
      for (Player& member : Members)
        if (&member != &master) all.push_back(&member);
      std::vector<std::uint64_t> accounts;
      for (const Player* member : all) accounts.push_back(member->Account());
      const std::vector<std::uint64_t> parties(all.size(), 1);
      const auto drawn = Ask(master, Protocol::PveNewSeedRequest{warden, accounts, parties}).Payload;
      try {
        for (Player* member : all)
          Ask(*member, Protocol::PveStartRequest{warden, accounts[0], accounts, parties, drawn.Seed, drawn.Bid, ""});
      } catch (const Player::Refused&) { continue; }
      for (const auto end = SteadyClock::now() + length; SteadyClock::now() < end; std::this_thread::sleep_for(options.Pause)) {
        ++said;
        Ask(*all[said % all.size()], Protocol::ProfilesCommentRequest{std::to_string(said)});
      }
      for (Player* member : all)
        Ask(*member,
            Protocol::PveCompleteRequest{.ClearTime = 60, .Gold = 400, .AccountIds = accounts, .AccountTotalDamages = {4, 3, 2, 1}});
      ++battles;
      return true;
    }
    return false;
  }

  std::list<Player> Members;

private:
  // A house may make only so many accounts an hour.
  static std::string NextAddress() {
    static std::atomic<int> last = 0;
    const int number = ++last;
    return "127.1." + std::to_string(number / 250) + '.' + std::to_string(1 + number % 250);
  }
  template <class Request>
  static typename Request::Response Ask(Player& player, const Request& request) {
    const double since = Milliseconds();
    auto answer = player.Ask(request);
    callWaits.Add(Milliseconds() - since);
    return answer;
  }

  std::unique_ptr<httplib::Client> line;
  int said = 0;
};

// Who is too tired goes home, and others come. In the end all look at what they have.
void Fight(const std::stop_token& stop) {
  std::list<Party> parties;
  while (!stop.stop_requested()) try {
      Party& party = parties.emplace_back();
      while (!stop.stop_requested() && party.Fight()) {}
    } catch (const std::exception& error) { Report(error.what()); }
  for (Party& party : parties)
    for (Player& member : party.Members) try {
        member.CheckRecords();
      } catch (const std::exception& error) { Report(error.what()); }
}

Engine::BrokerLogin LogIn(Player& player, const std::string& room) {
  auto answer = player.Try(Protocol::RoomsLoginRequest{room});
  if (!answer || answer->Error) throw std::runtime_error("no login");
  Protocol::Unseal(*answer, player.Pad());
  const auto login = Protocol::TakeSealed<Protocol::RoomsLogin>(*answer);
  return {login.Address, login.Token, Engine::Seconds(login.Seconds)};
}

// Now and then a stranger floods a room of his own.
void Flood(const std::stop_token& stop) {
  for (; !stop.stop_requested(); std::this_thread::sleep_for(10s)) try {
      Party party;
      std::vector<FloodedRoom::Member> members;
      for (Player& member : party.Members) members.emplace_back(std::to_string(member.Account()), LogIn(member, FloodedRoom::Name));
      const FloodedRoom flooded(members);
      std::this_thread::sleep_for(5s);
    } catch (const std::exception&) {}  // the server is away
}

// Each player asks by himself: none waits for the others.
class Logins {
public:
  Engine::Observable<Engine::BrokerLogin> Ask(Player& player, const std::string& room) {
    return Engine::Create<Engine::BrokerLogin>([this, &player, room](const Engine::Observer<Engine::BrokerLogin>& observer) {
      asked.emplace_back(std::async(std::launch::async, LogIn, std::ref(player), room), observer);
    });
  }
  void Deliver() {
    for (auto& [login, observer] : std::exchange(asked, {})) {
      if (login.wait_for(0s) != std::future_status::ready) {
        asked.emplace_back(std::move(login), observer);
        continue;
      }
      try {
        observer.OnNext(login.get());
        observer.OnCompleted();
      } catch (...) { observer.OnError(std::current_exception()); }
    }
  }

private:
  std::list<std::pair<std::future<Engine::BrokerLogin>, Engine::Observer<Engine::BrokerLogin>>> asked;
};

// A member of a room, who counts what he says and what he hears.
class Talker : public Engine::Component, public Engine::RoomListener {
public:
  void OnMemberPropertiesChanged(const RoomMemberPtr& member, const Engine::PropertyTable& changed) override {
    const auto number = changed.find("number"), saidAt = changed.find("at");
    if (number == changed.end()) return;
    int& last = Heard[member->AccountId()];
    if (const int now = std::get<std::int32_t>(number->second); now != ++last)
      Report(Engine::Format("a member of room {0} hears {1} in place of {2}", Room->RoomName(), now, std::exchange(last, now)));
    if (!member->IsLocal()) roomWaits.Add(Milliseconds() - static_cast<double>(std::get<std::int64_t>(saidAt->second)));
  }
  void OnMemberLeft(const RoomMemberPtr& member) override { Report("room " + Room->RoomName() + " has lost " + member->AccountId()); }
  void OnDisconnected() override { Report("a member has lost his room"); }

  void Speak() { Room->SetLocal({{"number", std::int32_t(++Said)}, {"at", std::int64_t(Milliseconds())}}); }

  RoomService* Room = nullptr;
  int Said = 0;
  std::map<std::string, int> Heard;
};
REGISTER(Talker)

class Rooms {
public:
  Rooms() {
    for (std::size_t count = 0; count < options.Rooms; ++count) Open("room" + std::to_string(count));
  }

  // Each has his turn once a second.
  void Talk(Engine::Seconds length) {
    for (const auto end = SteadyClock::now() + length; SteadyClock::now() < end;)
      Await([&, since = SteadyClock::now(), spoken = std::size_t{0}]() mutable {
        const Engine::Seconds passed = SteadyClock::now() - since;
        for (; spoken < talkers.size() && static_cast<double>(spoken) < passed.count() * static_cast<double>(talkers.size()); ++spoken)
          talkers[spoken]->Speak();
        return passed > 1s;
      });
  }
  void HearOut() {
    const auto hasHeardAll = [](const Engine::Ref<Talker>& talker) {
      return talker->Room->Members().size() == sizeOfParty && talker->Heard.size() == sizeOfParty &&
             std::ranges::all_of(talker->Heard, [&](const auto& heard) { return heard.second == talker->Said; });
    };
    if (!Await([&] { return std::ranges::all_of(talkers, hasHeardAll); })) Report("somebody has not heard all");
  }

private:
  bool Await(const std::function<bool()>& hasHappened) {
    return gathering.Until([&] { return logins.Deliver(), hasHappened(); }, 2ms);
  }

  void Open(const std::string& name) {
    Party& party = parties.emplace_back();
    std::vector<RoomService*> members;
    for (Player& player : party.Members)
      members.push_back(&gathering.Add({.Account = std::to_string(player.Account()),
                                        .AskForLogin = [this, &player](const std::string& room) { return logins.Ask(player, room); }}));
    const auto all = [&](bool (RoomService::*is)() const) {
      return Await([&] { return std::ranges::all_of(members, [&](const RoomService* member) { return (member->*is)(); }); });
    };
    bool isOpen = all(&RoomService::IsConnected);
    members.front()->CreateRoom(name);
    isOpen = isOpen && Await([&] { return members.front()->InRoom(); });
    for (RoomService* member : members) member->JoinRoom(name);
    isOpen = isOpen && all(&RoomService::InRoom) && Await([&] {
               return std::ranges::all_of(members, [](const RoomService* each) { return each->Members().size() == sizeOfParty; });
             });
    if (!isOpen) throw std::runtime_error(name + " has not filled");
    for (RoomService* member : members) {
      const auto talker = Engine::NewObject("talker")->AddComponent<Talker>();
      talker->Room = member;
      member->Listen(talker);
      talkers.push_back(talker);
    }
  }

  std::list<Party> parties;
  Logins logins;
  Gathering gathering;
  std::vector<Engine::Ref<Talker>> talkers;
};

void Play() {
  Rooms rooms;
  std::cout << "All have come" << std::endl;
  std::vector<std::jthread> threads;
  for (std::size_t count = 0; count < options.Parties; ++count) threads.emplace_back(Fight);
  threads.emplace_back(Flood);
  constexpr int stretches = 10;
  for (int stretch = 1; stretch <= stretches; ++stretch) {
    const Engine::Seconds length = Engine::Seconds(options.Length) / stretches;
    rooms.Talk(length);
    std::cout << Engine::Format("{0:F0} s: {1} battles; calls: {2}; rooms: {3}", length.count() * stretch, battles.load(),
                                callWaits.Take(length), roomWaits.Take(length))
              << std::endl;
  }
  for (std::jthread& thread : threads) thread.request_stop();
  rooms.HearOut();
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 6) {
    std::cerr << "crowd URL SECONDS PARTIES PAUSE-IN-MS ROOMS\n";
    return 2;
  }
  const auto number = [&](int place) { return Engine::Parse<int>(arguments[place]).value(); };
  options = {.Url = arguments[1],
             .Length = std::chrono::seconds(number(2)),
             .Parties = static_cast<std::size_t>(number(3)),
             .Rooms = static_cast<std::size_t>(number(5)),
             .Pause = std::chrono::milliseconds(number(4))};
  Engine::AllowManyFiles();
  try {
    Play();
  } catch (const std::exception& error) { Report(error.what()); }
  std::cout << faults << " faults" << std::endl;
  return faults > 0;
}
