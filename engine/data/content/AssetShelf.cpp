/*
 * Makes objects from files and hands out the same one for later requests. Load first searches what
 * a path has already yielded, then lets Read try the subclass's candidates in their order until
 * one fits the reference. A stack of the content files being read, shared by all shelves, lets a
 * nested Load notice a file that needs itself. Age, and the reading of another large file, drop
 * entries whose set nobody but the shelf holds.
 */
#include "engine/data/content/AssetShelf.h"

#include "engine/core/Single.h"
#include "engine/core/World.h"
#include "engine/data/content/BuiltIn.h"
#include "engine/data/content/ContentNode.h"
#include "engine/data/content/ContentReader.h"

namespace Engine {
namespace {

constexpr std::size_t LargeFile = 256 << 10;  // scenery, a bank of music

// Files that are being read, each for the sake of the one before.
struct Turns {
  std::vector<std::pair<AssetShelf*, std::string>> open;
};
bool IsOpen(AssetShelf* shelf, const std::string& file) {
  return std::ranges::find(Single<Turns>().open, std::pair(shelf, file)) != Single<Turns>().open.end();
}

// A file that begins with a type holds settings, any other a template.
Ref<Object> MakeObject(const ContentNode& node, const std::string& file, AssetSet& set) {
  if (node.Find("type")) return ReadSettings(node, file, set);
  // ReadObjects gets a list here, so a template written as a bare map is wrapped into a list of
  // one.
  ContentNode list{.form = ContentNode::Form::List, .line = node.line};
  if (node.IsMap()) list.items.push_back(node);
  const std::vector<SceneObject*> objects = ReadObjects(node.IsMap() ? list : node, file, set);
  for (SceneObject* object : objects) set.AddTemplate(*object);
  if (objects.size() != 1) throw FormatError(file, "a template has one object at its top");
  return Ref<Object>(objects[0]);
}

}  // namespace

AssetShelf* AssetShelf::Reading() {
  const auto& open = Single<Turns>().open;
  return open.empty() ? nullptr : open.back().first;
}

AssetShelf::Turn::Turn(AssetShelf* shelf, std::string file) { Single<Turns>().open.emplace_back(shelf, std::move(file)); }
AssetShelf::Turn::~Turn() { Single<Turns>().open.pop_back(); }

std::optional<AssetShelf::Loaded> AssetShelf::Read(const Candidate& from, const std::string& path) {
  auto set = std::make_shared<AssetSet>();
  Ref<Object> object;
  bool isLarge = false;
  if (!from.Kind) {
    const std::optional<ContentNode> content = ReadContent(from.File);
    if (!content) return std::nullopt;
    const Turn turn(this, from.File);
    object = MakeObject(*content, from.File, *set);
  } else {
    std::optional<Bytes> bytes = ReadRaw(from.File);
    if (!bytes) return std::nullopt;
    isLarge = bytes->size() >= LargeFile;
    // Done before the asset is made, so that the old large ones are gone when the new one takes
    // its memory.
    if (isLarge) DropLargeUnheld();
    try {
      object = from.Kind->Read(std::move(*bytes), *set);
    } catch (const FormatError& error) { throw FormatError(from.File, error.what()); }
  }
  // Objects of a scene keep the names from their file.
  if (object && !dynamic_cast<SceneObject*>(object.Get())) object->SetName(NameOf(path));
  return Loaded{from, object, std::move(set), isLarge};
}

void AssetShelf::DropLargeUnheld() {
  for (auto& [path, loaded] : byPath)
    std::erase_if(loaded, [](const Loaded& each) { return each.isLarge && !each.isKept && each.set.use_count() == 1; });
}

// Load sets the age to 0 and each call adds one: two scene changes leave an unheld entry alone,
// the third makes it 3 and drops it. A use count of 1 is the shelf's own hold.
void AssetShelf::Age() {
  constexpr int oldest = 2;  // from a battle, the way mostly leads back
  for (auto& [path, loaded] : byPath)
    std::erase_if(loaded, [](Loaded& each) { return ++each.age > oldest && !each.isKept && each.set.use_count() == 1; });
}

std::shared_ptr<AssetSet> AssetShelf::Load(const ValueType& reference, void* to, const std::string& path, Keeping keeping) {
  // This reference outlasts nested loads that add other paths, since an unordered_map does not
  // move its elements.
  std::vector<Loaded>& loaded = byPath[path];
  const auto find = [&]() -> std::shared_ptr<AssetSet> {
    for (Loaded& each : loaded) {
      if (!each.object || !SetToObjectOrPart(reference, to, *each.object)) continue;
      // Once kept, an entry stays so, even if a later caller asks for WhileHeld.
      each.isKept |= keeping == Keeping::UntilUnloaded;
      each.age = 0;
      return each.set;
    }
    return nullptr;
  };
  if (const auto set = find()) return set;
  std::erase_if(loaded, [](const Loaded& each) { return !each.object; });  // destroyed by hand
  std::string inside;
  for (const Candidate& candidate : CandidatesFor(reference, path)) {
    const auto isIt = [&](const Loaded& each) { return each.from.File == candidate.File && each.from.Kind == candidate.Kind; };
    if (std::ranges::any_of(loaded, isIt)) continue;
    // Other candidates may still fit, so the error waits. If b.yaml, needed by a.yaml, asks for
    // a.yaml again, it names a.yaml, by way of b.yaml.
    if (IsOpen(this, candidate.File)) {
      inside = candidate.File;
      continue;
    }
    std::optional<Loaded> made = Read(candidate, path);
    if (!made) continue;
    // What does not fit this reference stays, for one of another type.
    loaded.push_back(std::move(*made));
    if (const auto set = find()) return set;
  }
  if (!inside.empty()) throw FormatError(inside, "this needs itself, by way of " + Single<Turns>().open.back().second);
  reference.Set(to, nullptr);
  return nullptr;
}

void AssetShelf::Unload(const Ref<Object>& object) {
  for (auto& [path, loaded] : byPath) std::erase_if(loaded, [&](const Loaded& each) { return each.object == object; });
}

}  // namespace Engine
