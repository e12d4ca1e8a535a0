/*
 * Turns the list of bundles into bytes and back, and answers questions about it by name. Names,
 * hashes and dependencies are parallel tables: the place of a name among the sorted names is also
 * the place of its hash and of its dependencies. Write builds the tables, the reader checks that
 * they fit together, and the look-ups rely on that check and index without one of their own.
 */
#include "engine/data/content/BundleManifest.h"

#include "engine/data/MessagePack.h"
#include "engine/data/content/BuiltIn.h"
#include "engine/data/content/Bundle.h"

namespace Engine {

REGISTER(BundleManifest)

namespace {

constexpr std::size_t hashSize = sizeof(Hash128::Digits);

struct Packed {
  FIELDS(Packed, (std::vector<std::string>, names), (Bytes, hashes), (std::vector<std::vector<std::uint32_t>>, dependencies))
};

}  // namespace

struct ManifestReader {
  static Ref<Asset> Read(Bytes content, AssetSet& set) {
    auto packed = Unpack<Packed>(content);
    const std::size_t count = packed.names.size();
    const auto isThere = [&](std::uint32_t place) { return place < count; };
    // Find searches by halves, so the names must be sorted; the other two tables are indexed by
    // the same place, so their lengths must match. Of three names, the places 0 to 2 pass and 3 is
    // refused.
    if (packed.hashes.size() != count * hashSize || packed.dependencies.size() != count || !std::ranges::is_sorted(packed.names) ||
        !std::ranges::all_of(packed.dependencies, [&](const auto& places) { return std::ranges::all_of(places, isThere); }))
      throw FormatError("", "the list of bundles is damaged");
    auto manifest = std::make_unique<BundleManifest>();
    manifest->names = std::move(packed.names);
    manifest->hashes = std::move(packed.hashes);
    manifest->dependencies = std::move(packed.dependencies);
    return set.Add(std::move(manifest));
  }
};

namespace {
const AssetKind kind(typeid(BundleManifest), ".manifest", &ManifestReader::Read);
}

std::optional<std::size_t> BundleManifest::Find(std::string_view name) const {
  const auto found = std::ranges::lower_bound(names, name);
  if (found == names.end() || *found != name) return std::nullopt;
  return found - names.begin();
}

Hash128 BundleManifest::HashOf(std::string_view name) const {
  const auto place = Find(name);
  return place ? Hash128::From(std::span(hashes).subspan(*place * hashSize)) : Hash128();
}

std::vector<std::string> BundleManifest::DirectDependencies(std::string_view name) const {
  std::vector<std::string> found;
  if (const auto place = Find(name))
    for (const std::uint32_t each : dependencies[*place]) found.push_back(names[each]);
  return found;
}

// Walks the list while it grows, hence by index: push_back may move it. Each place is added once,
// so bundles that use each other in a circle come to an end. If A uses B, and B uses C and A, the
// list becomes A, B, C, and B and C are returned.
std::vector<std::string> BundleManifest::AllDependencies(std::string_view name) const {
  const auto place = Find(name);
  if (!place) return {};
  std::vector<std::size_t> all{*place};
  for (std::size_t next = 0; next < all.size(); ++next)
    for (const std::uint32_t each : dependencies[all[next]])
      if (std::ranges::find(all, each) == all.end()) all.push_back(each);
  std::vector<std::string> found;
  for (const std::size_t each : std::span(all).subspan(1)) found.push_back(names[each]);
  return found;
}

// Sorts before anything else, since a dependency is stored as its place in this order. The names
// are moved away after the loop, because its search and its error still read them.
Bytes BundleManifest::Write(std::vector<Entry> entries) {
  std::ranges::sort(entries, {}, &Entry::Name);
  Packed packed;
  for (Entry& entry : entries) {
    packed.hashes.insert(packed.hashes.end(), entry.Hash.Digits.begin(), entry.Hash.Digits.end());
    std::vector<std::uint32_t>& places = packed.dependencies.emplace_back();
    for (const std::string& dependency : entry.Dependencies) {
      const auto found = std::ranges::lower_bound(entries, dependency, {}, &Entry::Name);
      if (found == entries.end() || found->Name != dependency) throw FormatError(entry.Name, "uses " + dependency + ", which is no bundle");
      places.push_back(static_cast<std::uint32_t>(found - entries.begin()));
    }
  }
  for (Entry& entry : entries) packed.names.push_back(std::move(entry.Name));
  return WriteBundle({.assets = {{.path = "assetbundles.manifest", .data = Pack(packed)}}});
}

}  // namespace Engine
