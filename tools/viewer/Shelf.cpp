/*
 * Finds packed bundles by pattern, opens them together with what they depend on, and loads objects
 * or scenes from them. The manifest supplies names and dependencies, so the constructor loads it
 * before anything else. Bundles stay in `open` under their names, and parts that Matching finds
 * inside of one are put there too, which lets Open and Load treat both alike.
 */
#include "tools/viewer/Shelf.h"

#include <fnmatch.h>

namespace Radez::QV::Viewer {

Shelf::Shelf(const Engine::Path& packed) : folder(packed / "assetbundles" / Engine::ReadText(packed / "assetbundles" / "key")) {
  // `manifest` is still null during this call, so Open asks for no dependencies.
  manifest = Load("assetbundles").As<Engine::BundleManifest>();
}

std::vector<std::string> Shelf::Matching(const std::string& pattern) {
  const std::size_t mark = pattern.find('#');
  // The "*" in front is what lets a pattern leave out the beginning. Without flags, fnmatch lets
  // it run across slashes too.
  const auto matches = [](const std::string& end, const std::string& name) { return fnmatch(("*" + end).c_str(), name.c_str(), 0) == 0; };
  std::vector<std::string> found;
  for (const std::string& name : manifest->Names()) {
    if (!matches(pattern.substr(0, mark), name)) continue;
    if (mark == std::string::npos) {
      found.push_back(name);
      continue;
    }
    Open(name);
    for (const Engine::BundleFile::Asset& part : Engine::ReadBundle(Engine::ReadFile(folder / name)).assets) {
      // Each part becomes a bundle of its own under its path, so a later Open returns it and looks
      // for no file.
      open.try_emplace(part.path, Engine::Bundles::Open(Engine::BundleFile{.assets = {part}}));
      if (matches(pattern.substr(mark + 1), part.path)) found.push_back(part.path);
    }
  }
  if (found.empty()) throw std::runtime_error("no bundle is named like " + pattern);
  return found;
}

const Engine::BundlePtr& Shelf::Open(const std::string& name) {
  // The reference outlives the insertions made by the calls below, since a std::map does not move
  // its entries.
  Engine::BundlePtr& bundle = open[name];
  if (bundle) return bundle;
  if (manifest)
    for (const std::string& needed : manifest->DirectDependencies(name)) Open(needed);
  return bundle = Engine::Bundles::Open(Engine::ReadBundle(Engine::ReadFile(folder / name)));
}

Engine::Ref<Engine::Object> Shelf::Load(const std::string& name) {
  const Engine::Bundle::Loaded contents = Await(Open(name)->LoadAll());
  if (contents.Objects.empty()) throw std::runtime_error(name + " holds nothing to load");
  loaded.push_back(contents.Keeper);
  return contents.Objects.front();
}

Engine::Scene Shelf::LoadScene(const std::string& name) {
  Open(name);
  return Await(Engine::Scenes::Load(Engine::Path(name).stem()));
}

}  // namespace Radez::QV::Viewer
