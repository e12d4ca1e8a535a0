#include "game/net/Keychain.h"

#include "engine/core/Single.h"
#include "game/data/Table.h"

namespace Radez::QV::Security {
namespace {

struct UserKey {
  std::optional<Protocol::SecureSessionPad> pad;
};

Engine::Path UserPath() { return Models::SyncableFile("User"); }

}  // namespace

const Protocol::SecureSessionPad& Keychain::Of(Protocol::KeyOwner owner) {
  if (owner == Protocol::KeyOwner::Application) return Protocol::ApplicationPad();
  auto& user = Engine::Single<UserKey>().pad;
  if (!user) user = Protocol::UnpackUserKey(Engine::ReadFile(UserPath()));
  return *user;
}

void Keychain::SetUserKey(std::span<const std::byte> key) {
  const Protocol::SecureSessionPad pad = Protocol::UnpackUserKey(key);
  Engine::WriteFile(UserPath(), key, Engine::Readers::OwnerOnly);
  Engine::Single<UserKey>().pad = pad;
}

}  // namespace Radez::QV::Security
