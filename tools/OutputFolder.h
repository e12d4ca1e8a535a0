#pragma once
#include <functional>
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/data/Files.h"
#include "engine/data/Hash128.h"

namespace Radez::QV::Tools {

using Engine::Bytes;
using Engine::Path;

// All that a file is made of. Equal recipes give equal files.
class Recipe {
public:
  explicit Recipe(std::string_view maker) { Add(maker); }
  Recipe& Add(std::string_view text);
  Recipe& Add(std::span<const std::byte> bytes);
  Recipe& Add(const Engine::Hash128& hash) { return Add(std::span<const std::byte>(hash.Digits)); }
  Recipe& Add(std::int64_t number) { return Add(std::as_bytes(std::span(&number, 1))); }
  Engine::Hash128 Digest() const { return Engine::Hash128::Of(ingredients); }

private:
  Bytes ingredients;
};

// The folder that is filled. What was made by the same recipe the last time stays as it is, and what nobody plans any more goes.
// New files wait on a workbench until Finish: so a mistake in the content leaves the folder as it was.
class OutputFolder {
public:
  // The version stands for the program: another one makes everything anew.
  OutputFolder(Path folder, std::string version);
  ~OutputFolder();

  // The files that one recipe gives. `make` may run beside others, on another thread.
  void Plan(std::vector<std::string> names, Recipe recipe, std::function<std::vector<Bytes>()> make);
  void Plan(const std::string& name, Recipe recipe, std::function<Bytes()> make) {
    Plan(std::vector<std::string>{name}, std::move(recipe), [make = std::move(make)] { return std::vector<Bytes>{make()}; });
  }
  bool IsPlanned(const std::string& name) const { return files.contains(name); }

  // Makes what was planned since the last call. An error names the file that is wrong, or else the one that was to be made; the other files
  // are made all the same. What uses the game's objects is for one pair of hands: they live on the main thread.
  enum class Hands { Many, One };
  void Make(Hands hands = Hands::Many);
  // Of a file that has been made, now or earlier.
  Bytes Read(const std::string& name) const { return Engine::ReadFile((waiting.contains(name) ? Workbench() : folder) / name); }
  Engine::Hash128 HashOf(const std::string& name) const { return Engine::Hash128::From(files.at(name).hash); }
  std::size_t MadeCount() const { return madeCount; }

  // Puts the new files in their places, deletes what was not planned, and remembers the recipes.
  void Finish();
  const Path& Folder() const { return folder; }
  Path Workbench() const { return folder / ".workbench"; }

private:
  struct File {
    FIELDS(File, (std::string, name), (Bytes, recipe), (Bytes, hash))
  };
  struct Planned {
    std::vector<std::string> names;
    Bytes recipe;
    std::function<std::vector<Bytes>()> make;
  };
  void Make(const Planned& planned);

  Path folder;
  std::string version;
  std::map<std::string, File> before, files;
  std::vector<Planned> plans;
  std::set<std::string> waiting;  // on the workbench
  std::mutex mutex;               // of `files` and `waiting`, while they are made
  std::size_t madeCount = 0;
};

// The name under which the content host finds a file with writing in that language.
inline std::string HostedName(const std::string& name, std::string_view language) {
  return language == "en" ? name : name + "." + std::string(language);
}

}  // namespace Radez::QV::Tools
