#pragma once
#include <cstddef>
#include <span>

namespace Radez::QV {

// Which categories of sounds there are. A new list takes the place of the one before.
struct SoundConfiguration {
  static void Register(std::span<const std::byte> data);  // a FormatError leaves none
  static void Unregister();
  static bool IsRegistered();
};

}  // namespace Radez::QV
