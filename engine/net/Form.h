#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Engine {

// Headers and form fields: the order counts, and a name may come twice.
using TextPairs = std::vector<std::pair<std::string, std::string>>;

// Fields as the body of a POST or behind the "?" of an address: "name=two%20words&empty=". Every field is written.
std::string FormEncode(const TextPairs& fields);
// Of what is no valid escape, the letters stay.
TextPairs FormDecode(std::string_view form);

// Without regard to capitals, as in headers.
std::optional<std::string> FindHeader(const TextPairs& headers, std::string_view name);

}  // namespace Engine
