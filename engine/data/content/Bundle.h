#pragma once
// Content that comes after the game was built. A bundle is a file with one scene, template, settings, picture or data file, and what only
// that uses. What several bundles use is a bundle of its own, and must be open while the others are loaded.
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Operation.h"
#include "engine/data/Hash128.h"

namespace Engine {

class AssetSet;
class Bundle;
class BundleShelf;
struct BundleFile;
using BundlePtr = std::shared_ptr<Bundle>;

namespace Bundles {

// None when the file is missing, damaged or has another hash: bundles carry scripts that the game runs. Only a manifest is opened without a
// hash, since nobody could know it.
Operation<BundlePtr> Open(Path file, std::optional<Hash128> expected);

// --- For the content build ---
// At once, from memory.
BundlePtr Open(BundleFile file);
// Hears of every name that content mentions, before anybody looks for it: which asset does so (empty: a built-in resource), and the path.
using Follower = std::function<void(const std::string& user, const std::string& path)>;
void SetFollower(Follower follower);

}  // namespace Bundles

// Open until it is unloaded, or nobody has it any more. What was loaded from it lives on.
class Bundle {
public:
  struct Loaded {
    std::vector<Ref<Object>> Objects;
    std::shared_ptr<AssetSet> Keeper;  // they live as long as this is held
  };

  explicit Bundle(std::shared_ptr<BundleShelf> shelf);
  Bundle(const Bundle&) = delete;
  ~Bundle();

  // Its scene can be loaded by the file name without ending while the bundle is open.
  bool IsScene() const { return !scenePaths.empty(); }
  const std::vector<std::string>& ScenePaths() const { return scenePaths; }
  // Made once: a second call gives the same. Nothing for a scene.
  Operation<Loaded> LoadAll();
  void Unload();

private:
  std::vector<std::string> scenePaths;
  std::shared_ptr<BundleShelf> shelf;  // null once it is unloaded
};

// What lies in the file of a bundle.
struct BundleFile {
  struct Asset {
    // Content is packed, any other file lies there as it is. The last ending of the path says which.
    FIELDS(Asset, (std::string, path), (Bytes, data))
  };
  // The first bears the name of the bundle; the others are what it uses, and nobody else sees them.
  FIELDS(BundleFile, (bool, isScene), (std::vector<Asset>, assets))
};
Bytes WriteBundle(const BundleFile& file);
BundleFile ReadBundle(std::span<const std::byte> bytes);

}  // namespace Engine
