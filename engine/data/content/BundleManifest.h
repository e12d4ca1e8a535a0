#pragma once
#include "engine/core/Asset.h"
#include "engine/data/Hash128.h"

namespace Engine {

// The bundles of one build of the content: what lies in the bundle "assetbundles".
class BundleManifest : public Asset {
public:
  struct Entry {
    std::string Name;
    Hash128 Hash;
    std::vector<std::string> Dependencies;  // that it uses directly
  };

  const std::vector<std::string>& Names() const { return names; }  // sorted
  // All zero, or nothing, for a name that is not there.
  Hash128 HashOf(std::string_view name) const;
  std::vector<std::string> DirectDependencies(std::string_view name) const;
  std::vector<std::string> AllDependencies(std::string_view name) const;  // never itself

  // The file of a bundle that holds it. Raises a FormatError when a dependency is missing.
  static Bytes Write(std::vector<Entry> entries);

private:
  friend struct ManifestReader;
  std::optional<std::size_t> Find(std::string_view name) const;

  std::vector<std::string> names;
  Bytes hashes;
  std::vector<std::vector<std::uint32_t>> dependencies;  // by their place among the names
};

}  // namespace Engine
