#include "protocol/Keys.h"

#include "engine/core/Single.h"
#include "engine/data/Crypto.h"

namespace Radez::QV::Protocol {
namespace {

constexpr KeySettings keysOfTheBuild =
#include "local/Keys.inc"
    ;

SecureSessionPad PadFromText(std::string_view digits) {
  Engine::Bytes bytes = Engine::FromHex(digits);
  if (bytes.size() != SecureSessionPad::Size) throw Engine::FormatError("ApplicationPad", "the pad has 256 bytes");
  return SecureSessionPad(std::span<std::byte, SecureSessionPad::Size>(bytes));
}

struct Keys {
  KeySettings settings = keysOfTheBuild;
  SecureSessionPad application = PadFromText(settings.ApplicationPad);
};

const KeySettings& Settings() { return Engine::Single<Keys>().settings; }

}  // namespace

void UseKeys(const KeySettings& settings) { Engine::Single<Keys>() = {settings, PadFromText(settings.ApplicationPad)}; }

const SecureSessionPad& ApplicationPad() { return Engine::Single<Keys>().application; }

std::int32_t EpochOf(Target target) {
  switch (target) {
    case Target::UserKey: return static_cast<std::int32_t>(Settings().UserKey);
    case Target::MasterData: return static_cast<std::int32_t>(Settings().MasterData);
    case Target::UserData: return static_cast<std::int32_t>(Settings().UserData);
  }
  throw std::logic_error("There is no such target.");
}

std::int32_t VectorEpoch(std::int32_t keyEpoch) {
  return static_cast<std::int32_t>(static_cast<std::uint32_t>(keyEpoch) - Settings().VectorOffset);
}

SecureSessionPad::SecureSessionPad(std::span<std::byte, Size> received) {
  // The last 32 bytes, read backwards, say where the bytes of the mask lie.
  std::array<std::byte, 32> mask;
  for (std::size_t index = 0; index < mask.size(); ++index) mask[index] = received[std::to_integer<std::size_t>(received[255 - index])];
  for (std::size_t index = 0; index < Size; ++index) pad[index] = received[index] ^ mask[index % mask.size()];
  Engine::Wipe(mask);
  Engine::Wipe(received);
}

SecureSessionPad::~SecureSessionPad() { Engine::Wipe(pad); }

SecureSessionPad::Key SecureSessionPad::GetKeyByEpoch(std::int32_t epoch) const {
  const auto number = static_cast<std::uint32_t>(epoch);
  // An even step would come back to its start too soon.
  const auto step = static_cast<std::uint8_t>(Settings().KeyStep | 1);
  auto place = static_cast<std::uint8_t>(number);
  Key key;
  for (std::byte& byte : key) {
    // The upper three bytes of the number change the pad, in turn.
    byte = pad[place] ^ static_cast<std::byte>(number >> (8 * (1 + place % 3)));
    place = static_cast<std::uint8_t>(place - step);
  }
  return key;
}

}  // namespace Radez::QV::Protocol
