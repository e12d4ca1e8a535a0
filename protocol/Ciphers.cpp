#include "protocol/Ciphers.h"

#include <algorithm>
#include <cstdlib>

namespace Radez::QV::Protocol {
namespace {

// The part of a key that a cipher needs. It is gone when the cipher is done.
template <std::size_t Length>
class Cut {
public:
  Cut(const SecureSessionPad& pad, std::int32_t epoch) : key(pad.GetKeyByEpoch(epoch)) {
    // The lowest number has no positive twin, and starts at 0.
    if (epoch != INT32_MIN) start = static_cast<std::size_t>(std::abs(epoch)) % (key.size() - Length);
  }
  ~Cut() { Engine::Wipe(key); }
  Cut(const Cut&) = delete;
  Cut& operator=(const Cut&) = delete;

  std::span<const std::byte> Bytes() const { return std::span(key).subspan(start, Length); }

private:
  SecureSessionPad::Key key;
  std::size_t start = 0;
};

std::string SignText(const std::string& text, std::int64_t now, const SecureSessionPad& pad) {
  SecureSessionPad::Key key = pad.GetKeyByEpoch(static_cast<std::int32_t>(now));
  const Engine::Bytes signature = Engine::HmacSha256(Engine::AsBytes(text), key);
  Engine::Wipe(key);
  return Engine::Base64(signature);
}

}  // namespace

Engine::Bytes Encrypt(std::span<const std::byte> plain, const SecureSessionPad& pad, std::int32_t epoch) {
  const Cut<32> key(pad, epoch);
  const Cut<16> vector(pad, VectorEpoch(epoch));
  return Engine::AesEncrypt(plain, key.Bytes(), vector.Bytes());
}

Engine::Bytes Decrypt(std::span<const std::byte> sealed, const SecureSessionPad& pad, std::int32_t epoch) {
  const Cut<32> key(pad, epoch);
  const Cut<16> vector(pad, VectorEpoch(epoch));
  return Engine::AesDecrypt(sealed, key.Bytes(), vector.Bytes());
}

std::string DecryptText(std::span<const std::byte> sealed, const SecureSessionPad& pad, std::int32_t epoch) {
  std::string text(Engine::AsText(Decrypt(sealed, pad, epoch)));
  while (text.ends_with('\0')) text.pop_back();
  return text;
}

Engine::Bytes PackUserKey(std::span<const std::byte> maskedPad) { return Encrypt(maskedPad, ApplicationPad(), EpochOf(Target::UserKey)); }

SecureSessionPad UnpackUserKey(std::span<const std::byte> sealed) {
  Engine::Bytes pad = Decrypt(sealed, ApplicationPad(), EpochOf(Target::UserKey));
  if (pad.size() > SecureSessionPad::Size) {
    Engine::Wipe(pad);
    throw Engine::FormatError("the player's key", "it is too long");
  }
  std::array<std::byte, SecureSessionPad::Size> whole{};
  std::copy(pad.begin(), pad.end(), whole.begin());
  Engine::Wipe(pad);
  return SecureSessionPad(whole);
}

std::string Sign(FormFields fields, std::int64_t now, const SecureSessionPad& pad) {
  fields.emplace_back("now", std::to_string(now));
  std::sort(fields.begin(), fields.end());
  std::string text;
  for (std::size_t index = 0; index < fields.size(); ++index) {
    const auto& [key, value] = fields[index];
    if (index > 0 && key == fields[index - 1].first) throw Engine::FormatError(key, "a request has each field once");
    if (index > 0) text += ',';
    text += key + '=' + value;
  }
  return SignText(text, now, pad);
}

std::string SignCall(std::string_view signature, std::string_view path, std::string_view callKey, std::int64_t now,
                     const SecureSessionPad& pad) {
  // Never a text that Sign could make of somebody's fields: those hold "now=" and the time.
  std::string text(path);
  text.append("\n").append(callKey).append("\n").append(signature);
  return SignText(text, now, pad);
}

}  // namespace Radez::QV::Protocol
