#include "launcher/LocalServer.h"

#include "engine/device/Device.h"
#include "game/net/Keychain.h"

namespace Radez::QV::Launcher {
namespace {

using Security::Keychain;

// Both belong to the same player, so the server may simply hand it over. A damaged key may look like a whole one, and only the records
// tell; a build with other keys cannot read the old one either.
void RestoreKey(const Server::Database& records) {
  const std::optional<std::uint64_t> known = Keychain::AccountId();
  std::optional<Server::Database::Account> account = known ? records.FindAccount(*known) : std::nullopt;
  if (!account) account = records.NewestAccount();
  if (!account) return;
  const Engine::Bytes key = Protocol::PackUserKey(account->Pad);
  if (!Keychain::Holds(key, account->Id)) Keychain::SetUserKey(key, account->Id);
}

}  // namespace

std::shared_ptr<Server::GameServer> StartLocalServer(const Engine::Path& packedContent, std::optional<std::uint32_t> seed) {
  const auto server = std::make_shared<Server::GameServer>(Server::GameServer::Settings{
      .Database = Engine::Folders::Data() / "server" / "players.sqlite", .Content = packedContent, .Seed = seed});
  RestoreKey(server->Records());
  Engine::Http::SetTransport([weak = std::weak_ptr(server)](const Engine::HttpRequest& request) {
    const auto running = weak.lock();
    return running ? Engine::Return(running->Answer(request)) : Engine::Never<Engine::HttpResponse>();
  });
  return server;
}

}  // namespace Radez::QV::Launcher
