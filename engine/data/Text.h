#pragma once
// Texts that the game writes and reads, in UTF-8. The device's language changes nothing here: the decimal mark is a point.
#include <charconv>
#include <cmath>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>

namespace Engine {

struct DateTime;

namespace Detail {
using TextValue = std::variant<std::monostate, bool, std::int64_t, std::uint64_t, float, double, std::string_view>;
template <class T>
TextValue AsTextValue(const T& value);
std::string FormatValues(std::string_view pattern, std::span<const TextValue> values);
std::string FormatNumber(std::string_view pattern, const TextValue& number);
}  // namespace Detail

// Format("Lv. {0}", level). The pattern comes from the game's texts or tables: {0} a value, {0:D4} a whole number with at least four
// digits, {0:F1} a number with one decimal, {0:00.00} any pattern of FormatNumber. An optional without a value gives nothing. What
// is no such placeholder, or has no value, stays as it is; braces inside a value are never looked at.
template <class... Values>
std::string Format(std::string_view pattern, const Values&... values) {
  const Detail::TextValue list[] = {Detail::AsTextValue(values)..., {}};
  return Detail::FormatValues(pattern, {list, sizeof...(Values)});
}

// "00.00" gives 09.50, "0.0" 9.5, "#" 10 and for 0 nothing. Text around the digits stays. Halves are rounded away from zero.
template <class Number>
  requires std::is_arithmetic_v<Number>
std::string FormatNumber(std::string_view pattern, Number number) {
  return Detail::FormatNumber(pattern, Detail::AsTextValue(number));
}

// "yyyy-MM-dd HH:mm:ss" and parts of it.
std::string FormatDate(std::string_view pattern, DateTime date);

// The number that the whole text is, or nothing.
template <class Number>
std::optional<Number> Parse(std::string_view text);
template <std::integral Number>
std::optional<Number> ParseHex(std::string_view text);

// A limit for names counts code points. A broken byte counts as one.
std::u32string CodePoints(std::string_view text);
std::string FromCodePoints(std::u32string_view points);
std::size_t CountCodePoints(std::string_view text);
std::string_view FirstCodePoints(std::string_view text, std::size_t count);

// The parts as they stand in the address, but for the scheme, which comes in small letters.
struct UrlParts {
  std::string Scheme, Host, Path, Query;
};
// Nothing for what is no whole address: "scene?name=x".
std::optional<UrlParts> ParseUrl(std::string_view url);
// For a value in an address or a form: leaves only letters, digits and "-._~".
std::string PercentEncode(std::string_view text);

namespace Detail {

template <class T>
TextValue AsTextValue(const T& value) {
  if constexpr (std::is_same_v<T, bool> || std::is_floating_point_v<T>)
    return value;
  else if constexpr (std::is_same_v<T, char>)
    return std::string_view(&value, 1);
  else if constexpr (std::is_integral_v<T> && std::is_signed_v<T>)
    return std::int64_t{value};
  else if constexpr (std::is_integral_v<T>)
    return std::uint64_t{value};
  else if constexpr (std::is_same_v<T, std::nullopt_t>)
    return {};
  else if constexpr (requires { value.has_value(); })
    return value ? AsTextValue(*value) : TextValue();
  else
    return std::string_view(value);
}

template <class Number, class... Form>
std::optional<Number> ParseWhole(std::string_view text, Form... form) {
  Number number{};
  const char* end = text.data() + text.size();
  const auto [stop, error] = std::from_chars(text.data(), end, number, form...);
  if (error != std::errc() || stop != end) return std::nullopt;
  return number;
}

}  // namespace Detail

template <class Number>
std::optional<Number> Parse(std::string_view text) {
  const auto number = Detail::ParseWhole<Number>(text);
  if constexpr (std::is_floating_point_v<Number>) {
    if (number && !std::isfinite(*number)) return std::nullopt;
  }
  return number;
}

template <std::integral Number>
std::optional<Number> ParseHex(std::string_view text) {
  return Detail::ParseWhole<Number>(text, 16);
}

}  // namespace Engine
