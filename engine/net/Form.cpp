/*
 * Writes pairs of names and values as form text, reads such text back in the same order, and finds
 * a header by its name.
 */
#include "engine/net/Form.h"

#include <strings.h>

#include "engine/data/Text.h"

namespace Engine {
namespace {

std::string Decode(std::string_view text) {
  std::string decoded;
  for (std::size_t at = 0; at < text.size(); ++at) {
    // Two characters must follow the percent sign: "%41+b" becomes "A b", while a "%4" at the end
    // stays as it is.
    const auto byte = text[at] == '%' && at + 2 < text.size() ? ParseHex<std::uint8_t>(text.substr(at + 1, 2)) : std::nullopt;
    decoded += byte ? static_cast<char>(*byte) : text[at] == '+' ? ' ' : text[at];
    if (byte) at += 2;
  }
  return decoded;
}

}  // namespace

std::string FormEncode(const TextPairs& fields) {
  std::string form;
  for (const auto& [name, value] : fields) {
    if (!form.empty()) form += '&';
    form += PercentEncode(name) + '=' + PercentEncode(value);
  }
  return form;
}

TextPairs FormDecode(std::string_view form) {
  TextPairs fields;
  while (!form.empty()) {
    const std::string_view field = form.substr(0, form.find('&'));
    // Takes the "&" away too; the last field has none, hence the minimum.
    form.remove_prefix(std::min(field.size() + 1, form.size()));
    if (field.empty()) continue;
    const std::string_view name = field.substr(0, field.find('='));
    // Only the first "=" divides: "a=b=c" gives "b=c" for "a", and a lone "a" gets an empty value.
    fields.emplace_back(Decode(name), Decode(field.substr(std::min(name.size() + 1, field.size()))));
  }
  return fields;
}

std::optional<std::string> FindHeader(const TextPairs& headers, std::string_view name) {
  for (const auto& [key, value] : headers)
    if (key.size() == name.size() && strncasecmp(key.data(), name.data(), name.size()) == 0) return value;
  return std::nullopt;
}

}  // namespace Engine
