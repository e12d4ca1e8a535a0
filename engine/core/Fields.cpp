/*
 * Builds the field list of a class, finds fields by name and copies them one after the other.
 */
#include "engine/core/Fields.h"

namespace Engine {

const Field* RecordType::Find(std::string_view name) const {
  for (const Field& field : Fields)
    if (field.Name == name) return &field;
  return nullptr;
}

void FieldList::Add(std::string_view name, const ValueType& type, std::size_t offset) {
  // Offsets count from the whole object: a field at 4 in a base that lies at 8 is stored as 12.
  record.Fields.push_back({name, &type, baseOffset + offset});
}

RecordType Detail::MakeRecordType(std::string_view name, void (*addFields)(FieldList&)) {
  RecordType made{name, {}};
  FieldList list(made);
  addFields(list);
  return made;
}

void CopyFields(const RecordType& record, void* to, const void* from) {
  for (const Field& field : record.Fields) field.Type->Copy(field.In(to), field.In(from));
}

}  // namespace Engine
