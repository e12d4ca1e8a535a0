// How many calls a second a shared server answers to players who do nothing wrong, and whether it grows slower with the calls before.
#include <benchmark/benchmark.h>
#include <httplib.h>

#include "protocol/api/Account.h"
#include "protocol/api/Friends.h"
#include "protocol/records/Account.h"
#include "server/SharedServer.h"
#include "tests/support/TemporaryFolders.h"

namespace Radez::QV::Server {
namespace {

using namespace Protocol;
using namespace std::chrono_literals;

class Player {
public:
  explicit Player(const std::string& url) : line(url) {
    line.set_keep_alive(true);
    line.set_tcp_nodelay(true);
    const auto created = Ask(UsersCreateRequest{.Name = "a", .GachaToken = ""});
    pad.emplace(UnpackUserKey(created.Payload.Key));
    for (const SyncableData& table : created.UserData)
      if (table.Name == User::ShortName) account = std::to_string(UnpackTable<User>(table.Body).at(0).AccountId);
    Note(created);
  }
  void Comment() { Note(Ask(ProfilesCommentRequest{.Comment = std::to_string(++said)})); }

private:
  template <class Request>
  typename Request::Response Ask(const Request& request) {
    const FormFields form = WriteForm(request);
    const auto now = static_cast<std::int32_t>(time(nullptr));
    std::string versions;
    for (const auto& [name, version] : held) versions += name + '=' + version + ',';
    const httplib::Headers head{{"Accept", "application/msgpack"},
                                {"AccountId", account},
                                {"MasterVersions", masters},
                                {"UserDataVersions", versions},
                                {"TT", std::to_string(now)},
                                {"ST", Sign(form, now, pad ? *pad : ApplicationPad())}};
    const auto answer = line.Post(std::string(Request::Path), head, Engine::FormEncode(form), "application/x-www-form-urlencoded");
    if (!answer) throw std::runtime_error("The server does not answer: " + httplib::to_string(answer.error()));
    auto response = Engine::Unpack<typename Request::Response>(Engine::AsBytes(answer->body));
    if (response.Error) throw std::runtime_error(response.Error->Message);
    return response;
  }
  void Note(const ResponseBase& response) {
    for (const SyncableData& table : response.Masters) masters += table.Name + '=' + table.Version + ',';
    for (const SyncableData& table : response.UserData) held[table.Name] = table.Version;
  }

  httplib::Client line;
  std::optional<SecureSessionPad> pad;
  std::string account, masters;
  std::map<std::string, std::string> held;
  int said = 0;
};

// The argument: how many calls the server has answered before, within its memory of signatures.
void HonestCalls(benchmark::State& state) {
  constexpr int players = 16, measured = 10'000;
  const Engine::TemporaryFolders folders;
  const SharedServer server({.Folder = Engine::Folders::Data(), .Content = Engine::Path(HOUSE_ROOT) / "build" / "content"});
  std::list<Player> all;
  for (int count = 0; count < players; ++count) all.emplace_back(server.Url());
  const auto call = [&](std::int64_t calls) {
    std::vector<std::jthread> threads;
    for (Player& player : all)
      threads.emplace_back([&] {
        for (std::int64_t count = 0; count < calls / players; ++count) player.Comment();
      });
  };
  call(state.range(0));
  for (auto _ : state) call(measured);
  state.SetItemsProcessed(state.iterations() * measured);
}
BENCHMARK(HonestCalls)->Arg(1'000)->Arg(300'000)->UseRealTime()->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
}  // namespace Radez::QV::Server
