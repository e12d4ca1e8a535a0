/*
 * Finds content files in the folders it was opened with and reads scenes from them. Open sets the
 * folders and hands ReadScene to Scenes. Folders, parsed scenes and the references that found
 * nothing lie in one shared Library; Report fills the last of these per file, and
 * UnwiredReferences gathers them.
 */
#include "engine/data/content/Content.h"

#include "engine/core/Asset.h"
#include "engine/core/Scenes.h"
#include "engine/core/Single.h"
#include "engine/data/Log.h"
#include "engine/data/content/ContentNode.h"
#include "engine/data/content/ContentReader.h"
#include "engine/data/content/OpenBundles.h"
#include "engine/data/content/Wiring.h"

namespace Engine {
namespace {

struct Library {
  std::vector<Path> folders;
  std::map<std::string, ContentNode> scenes;  // parsed once; their objects are made anew at each load
  std::map<std::string, std::vector<Content::Unwired>> unwired;
};

// A file in the folders goes before a bundled scene of the same name. A tree is stored once it has
// been parsed without a mistake, so a file that was refused is read again at the next load.
Scenes::Contents ReadScene(const std::string& name) {
  const std::string fileName = "scenes/" + name + ".yaml";
  std::map<std::string, ContentNode>& parsed = Single<Library>().scenes;
  auto scene = parsed.find(name);
  if (scene == parsed.end()) {
    const std::optional<Path> file = Content::FindFile(fileName);
    if (!file) {
      if (std::optional<Scenes::Contents> bundled = ReadBundledScene(name)) return std::move(*bundled);
      throw NotFoundError(fileName, "there is no such scene");
    }
    scene = parsed.emplace(name, ParseContent(ReadText(*file), fileName)).first;
  }
  auto assets = std::make_shared<AssetSet>();
  return {ReadObjects(scene->second, fileName, *assets), assets};
}

}  // namespace

void Content::Open(std::vector<Path> folders) {
  // Replaces the whole Library, so parsed scenes and earlier reports are forgotten together with
  // the old folders.
  Single<Library>() = {.folders = std::move(folders)};
  Scenes::SetReader([](const std::string& name) { return Operation<Scenes::Contents>::Soon([name] { return ReadScene(name); }); });
}

std::optional<Path> Content::FindFile(std::string_view name) {
  for (const Path& folder : Single<Library>().folders)
    if (Path file = Below(folder, name); std::filesystem::is_regular_file(file)) return file;
  return std::nullopt;
}

// A name that lies in two folders is given twice, in the order of the folders.
std::vector<Path> Content::FindFiles(std::string_view folder) {
  std::vector<Path> files;
  for (const Path& root : Single<Library>().folders)
    for (Path& file : FilesIn(Below(root, folder))) files.push_back(std::move(file));
  return files;
}

std::vector<Content::Unwired> Content::UnwiredReferences() {
  std::vector<Unwired> all;
  for (const auto& [file, unwired] : Single<Library>().unwired) all.insert(all.end(), unwired.begin(), unwired.end());
  return all;
}

void Report(const std::string& file, std::vector<Content::Unwired> unwired) {
  // What a file does not mention may well be missing; what it names should be there.
  for (const Content::Unwired& each : unwired)
    if (!each.Wanted.empty()) Log::Warn("{}:{}: {}.{} finds no {}", each.File, each.Line, each.Component, each.Field, each.Wanted);
  // Replaces what an earlier reading of this file left, so loading a scene twice does not list its
  // references twice.
  Single<Library>().unwired[file] = std::move(unwired);
}

}  // namespace Engine
