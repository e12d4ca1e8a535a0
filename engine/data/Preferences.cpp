/*
 * Keeps the preferences in memory as a map from key to integer, float or text, and the whole map
 * in one JSON file. The functions of Preferences all go to a single Store, which reads the file at
 * the first access that needs it. A change only sets a due time; the hook at the end of a frame
 * saves once that has come, and Flush saves without waiting for it.
 */
#include "engine/data/Preferences.h"

#include <nlohmann/json.hpp>

#include "engine/core/Clock.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Single.h"
#include "engine/data/Files.h"
#include "engine/data/Log.h"

namespace Engine {
namespace {

using Json = nlohmann::json;
using Value = std::variant<std::int32_t, float, std::string>;
using Entries = std::map<std::string, Value, std::less<>>;

constexpr double delayOfSaving = 1;

// Switches, nulls, lists and objects have no counterpart here. Parse passes over them, so they are
// gone from the file after the next save.
std::optional<Value> ValueOf(const Json& json) {
  if (json.is_string()) return json.get<std::string>();
  if (json.is_number_float()) return json.get<float>();
  if (json.is_number_integer()) return json.get<std::int32_t>();
  return std::nullopt;
}

Entries Parse(const std::string& text) {
  // The library's own errors quote the text, and with it tokens.
  const Json json = Json::parse(text, nullptr, false);
  // With exceptions off, malformed text gives a discarded value, which is no object either, so one
  // test covers both cases.
  if (!json.is_object()) throw FormatError("", "this is no JSON object");
  Entries entries;
  for (const auto& [key, stored] : json.items())
    if (const auto value = ValueOf(stored)) entries.emplace(key, *value);
  return entries;
}

std::string Written(const Entries& entries) {
  Json json = Json::object();
  // The variant's type survives the file: the library writes the float 2 as 2.0, which is read
  // back as a float and not as an integer.
  for (const auto& [key, stored] : entries) std::visit([&](const auto& value) { json[key] = value; }, stored);
  // Bytes that are not UTF-8 are replaced. Otherwise dump would throw an error that Save does not
  // catch.
  return json.dump(-1, ' ', false, Json::error_handler_t::replace);
}

class Store {
public:
  const Entries& All() {
    if (!entries) Load();
    return *entries;
  }
  template <class T>
  const T* Find(std::string_view key) {
    const auto entry = All().find(key);
    // The pointer leads into the map and holds only until the entry is changed or removed, so
    // callers copy the value at once.
    return entry == All().end() ? nullptr : std::get_if<T>(&entry->second);
  }
  void Set(std::string_view key, Value value) {
    const auto entry = All().find(key);
    // Setting the same value again causes no write. The type counts too: a float 1 replaces an
    // integer 1.
    if (entry != All().end() && entry->second == value) return;
    entries->insert_or_assign(std::string(key), std::move(value));
    NoteChange();
  }
  void Delete(std::string_view key) {
    const auto entry = All().find(key);
    if (entry == All().end()) return;
    entries->erase(entry);
    NoteChange();
  }
  void Clear() {
    entries.emplace();
    NoteChange();
  }

  void SaveWhenDue() {
    if (dueAt && Clock::RealTime() >= *dueAt) Save();
  }
  void Save() {
    // A due time is set only after a change, when entries already holds a map, so it can be
    // dereferenced below.
    if (!dueAt) return;
    try {
      WriteFile(File(), Written(*entries), Readers::OwnerOnly);
      dueAt.reset();
    } catch (const FileError& error) {
      Log::Error("The preferences are not saved: {}", error.what());
      // The change stays due, but the next attempt waits a second instead of coming with the next
      // frame.
      dueAt = Clock::RealTime() + delayOfSaving;
    }
  }

private:
  static Path File() { return Folders::Data() / "preferences.json"; }
  void NoteChange() {
    // The first change sets the time and later ones do not move it: changes at 10.0 and 10.8 are
    // both due at 11.0. Constant changes therefore cannot put off the save.
    if (!dueAt) dueAt = Clock::RealTime() + delayOfSaving;
  }
  void Load() {
    try {
      // A missing file simply means that nothing is stored yet, and is not logged.
      entries = Parse(ReadText(File()));
    } catch (const FileNotFound&) { entries.emplace(); } catch (const DataError& error) {
      entries.emplace();
      SetAside(error);
    }
  }
  static void SetAside(const DataError& error) {
    Log::Error("The preferences cannot be read and start empty: {}", error.what());
    try {
      // Moved away, the unreadable file is not overwritten by the next save.
      MoveReplacing(File(), File().native() + ".broken");
    } catch (const FileError& failure) { Log::Error("The broken preferences will be overwritten: {}", failure.what()); }
  }

  std::optional<Entries> entries;
  std::optional<double> dueAt;  // when the oldest change that is not on disk is to be written
};

Store& TheStore() { return Single<Store>(); }

const FrameLoop::Hook saving(Phase::FrameEnd, [] { TheStore().SaveWhenDue(); });

}  // namespace

std::int32_t Preferences::GetInt(std::string_view key, std::int32_t fallback) {
  const auto* value = TheStore().Find<std::int32_t>(key);
  return value ? *value : fallback;
}

float Preferences::GetFloat(std::string_view key, float fallback) {
  const auto* value = TheStore().Find<float>(key);
  return value ? *value : fallback;
}

// Gives an empty text for a missing key; FindString tells the two apart.
std::string Preferences::GetString(std::string_view key) { return FindString(key).value_or(""); }

std::optional<std::string> Preferences::FindString(std::string_view key) {
  const auto* value = TheStore().Find<std::string>(key);
  return value ? std::optional(*value) : std::nullopt;
}

bool Preferences::Has(std::string_view key) { return TheStore().All().contains(key); }

void Preferences::Set(std::string_view key, std::int32_t value) { TheStore().Set(key, value); }
void Preferences::Set(std::string_view key, float value) { TheStore().Set(key, value); }
void Preferences::Set(std::string_view key, std::string_view value) { TheStore().Set(key, std::string(value)); }
void Preferences::Delete(std::string_view key) { TheStore().Delete(key); }
void Preferences::DeleteAll() { TheStore().Clear(); }
void Preferences::Flush() { TheStore().Save(); }

}  // namespace Engine
