#include "game/net/Keychain.h"

#include "game/data/Table.h"
#include "protocol/Ciphers.h"

namespace Radez::QV::Security {
namespace {

struct UserKey {
  std::optional<Protocol::SecureSessionPad> pad;
};

Engine::Path UserPath() { return Models::SyncableFile("User"); }

// The file holds the key as it came, in whole blocks of its cipher, and behind it the account: they are replaced in one move.
struct KeyFile {
  static constexpr std::size_t blockSize = 16;

  KeyFile() : Key(Engine::ReadFile(UserPath())) {
    std::uint64_t account = 0;
    if (Key.size() % blockSize != sizeof account) return;
    std::memcpy(&account, Key.data() + Key.size() - sizeof account, sizeof account);
    Key.resize(Key.size() - sizeof account);
    AccountId = account;
  }

  Engine::Bytes Key;
  std::optional<std::uint64_t> AccountId;
};

}  // namespace

const Protocol::SecureSessionPad& Keychain::Of(Protocol::KeyOwner owner) {
  if (owner == Protocol::KeyOwner::Application) return Protocol::ApplicationPad();
  auto& user = Engine::Single<UserKey>().pad;
  if (!user) user = Protocol::UnpackUserKey(KeyFile().Key);
  return *user;
}

bool Keychain::HasUserKey() {
  try {
    Protocol::UnpackUserKey(KeyFile().Key);
    return true;
  } catch (const Engine::DataError&) { return false; }
}

bool Keychain::Holds(std::span<const std::byte> key, std::uint64_t accountId) {
  try {
    const KeyFile file;
    return file.AccountId == accountId && Engine::SameBytes(file.Key, key);
  } catch (const Engine::FileError&) { return false; }
}

std::optional<std::uint64_t> Keychain::AccountId() {
  try {
    return KeyFile().AccountId;
  } catch (const Engine::FileError&) { return std::nullopt; }
}

void Keychain::SetUserKey(std::span<const std::byte> key, std::uint64_t accountId) {
  const Protocol::SecureSessionPad pad = Protocol::UnpackUserKey(key);
  Engine::Bytes file(key.begin(), key.end());
  std::ranges::copy(std::as_bytes(std::span(&accountId, 1)), std::back_inserter(file));
  Engine::WriteFile(UserPath(), file, Engine::Readers::OwnerOnly);
  Engine::Single<UserKey>().pad = pad;
}

}  // namespace Radez::QV::Security
