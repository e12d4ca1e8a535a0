/*
 * Reads, serves and writes bundles, which carry content and raw files under their paths.
 * Bundles::Open reads a file in the background and wraps the resulting shelf in a Bundle, whose
 * constructor enters it under the name that others use. LoadNamed then searches the bundle being
 * read, the open bundles and the built-in resources, in that order. Unload takes the shelf out of
 * the names again, while sets already given away live on with their holders. WriteBundle and
 * ReadBundle share the format: a head, then a packed body, compressed or not.
 */
#include "engine/data/content/Bundle.h"

#include <zlib.h>

#include "engine/core/Background.h"
#include "engine/core/Single.h"
#include "engine/data/Log.h"
#include "engine/data/MessagePack.h"
#include "engine/data/content/AssetShelf.h"
#include "engine/data/content/BuiltIn.h"
#include "engine/data/content/ContentNode.h"
#include "engine/data/content/ContentReader.h"
#include "engine/data/content/OpenBundles.h"
#include "engine/data/content/PackedContent.h"

namespace Engine {
namespace {

// Eight bytes before the MessagePack; the last is the version. In the second one it is compressed, behind its length in four bytes: bundles
// travel over phones' lines, and most are less than half as long.
constexpr std::string_view plain{"BUNDLE\0\1", 8}, compressed{"BUNDLE\0\2", 8};
// The limit of 64 MiB keeps a damaged length from claiming up to 4 GiB before anything is
// unpacked.
constexpr std::size_t lengthSize = 4, mostUnpacked = 64 << 20;

const Bytef* Data(std::span<const std::byte> bytes) { return reinterpret_cast<const Bytef*>(bytes.data()); }

Bytes Compressed(std::span<const std::byte> content) {
  // The bound covers the worst case, so the output has room for content that does not shrink. The
  // call to compress then replaces size with the length really used, to which the buffer is cut.
  uLongf size = compressBound(content.size());
  Bytes bytes(lengthSize + size);
  // The lowest byte goes first, whatever the machine: a length of 1000 is stored as E8 03 00 00.
  for (std::size_t index = 0; index < lengthSize; ++index) bytes[index] = static_cast<std::byte>(content.size() >> 8 * index);
  if (compress(reinterpret_cast<Bytef*>(&bytes[lengthSize]), &size, Data(content), content.size()) != Z_OK) throw std::bad_alloc();
  bytes.resize(lengthSize + size);
  return bytes;
}

Bytes Decompressed(std::span<const std::byte> bytes) {
  uLongf size = 0;
  // Stops at the end of a short input; the check behind the loop refuses it.
  for (std::size_t index = 0; index < std::min(lengthSize, bytes.size()); ++index)
    size |= std::to_integer<uLongf>(bytes[index]) << 8 * index;
  if (bytes.size() < lengthSize || size > mostUnpacked) throw FormatError("", "the bundle has no length that can be");
  Bytes content(size);
  const auto packed = bytes.subspan(lengthSize);
  // Content longer than announced makes zlib fail; shorter content leaves a smaller size, which
  // the comparison catches.
  if (uncompress(reinterpret_cast<Bytef*>(content.data()), &size, Data(packed), packed.size()) != Z_OK || size != content.size())
    throw FormatError("", "the bundle is damaged");
  return content;
}

// Cuts at the last dot only: "a/stage.v2.yaml" gives "stage.v2". A name without a dot stays whole.
std::string FileNameOf(std::string_view path) {
  const std::string_view name = path.substr(path.rfind('/') + 1);
  return std::string(name.substr(0, name.rfind('.')));
}

bool IsMadeBy(const AssetKind& kind, std::string_view path) { return path.ends_with(kind.Ending); }

}  // namespace

class BundleShelf : public AssetShelf {
public:
  // Without a hash it is no finished one, and two that are alike may differ.
  explicit BundleShelf(BundleFile file, const std::optional<Hash128>& hash = {}) : isScene(file.isScene), hash(hash) {
    for (BundleFile::Asset& asset : file.assets) {
      // The first asset is the main one. Its path must be copied before the lines below move it
      // away.
      if (main.empty()) main = asset.path;
      if (std::ranges::any_of(AssetKind::All(), [&](const AssetKind* kind) { return IsMadeBy(*kind, asset.path); }))
        raw.emplace(std::move(asset.path), std::move(asset.data));
      else
        content.emplace(std::move(asset.path), UnpackContent(asset.data));
    }
    if (main.empty()) throw FormatError("", "the bundle is empty");
  }

  const std::string& Main() const { return main; }
  bool IsScene() const { return isScene; }
  const std::optional<Hash128>& Hash() const { return hash; }
  bool Has(const std::string& path) const { return content.contains(path) || raw.contains(path); }
  // Motions, meshes, sounds: a file of which only one thing can be made.
  bool IsPlainFile() const {
    // Two kinds with the same ending, as for a picture that can be a texture or a sprite, make the
    // count 2, and the file is not plain.
    return raw.contains(main) &&
           std::ranges::count_if(AssetKind::All(), [this](const AssetKind* kind) { return IsMadeBy(*kind, main); }) == 1;
  }

  Scenes::Contents ReadScene() {
    // A scene does not come through Load, so it takes its turn here. Without that, LoadNamed would
    // not look into this bundle for what the scene needs. Each call builds the objects anew.
    const Turn turn(this, main);
    auto assets = std::make_shared<AssetSet>();
    return {ReadObjects(content.at(main), main, *assets), assets};
  }

private:
  std::vector<Candidate> CandidatesFor(const ValueType& reference, const std::string& path) const override {
    if (content.contains(path)) return {{path, nullptr}};
    std::vector<Candidate> candidates;
    if (!raw.contains(path)) return candidates;
    // Kinds of exactly the wanted type come first, then the usual ones, which serve a wider type
    // such as Object. A kind may be listed twice; Load skips it once it is loaded.
    for (const bool isUsual : {false, true})
      for (const AssetKind* kind : AssetKind::All())
        if (IsMadeBy(*kind, path) && (isUsual ? kind->IsUsual : kind->Type == reference.Target())) candidates.push_back({path, kind});
    return candidates;
  }
  std::optional<ContentNode> ReadContent(const std::string& file) const override { return content.at(file); }
  // A plain file is made into its asset once, and lies there no longer than that.
  std::optional<Bytes> ReadRaw(const std::string& file) const override {
    // The entry stays with empty bytes, so Has still knows the path. The map is mutable for the
    // sake of this move.
    return hash && file == main && IsPlainFile() ? std::exchange(raw.at(file), {}) : raw.at(file);
  }
  std::string NameOf(const std::string& path) const override { return FileNameOf(path); }

  std::string main;
  bool isScene;
  std::optional<Hash128> hash;
  std::unordered_map<std::string, ContentNode> content;
  mutable std::unordered_map<std::string, Bytes> raw;
};

namespace {

using ShelfPtr = std::shared_ptr<BundleShelf>;

// By what others call them: scenes by the name of the scene, the others by that of the main asset. Of two that bear one name, the later
// opened serves.
struct OpenBundles {
  // No list in here is empty: Unload removes a name with its last shelf, and FindOpen relies on
  // that when it takes the back.
  std::unordered_map<std::string, std::vector<ShelfPtr>> byName;
  Bundles::Follower follower;
};

// What a bundle gave to others lives on with them when it is closed. Opened again, it gives them the same: one library of motions serves
// all who move so, and they seldom come together.
struct Lent {
  Ref<Object> object;
  // Weak, so that remembering a set does not keep it alive.
  std::weak_ptr<AssetSet> set;
};
struct Lendings {
  std::unordered_map<std::string, Lent> byHash;
};

std::shared_ptr<AssetSet> Lend(BundleShelf& shelf, const ValueType& reference, void* to) {
  if (!shelf.Hash() || !shelf.IsPlainFile()) return shelf.Load(reference, to, shelf.Main());
  Lent& lent = Single<Lendings>().byHash[shelf.Hash()->ToText()];
  // The earlier object serves only if its set is still held, it still exists and the reference
  // accepts it. Otherwise this shelf loads its own, which takes over the entry.
  if (const auto set = lent.set.lock(); set && lent.object && reference.Set(to, lent.object.Get())) return set;
  const auto set = shelf.Load(reference, to, shelf.Main());
  if (set) lent = {Ref<Object>(reference.Get(to)), set};
  return set;
}

// A scene in "scenes/Battle.yaml" is called "Battle"; any other bundle goes by the full path of
// its main asset.
std::string NameForOthers(const BundleShelf& shelf) { return shelf.IsScene() ? FileNameOf(shelf.Main()) : shelf.Main(); }

ShelfPtr FindOpen(const std::string& name, bool isScene) {
  const auto& byName = Single<OpenBundles>().byName;
  const auto found = byName.find(name);
  return found != byName.end() && found->second.back()->IsScene() == isScene ? found->second.back() : nullptr;
}

// All that can be done without touching the game.
ShelfPtr Read(const Path& file, const std::optional<Hash128>& expected) {
  const Bytes bytes = ReadFile(file);
  // The hash covers the whole file with its head, and is compared before anything is unpacked.
  if (expected && Hash128::Of(bytes) != *expected) throw FormatError(file, "the bundle has another hash");
  try {
    return std::make_shared<BundleShelf>(ReadBundle(bytes), expected);
  } catch (const FormatError& error) { throw FormatError(file, error.what()); }
}

}  // namespace

std::shared_ptr<AssetSet> LoadNamed(const ValueType& reference, void* to, const std::string& path) {
  auto* reading = dynamic_cast<BundleShelf*>(AssetShelf::Reading());
  // The follower hears of every request before the search, with an empty name when no bundle is
  // being read.
  if (const Bundles::Follower& follower = Single<OpenBundles>().follower) follower(reading ? reading->Main() : "", path);
  // The bundle's own path is final: if nothing there fits, the search does not go on elsewhere.
  if (reading && reading->Has(path)) return reading->Load(reference, to, path);
  if (const ShelfPtr other = FindOpen(path, false)) return Lend(*other, reference, to);
  // The shelf may drop the asset once nobody holds the returned set, so the caller has to keep it.
  return BuiltInShelf().Load(reference, to, path, AssetShelf::Keeping::WhileHeld);
}

std::optional<Scenes::Contents> ReadBundledScene(const std::string& name) {
  const ShelfPtr found = FindOpen(name, true);
  return found ? std::optional(found->ReadScene()) : std::nullopt;
}

// Finishes in either case: a failure is logged and gives null, which the caller must expect. The
// Bundle is made only after the reading, as its constructor changes the list of open bundles.
Operation<BundlePtr> Bundles::Open(Path file, std::optional<Hash128> expected) {
  Operation<BundlePtr> opening;
  InBackground<ShelfPtr>([file, expected] { return Read(file, expected); })
      .AsObservable()
      .Subscribe([opening](const ShelfPtr& shelf) { opening.Finish(std::make_shared<Bundle>(shelf)); },
                 [opening, file](const std::exception_ptr& error) {
                   Log::Warn("A bundle cannot be opened: {}", MessageOf(error));
                   opening.Finish(nullptr);
                 });
  return opening;
}

// Without a hash, what this bundle gives is not shared with a later one by way of Lend.
BundlePtr Bundles::Open(BundleFile file) { return std::make_shared<Bundle>(std::make_shared<BundleShelf>(std::move(file))); }
void Bundles::SetFollower(Follower follower) { Single<OpenBundles>().follower = std::move(follower); }

Bundle::Bundle(ShelfPtr shelf) : shelf(std::move(shelf)) {
  // The parameter hides the member and has been moved from, hence this->shelf.
  if (this->shelf->IsScene()) scenePaths.push_back(this->shelf->Main());
  Single<OpenBundles>().byName[NameForOthers(*this->shelf)].push_back(this->shelf);
}

Bundle::~Bundle() { Unload(); }

Operation<Bundle::Loaded> Bundle::LoadAll() {
  // The weak pointer lets the bundle go while the operation waits; the result is then empty, as it
  // is for a scene.
  return Operation<Loaded>::Soon([open = std::weak_ptr(shelf)] {
    Loaded loaded;
    // One that was unloaded meanwhile has lost what it uses, too.
    const ShelfPtr shelf = open.lock();
    if (!shelf || shelf->IsScene()) return loaded;
    Ref<Object> object;
    loaded.Keeper = shelf->Load(valueTypeOf<Ref<Object>>, &object, shelf->Main());
    if (object) loaded.Objects.push_back(object);
    return loaded;
  });
}

void Bundle::Unload() {
  if (!shelf) return;
  auto& byName = Single<OpenBundles>().byName;
  // The name comes from the shelf, so it is looked up before the pointer is cleared. If others
  // bear the same name, the latest of them serves from now on. A second call, as from the
  // destructor, does nothing.
  const auto found = byName.find(NameForOthers(*shelf));
  if (found != byName.end() && std::erase(found->second, shelf) > 0 && found->second.empty()) byName.erase(found);
  shelf = nullptr;
}

Bytes WriteBundle(const BundleFile& file) {
  const Bytes content = Pack(file), shorter = Compressed(content);
  // Compression must save more than a tenth, its length bytes included: 1000 bytes have to become
  // 899 or fewer. The division comes first, so content under ten bytes gives 0 and stays plain.
  const bool isWorthIt = shorter.size() < content.size() / 10 * 9;
  const auto head = AsBytes(isWorthIt ? compressed : plain);
  const Bytes& body = isWorthIt ? shorter : content;
  Bytes bytes(head.begin(), head.end());
  bytes.insert(bytes.end(), body.begin(), body.end());
  return bytes;
}

BundleFile ReadBundle(std::span<const std::byte> bytes) {
  const std::string_view text = AsText(bytes);
  if (text.starts_with(compressed)) return Unpack<BundleFile>(Decompressed(bytes.subspan(compressed.size())));
  // Input shorter than the eight bytes of a head ends here too.
  if (!text.starts_with(plain)) throw FormatError("", "this is no bundle of this version");
  return Unpack<BundleFile>(bytes.subspan(plain.size()));
}

}  // namespace Engine
