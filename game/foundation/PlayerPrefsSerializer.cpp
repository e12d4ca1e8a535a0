/*
 * Stores the game's small values in the engine's preferences, with every single key passing
 * through FullKey first. Reading, writing, asking and deleting must all use the same full key, or
 * a stored value would not be found again. Bools have no form of their own and travel as ints.
 */
#include "game/foundation/PlayerPrefsSerializer.h"

#include "engine/data/Preferences.h"
#include "engine/data/Text.h"

namespace Radez::QV::Serialization {

using Engine::Preferences;

namespace {
// KeyPrefix is the format and the key its argument; changing it would cut off all values stored so
// far.
std::string FullKey(std::string_view key) { return Engine::Format(PlayerPrefsSerializer::KeyPrefix, key); }
}  // namespace

std::int32_t PlayerPrefsSerializer::GetInt(std::string_view key) { return Preferences::GetInt(FullKey(key)); }
float PlayerPrefsSerializer::GetFloat(std::string_view key) { return Preferences::GetFloat(FullKey(key)); }
std::string PlayerPrefsSerializer::GetString(std::string_view key) { return Preferences::GetString(FullKey(key)); }
// Any number but 0 reads as true, though SetBool writes only 1 and 0.
bool PlayerPrefsSerializer::GetBool(std::string_view key) { return GetInt(key) != 0; }

std::int32_t PlayerPrefsSerializer::GetIntOrDefault(std::string_view key, std::int32_t defaultValue) {
  return Preferences::GetInt(FullKey(key), defaultValue);
}
float PlayerPrefsSerializer::GetFloatOrDefault(std::string_view key, float defaultValue) {
  return Preferences::GetFloat(FullKey(key), defaultValue);
}
std::string PlayerPrefsSerializer::GetStringOrDefault(std::string_view key, std::string_view defaultValue) {
  // The lookup tells a missing text from a stored empty one, so an empty text is returned as it is
  // and not replaced by the default.
  return Preferences::FindString(FullKey(key)).value_or(std::string(defaultValue));
}
std::optional<std::string> PlayerPrefsSerializer::GetStringOrDefault(std::string_view key, std::nullopt_t) {
  return Preferences::FindString(FullKey(key));
}
// Asks for the key first, because GetBool alone can't tell a missing value from a stored false.
bool PlayerPrefsSerializer::GetBoolOrDefault(std::string_view key, bool defaultValue) { return HasKey(key) ? GetBool(key) : defaultValue; }

void PlayerPrefsSerializer::SetInt(std::string_view key, std::int32_t value) { Preferences::Set(FullKey(key), value); }
void PlayerPrefsSerializer::SetFloat(std::string_view key, float value) { Preferences::Set(FullKey(key), value); }
void PlayerPrefsSerializer::SetString(std::string_view key, std::string_view value) { Preferences::Set(FullKey(key), value); }
void PlayerPrefsSerializer::SetBool(std::string_view key, bool value) { SetInt(key, value ? 1 : 0); }

bool PlayerPrefsSerializer::HasKey(std::string_view key) { return Preferences::Has(FullKey(key)); }
void PlayerPrefsSerializer::DeleteKey(std::string_view key) { Preferences::Delete(FullKey(key)); }
// No prefix is passed on here, so this isn't narrowed to the keys made by FullKey.
void PlayerPrefsSerializer::DeleteAll() { Preferences::DeleteAll(); }

}  // namespace Radez::QV::Serialization
