/*
 * Finds the files that the game carries and keeps the list of ways to make assets of them. The
 * shelf here only turns a path into file names and reads them; the search and the keeping are
 * AssetShelf's. An AssetKind enters itself in the shared list when it is constructed, so it must
 * live as long as anyone loads.
 */
#include "engine/data/content/BuiltIn.h"

#include "engine/core/Single.h"
#include "engine/data/content/AssetShelf.h"
#include "engine/data/content/Content.h"
#include "engine/data/content/ContentNode.h"

namespace Engine {
namespace {

// Made on first use, because kinds in other files register during static initialization, whose
// order across files is not fixed. It is never deleted, so it can still be used while the program
// ends.
std::vector<const AssetKind*>& Kinds() {
  static auto* kinds = new std::vector<const AssetKind*>();
  return *kinds;
}

class Resources : public AssetShelf {
  // Content comes first.
  std::vector<Candidate> CandidatesFor(const ValueType& reference, const std::string& path) const override {
    std::vector<Candidate> files{{"resources/" + path + ".yaml", nullptr}};
    if (!reference.IsToAsset()) files.push_back({"templates/" + path + ".yaml", nullptr});
    // The type must match exactly, a base class finds no raw file. For "notes" wanted as a
    // DataFile, resources/notes.yaml comes first, later resources/notes.bytes and
    // resources/notes.txt.
    for (const AssetKind* kind : AssetKind::All())
      if (kind->Type == reference.Target()) files.push_back({"resources/" + path + std::string(kind->Ending), kind});
    return files;
  }
  std::optional<ContentNode> ReadContent(const std::string& file) const override {
    const std::optional<Path> found = Content::FindFile(file);
    return found ? std::optional(ParseContent(ReadText(*found), file)) : std::nullopt;
  }
  std::optional<Bytes> ReadRaw(const std::string& file) const override {
    const std::optional<Path> found = Content::FindFile(file);
    return found ? std::optional(ReadFile(*found)) : std::nullopt;
  }
  // Without a slash, rfind gives npos, and adding 1 wraps to 0: the whole path is the name.
  std::string NameOf(const std::string& path) const override { return path.substr(path.rfind('/') + 1); }
};

}  // namespace

AssetShelf& BuiltInShelf() { return Single<Resources>(); }

std::shared_ptr<AssetSet> BuiltIn::Load(const ValueType& reference, void* to, std::string_view path) {
  return BuiltInShelf().Load(reference, to, std::string(path));
}

void BuiltIn::Unload(const Ref<Object>& object) { BuiltInShelf().Unload(object); }

std::span<const AssetKind* const> AssetKind::All() { return Kinds(); }
AssetKind::AssetKind(const std::type_info& type, std::string_view ending, Reader read, Use use)
    : Type(type), Ending(ending), Read(read), IsUsual(use == Use::Usual) {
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
const AssetKind bytesKind(typeid(DataFile), ".bytes", ReadData), textKind(typeid(DataFile), ".txt", ReadData);

}  // namespace

std::string_view DataFile::Text() const {
  std::string_view text = AsText(bytes);
  if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
  return text;
}

}  // namespace Engine
