#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Radez::QV::Serialization {

// What the game remembers on the device, apart from its cache files. Keys are short ("Option.Sound.BGM"): the game's own prefix is put
// before them here. A value written is there at once and after a restart.
struct PlayerPrefsSerializer {
  static constexpr std::string_view KeyPrefix = "Radez.QV.{0}";

  // 0, "" and false when there is no entry.
  static std::int32_t GetInt(std::string_view key);
  static float GetFloat(std::string_view key);
  static std::string GetString(std::string_view key);
  static bool GetBool(std::string_view key);  // any number but 0

  static std::int32_t GetIntOrDefault(std::string_view key, std::int32_t defaultValue);
  static float GetFloatOrDefault(std::string_view key, float defaultValue);
  static std::string GetStringOrDefault(std::string_view key, std::string_view defaultValue);
  static std::optional<std::string> GetStringOrDefault(std::string_view key, std::nullopt_t);
  static bool GetBoolOrDefault(std::string_view key, bool defaultValue);

  static void SetInt(std::string_view key, std::int32_t value);
  static void SetFloat(std::string_view key, float value);
  static void SetString(std::string_view key, std::string_view value);
  static void SetBool(std::string_view key, bool value);

  static bool HasKey(std::string_view key);
  static void DeleteKey(std::string_view key);
  static void DeleteAll();  // also what stands outside the prefix
};

}  // namespace Radez::QV::Serialization
