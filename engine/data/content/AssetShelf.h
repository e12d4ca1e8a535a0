#pragma once
// Objects made of files, each once: what lies behind the built-in resources and behind every open bundle.
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/core/Object.h"
#include "engine/data/Bytes.h"

namespace Engine {

class AssetSet;
struct AssetKind;
struct ContentNode;
struct ValueType;

class AssetShelf {
public:
  virtual ~AssetShelf() = default;

  enum class Keeping {
    UntilUnloaded,
    WhileHeld,  // the caller holds the set. When nobody does any more, a large file makes room for the next, the others go with time
  };
  // Gives the reference what the path names, and returns the set that keeps it. None and null when nothing there fits.
  std::shared_ptr<AssetSet> Load(const ValueType& reference, void* to, const std::string& path, Keeping keeping = Keeping::UntilUnloaded);
  void Unload(const Ref<Object>& object);
  void Clear() { byPath.clear(); }
  // Another scene begins. What nobody holds, and only earlier scenes than the last have asked for, goes.
  void Age();

  // The shelf whose file is being read, or null.
  static AssetShelf* Reading();

  // While content is read.
  class Turn {
  public:
    Turn(AssetShelf* shelf, std::string file);
    Turn(const Turn&) = delete;
    ~Turn();
  };

protected:
  // One way to make what a path names. Without a kind the file is content: settings or a template.
  struct Candidate {
    std::string File;
    const AssetKind* Kind;
  };
  virtual std::vector<Candidate> CandidatesFor(const ValueType& reference, const std::string& path) const = 0;
  virtual std::optional<ContentNode> ReadContent(const std::string& file) const = 0;  // nothing when it is not there
  virtual std::optional<Bytes> ReadRaw(const std::string& file) const = 0;
  virtual std::string NameOf(const std::string& path) const = 0;  // that the asset gets

private:
  struct Loaded {
    Candidate from;  // one picture may be read as a texture and as a sprite
    Ref<Object> object;
    std::shared_ptr<AssetSet> set;
    bool isLarge = false;
    bool isKept = false;  // until it is unloaded
    int age = 0;          // in scenes, since it was last asked for
  };
  std::optional<Loaded> Read(const Candidate& from, const std::string& path);
  void DropLargeUnheld();

  std::unordered_map<std::string, std::vector<Loaded>> byPath;
};

AssetShelf& BuiltInShelf();

}  // namespace Engine
