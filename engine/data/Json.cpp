/*
 * Walks a ValueType and the memory it describes side by side, to fill a value from JSON or to
 * write one out. FromJson parses the whole text and hands the tree to Read, which recurses by the
 * kind of each field; ToJson goes the other way through Write. A misfit raises a FormatError with
 * the path that Read has built up, and what was read before it is already stored in the target.
 */
#include "engine/data/Json.h"

#include <nlohmann/json.hpp>

#include "engine/data/Numbers.h"

namespace Engine {
namespace {

using Json = nlohmann::ordered_json;

[[noreturn]] void RaiseNoForm() { throw std::logic_error("Only plain values, lists and records have a form in JSON."); }

void Expect(bool isFitting, const std::string& where, const char* what) {
  if (!isFitting) throw FormatError(where, what);
}

// The path grows on the way down: where a list of numbers is wanted, {"a":[1,"x"]} fails at a[1].
void Read(const ValueType& type, void* to, const Json& json, const std::string& where) {
  // Leaves the target untouched, so that null neither gives an Optional its element nor empties a
  // list.
  if (json.is_null()) return;
  switch (type.Kind) {
    case FieldKind::Bool:
      Expect(json.is_boolean(), where, "is neither true nor false");
      *static_cast<bool*>(to) = json.get<bool>();
      return;
    case FieldKind::Integer:
    case FieldKind::Enumeration:
      Expect(json.is_number_integer(), where, "is no whole number");
      // The parser holds a whole number as signed only if it has a minus. So -1 arrives as 64 set
      // bits, with its sign told separately.
      Expect(SetInteger(type, to, json.get<std::uint64_t>(), !json.is_number_unsigned()), where,
             "is a number beyond the range of its field");
      return;
    case FieldKind::Real: Expect(json.is_number(), where, "is no number"); return SetReal(type, to, json.get<double>());
    case FieldKind::Text:
      Expect(json.is_string(), where, "is no text");
      *static_cast<std::string*>(to) = json.get_ref<const std::string&>();
      return;
    case FieldKind::List:
      Expect(json.is_array(), where, "is no list");
      // Emptied first, so that no element keeps old values where its JSON is null or lacks a key.
      type.Resize(to, 0);
      type.Resize(to, json.size());
      for (std::size_t index = 0; index < json.size(); ++index)
        Read(*type.Element, type.At(to, index), json[index], where + '[' + std::to_string(index) + ']');
      return;
    case FieldKind::Optional: type.Resize(to, 1); return Read(*type.Element, type.At(to, 0), json, where);
    case FieldKind::Record:
      Expect(json.is_object(), where, "is no record");
      for (const auto& [key, value] : json.items())
        if (const Field* field = type.Record().Find(key)) Read(*field->Type, field->In(to), value, where.empty() ? key : where + '.' + key);
      return;
    default: RaiseNoForm();
  }
}

Json Write(const ValueType& type, const void* from) {
  switch (type.Kind) {
    case FieldKind::Bool: return *static_cast<const bool*>(from);
    case FieldKind::Integer:
    case FieldKind::Enumeration: {
      const std::uint64_t number = IntegerOf(type, from);
      // Without the cast back, a signed -1 would be written as 18446744073709551615.
      return type.IsSigned ? Json(static_cast<std::int64_t>(number)) : Json(number);
    }
    case FieldKind::Real: return RealOf(type, from);
    case FieldKind::Text: return *static_cast<const std::string*>(from);
    case FieldKind::List: {
      Json list = Json::array();
      for (std::size_t index = 0; index < type.Count(from); ++index)
        list.push_back(Write(*type.Element, type.At(const_cast<void*>(from), index)));
      return list;
    }
    // An empty Optional becomes null, which Read passes over.
    case FieldKind::Optional: return type.Count(from) ? Write(*type.Element, type.At(const_cast<void*>(from), 0)) : Json();
    case FieldKind::Record: {
      Json record = Json::object();
      for (const Field& field : type.Record().Fields) record[std::string(field.Name)] = Write(*field.Type, field.In(from));
      return record;
    }
    default: RaiseNoForm();
  }
}

}  // namespace

void FromJson(const ValueType& type, void* to, std::string_view text) {
  // With exceptions switched off, broken text gives a discarded value, so that callers see a
  // FormatError and not one of the library's own.
  const Json json = Json::parse(text, nullptr, false);
  if (json.is_discarded()) throw FormatError("", "this is no JSON");
  Read(type, to, json, "");
}

std::string ToJson(const ValueType& type, const void* value) {
  // A name that a player chose may hold broken letters.
  return Write(type, value).dump(-1, ' ', false, Json::error_handler_t::replace);
}

}  // namespace Engine
