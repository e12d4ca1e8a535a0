#pragma once
// JSON, for the few small files that the game keeps readable. Records by their fields, whose names are the keys.
#include <string>
#include <string_view>

#include "engine/core/Fields.h"
#include "engine/data/Errors.h"

namespace Engine {

void FromJson(const ValueType& type, void* to, std::string_view text);
std::string ToJson(const ValueType& type, const void* value);

// Unknown keys are ignored; what is missing, or null, keeps its default. Anything else that does not fit is a FormatError.
template <class T>
T FromJson(std::string_view text) {
  T value{};
  FromJson(valueTypeOf<T>, &value, text);
  return value;
}
// Without white space, in the order of the fields.
template <class T>
std::string ToJson(const T& value) {
  return ToJson(valueTypeOf<T>, &value);
}

}  // namespace Engine
