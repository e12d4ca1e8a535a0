// How many calls a second a shared server answers to players who do nothing wrong, and whether it grows slower with the calls before.
#include <benchmark/benchmark.h>

#include "bench/server/Player.h"
#include "protocol/api/Friends.h"
#include "server/SharedServer.h"
#include "tests/support/TemporaryFolders.h"

namespace Radez::QV::Server {
namespace {

// The argument: how many calls the server has answered before, within its memory of signatures.
void HonestCalls(benchmark::State& state) {
  constexpr int players = 16, measured = 10'000;
  const Engine::TemporaryFolders folders;
  const SharedServer server({.Folder = Engine::Folders::Data(), .Content = Engine::Path(HOUSE_ROOT) / "build" / "content"});
  std::list<std::unique_ptr<httplib::Client>> lines;
  std::list<Player> all;
  for (int count = 0; count < players; ++count) all.emplace_back(*lines.emplace_back(Player::OpenLine(server.Url())));
  const auto call = [&](std::int64_t calls) {
    std::vector<std::jthread> threads;
    for (Player& player : all)
      threads.emplace_back([&] {
        for (std::int64_t count = 0; count < calls / players; ++count)
          player.Ask(Protocol::ProfilesCommentRequest{.Comment = std::to_string(count)});
      });
  };
  call(state.range(0));
  for (auto _ : state) call(measured);
  state.SetItemsProcessed(state.iterations() * measured);
}
BENCHMARK(HonestCalls)->Arg(1'000)->Arg(300'000)->UseRealTime()->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
}  // namespace Radez::QV::Server
