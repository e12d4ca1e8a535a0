#include "engine/core/Fields.h"

namespace Engine {

const Field* RecordType::Find(std::string_view name) const {
  for (const Field& field : Fields)
    if (field.Name == name) return &field;
  return nullptr;
}

}  // namespace Engine
