#pragma once
#include "engine/core/Fields.h"

namespace Engine {

struct ContentNode;

// Reads a value that has no parts of its own (everything before FieldKind::List) from what content says. Raises a ContentMistake.
void ReadPlainValue(const ValueType& type, void* to, const ContentNode& node);
template <class T>
T ReadPlainValue(const ContentNode& node) {
  T value{};
  ReadPlainValue(valueTypeOf<T>, &value, node);
  return value;
}

}  // namespace Engine
