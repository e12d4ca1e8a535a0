#pragma once
// The secrets that the game and its servers share. Every key of a cipher or a signature is cut from a pad of 256 bytes, at a place that a
// number chooses: there is one pad for the application, and each player gets one of his own.
#include <array>
#include <cstdint>
#include <span>
#include <string_view>

#include "engine/data/Bytes.h"

namespace Radez::QV::Protocol {

// Settings of the build. Never logged, never shown.
struct KeySettings {
  std::string_view ApplicationPad;  // 256 masked bytes, in hexadecimal digits
  std::uint32_t VectorOffset;       // from the number of a cipher's key to that of its vector
  std::uint8_t KeyStep;             // how far apart the bytes of a key lie in the pad; odd
  std::uint32_t UserKey, MasterData, UserData;
};

// What lies on the device is encrypted with a fixed number each, everything else with a number that both sides know.
enum class Target : std::uint8_t { UserKey, MasterData, UserData };
std::int32_t EpochOf(Target target);

class SecureSessionPad {
public:
  static constexpr std::size_t Size = 256;
  using Key = std::array<std::byte, 64>;

  // Takes the masked pad and wipes it there. Any 256 random bytes are one.
  explicit SecureSessionPad(std::span<std::byte, Size> received);
  ~SecureSessionPad();
  SecureSessionPad(const SecureSessionPad&) = default;
  SecureSessionPad& operator=(const SecureSessionPad&) = default;

  Key GetKeyByEpoch(std::int32_t epoch) const;

private:
  std::array<std::byte, Size> pad;
};

const SecureSessionPad& ApplicationPad();
// From the number of a key to that of the vector that goes with it.
std::int32_t VectorEpoch(std::int32_t keyEpoch);

// In place of those of the build, for tests. The text must stay.
void UseKeys(const KeySettings& settings);

}  // namespace Radez::QV::Protocol
