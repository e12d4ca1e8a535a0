/*
 * Flattens a tree of content nodes into a table of texts and a row of numbers, and builds it up
 * again. Packer and Unpacker walk the tree in the same order, depth first, so a change to what one
 * writes must be made in what the other reads. Packing trusts its tree, while unpacking checks
 * each step.
 */
#include "engine/data/content/PackedContent.h"

#include "engine/data/MessagePack.h"
#include "engine/data/content/ContentNode.h"

namespace Engine {
namespace {

using Form = ContentNode::Form;

// A node is its form and size, its line, then what it holds: the number of a text, or its items, in a map each behind its key. Nothing is
// nested for the reader of the bytes.
struct Packed {
  FIELDS(Packed, (std::vector<std::string>, texts), (std::vector<std::uint32_t>, nodes))
};

class Packer {
public:
  Packed packed;

  void Add(const ContentNode& node) {
    // The form takes the low two bits and the count of items the rest, so a node with 5 items
    // gives 20 plus the number of its form. A form beyond 3 would spill into the count.
    packed.nodes.push_back(static_cast<std::uint32_t>(node.items.size()) << 2 | static_cast<std::uint32_t>(node.form));
    packed.nodes.push_back(static_cast<std::uint32_t>(node.line));
    if (node.IsText()) AddText(node.text);
    for (std::size_t index = 0; index < node.items.size(); ++index) {
      if (node.IsMap()) AddText(node.keys[index]);
      Add(node.items[index]);
    }
  }

private:
  void AddText(const std::string& text) {
    // A text seen before keeps its first number, so keys that repeat are stored once. The number
    // offered is the place that a new text gets in the next line.
    const auto [place, isNew] = numbers.emplace(text, static_cast<std::uint32_t>(packed.texts.size()));
    if (isNew) packed.texts.push_back(text);
    packed.nodes.push_back(place->second);
  }

  std::unordered_map<std::string, std::uint32_t> numbers;
};

class Unpacker {
public:
  explicit Unpacker(const Packed& packed) : packed(packed) {}

  ContentNode Take(int depth = 0) {
    if (depth > 200) throw FormatError("", "the content is nested too deeply");
    const std::uint32_t head = Next();
    ContentNode node{.form = static_cast<Form>(head & 3), .line = static_cast<std::int32_t>(Next())};
    if (node.IsText()) node.text = NextText();
    const std::size_t size = head >> 2;
    // An item takes at least two numbers, so a count above what is left can't be true and is
    // refused before the loop. The subtraction can't wrap, as Next keeps the position within the
    // row.
    if (size > packed.nodes.size() - at || (size > 0 && !node.IsList() && !node.IsMap())) Refuse();
    while (node.items.size() < size) {
      if (node.IsMap()) node.keys.push_back(NextText());
      node.items.push_back(Take(depth + 1));
    }
    return node;
  }

private:
  [[noreturn]] static void Refuse() { throw FormatError("", "the content is damaged"); }
  std::uint32_t Next() {
    if (at == packed.nodes.size()) Refuse();
    return packed.nodes[at++];
  }
  const std::string& NextText() {
    const std::uint32_t number = Next();
    if (number >= packed.texts.size()) Refuse();
    return packed.texts[number];
  }

  // Only a reference: the packed data must outlive the reader. In UnpackContent the temporary
  // lasts until Take has returned.
  const Packed& packed;
  std::size_t at = 0;
};

}  // namespace

Bytes PackContent(const ContentNode& content) {
  Packer packer;
  packer.Add(content);
  return Pack(packer.packed);
}

ContentNode UnpackContent(std::span<const std::byte> bytes) { return Unpacker(Unpack<Packed>(bytes)).Take(); }

}  // namespace Engine
