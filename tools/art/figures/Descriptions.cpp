/*
 * Reads the YAML files of a folder into named descriptions, and holds the helpers that check their
 * nodes, add them to a recipe and write numbers as content has them.
 */
#include "tools/art/figures/Descriptions.h"

#include "engine/data/Text.h"

namespace Radez::QV::Tools::Figures {

std::vector<Description> ReadDescriptions(const Path& content, const std::string& folder) {
  // The set sorts the paths, as a directory is walked in no fixed order.
  std::set<Path> paths;
  if (std::filesystem::exists(content / folder))
    for (const auto& entry : std::filesystem::recursive_directory_iterator(content / folder))
      if (entry.path().extension() == ".yaml") paths.insert(entry.path());
  std::vector<Description> descriptions;
  for (const Path& path : paths) {
    const std::string file = path.lexically_relative(content);
    descriptions.push_back({path.stem(), file, Engine::ParseContent(Engine::ReadText(path), file)});
  }
  return descriptions;
}

void AllowKeys(const ContentNode& map, std::initializer_list<std::string_view> keys) {
  if (!map.IsMap()) map.Expected("keys with their values");
  ForEachKey(&map, [&](const std::string& key, const ContentNode& value) {
    if (std::ranges::find(keys, key) != keys.end()) return;
    std::string known;
    for (const std::string_view each : keys) known.append(known.empty() ? "" : ", ").append(each);
    value.Refuse("there is no " + key + " here, only " + known);
  });
}

std::span<const ContentNode> ItemsOf(const ContentNode& map, std::string_view key) {
  const ContentNode* list = map.Find(key);
  if (list && list->IsText()) list->Expected("a list");
  // The span points into the map, which must outlive it.
  return list ? std::span(list->items) : std::span<const ContentNode>();
}

void AddToRecipe(Recipe& recipe, const ContentNode& node) {
  // The count goes in before the items, so that [[a], b] and [[a, b]] do not add the same.
  recipe.Add(node.text).Add(static_cast<std::int64_t>(node.items.size()));
  for (const std::string& key : node.keys) recipe.Add(key);
  for (const ContentNode& item : node.items) AddToRecipe(recipe, item);
}

std::string Written(float number) {
  char digits[32];
  // Rounds to four decimals. Adding 0 turns -0 into 0, so -0.00001 is written "0" and not "-0".
  return {digits, std::to_chars(digits, std::end(digits), std::round(number * 10000) / 10000 + 0.0f, std::chars_format::fixed).ptr};
}
std::string Written(vec3 vector) { return '[' + Written(vector.x) + ", " + Written(vector.y) + ", " + Written(vector.z) + ']'; }

}  // namespace Radez::QV::Tools::Figures
