#include "protocol/api/Endpoint.h"

#include "engine/data/Numbers.h"
#include "engine/data/Text.h"

namespace Radez::QV::Protocol {
namespace {

using Engine::FieldKind;
using Engine::ValueType;

constexpr std::size_t longestList = 8192;  // in numbers, or in bytes

std::string ToText(const ValueType& type, const void* value) {
  switch (type.Kind) {
    case FieldKind::Bool: return *static_cast<const bool*>(value) ? "True" : "False";
    case FieldKind::Text: return *static_cast<const std::string*>(value);
    case FieldKind::Integer:
    case FieldKind::Enumeration: {
      const std::uint64_t number = Engine::IntegerOf(type, value);
      return type.IsSigned ? std::to_string(static_cast<std::int64_t>(number)) : std::to_string(number);
    }
    case FieldKind::List: {
      if (Engine::IsByte(*type.Element)) return Engine::Base64(*static_cast<const Engine::Bytes*>(value));
      std::string text;
      for (std::size_t index = 0; index < type.Count(value); ++index)
        text += (index > 0 ? "," : "") + ToText(*type.Element, type.At(const_cast<void*>(value), index));
      return text;
    }
    default: throw std::logic_error("Requests consist of numbers, texts and lists.");
  }
}

bool SetNumber(const ValueType& type, void* value, std::string_view text) {
  if (const auto number = Engine::Parse<std::uint64_t>(text)) return Engine::SetInteger(type, value, *number, false);
  const auto negative = Engine::Parse<std::int64_t>(text);
  return negative && Engine::SetInteger(type, value, static_cast<std::uint64_t>(*negative), true);
}

bool FromText(const ValueType& type, void* value, std::string_view text) {
  switch (type.Kind) {
    case FieldKind::Bool: *static_cast<bool*>(value) = text == "True"; return text == "True" || text == "False";
    case FieldKind::Text: *static_cast<std::string*>(value) = text; return true;
    case FieldKind::Integer:
    case FieldKind::Enumeration: return SetNumber(type, value, text);
    case FieldKind::List: {
      if (Engine::IsByte(*type.Element)) {
        Engine::Bytes& bytes = *static_cast<Engine::Bytes*>(value) = Engine::FromBase64(text);
        return bytes.size() <= longestList;
      }
      const auto count = text.empty() ? 0 : static_cast<std::size_t>(std::count(text.begin(), text.end(), ',')) + 1;
      if (count > longestList) return false;
      type.Resize(value, count);
      for (std::size_t index = 0; index < count; ++index) {
        const std::string_view element = text.substr(0, text.find(','));
        if (!FromText(*type.Element, type.At(value, index), element)) return false;
        text.remove_prefix(std::min(element.size() + 1, text.size()));
      }
      return true;
    }
    default: throw std::logic_error("Requests consist of numbers, texts and lists.");
  }
}

}  // namespace

FormFields WriteForm(const Engine::RecordType& type, const void* request) {
  FormFields form;
  const std::vector<std::string>& names = Engine::WireNames(type);
  for (std::size_t index = 0; index < names.size(); ++index)
    form.emplace_back(names[index], ToText(*type.Fields[index].Type, type.Fields[index].In(request)));
  return form;
}

void ReadForm(const Engine::RecordType& type, void* request, const FormFields& form) {
  const std::vector<std::string>& names = Engine::WireNames(type);
  for (const auto& [name, text] : form) {
    const auto found = std::find(names.begin(), names.end(), name);
    if (found == names.end()) continue;
    const Engine::Field& field = type.Fields[static_cast<std::size_t>(found - names.begin())];
    if (!FromText(*field.Type, field.In(request), text)) throw Engine::FormatError(name, "the value does not fit");
  }
}

}  // namespace Radez::QV::Protocol
