/*
 * Reads the YAML files of the content folder into trees of nodes, and gives checked access to
 * them. Entry wraps a map and looks up its values; whatever does not fit ends in Mention::Refuse,
 * which raises an error with file and line. A tree can also be digested, for telling whether its
 * words have changed, or written out as text on one line.
 */
#include "tools/art/Descriptions.h"

#include "engine/core/Registry.h"
#include "engine/data/Text.h"

namespace Radez::QV::Tools {
namespace {

void AddWords(Recipe& recipe, const ContentNode& node) {
  // The number of items goes in before them, so that differently nested lists do not look alike:
  // [[a], b] and [[a, b]] hold the same words. Lines are left out, so moving an entry within its
  // file keeps the digest, but the order of keys counts.
  recipe.Add(node.text).Add(static_cast<std::int64_t>(node.items.size()));
  for (const std::string& key : node.keys) recipe.Add(key);
  for (const ContentNode& item : node.items) AddWords(recipe, item);
}

}  // namespace

Description Description::Of(const Path& content, const std::string& file) {
  // The file's name stays relative to content, and is what errors show.
  return {Path(file).stem(), file, Engine::ParseContent(Engine::ReadText(content / file), file)};
}

std::vector<Description> ReadDescriptions(const Path& content, const std::string& folder, Subfolders subfolders) {
  std::vector<Description> descriptions;
  for (const Path& path : Engine::FilesBelow(content / folder, ".yaml"))
    if (subfolders == Subfolders::Too || path.parent_path() == content / folder)
      descriptions.push_back(Description::Of(content, path.lexically_relative(content)));
  return descriptions;
}

void CheckDeliveries(const Path& content, const std::string& folder, std::string_view ending, const std::string& expected,
                     const std::function<bool(const std::string& stem)>& isKnown) {
  // Files with another ending are passed over; the first unknown name raises the error.
  for (const Path& file : Engine::FilesIn(content / folder))
    if (file.extension() == ending && !isKnown(file.stem()))
      throw Engine::FormatError(file.lexically_relative(content), "expected the name of " + expected);
}

void Mention::Expected(const std::string& what) const { Refuse("expected " + what + ", found \"" + text + '"'); }

void Mention::Refuse(const std::string& sentence) const { throw Engine::FormatError(file + ':' + std::to_string(line), sentence); }

void CheckClassName(const ContentNode& name, const std::string& what, const std::string& scope) {
  // The registry gives an empty result for a class that it does not know. The scope is put in
  // front, so the file can use the short name.
  if (Engine::Registry::Find(scope + name.text).empty()) name.Expected(what);
}

Entry::Entry(const ContentNode& node) : node(node) {
  if (!node.IsMap()) node.Expected("names with their values");
}

Entry::Entry(const ContentNode& node, std::initializer_list<std::string_view> keys) : Entry(node) {
  // The other constructor has already made sure that this is a map. The error points to the line
  // of the unknown value, and lists the keys that are allowed.
  ForEach([keys](const std::string& name, const ContentNode& value) {
    if (std::ranges::find(keys, name) != keys.end()) return;
    std::string known;
    for (const std::string_view key : keys) known.append(known.empty() ? "" : ", ").append(key);
    value.Refuse("there is no " + name + " here, only " + known);
  });
}

const ContentNode& Entry::At(std::string_view key) const {
  // There is no value to point at, so the error names the place of the map itself.
  if (!Find(key)) node.Refuse(std::string(key) + " is missing");
  return *Find(key);
}

std::span<const ContentNode> Entry::List(std::string_view key) const {
  const ContentNode* list = Find(key);
  // A missing list counts as empty, but a value of another kind is an error. The span points into
  // the node's own items and must not outlive them.
  if (!list) return {};
  if (!list->IsList()) list->Expected("a list");
  return list->items;
}

void Entry::ForEach(const Visit& visit) const {
  // Keys and items are parallel: the value of keys[i] is items[i].
  for (std::size_t index = 0; index < node.keys.size(); ++index) visit(node.keys[index], node.items[index]);
}

void Entry::ForEachIn(std::string_view key, const Visit& visit) const {
  if (const ContentNode* map = Find(key)) Entry(*map).ForEach(visit);
}

Engine::Hash128 DigestOf(const ContentNode& node) {
  Recipe recipe("words");
  AddWords(recipe, node);
  return recipe.Digest();
}

std::string Written(float number) {
  char digits[64];
  // Rounded to four places, then written with as few digits as it takes: 1.23456 becomes 1.2346.
  // Adding 0.0f turns a negative zero into a plain one, so -0.00001 becomes "0" and not "-0".
  return {digits, std::to_chars(digits, std::end(digits), std::round(number * 10000) / 10000 + 0.0f, std::chars_format::fixed).ptr};
}
std::string Written(vec3 vector) { return '[' + Written(vector.x) + ", " + Written(vector.y) + ", " + Written(vector.z) + ']'; }

std::string Written(const ContentNode& node) {
  // Texts are always quoted, so a text "~" stays different from nothing.
  if (node.IsNothing()) return "~";
  std::string text;
  if (node.IsText()) {
    for (const char letter : node.text)
      text += letter == '\n' ? "\\n" : letter == '"' || letter == '\\' ? std::string{'\\', letter} : std::string{letter};
    return '"' + text + '"';
  }
  for (std::size_t index = 0; index < node.items.size(); ++index)
    text += (index > 0 ? ", " : "") + (node.IsMap() ? node.keys[index] + ": " : "") + Written(node.items[index]);
  return node.IsMap() ? '{' + text + '}' : '[' + text + ']';
}

}  // namespace Radez::QV::Tools
