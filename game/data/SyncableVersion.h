#pragma once
#include <optional>
#include <string>

#include "engine/core/OrderedMap.h"
#include "protocol/tables/Table.h"

namespace Radez::QV::Models {

// The versions of the tables that the device holds, of one set: "gl=1a,h=3" in the settings store and in the head of each request.
class SyncableVersion {
public:
  explicit SyncableVersion(std::string playerPrefsKey);

  std::optional<std::uint32_t> Get(std::string_view shortName) const;
  // The version as the server writes it, in hexadecimal; anything else raises and changes nothing. Empty texts are ignored.
  void Set(std::string_view shortName, std::string_view version);
  bool Remove(std::string_view shortName);
  void Write() const;  // nothing else reaches the settings store
  std::string ToString() const;

  static std::uint32_t Hex2UInt(std::string_view text);
  static std::string UInt2Hex(std::uint32_t number);

private:
  std::string playerPrefsKey;
  Engine::OrderedMap<std::string, std::uint32_t> versions;
};

struct SyncableVersions {
  static constexpr std::string_view MasterKey = "Syncable.MasterVersions";
  static constexpr std::string_view UserKey = "Syncable.UserVersions";

  static SyncableVersion& Master();
  static SyncableVersion& User();
  static SyncableVersion& Of(Protocol::DataSet set);
  // Takes the place of the set that is stored under the key.
  static void Install(std::string_view playerPrefsKey, SyncableVersion versions);
  // Reads both sets anew: after the store was emptied, nothing may claim files that are gone.
  static void ReadAgain();
};

}  // namespace Radez::QV::Models
