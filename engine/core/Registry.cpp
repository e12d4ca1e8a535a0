/*
 * Keeps the one table of classes that data can name, and turns such a name into a class. REGISTER
 * fills it through Add during static initialisation. A look-up by name narrows by short name
 * first, then compares namespaces, and can then have a test pick the single class that fits.
 */
#include "engine/core/Registry.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <unordered_map>

namespace Engine::Registry {
namespace {

struct Classes {
  std::vector<const ClassInfo*> all;
  std::unordered_multimap<std::string_view, const ClassInfo*> byShortName;
  std::unordered_map<std::type_index, const ClassInfo*> byType;
};
// Made at first use, because registrations in several sources may come in any order. It is never
// deleted, so it still stands while statics are destroyed at exit.
Classes& Known() {
  static auto* classes = new Classes();
  return *classes;
}

// "Battle.Attack" and "Battle::Attack" both mean Radez::QV::Battle::Attack.
std::string WithColons(std::string_view name) {
  std::string text;
  for (const char letter : name) text += letter == '.' ? std::string("::") : std::string(1, letter);
  return text;
}

}  // namespace

bool Add(const ClassInfo& info) {
  Classes& known = Known();
  if (!known.byType.emplace(info.Type, &info).second) {
    std::fprintf(stderr, "Two registrations of %.*s\n", static_cast<int>(info.FullName.size()), info.FullName.data());
    std::abort();
  }
  // The table keeps pointers and views, so info must live as long as the program, as the static in
  // ClassOf does.
  known.byShortName.emplace(info.ShortName, &info);
  const auto place = std::lower_bound(known.all.begin(), known.all.end(), info.FullName,
                                      [](const ClassInfo* each, std::string_view name) { return each->FullName < name; });
  known.all.insert(place, &info);
  return true;
}

std::vector<const ClassInfo*> Find(std::string_view name) {
  const std::string wanted = WithColons(name);
  std::vector<const ClassInfo*> found;
  const auto [first, last] = Known().byShortName.equal_range(Detail::WithoutNamespaces(wanted));
  for (auto entry = first; entry != last; ++entry) {
    const std::string_view full = entry->second->FullName;
    const bool isWhole = full == wanted;
    // "Battle.Attack" is sought under "Attack" and fits a full name that ends with
    // "::Battle::Attack"; the leading colons keep out MyBattle::Attack. Equal sizes mean that no
    // namespace was given.
    if (isWhole || wanted.size() == entry->first.size() || full.ends_with("::" + wanted)) found.push_back(entry->second);
  }
  return found;
}

const ClassInfo& Find(std::string_view name, bool (*accepts)(Object&)) {
  std::vector<const ClassInfo*> candidates = Find(name);
  // Each candidate is made just for the test and dropped at once, so constructors must bear
  // running without a host.
  std::erase_if(candidates, [accepts](const ClassInfo* info) { return !accepts(*info->Create()); });
  if (candidates.size() == 1) return *candidates.front();
  std::string problem = (candidates.empty() ? "no class is named " : "more than one class is named ") + std::string(name);
  for (const ClassInfo* each : candidates) problem += ", " + std::string(each->FullName);
  if (candidates.empty()) problem += ", or its source does not REGISTER it";
  throw std::runtime_error(problem);
}

const ClassInfo* Find(std::type_index type) {
  const auto found = Known().byType.find(type);
  return found == Known().byType.end() ? nullptr : found->second;
}

const std::vector<const ClassInfo*>& All() { return Known().all; }

}  // namespace Engine::Registry
