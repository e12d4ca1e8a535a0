// Rooms over a real broker on loopback: how long a remote call is under way, and what a battle costs the net and the broker.
#include <benchmark/benchmark.h>
#include <unistd.h>

#include <fstream>

#include "bench/server/FloodedRoom.h"
#include "tests/server/Gathering.h"
#include "tests/support/ContentFolder.h"
#include "tests/support/TemporaryFolders.h"

namespace Radez::QV::Server {
namespace {

using namespace Engine;

// One room makes 4 * 5 * 15 = 300 calls in a battle. Each is heard by three others, so 900 delays
// are expected.
constexpr int membersOfRoom = 4, enemiesOfRoom = 8;
constexpr double callsOfMemberASecond = 5;
constexpr Seconds battleLength = 15s;

// Shared by all fighters of all rooms, so its size also tells how many calls have arrived.
std::vector<double> delays;  // in milliseconds

// Sender and receivers live in one process and read the same steady clock, so their times can be
// subtracted.
std::int64_t Nanoseconds() { return std::chrono::steady_clock::now().time_since_epoch() / 1ns; }

// Says about as much as a fighter does.
class ScriptedFighter : public Component, public RoomStreamer {
public:
  void OnRoomSerializeView(RoomStream& stream) override {
    for (float& value : motion) stream.Pass(value);
  }
  // The bytes only give the call its weight. 2,500,000 nanoseconds are noted as 2.5 ms.
  void Hit(std::int64_t sentAt, const Bytes&) { delays.push_back(static_cast<double>(Nanoseconds() - sentAt) / 1e6); }

private:
  std::array<float, 8> motion{};
};
REGISTER(ScriptedFighter)
REMOTE_CALLS(ScriptedFighter, Hit)

// What the system has counted for the broker so far.
struct BrokerUse {
  explicit BrokerUse(int process) {
    const std::string folder = "/proc/" + std::to_string(process);
    std::string word;
    // Each line is a label and a number; the first two count the bytes passed through read and
    // write calls.
    std::ifstream(folder + "/io") >> word >> BytesIn >> word >> BytesOut;
    std::ifstream facts(folder + "/stat");
    // User and system time are fields 14 and 15, so 13 words are skipped. This holds as long as
    // the process name has no space in it. Both are in clock ticks: 250 + 50 at 100 a second make
    // 3 seconds.
    for (int place = 1; place < 14; ++place) facts >> word;
    double user = 0, system = 0;
    facts >> user >> system;
    ProcessorSeconds = (user + system) / static_cast<double>(sysconf(_SC_CLK_TCK));
  }
  double BytesIn = 0, BytesOut = 0, ProcessorSeconds = 0;
};

// Each member's own fighter; none when the rooms did not come about.
std::vector<Ref<NetworkView>> FillRooms(Gathering& players, RoomBroker& broker, int rooms) {
  std::vector<Ref<NetworkView>> fighters;
  for (int room = 0; room < rooms; ++room) {
    std::vector<RoomService*> members;
    // Every seat gets an account of its own: room 2, seat 3 is 1 + 2 * 4 + 3 = 12.
    for (int seat = 0; seat < membersOfRoom; ++seat) members.push_back(&players.Add(broker, 1 + room * membersOfRoom + seat));
    if (!players.Settle()) return {};
    members.front()->CreateRoom(std::to_string(room));
    // The room must be there before the others can join it, so every step waits until the players
    // have settled.
    if (!players.Settle()) return {};
    for (RoomService* member : members) member->JoinRoom(std::to_string(room));
    if (!players.Settle() || !std::ranges::all_of(members, &RoomService::InRoom)) return {};
    for (RoomService* member : members) fighters.push_back(member->Create("Fighter", {})->GetComponent<NetworkView>());
    // These belong to the room and add to its stream traffic, but are not returned, so they make
    // no calls.
    for (int enemy = 0; enemy < enemiesOfRoom; ++enemy) members.front()->CreateRoomObject("Fighter", {});
  }
  return fighters;
}

void BattlesOverOneBroker(benchmark::State& state) {
  const TemporaryFolders folders;
  ContentFolder content;
  // Must be written before FillRooms, which creates its objects by this name.
  content.Write("templates/Fighter.yaml", "name: Fighter\ncomponents: [NetworkView, ScriptedFighter]");
  RoomBroker broker({.Folder = Folders::Data()});
  Gathering players;
  const std::vector<Ref<NetworkView>> fighters = FillRooms(players, broker, static_cast<int>(state.range(0)));
  if (fighters.empty()) return state.SkipWithError("the rooms did not fill");

  std::optional<FloodedRoom> flooded;
  std::vector<FloodedRoom::Member> flooders;
  // Far above the accounts of the fighters, and in a room of their own, so the flood meets the
  // battles only in the broker.
  for (std::uint64_t account = 1'000'000; account < 1'000'000 + membersOfRoom; ++account)
    flooders.emplace_back(std::to_string(account), broker.Admit(account, FloodedRoom::Name));
  if (state.range(1) != 0) flooded.emplace(flooders);
  delays.clear();
  std::size_t calls = 0;
  const BrokerUse before(broker.ProcessId());
  for (auto _ : state) {
    Stopwatch battle, frame;
    const auto fight = [&] {
      const Seconds elapsed = frame.Elapsed();
      frame.Restart();
      FrameLoop::Step(elapsed);
      // Capped at the battle's length, so no calls are added while the last ones are awaited.
      // After 2 seconds, 4 fighters should have made 2 * 5 * 4 = 40.
      const double due = std::min(battle.Elapsed(), battleLength).count() * callsOfMemberASecond * static_cast<double>(fighters.size());
      // Makes up for slow frames, and goes round the fighters so that each has an equal share.
      while (static_cast<double>(calls) < due)
        fighters[calls++ % fighters.size()]->Call("Hit", RpcTarget::Others, Nanoseconds(), Bytes(60));
      // Ends only when every call has reached the other three members; if one is lost, this stays
      // false and Until gives up.
      return battle.Elapsed() > battleLength && delays.size() == calls * (membersOfRoom - 1);
    };
    if (!players.Until(fight, 200us)) return state.SkipWithError("calls were lost");
  }
  const BrokerUse after(broker.ProcessId());

  // The percentiles are read by place: of 900 sorted delays, the median is at 450 and p99 at 891.
  std::ranges::sort(delays);
  const double playerSeconds = battleLength.count() * static_cast<double>(fighters.size());
  state.counters = {{"median_ms", delays[delays.size() / 2]},
                    {"p99_ms", delays[delays.size() * 99 / 100]},
                    {"up_B/player/s", (after.BytesIn - before.BytesIn) / playerSeconds},
                    {"down_B/player/s", (after.BytesOut - before.BytesOut) / playerSeconds},
                    {"broker_cores", (after.ProcessorSeconds - before.ProcessorSeconds) / battleLength.count()}};
  // The flood stops first, then the players leave, both while the broker still runs.
  flooded.reset();
  players.Clients.clear();
  ResetSingles();
}
// One iteration only, as calls and delays are not reset between rounds.
BENCHMARK(BattlesOverOneBroker)
    ->ArgNames({"rooms", "floods"})
    ->Args({1, 0})
    ->Args({100, 0})
    ->Args({100, 1})
    ->Iterations(1)
    ->Unit(benchmark::kSecond);

}  // namespace
}  // namespace Radez::QV::Server
