/*
 * Finds assets and templates by path, reads each file when it is first wanted and keeps the result
 * for later requests. Load looks among what the shelf holds for that path, then tries the
 * candidate files in order until one gives something the reference accepts. The shelf shares
 * ownership of the AssetSet each file was read into, until Unload or a later Load drops the entry.
 * Loads may nest while a file is read, and the common list of files being read shows when one
 * needs itself.
 */
#include "engine/data/BuiltIn.h"

#include "engine/core/Single.h"
#include "engine/core/World.h"
#include "engine/data/Content.h"
#include "engine/data/ContentNode.h"
#include "engine/data/ContentReader.h"

namespace Engine {
namespace {

struct Loaded {
  std::string file;
  const AssetKind* kind;  // null for content; one picture may be read as a texture and as a sprite
  Ref<Object> object;
  std::shared_ptr<AssetSet> set;
};

struct Shelf {
  std::unordered_map<std::string, std::vector<Loaded>> byPath;
  std::vector<std::string> reading;  // files that are being read, each for the sake of the one before
};

// Made on first use, so that kinds defined in other source files can register during static
// initialisation, in whatever order that runs.
std::vector<const AssetKind*>& Kinds() {
  static auto* kinds = new std::vector<const AssetKind*>();
  return *kinds;
}

// The files that may hold it, and how to read them; content first.
std::vector<std::pair<std::string, const AssetKind*>> Candidates(const ValueType& reference, const std::string& path) {
  // For an asset at "ui/icon" this gives "resources/ui/icon.yaml", then one file for each kind
  // registered for the wanted type, in order of registration.
  std::vector<std::pair<std::string, const AssetKind*>> files{{"resources/" + path + ".yaml", nullptr}};
  if (!reference.IsToAsset()) files.emplace_back("templates/" + path + ".yaml", nullptr);
  for (const AssetKind* kind : Kinds())
    if (kind->Type == reference.Target()) files.emplace_back("resources/" + path + std::string(kind->Ending), kind);
  return files;
}

// A file that begins with a type holds settings, any other a template.
Ref<Object> ReadContent(const Path& file, const std::string& name, AssetSet& set) {
  const ContentNode node = ParseContent(ReadText(file), name);
  if (node.Find("type")) return ReadSettings(node, name, set);
  // ReadObjects is given a list in either case, so a lone object is wrapped into a list of one.
  ContentNode list{.form = ContentNode::Form::List, .line = node.line};
  if (node.IsMap()) list.items.push_back(node);
  const std::vector<SceneObject*> objects = ReadObjects(node.IsMap() ? list : node, name, set);
  for (SceneObject* object : objects) set.AddTemplate(*object);
  if (objects.size() != 1) throw FormatError(name, "a template has one object at its top");
  return Ref<Object>(objects[0]);
}

Loaded Read(const Path& file, const std::string& name, const AssetKind* kind) {
  std::vector<std::string>& reading = Single<Shelf>().reading;
  reading.push_back(name);
  // A shared_ptr runs its deleter even for a null pointer, so the name leaves the list on return
  // and on a throw alike.
  const std::shared_ptr<void> guard(nullptr, [&](void*) { reading.pop_back(); });
  auto set = std::make_shared<AssetSet>();
  if (!kind) return {name, nullptr, ReadContent(file, name, *set), set};
  try {
    const Ref<Asset> asset = kind->Read(ReadFile(file), *set);
    return {name, kind, asset, set};
  } catch (const FormatError& error) { throw FormatError(name, error.what()); }
}

}  // namespace

std::shared_ptr<AssetSet> BuiltIn::Load(const ValueType& reference, void* to, std::string_view wanted) {
  const std::string path(wanted);
  Shelf& shelf = Single<Shelf>();
  // References into an unordered_map survive a rehash, so this one holds while nested loads add
  // other paths.
  std::vector<Loaded>& loaded = shelf.byPath[path];
  const auto find = [&]() -> std::shared_ptr<AssetSet> {
    for (const Loaded& each : loaded)
      if (each.object && SetToObjectOrPart(reference, to, *each.object)) return each.set;
    return nullptr;
  };
  if (const auto set = find()) return set;
  // Without this, the check for files already read would skip them, and a destroyed object could
  // not be loaded again.
  std::erase_if(loaded, [](const Loaded& each) { return !each.object; });  // destroyed by hand
  std::string inside;
  for (const auto& [name, kind] : Candidates(reference, path)) {
    if (std::ranges::any_of(loaded, [&](const Loaded& each) { return each.file == name && each.kind == kind; })) continue;
    const std::optional<Path> file = Content::FindFile(name);
    if (!file) continue;
    // No error yet: while "resources/a.yaml" is being read it may ask for "a" as another type,
    // which a later candidate can supply.
    if (std::ranges::find(shelf.reading, name) != shelf.reading.end()) {
      inside = name;
      continue;
    }
    Loaded made = Read(*file, name, kind);
    // "ui/icons/sword" becomes "sword". Without a slash, npos + 1 is 0 and the whole path is the
    // name.
    if (made.object && !dynamic_cast<SceneObject*>(made.object.Get())) made.object->SetName(path.substr(path.rfind('/') + 1));
    // Kept even when it does not fit this reference, since a request for another type may want it.
    loaded.push_back(std::move(made));
    if (const auto set = find()) return set;
  }
  if (!inside.empty()) throw FormatError(inside, "this needs itself, by way of " + shelf.reading.back());
  reference.Set(to, nullptr);
  return nullptr;
}

void BuiltIn::Unload(const Ref<Object>& object) {
  for (auto& [path, loaded] : Single<Shelf>().byPath) std::erase_if(loaded, [&](const Loaded& each) { return each.object == object; });
}

// The list keeps the address, so a kind has to stay where it is for as long as anything is loaded.
AssetKind::AssetKind(const std::type_info& type, std::string_view ending, Reader read) : Type(type), Ending(ending), Read(read) {
  Kinds().push_back(this);
}

// --- Data files ---

REGISTER(DataFile)

namespace {

Ref<Asset> ReadData(Bytes content, AssetSet& set) {
  auto file = std::make_unique<DataFile>();
  file->SetBytes(std::move(content));
  return set.Add(std::move(file));
}
// Defined in this order, ".bytes" is tried before ".txt" when both exist.
const AssetKind bytesKind(typeid(DataFile), ".bytes", ReadData), textKind(typeid(DataFile), ".txt", ReadData);

}  // namespace

// The view points into the object's own bytes; only the view loses the byte order mark.
std::string_view DataFile::Text() const {
  std::string_view text = AsText(bytes);
  if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
  return text;
}

}  // namespace Engine
