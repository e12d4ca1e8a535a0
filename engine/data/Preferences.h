#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

// What the game remembers on this device: settings, progress, tokens. One file that only its owner may read; it is written a second
// after a change, and by `Flush`, which the pause and the end of the app call.
struct Preferences {
  // What is missing, or of another type, gives the fallback. Switches are whole numbers: anything but 0 is on.
  static std::int32_t GetInt(std::string_view key, std::int32_t fallback = 0);
  static float GetFloat(std::string_view key, float fallback = 0);
  static std::string GetString(std::string_view key);
  static std::optional<std::string> FindString(std::string_view key);
  static bool Has(std::string_view key);

  static void Set(std::string_view key, std::int32_t value);
  static void Set(std::string_view key, float value);
  static void Set(std::string_view key, std::string_view value);
  static void Delete(std::string_view key);
  static void DeleteAll();

  static void Flush();
};

}  // namespace Engine
