#pragma once
// What the readers of figures and motions share. Mistakes are raised at their node, and get their file from whoever opened it.
#include "engine/data/ContentNode.h"
#include "engine/data/ContentValues.h"
#include "engine/maths/Vectors.h"
#include "tools/OutputFolder.h"

namespace Radez::QV::Tools::Figures {

using Engine::ContentNode;
using Engine::vec2;
using Engine::vec3;

// Something that a file describes under a name.
struct Description {
  std::string name, file;
  ContentNode node;

  template <class Action>
  auto Read(Action&& action) const {
    return Engine::InContentFile(file, action);
  }
};
// Each YAML file below a folder of the content, by its stem and in order of paths. None without the folder.
std::vector<Description> ReadDescriptions(const Path& content, const std::string& folder);

// Refuses a map with any other key.
void AllowKeys(const ContentNode& map, std::initializer_list<std::string_view> keys);
// The items of a list or map under that key; none without it.
std::span<const ContentNode> ItemsOf(const ContentNode& map, std::string_view key);
template <class Action>
void ForEachKey(const ContentNode* map, Action&& action) {
  if (map && !map->IsMap()) map->Expected("names with their values");
  for (std::size_t index = 0; map && index < map->keys.size(); ++index) action(map->keys[index], map->items[index]);
}
template <class T>
T ValueOf(const ContentNode& map, std::string_view key, T usual = {}) {
  const ContentNode* value = map.Find(key);
  return value ? Engine::ReadPlainValue<T>(*value) : usual;
}
// What it says, wherever in its file it stands.
void AddToRecipe(Recipe& recipe, const ContentNode& node);

// As content is written: "0.25", "[0, 1, 0.5]".
std::string Written(float number);
std::string Written(vec3 vector);

}  // namespace Radez::QV::Tools::Figures
