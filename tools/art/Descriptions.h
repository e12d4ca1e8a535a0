#pragma once
// How the files that describe figures, motions, effects and islands are read. A mistake is raised at its node, and gets its file from
// Description::Read.
#include <span>

#include "engine/data/content/ContentNode.h"
#include "engine/data/content/ContentValues.h"
#include "engine/maths/Colour.h"
#include "engine/maths/Vectors.h"
#include "tools/OutputFolder.h"

namespace Radez::QV::Tools {

using Engine::Colour;
using Engine::ContentNode;
using Engine::ReadPlainValue;
using Engine::vec2;
using Engine::vec3;

// A file of the content under its stem, or something that a file describes under a name.
struct Description {
  static Description Of(const Path& content, const std::string& file);

  template <class Action>
  auto Read(Action&& action) const {
    return Engine::InContentFile(file, action);
  }

  std::string name, file;
  ContentNode node;
};

// The YAML files of a folder of the content, in order of their paths. None without the folder.
enum class Subfolders : bool { LeftOut, Too };
std::vector<Description> ReadDescriptions(const Path& content, const std::string& folder, Subfolders subfolders = Subfolders::LeftOut);

// An artist's files in a folder must be named after something: one that is not would be passed over in silence.
void CheckDeliveries(const Path& content, const std::string& folder, std::string_view ending, const std::string& expected,
                     const std::function<bool(const std::string& stem)>& isKnown);

// A name at its place in a file, for what can be looked up only when other files have been read.
struct Mention {
  [[noreturn]] void Expected(const std::string& what) const;
  [[noreturn]] void Refuse(const std::string& sentence) const;

  std::string text, file;
  int line = 0;
};

// Names with their values.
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
  T Get(std::string_view key, T usual = {}) const {
    return Find(key) ? Need<T>(key) : usual;
  }
  template <class T>
  std::vector<T> All(std::string_view key) const {
    std::vector<T> values;
    for (const ContentNode& each : List(key)) values.push_back(ReadPlainValue<T>(each));
    return values;
  }

  using Visit = std::function<void(const std::string& name, const ContentNode& value)>;
  void ForEach(const Visit& visit) const;
  void ForEachIn(std::string_view key, const Visit& visit) const;  // nothing without the key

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

// Of one of the game's classes, which the file only hands on: "IsBroken", or "Recovery" below "Behaviours::".
void CheckClassName(const ContentNode& name, const std::string& what, const std::string& scope = "");

// For a key that is to be read like a value.
inline ContentNode TextNode(std::string text, int line) { return {.form = ContentNode::Form::Text, .line = line, .text = std::move(text)}; }

// Of what it says, wherever in its file it stands.
Engine::Hash128 DigestOf(const ContentNode& node);

// As content is written, on one line: "0.25", "[0, 1, 0.5]".
std::string Written(float number);
std::string Written(vec3 vector);
std::string Written(const ContentNode& node);

}  // namespace Radez::QV::Tools
