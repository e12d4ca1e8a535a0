#include "engine/core/Fields.h"

namespace Engine {

const Field* RecordType::Find(std::string_view name) const {
  for (const Field& field : Fields)
    if (field.Name == name) return &field;
  return nullptr;
}

void CopyFields(const RecordType& record, void* to, const void* from) {
  for (const Field& field : record.Fields) field.Type->Copy(field.In(to), field.In(from));
}

}  // namespace Engine
