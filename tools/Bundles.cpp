/*
 * Builds the bundles that the game loads, out of files and descriptions, and lays them out for the
 * content server. Names are collected first, and whichever source claims a name first keeps it.
 * Make then reads all descriptions to see what each one asks for, places every part that a single
 * bundle needs inside that bundle, and writes the rest as bundles with a list of what they depend
 * on. Publish and AllFor use what Make has found out, so they come after it.
 */
#include "tools/Bundles.h"

#include "engine/core/World.h"
#include "engine/data/MessagePack.h"
#include "engine/data/Text.h"
#include "engine/data/content/Bundle.h"
#include "engine/data/content/BundleManifest.h"
#include "engine/data/content/Content.h"
#include "engine/data/content/OpenBundles.h"
#include "engine/data/content/PackedContent.h"
#include "tools/art/DeliveredModels.h"
#include "tools/art/Descriptions.h"

namespace Radez::QV::Tools {
namespace {

using Engine::BundleFile;
using Engine::BundlePtr;
namespace Bundles = Engine::Bundles;

// A YAML comment at the end of a generated line. The parser skips it, and SourceOf finds the
// designer's place behind it.
constexpr std::string_view sourceMark = "  # from ";

bool IsPart(const std::string& name) { return name.starts_with("parts/"); }
bool IsScene(const std::string& name) { return name.ends_with(".scene"); }

BundleFile::Asset Packed(const std::string& name, const std::string& yaml) {
  // The parser is told the bundle's name, so that a mistake says "bundle:line", the form that
  // SourceOf takes.
  return {name, Engine::PackContent(Engine::ParseContent(yaml, name))};
}

std::string_view SentenceOf(const Engine::DataError& mistake) {
  // Drops the place and the two characters after it: "ef_puff:4" has nine, so eleven go. The
  // result points into the mistake and must not outlive it.
  return std::string_view(mistake.what()).substr(mistake.Where().empty() ? 0 : mistake.Where().size() + 2);
}

// Ends with its scope, also when a mistake ends the reading.
struct Following {
  explicit Following(Bundles::Follower follower) { Bundles::SetFollower(std::move(follower)); }
  Following(const Following&) = delete;
  ~Following() { Bundles::SetFollower({}); }
};

// Raises an error when bundles need each other: none of them could be opened first.
class OrderCheck {
public:
  // Walks from each bundle to all it needs. The work is done here, and an error leaves the
  // constructor.
  explicit OrderCheck(const std::map<std::string, std::vector<std::string>>& dependencies) : dependencies(dependencies) {
    for (const auto& [name, needed] : dependencies) Visit(name);
  }

private:
  void Visit(const std::string& name) {
    // Must come before the look at visited. A name on the path has been visited too, so the other
    // way round a ring would pass unnoticed. With a -> b -> c on the path, b again gives "b -> c
    // -> b".
    if (const auto again = std::ranges::find(path, name); again != path.end()) {
      std::string round;
      for (const std::string& each : std::span(again, path.end())) round += each + " -> ";
      throw Engine::FormatError(name, "these bundles need each other: " + round + name);
    }
    const auto needed = dependencies.find(name);
    // Delivered files have no entry and need nothing. What was visited before is not walked again.
    if (needed == dependencies.end() || !visited.insert(name).second) return;
    path.push_back(name);
    for (const std::string& each : needed->second) Visit(each);
    path.pop_back();
  }

  const std::map<std::string, std::vector<std::string>>& dependencies;
  std::vector<std::string> path;
  std::set<std::string> visited;
};

}  // namespace

std::string WrittenFrom(const std::string& file, int line) { return Engine::Format("{0}{1}:{2}\n", sourceMark, file, line); }

std::string FieldsOf(const Engine::ContentNode* map, const std::string& file) {
  if (!map || map->keys.empty()) return "";
  const std::string text = Written(*map);
  return text.substr(1, text.size() - 2) + ',' + WrittenFrom(file, map->line) + "      ";
}

// The folders are read before anything can be added from outside, so what lies in them takes the
// place of later content of the same name.
BundleBuild::BundleBuild(OutputFolder& output, const Path& content) : output(output) {
  AddFolder(content / "bundles", "");
  AddFolder(content / "parts", "parts/");
}

void BundleBuild::AddFolder(const Path& folder, const std::string& prefix) {
  for (const Path& file : Engine::FilesBelow(folder)) {
    const std::string name = prefix + file.lexically_relative(folder).string();
    if (name.ends_with(".yaml")) {
      const std::string bundle = name.substr(0, name.size() - 5);
      // AddContent would leave the older content alone, but the lines after it would then look up
      // or relabel what belongs to another source.
      if (Has(bundle)) continue;
      AddContent(bundle, Engine::ReadText(file));
      contents.at(bundle).file = file.lexically_relative(folder.parent_path());
    } else if (name.ends_with(".glb")) {
      const Bytes bytes = Engine::ReadFile(file);
      // Only the hash is taken now. The model is converted when the output is made, and its
      // mistakes show up then.
      AddFile(Path(name).replace_extension(".mesh"), Recipe("model").Add(Engine::Hash128::Of(bytes)),
              [bytes, name] { return Engine::WriteMesh(ReadDeliveredModel(bytes, name).PaintedOnVertices()); });
    } else {
      const Bytes bytes = Engine::ReadFile(file);
      AddFile(name, Recipe("file").Add(Engine::Hash128::Of(bytes)), [bytes, name] {
        if (name.ends_with(".png")) CheckDeliveredPicture(bytes, name);
        return bytes;
      });
    }
  }
}

// A file becomes a bundle with a single asset of the same name, and a name already taken is left
// as it is.
void BundleBuild::AddFile(const std::string& name, Recipe recipe, std::function<Bytes()> make) {
  if (Has(name)) return;
  files.insert(name);
  output.Plan("bundles/" + name, recipe.Add(name), [name, make = std::move(make)] {
    return Engine::WriteBundle({.assets = {{name, make()}}});
  });
}

void BundleBuild::AddContent(const std::string& name, std::string yaml) {
  if (Has(name)) return;
  // The hash is taken before the text is moved away in the next line.
  const Engine::Hash128 hash = Engine::Hash128::Of(Engine::AsBytes(yaml));
  contents.emplace(name, Content{.yaml = std::move(yaml), .hash = hash});
}

void BundleBuild::Make() {
  // The delivered files must be written first, as Follow opens them from the output folder.
  output.Make();
  needs = FindNeeds();
  for (const Needs& bundle : needs) {
    Recipe recipe("content");
    // The bundle stands ahead of its parts: the first name decides whether it is a scene. Hashes
    // of all of them go into the recipe, so a changed part remakes the bundle that holds it.
    std::vector<std::string> inside{bundle.name};
    inside.insert(inside.end(), bundle.parts.begin(), bundle.parts.end());
    for (const std::string& name : inside) recipe.Add(name).Add(contents.at(name).hash);
    output.Plan("bundles/" + bundle.name, recipe, [this, inside] {
      BundleFile file{.isScene = IsScene(inside[0]), .assets = {}};
      for (const std::string& name : inside) file.assets.push_back(Packed(name, contents.at(name).yaml));
      return Engine::WriteBundle(file);
    });
  }
  output.Make();
}

// Reading all content takes a while: what came out of it is kept until something changes.
std::vector<BundleBuild::Needs> BundleBuild::FindNeeds() {
  Recipe recipe("needs");
  for (const auto& [name, content] : contents) recipe.Add(name).Add(content.hash);
  // Only the names of delivered files count: a repainted picture does not call for reading
  // everything again.
  for (const std::string& name : files) recipe.Add(name);
  const std::string notes = "bundles.needs";
  output.Plan(notes, recipe, [this] {
    try {
      // A mistake names a line of the YAML in the bundle, which may be generated. It is raised
      // again with the designer's own place and the same sentence.
      return Engine::Pack(Divide(Follow()));
    } catch (const Engine::FormatError& mistake) { throw Engine::FormatError(SourceOf(mistake.Where()), std::string(SentenceOf(mistake))); }
  });
  output.Make();
  // Read back from the output, whether it was just worked out or kept from before.
  return Engine::Unpack<std::vector<Needs>>(output.Read(notes));
}

// Reads each as the game will, with all others open, and writes down what it asks for.
BundleBuild::Uses BundleBuild::Follow() {
  // Holds the bundles open for as long as the reading goes on. Parts are opened on their own here,
  // as nobody knows yet where they belong.
  std::map<std::string, BundlePtr> open;
  for (const auto& [name, content] : contents)
    open[name] = Bundles::Open(BundleFile{.isScene = IsScene(name), .assets = {Packed(name, content.yaml)}});
  Uses uses;
  // Declared after open and uses, which it refers to, so that the follower is taken away before
  // they are gone.
  const Following following([&](const std::string& user, const std::string& path) {
    if (!Has(path)) return;
    uses[user].insert(path);
    // Descriptions are all open by now; a delivered file is opened when something first asks for
    // it.
    if (files.contains(path) && !open.contains(path)) open[path] = Bundles::Open(Engine::ReadBundle(output.Read("bundles/" + path)));
  });
  ReadAll();
  return uses;
}

void BundleBuild::ReadAll() const {
  for (const auto& [name, content] : contents) {
    if (IsScene(name)) {
      // A scene is read by its bare name, without folder and ending, and its objects are deleted
      // again.
      const auto scene = Engine::ReadBundledScene(Path(name).stem());
      for (Engine::SceneObject* root : scene->Roots) Engine::World::DeleteTree(*root);
    } else {
      Engine::Ref<Engine::Object> object;
      Engine::LoadNamed(Engine::valueTypeOf<Engine::Ref<Engine::Object>>, &object, name);
    }
  }
  // References that found no target do not stop the reading, so they are looked through at the
  // end. Those from files outside this build are passed over.
  for (const Engine::Content::Unwired& each : Engine::Content::UnwiredReferences())
    if (!each.Wanted.empty() && contents.contains(each.File))
      throw Engine::FormatError(each.File + ':' + std::to_string(each.Line),
                                each.Component + '.' + each.Field + " finds no " + each.Wanted);
}

// Where a designer has written "bundle:line".
std::string BundleBuild::SourceOf(const std::string& place) const {
  // "ui/menu:7" out of the bundles folder becomes "bundles/ui/menu.yaml:7". For generated content
  // the seventh line of its YAML is looked up, and what follows its source mark is the answer. A
  // place that leads nowhere comes back unchanged.
  const std::size_t colon = place.rfind(':');
  const auto content = contents.find(place.substr(0, colon));
  if (colon == std::string::npos || content == contents.end()) return place;
  if (!content->second.file.empty()) return content->second.file + place.substr(colon);
  std::istringstream lines(content->second.yaml);
  std::string line;
  for (int left = Engine::Parse<int>(place.substr(colon + 1)).value_or(0); left > 0; --left) std::getline(lines, line);
  const std::size_t mark = line.rfind(sourceMark);
  return mark == std::string::npos ? place : line.substr(mark + sourceMark.size());
}

std::vector<BundleBuild::Needs> BundleBuild::Divide(const Uses& uses) const {
  const auto usesOf = [&](const std::string& name) -> const std::set<std::string>& {
    static const std::set<std::string> nothing;
    const auto found = uses.find(name);
    return found == uses.end() ? nothing : found->second;
  };
  // The bundles that need a part, directly or by way of other parts.
  std::map<std::string, std::set<std::string>> owners;
  for (const auto& [name, content] : contents) {
    if (IsPart(name)) continue;
    std::vector<std::string> reached{name};
    // The list grows while it is walked, hence the index. An owner is entered once for each part,
    // which also ends the walk when parts use each other.
    for (std::size_t next = 0; next < reached.size(); ++next)
      for (const std::string& used : std::set<std::string>(usesOf(reached[next])))
        if (IsPart(used) && contents.contains(used) && owners[used].insert(name).second) reached.push_back(used);
  }
  // If A uses part p and p uses q, both lie inside A. Once B uses q as well, q has two owners and
  // becomes a bundle of its own.
  const auto isInside = [&](const std::string& part, const std::string& bundle) {
    const auto found = owners.find(part);
    return found != owners.end() && found->second.size() == 1 && found->second.contains(bundle);
  };

  std::vector<Needs> all;
  std::map<std::string, std::vector<std::string>> dependencies;
  for (const auto& [name, content] : contents) {
    // A part with one owner is packed inside it, and one that nobody needs is not packed at all.
    if (IsPart(name) && owners[name].size() < 2) continue;
    Needs bundle{.name = name, .parts = {}, .dependencies = {}};
    for (const auto& [part, users] : owners)
      if (isInside(part, name)) bundle.parts.push_back(part);
    std::set<std::string> others = usesOf(name);
    // What the parts inside ask for has to be open as well when the bundle is.
    for (const std::string& part : bundle.parts) others.insert(usesOf(part).begin(), usesOf(part).end());
    for (const std::string& other : others)
      if (other != name && !isInside(other, name)) bundle.dependencies.push_back(other);
    dependencies[name] = bundle.dependencies;
    all.push_back(std::move(bundle));
  }
  const OrderCheck check(dependencies);
  return all;
}

std::string BundleBuild::Names() const {
  std::string names;
  for (const std::string& name : files) names += name + '\n';
  for (const auto& [name, content] : contents) names += name + '\n';
  return names;
}

// Everything to open for a bundle, in order: what is needed comes first and the bundle itself
// last. If a needs b and b needs c, the result is c, b, a. The recursion ends because Divide has
// refused rings.
std::vector<std::string> BundleBuild::AllFor(const std::string& name) const {
  std::vector<std::string> all;
  const std::function<void(const std::string&)> add = [&](const std::string& each) {
    if (std::ranges::count(all, each) > 0) return;
    // This search needs the list sorted by name. Divide keeps the order of contents, so that has
    // to be a sorted one.
    const auto bundle = std::ranges::lower_bound(needs, each, {}, &Needs::name);
    if (bundle != needs.end() && bundle->name == each)
      for (const std::string& needed : bundle->dependencies) add(needed);
    all.push_back(each);
  };
  add(name);
  return all;
}

void BundleBuild::Publish() const {
  std::vector<Engine::BundleManifest::Entry> entries;
  for (const std::string& name : files) entries.push_back({name, output.HashOf("bundles/" + name), {}});
  for (const Needs& bundle : needs) entries.push_back({bundle.name, output.HashOf("bundles/" + bundle.name), bundle.dependencies});
  const Bytes manifest = Engine::BundleManifest::Write(entries);
  // The key follows from names, hashes and dependencies, so unchanged content leads to the folder
  // that already stands.
  const std::string key = Engine::Hash128::Of(manifest).ToText();

  const Path host = output.Folder() / "assetbundles", folder = host / key;
  if (!std::filesystem::exists(folder)) {
    // Under another name until all of it stands. The files are the same as in bundles/, not copies.
    const Path making = host / "new";
    // An interrupted run may have left a half-filled one behind.
    Engine::DeleteTree(making);
    for (const auto& entry : entries) {
      std::filesystem::create_directories((making / entry.Name).parent_path());
      std::error_code problem;
      const Path from = output.Folder() / "bundles" / entry.Name;
      std::filesystem::create_hard_link(from, making / entry.Name, problem);
      // Not every file system can link, for example from one drive to another.
      if (problem) std::filesystem::copy_file(from, making / entry.Name);
    }
    Engine::WriteFile(making / "assetbundles", manifest);
    std::filesystem::rename(making, folder);
  }
  const std::string before = std::filesystem::exists(host / "key") ? Engine::ReadText(host / "key") : "";
  // Going on with equal keys would spare only one folder below and delete the one before it, which
  // a running game may still use.
  if (before == key) return;
  // Changed only now that the folder stands, so whoever reads the key finds its content.
  Engine::WriteFile(host / "key", key);
  // A game that still runs may ask for the content that it began with.
  for (const auto& entry : std::filesystem::directory_iterator(host))
    if (entry.is_directory() && entry.path().filename() != key && entry.path().filename() != before) Engine::DeleteTree(entry.path());
}

}  // namespace Radez::QV::Tools
