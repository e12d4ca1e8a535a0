/*
 * Runs a GameServer inside the test process and talks to it with signed forms, headers and packed
 * bodies. Send signs a request, hands it to Deliver and unpacks the answer. Create must come
 * before a request under a player's key, since it fills own and account. Records goes round the
 * protocol and loads a player's rows directly through AsPlayer.
 */
#pragma once
#include <gtest/gtest.h>

#include "engine/data/WallClock.h"
#include "protocol/api/Account.h"
#include "protocol/records/Account.h"
#include "protocol/tables/Account.h"
#include "server/GameServer.h"
#include "tests/support/TemporaryFolders.h"

namespace Radez::QV::Server {

using namespace Protocol;

// A device that speaks to the server as the game does.
class ServerTest : public testing::Test {
protected:
  // Without content of its own, a test gives the tables that it needs.
  explicit ServerTest(const Engine::Path& content = {}) {
    if (!content.empty()) settings.Content = content;
    // Noon UTC on a Friday: tests count hours and weekdays from here, so another start would shift
    // their results.
    Engine::WallClock::SetForTests(Engine::DateTime::Of(2026, 5, 1, 12, 0, 0, Engine::ClockKind::Universal));
    server.emplace(settings);
  }

  template <class Request>
  typename Request::Response Send(const Request& request, const std::function<void(Engine::HttpRequest&)>& change = {}) {
    const FormFields form = WriteForm(request);
    const auto now = static_cast<std::int64_t>(Engine::WallClock::Now().ToUnixSeconds());
    // own is dereferenced unchecked, so a request under the player's key needs Create to have run.
    const SecureSessionPad& pad = Request::Key == KeyOwner::Player ? *own : ApplicationPad();
    // TT has to carry the same second that ST was signed with, so both use now.
    Engine::HttpRequest call{.Method = Request::Method == Verb::Get ? "GET" : "POST",
                             .Url = "http://127.0.0.1:5000" + std::string(Request::Path),
                             .Headers = {{"Accept", "application/msgpack"},
                                         {"MasterVersions", versions},
                                         {"AccountId", account},
                                         {"TT", std::to_string(now)},
                                         {"ST", Sign(form, now, pad)}}};
    const std::string body = Engine::FormEncode(form);
    if (Request::Method == Verb::Get)
      call.Url += "?" + body;
    else
      call.Body.assign(Engine::AsBytes(body).begin(), Engine::AsBytes(body).end());
    // The change comes after signing, so whatever a test alters here travels with the signature of
    // the unaltered form.
    if (change) change(call);
    last = Deliver(call);
    return Engine::Unpack<typename Request::Response>(last.Body);
  }

  virtual Engine::HttpResponse Deliver(const Engine::HttpRequest& call) { return server->Answer(call); }

  void Create() {
    const UsersCreateResponse created = Send(UsersCreateRequest{.Name = "アリス", .GachaToken = ""});
    // A second call replaces the key and the account, so the earlier player can speak again only
    // if a test has kept both.
    own.emplace(UnpackUserKey(created.Payload.Key));
    const auto users = Table<User>(created);
    ASSERT_EQ(users.size(), 1u);
    account = std::to_string(users[0].AccountId);
  }

  template <class Row>
  static std::vector<Row> Table(const ResponseBase& response) {
    for (const SyncableData& table : response.UserData)
      if (table.Name == Row::ShortName) return UnpackTable<Row>(table.Body);
    return {};
  }

  // As the server has it now.
  template <class Row>
  std::vector<Row> Records() {
    std::vector<Row> rows;
    server->AsPlayer(std::stoull(account), [&](Call& call) { rows = call.Load<Row>(); });
    return rows;
  }
  template <class Response>
  typename Response::SealedRecord Opened(Response response) {
    Unseal(response, *own);
    return Engine::Unpack<typename Response::SealedRecord>(response.SealedPart());
  }
  // No language is in use here, so the message is its term, which ends in the reason.
  static std::string Refusal(const ResponseBase& response) {
    // Cuts off nine characters: "Refusals/SoldOut" gives "SoldOut". An answer without an error
    // gives "", which tests read as success.
    return response.Error ? response.Error->Message.substr(std::string_view("Refusals/").size()) : "";
  }

  // Built before settings, whose defaults ask Engine::Folders for paths, and destroyed after the
  // server.
  const Engine::TemporaryFolders folders;
  GameServer::Settings settings{.Database = Engine::Folders::Data() / "players.sqlite", .Content = Engine::Folders::Cache(), .Seed = 1};
  std::optional<GameServer> server;
  std::optional<SecureSessionPad> own;
  std::string account, versions;
  Engine::HttpResponse last;
};

// The same with the game's own tables, and a new player.
class ServerWithContentTest : public ServerTest {
protected:
  ServerWithContentTest() : ServerTest(Engine::Path(HOUSE_ROOT) / "build" / "content") { Create(); }
};

}  // namespace Radez::QV::Server
