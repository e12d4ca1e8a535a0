/*
 * Runs the game's network code against the real local server inside one process, with both keeping
 * their files in temporary folders. A player is created, the game restarts, the player logs in
 * again, and a rename then gets through two broken answers. State passes from one run to the next
 * only through files, so the restart shows what was really saved.
 */
#include <gmock/gmock.h>

#include "engine/data/Preferences.h"
#include "engine/net/Http.h"
#include "game/data/account/Users.h"
#include "game/net/ApiRequest.h"
#include "game/net/ErrorPrompts.h"
#include "game/net/Keychain.h"
#include "protocol/api/Account.h"
#include "protocol/api/Friends.h"
#include "server/GameServer.h"
#include "tests/support/TemporaryFolders.h"

namespace Radez::QV::Networking {
namespace {

// The game and its local server, each with files of its own.
class RoadTest : public testing::Test {
protected:
  RoadTest() { Start(); }

  void Start() {
    Engine::Folders::Use(data, cache);
    server = std::make_shared<Server::GameServer>(Server::GameServer::Settings{data / "server", cache / "content"});
    Engine::Http::SetTransport([this](const Engine::HttpRequest& request) { return Engine::Return(server->Answer(request)); });
    Networking::ErrorPrompts::Get().OpenErrorPopup = [this](const std::string& title, const Protocol::ErrorData&) {
      popups.push_back(title);
      // The player always wants to try again, so a broken call is repeated until the server
      // answers it.
      return Engine::Return(true);
    };
  }
  // All that is in memory goes.
  void Restart() {
    // The preferences must be written out before the singles are reset, or changes held only in
    // memory would be lost. The old server is let go before Start opens a new one on the same
    // folders.
    Engine::Preferences::Flush();
    server = nullptr;
    Engine::ResetSingles();
    Start();
  }

  // Gives nothing if the call has not succeeded within ten frames.
  template <class Request>
  std::optional<typename Request::Response> Ask(const Request& request) {
    std::optional<typename Request::Response> answer;
    Networking::Send(request).Subscribe([&](const auto& response) { answer = response; });
    Engine::FrameLoop::Steps(10);
    return answer;
  }

  const Engine::TemporaryFolders folders;
  const Engine::Path data = Engine::Folders::Data(), cache = Engine::Folders::Cache();
  std::shared_ptr<Server::GameServer> server;
  std::vector<std::string> popups;
};

TEST_F(RoadTest, LeadsFromTheFirstStartToTheNextAndThroughTrouble) {
  EXPECT_FALSE(Models::Users::IsLogin());
  const auto created = Ask(Protocol::UsersCreateRequest{.Name = "me", .GachaToken = "t"});
  ASSERT_TRUE(created);
  // The user's row arrives with the answer, but the key comes in the payload and has to be stored
  // by the caller.
  Security::Keychain::SetUserKey(created->Payload.Key, 1);
  ASSERT_TRUE(Models::Users::IsLogin());
  EXPECT_EQ(Models::UserProfiles::My()->Name, "me");
  const std::uint64_t account = Models::Users::My()->AccountId;

  Restart();
  ASSERT_TRUE(Models::Users::IsLogin());
  EXPECT_EQ(Models::Users::My()->AccountId, account);
  EXPECT_TRUE(Ask(Protocol::UsersLoginRequest()));

  // Nothing comes back from the server, then it is down, then the call arrives; once.
  const std::size_t calls = server->CallCount();
  // The breaks are used up in order, one for each try, which gives the two popups below in the
  // same order.
  server->Break({.Error = std::string(Engine::HttpResponse::Timeout)});
  server->Break({.Status = 500});
  EXPECT_TRUE(Ask(Protocol::ProfilesRenameRequest{.UserName = "you"}));
  EXPECT_THAT(popups, testing::ElementsAre("Words/Timeout", "Messages/ResponseError"));
  EXPECT_EQ(Models::UserProfiles::My()->Name, "you");
  // Two broken tries and the good one make three at most.
  EXPECT_LE(server->CallCount(), calls + 3);
}

}  // namespace
}  // namespace Radez::QV::Networking
