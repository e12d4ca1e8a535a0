#pragma once
// The kit's files are read entry by entry. What is wrong in one raises a ContentMistake at its line.
#include <span>

#include "engine/data/ContentNode.h"
#include "engine/data/ContentValues.h"
#include "engine/maths/Colour.h"
#include "engine/maths/Vectors.h"

namespace Radez::QV::Tools::MapKit {

using Engine::Colour;
using Engine::ContentNode;
using Engine::ReadPlainValue;
using Engine::vec2;
using Engine::vec3;

class Entry {
public:
  explicit Entry(const ContentNode& node);
  // Refuses every other key, so that a slip of the pen is not taken for a default.
  Entry(const ContentNode& node, std::initializer_list<std::string_view> keys);

  const ContentNode& Node() const { return node; }
  const ContentNode* Find(std::string_view key) const { return node.Find(key); }
  const ContentNode& At(std::string_view key) const;
  std::span<const ContentNode> List(std::string_view key) const;  // empty without the key

  template <class T>
  T Need(std::string_view key) const {
    return ReadPlainValue<T>(At(key));
  }
  template <class T>
  T Get(std::string_view key, T usual) const {
    return Find(key) ? Need<T>(key) : usual;
  }
  template <class T>
  std::vector<T> All(std::string_view key) const {
    std::vector<T> values;
    for (const ContentNode& each : List(key)) values.push_back(ReadPlainValue<T>(each));
    return values;
  }

private:
  const ContentNode& node;
};

// What a name stands for among several, or a mistake that lists them.
template <class Map>
const auto& Choose(const Map& choices, const ContentNode& name) {
  const auto found = choices.find(name.text);
  if (found != choices.end()) return found->second;
  std::string known;
  for (const auto& [each, value] : choices) known += (known.empty() ? "" : ", ") + each;
  name.Expected("one of " + known);
}

}  // namespace Radez::QV::Tools::MapKit
