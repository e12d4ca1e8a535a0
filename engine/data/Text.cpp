/*
 * Writes numbers, dates and placeholders by patterns, converts between UTF-8 and code points, and
 * takes URLs apart. A number becomes decimal digits in DecimalOf, its pattern becomes a
 * NumberPattern, and Write rounds and pads the digits to fit; FormatValues sends its numbers the
 * same way. What reads UTF-8 rests on TakeCodePoint, which moves the front of a view. URLs and
 * percent-encoding are left to libcurl.
 */
#include "engine/data/Text.h"

#include <curl/curl.h>

#include <algorithm>
#include <array>
#include <memory>

#include "engine/data/DateTime.h"

namespace Engine {

namespace {

// The digits of a number before and behind the point.
struct Decimal {
  bool isNegative = false;
  std::string whole, fraction;
};

// With as many digits as it takes to tell the number from its neighbours.
Decimal DecimalOf(const Detail::TextValue& value) {
  std::array<char, 512> buffer;  // the longest double has some 340 characters
  // A text, a flag or an empty value has no digits, leaves the buffer unused and so counts as
  // zero.
  const auto write = [&](auto number) -> char* {
    if constexpr (std::is_floating_point_v<decltype(number)>)
      return std::to_chars(buffer.begin(), buffer.end(), number, std::chars_format::fixed).ptr;
    else if constexpr (requires { std::to_chars(buffer.begin(), buffer.end(), number); })
      return std::to_chars(buffer.begin(), buffer.end(), number).ptr;
    else
      return buffer.begin();
  };
  std::string_view text(buffer.begin(), std::visit(write, value));
  const bool isNegative = text.starts_with('-');
  if (isNegative) text.remove_prefix(1);
  // Without a point the whole text stands before it, and the limits keep substr inside the text:
  // -3.25 gives "3" and "25", 42 gives "42" and nothing.
  const std::size_t point = std::min(text.find('.'), text.size());
  return {isNegative, std::string(text.substr(0, point)), std::string(text.substr(std::min(point + 1, text.size())))};
}

// Carries from the last decimal into the whole digits: 9.96 cut to "9" and "9" becomes "0" and
// "0", and the 1 put in front makes it 10.0.
void AddOneToLastDigit(Decimal& number) {
  for (std::string* digits : {&number.fraction, &number.whole}) {
    for (auto digit = digits->rbegin(); digit != digits->rend(); ++digit) {
      if (*digit != '9') {
        ++*digit;
        return;
      }
      *digit = '0';
    }
  }
  number.whole.insert(0, 1, '1');
}

void Round(Decimal& number, std::size_t decimals) {
  if (number.fraction.size() <= decimals) return;
  // Rounds the written digits, half away from zero, not the binary value: 2.675 with two decimals
  // gives 2.68, although the double lies slightly below 2.675.
  const bool isUp = number.fraction[decimals] >= '5';
  number.fraction.resize(decimals);
  if (isUp) AddOneToLastDigit(number);
}

// The defaults are those of a number without a pattern: at least one whole digit, and all the
// decimals it has.
struct NumberPattern {
  std::string_view before, behind;
  std::size_t minWhole = 1, minDecimals = 0, maxDecimals = std::string::npos;
};

// "D4" and "F1".
std::optional<NumberPattern> ReadShortPattern(std::string_view text) {
  if (!text.starts_with('D') && !text.starts_with('F')) return std::nullopt;
  const auto digits = Parse<std::uint8_t>(text.substr(1));
  if (!digits) return std::nullopt;
  // D4 makes 42 into 0042, and D0 still writes one digit. F1 makes 2 into 2.0.
  if (text[0] == 'D') return NumberPattern{.minWhole = std::max<std::size_t>(*digits, 1), .maxDecimals = 0};
  return NumberPattern{.minDecimals = *digits, .maxDecimals = *digits};
}

// "0.0 s": a 0 is a digit that is always written, a # one that is written when it is needed.
NumberPattern ReadPattern(std::string_view text) {
  constexpr std::string_view digits = "0#";
  const std::size_t start = text.find_first_of(digits);
  // Without a 0 or # the number is written plainly, and the text of the pattern is dropped.
  if (start == std::string_view::npos) return {};
  const std::size_t point = std::min(text.find_first_not_of(digits, start), text.size());
  std::size_t end = point;
  if (text.substr(point).starts_with('.')) end = std::min(text.find_first_not_of(digits, point + 1), text.size());
  // A point with no digit sign behind it belongs to the text that follows the number.
  if (end == point + 1) end = point;  // a full stop

  // The decimals keep their point, so the position of the last 0 is also the number of decimals
  // required. "#00.0#" gives "#00" and ".0#": at least 2 whole digits, at least 1 decimal and at
  // most 2.
  const std::string_view whole = text.substr(start, point - start), decimals = text.substr(point, end - point);
  return {
      .before = text.substr(0, start),
      .behind = text.substr(end),
      .minWhole = whole.size() - std::min(whole.find('0'), whole.size()),
      .minDecimals = decimals.find_last_of('0') == std::string_view::npos ? 0 : decimals.find_last_of('0'),
      .maxDecimals = decimals.empty() ? 0 : decimals.size() - 1,
  };
}

std::string Write(Decimal number, const NumberPattern& pattern) {
  // Rounding comes first, since it can add a whole digit or leave only zeros: -0.04 with one
  // decimal becomes 0.0, and only then is it known that the minus must go.
  Round(number, pattern.maxDecimals);
  const auto isZero = [](const std::string& digits) { return digits.find_first_not_of('0') == std::string::npos; };
  if (isZero(number.whole)) {
    // The zero goes, and the padding brings it back only if the pattern asks for it: 0.5 is ".5"
    // with "#.0" and "0.5" with "0.0".
    number.whole.clear();
    if (isZero(number.fraction)) number.isNegative = false;
  }
  if (number.whole.size() < pattern.minWhole) number.whole.insert(0, pattern.minWhole - number.whole.size(), '0');
  while (number.fraction.size() > pattern.minDecimals && number.fraction.ends_with('0')) number.fraction.pop_back();
  if (number.fraction.size() < pattern.minDecimals) number.fraction.resize(pattern.minDecimals, '0');

  std::string text(pattern.before);
  // The sign stands at the digits, behind the pattern's own text: -5 with "x 0" is "x -5".
  if (number.isNegative) text += '-';
  text += number.whole;
  if (!number.fraction.empty()) text += '.' + number.fraction;
  return text.append(pattern.behind);
}

// Texts and flags ignore the pattern, and an empty value writes nothing. A whole number without a
// pattern takes a shorter way to the same digits.
std::string Write(const Detail::TextValue& value, std::string_view pattern) {
  if (std::holds_alternative<std::monostate>(value)) return {};
  if (const auto* text = std::get_if<std::string_view>(&value)) return std::string(*text);
  if (const auto* flag = std::get_if<bool>(&value)) return *flag ? "True" : "False";
  if (const auto* number = std::get_if<std::int64_t>(&value); number && pattern.empty()) return std::to_string(*number);
  return Detail::FormatNumber(pattern, value);
}

struct Placeholder {
  std::size_t index = 0;
  std::string_view pattern;
  std::size_t length = 0;  // with its braces
};

// The text begins with an opening brace.
std::optional<Placeholder> ReadPlaceholder(std::string_view text) {
  // Another opening brace before the closing one means that this is no placeholder, so of "{{0}"
  // the first brace stays text and "{0}" is still filled.
  const std::size_t end = text.find_first_of("{}", 1);
  if (end == std::string_view::npos || text[end] != '}') return std::nullopt;
  const std::string_view inside = text.substr(1, end - 1);
  const std::size_t colon = std::min(inside.find(':'), inside.size());
  const auto index = Parse<std::size_t>(inside.substr(0, colon));
  if (!index) return std::nullopt;
  // "{1:F1}" gives index 1, pattern "F1" and length 6.
  return Placeholder{*index, inside.substr(std::min(colon + 1, inside.size())), end + 1};
}

constexpr char32_t broken = 0xFFFD;

// Takes one code point off the text; of a sequence that is none, one byte.
char32_t TakeCodePoint(std::string_view& text) {
  // The text must not be empty.
  const auto lead = static_cast<std::uint8_t>(text[0]);
  const std::size_t length = lead < 0x80 ? 1 : lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : 4;
  // The mask keeps the payload of the first byte: 5 bits of two bytes, 4 of three, 3 of four. E2
  // 82 AC starts with 2, grows to 0x82 and ends as 0x20AC.
  char32_t point = length == 1 ? lead : lead & (0xFF >> (length + 1));
  // C0 and C1 could only begin a form that is too long, and bytes above F4 a number beyond the
  // last code point. Those from 80 to BF only continue a sequence.
  bool isWhole = text.size() >= length && (lead < 0x80 || (lead >= 0xC2 && lead <= 0xF4));
  for (std::size_t i = 1; isWhole && i < length; ++i) {
    const auto next = static_cast<std::uint8_t>(text[i]);
    isWhole = (next & 0xC0) == 0x80;
    point = point << 6 | (next & 0x3F);
  }
  // Written longer than needed, half of a UTF-16 pair, or beyond the last.
  const bool isLong = (length == 3 && point < 0x800) || (length == 4 && point < 0x10000);
  if (isLong || (point >= 0xD800 && point < 0xE000) || point > 0x10FFFF) isWhole = false;
  // After an error only one byte goes, so that a good character behind it is not lost: C3 41 gives
  // the replacement character and then "A".
  text.remove_prefix(isWhole ? length : 1);
  return isWhole ? point : broken;
}

std::string PartOf(CURLU* url, CURLUPart part) {
  char* text = nullptr;
  // A part that the URL does not have becomes an empty text.
  if (curl_url_get(url, part, &text, 0) != CURLUE_OK) return {};
  const std::unique_ptr<char, decltype(&curl_free)> owner(text, curl_free);
  return text;
}

// "mailto:...", which libcurl refuses.
std::optional<UrlParts> PartsWithoutHost(std::string_view url) {
  const std::size_t colon = url.find(':');
  const std::string_view rest = url.substr(colon + 1);
  // "mailto:someone?subject=Hi" has the path "someone" and the query "subject=Hi". With a slash
  // behind the colon it is not of this kind and is refused.
  if (rest.starts_with('/')) return std::nullopt;
  const std::size_t query = std::min(rest.find('?'), rest.size());
  return UrlParts{std::string(url.substr(0, colon)),
                  {},
                  std::string(rest.substr(0, query)),
                  std::string(rest.substr(std::min(query + 1, rest.size())))};
}

}  // namespace

std::string Detail::FormatNumber(std::string_view pattern, const TextValue& number) {
  const auto shortPattern = ReadShortPattern(pattern);
  return Write(DecimalOf(number), shortPattern ? *shortPattern : ReadPattern(pattern));
}

std::string Detail::FormatValues(std::string_view pattern, std::span<const TextValue> values) {
  std::string text;
  text.reserve(pattern.size() + 8 * values.size());
  while (!pattern.empty()) {
    const std::size_t brace = std::min(pattern.find('{'), pattern.size());
    text += pattern.substr(0, brace);
    pattern.remove_prefix(brace);
    if (pattern.empty()) break;
    const auto placeholder = ReadPlaceholder(pattern);
    // An index without a value is treated like a brace that opens nothing: with two values "{5}"
    // stays as it is, because the brace is copied and the rest follows as plain text.
    const bool isFilled = placeholder && placeholder->index < values.size();
    if (isFilled)
      text += Write(values[placeholder->index], placeholder->pattern);
    else
      text += '{';
    pattern.remove_prefix(isFilled ? placeholder->length : 1);
  }
  return text;
}

std::string FormatDate(std::string_view pattern, DateTime date) {
  const struct {
    std::string_view name;
    int value;
  } parts[] = {{"yyyy", date.Year()}, {"MM", date.Month()},  {"dd", date.Day()},
               {"HH", date.Hour()},   {"mm", date.Minute()}, {"ss", date.Second()}};
  std::string text;
  while (!pattern.empty()) {
    // Names count wherever they occur and by their case: MM is the month, mm the minute. All else
    // is copied, so "dd.MM.yyyy" gives "07.03.2024".
    const auto part = std::ranges::find_if(parts, [pattern](const auto& each) { return pattern.starts_with(each.name); });
    const bool isPart = part != std::end(parts);
    if (isPart)
      text += FormatNumber(std::string_view("0000").substr(0, part->name.size()), part->value);
    else
      text += pattern[0];
    pattern.remove_prefix(isPart ? part->name.size() : 1);
  }
  return text;
}

std::u32string CodePoints(std::string_view text) {
  std::u32string points;
  while (!text.empty()) points += TakeCodePoint(text);
  return points;
}

std::string FromCodePoints(std::u32string_view points) {
  std::string text;
  for (const char32_t point : points) {
    // The number of bytes after the first. 0x20AC has 2: the first is E0 | 2 = E2, then come six
    // bits each, 82 and AC.
    const int following = point < 0x80 ? 0 : point < 0x800 ? 1 : point < 0x10000 ? 2 : 3;
    constexpr std::uint8_t leads[] = {0, 0xC0, 0xE0, 0xF0};
    text += static_cast<char>(leads[following] | point >> (6 * following));
    for (int i = following - 1; i >= 0; --i) text += static_cast<char>(0x80 | (point >> (6 * i) & 0x3F));
  }
  return text;
}

std::size_t CountCodePoints(std::string_view text) { return CodePoints(text).size(); }

std::string_view FirstCodePoints(std::string_view text, std::size_t count) {
  std::string_view rest = text;
  // The code points are taken only to find where they end. The result is a view into the given
  // text, cut between characters, and the whole text if it has fewer.
  for (; count > 0 && !rest.empty(); --count) TakeCodePoint(rest);
  return text.substr(0, text.size() - rest.size());
}

std::optional<UrlParts> ParseUrl(std::string_view url) {
  // The C string below would end at the zero, and only the front of the URL would be judged.
  if (url.find('\0') != std::string_view::npos) return std::nullopt;
  const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parsed(curl_url(), curl_url_cleanup);
  // Schemes unknown to libcurl and an empty host are allowed, and dots in the path are not
  // resolved.
  constexpr unsigned anyScheme = CURLU_NON_SUPPORT_SCHEME | CURLU_NO_AUTHORITY | CURLU_PATH_AS_IS;
  CURLU* parts = parsed.get();
  const CURLUcode result = curl_url_set(parts, CURLUPART_URL, std::string(url).c_str(), anyScheme);
  if (result == CURLUE_BAD_SLASHES) return PartsWithoutHost(url);
  if (result != CURLUE_OK) return std::nullopt;
  return UrlParts{PartOf(parts, CURLUPART_SCHEME), PartOf(parts, CURLUPART_HOST), PartOf(parts, CURLUPART_PATH),
                  PartOf(parts, CURLUPART_QUERY)};
}

std::string PercentEncode(std::string_view text) {
  if (text.empty()) return {};  // libcurl would look for the end by itself
  // Letters, digits and - . _ ~ stay, every other byte becomes a percent sign and two hex digits:
  // "a b" is "a%20b".
  const std::unique_ptr<char, decltype(&curl_free)> encoded(curl_easy_escape(nullptr, text.data(), static_cast<int>(text.size())),
                                                            curl_free);
  if (!encoded) throw std::bad_alloc();
  return encoded.get();
}

}  // namespace Engine
