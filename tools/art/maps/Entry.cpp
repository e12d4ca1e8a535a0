/*
 * Checks the form of a node before its values are read, and refuses what does not fit. An Entry
 * only refers to its node, so the node must outlive it and the lists that it gives.
 */
#include "tools/art/maps/Entry.h"

namespace Radez::QV::Tools::MapKit {

Entry::Entry(const ContentNode& node) : node(node) {
  if (!node.IsMap()) node.Expected("names with their values");
}

// The other constructor runs first, so the node is known to hold names by the time they are
// compared.
Entry::Entry(const ContentNode& node, std::initializer_list<std::string_view> keys) : Entry(node) {
  for (std::size_t index = 0; index < node.keys.size(); ++index) {
    if (std::ranges::find(keys, node.keys[index]) != keys.end()) continue;
    std::string known;
    for (const std::string_view key : keys) known += (known.empty() ? "" : ", ") + std::string(key);
    node.items[index].Refuse("there is no " + node.keys[index] + " here, only " + known);
  }
}

const ContentNode& Entry::At(std::string_view key) const {
  if (!Find(key)) node.Refuse(std::string(key) + " is missing");
  return *Find(key);
}

std::span<const ContentNode> Entry::List(std::string_view key) const {
  const ContentNode* list = Find(key);
  if (!list) return {};
  if (!list->IsList()) list->Expected("a list");
  return list->items;
}

}  // namespace Radez::QV::Tools::MapKit
