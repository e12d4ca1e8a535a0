/*
 * Remembers which version of each table the device holds, in one set for master data and one for
 * the user's. A set is parsed from the settings store when it is constructed, then changed in
 * memory by Set and Remove; a change outlives the program only after Write. SyncableVersions keeps
 * both sets in a single object and picks one by data set or by key.
 */
#include "game/data/SyncableVersion.h"

#include <charconv>

#include "engine/core/Single.h"
#include "engine/data/Errors.h"
#include "engine/data/Text.h"
#include "game/foundation/PlayerPrefsSerializer.h"

namespace Radez::QV::Models {

using Serialization::PlayerPrefsSerializer;

namespace {

struct Sets {
  SyncableVersion master{std::string(SyncableVersions::MasterKey)};
  SyncableVersion user{std::string(SyncableVersions::UserKey)};
};

}  // namespace

// A set with an empty key is detached: it starts empty, and Write does nothing for it.
SyncableVersion::SyncableVersion(std::string key) : playerPrefsKey(std::move(key)) {
  if (playerPrefsKey.empty()) return;
  const std::string stored = PlayerPrefsSerializer::GetString(playerPrefsKey);
  for (std::size_t start = 0; start < stored.size();) {
    // Behind the last pair find gives npos, which min turns into the size. In "gl=1a,h=3" the
    // first pair ends at 5, the second starts at 6 and ends at 9, and a start of 10 stops the
    // loop.
    const std::size_t end = std::min(stored.find(',', start), stored.size());
    const std::string_view pair = std::string_view(stored).substr(start, end - start);
    start = end + 1;
    const std::size_t equals = pair.find('=');
    // A damaged pair is skipped and the rest still read; its table then simply has no version.
    if (equals == std::string_view::npos || pair.find('=', equals + 1) != std::string_view::npos) continue;
    if (const auto version = Engine::ParseHex<std::uint32_t>(pair.substr(equals + 1)))
      versions.Set(std::string(pair.substr(0, equals)), *version);
  }
}

std::optional<std::uint32_t> SyncableVersion::Get(std::string_view shortName) const {
  const std::uint32_t* version = versions.Find(std::string(shortName));
  return version ? std::optional(*version) : std::nullopt;
}

void SyncableVersion::Set(std::string_view shortName, std::string_view version) {
  // Hex2UInt runs before the map is touched, so when it raises the old version stays.
  if (!shortName.empty() && !version.empty()) versions.Set(std::string(shortName), Hex2UInt(version));
}

bool SyncableVersion::Remove(std::string_view shortName) { return versions.Remove(std::string(shortName)); }

void SyncableVersion::Write() const {
  if (!playerPrefsKey.empty()) PlayerPrefsSerializer::SetString(playerPrefsKey, ToString());
}

std::string SyncableVersion::ToString() const {
  std::string text;
  for (const auto& [name, version] : versions) text += (text.empty() ? "" : ",") + name + "=" + UInt2Hex(version);
  return text;
}

std::uint32_t SyncableVersion::Hex2UInt(std::string_view text) {
  if (const auto number = Engine::ParseHex<std::uint32_t>(text)) return *number;
  throw Engine::FormatError("a table's version", "it is no hexadecimal number: " + std::string(text));
}

std::string SyncableVersion::UInt2Hex(std::uint32_t number) {
  // Eight digits hold the largest value, ffffffff. to_chars writes no terminator; the end that it
  // returns gives the length.
  char text[8];
  return std::string(text, std::to_chars(text, std::end(text), number, 16).ptr);
}

SyncableVersion& SyncableVersions::Master() { return Engine::Single<Sets>().master; }
SyncableVersion& SyncableVersions::User() { return Engine::Single<Sets>().user; }
SyncableVersion& SyncableVersions::Of(Protocol::DataSet set) { return set == Protocol::DataSet::Master ? Master() : User(); }

// Any other key changes nothing. The new set brings its own playerPrefsKey along, and it is that
// one to which a later Write goes.
void SyncableVersions::Install(std::string_view key, SyncableVersion versions) {
  if (key == MasterKey) Master() = std::move(versions);
  if (key == UserKey) User() = std::move(versions);
}

// Assigns to the existing object, so references from Master and User stay valid; changes that were
// not written are lost.
void SyncableVersions::ReadAgain() { Engine::Single<Sets>() = Sets(); }

}  // namespace Radez::QV::Models
