#include "tools/OutputFolder.h"

#include <atomic>
#include <thread>

#include "engine/data/MessagePack.h"
#include "engine/data/content/Theme.h"

namespace Radez::QV::Tools {
namespace {

constexpr std::string_view Notebook = ".recipes";

bool NamesAFile(const std::exception& error) {
  const auto* mistake = dynamic_cast<const Engine::DataError*>(&error);
  return mistake && Path(mistake->Where()).has_extension();
}

}  // namespace

Recipe& Recipe::Add(std::string_view text) {
  // With its length: "ab", "c" is another recipe than "a", "bc".
  Add(static_cast<std::int64_t>(text.size()));
  return Add(Engine::AsBytes(text));
}
Recipe& Recipe::Add(std::span<const std::byte> bytes) {
  ingredients.insert(ingredients.end(), bytes.begin(), bytes.end());
  return *this;
}

OutputFolder::OutputFolder(Path folder, std::string version) : folder(std::move(folder)), version(std::move(version)) {
  Engine::DeleteTree(Workbench());  // of a packer that was killed
  try {
    for (File& file : Engine::Unpack<std::vector<File>>(Engine::ReadFile(this->folder / Notebook)))
      before.emplace(file.name, std::move(file));
  } catch (const Engine::DataError&) {}  // the first time, or it was cut: all is made anew
}

OutputFolder::~OutputFolder() {
  std::error_code ignored;
  std::filesystem::remove_all(Workbench(), ignored);
}

void OutputFolder::Plan(std::vector<std::string> names, Recipe recipe, std::function<std::vector<Bytes>()> make) {
  const Engine::Hash128 digest = recipe.Add(version).Digest();
  const Bytes wanted(digest.Digits.begin(), digest.Digits.end());
  bool isThere = true;
  for (const std::string& name : names) {
    if (files.contains(name)) throw Engine::FormatError(name, "two things would be written into this file");
    const auto last = before.find(name);
    isThere = isThere && last != before.end() && last->second.recipe == wanted && std::filesystem::exists(folder / name);
    files[name] = last != before.end() ? last->second : File{.name = name};
  }
  if (!isThere) plans.push_back({std::move(names), wanted, std::move(make)});
}

void OutputFolder::Make(Hands hands) {
  const std::vector<Planned> todo = std::exchange(plans, {});
  Engine::Theme::FindColour("");  // it is read at its first use, which must not happen on several threads
  std::atomic<std::size_t> next = 0;
  std::set<std::string> problems;  // several files may fail by one mistake
  const auto work = [&] {
    for (std::size_t index; (index = next++) < todo.size();) {
      try {
        Make(todo[index]);
      } catch (const std::exception& error) {
        const std::lock_guard lock(mutex);
        problems.insert(NamesAFile(error) ? error.what() : todo[index].names[0] + ": " + error.what());
      }
    }
  };
  std::vector<std::jthread> helpers;
  const std::size_t mostHands = hands == Hands::Many ? std::thread::hardware_concurrency() : 1;
  for (std::size_t count = std::min(todo.size(), mostHands); count > 1; --count) helpers.emplace_back(work);
  work();
  helpers.clear();
  madeCount += todo.size();
  std::string report;
  for (const std::string& problem : problems) report += (report.empty() ? "" : "\n") + problem;
  if (!report.empty()) throw Engine::FormatError("", report);
}

void OutputFolder::Make(const Planned& planned) {
  const std::vector<Bytes> contents = planned.make();
  if (contents.size() != planned.names.size()) throw std::logic_error("a recipe made another number of files than it was planned for");
  for (std::size_t index = 0; index < contents.size(); ++index) {
    const std::string& name = planned.names[index];
    const Engine::Hash128 digest = Engine::Hash128::Of(contents[index]);
    const Bytes hash(digest.Digits.begin(), digest.Digits.end());
    const auto last = before.find(name);
    const bool isNew = last == before.end() || last->second.hash != hash || !std::filesystem::exists(folder / name);
    if (isNew) Engine::WriteFile(Workbench() / name, contents[index]);
    const std::lock_guard lock(mutex);
    files[name] = {name, planned.recipe, hash};
    if (isNew) waiting.insert(name);
  }
}

void OutputFolder::Finish() {
  const auto remember = [this] {
    std::vector<File> notes;
    for (const auto& [name, file] : files) notes.push_back(waiting.contains(name) ? File{.name = name} : file);
    Engine::WriteFile(folder / Notebook, Engine::Pack(notes));
  };
  for (const auto& [name, file] : before)
    if (!files.contains(name)) Engine::DeleteIfThere(folder / name);
  // First without the recipes of what is about to change: killed on the way, it takes no new file for the old one.
  if (!waiting.empty()) remember();
  for (const std::string& name : std::exchange(waiting, {})) Engine::MoveReplacing(Workbench() / name, folder / name);
  remember();
}

}  // namespace Radez::QV::Tools
