#pragma once
// Small questions about lists, numbers and texts.
#include <cstdint>
#include <functional>
#include <optional>
#include <ranges>
#include <span>
#include <stdexcept>
#include <string_view>
#include <vector>

namespace Radez::QV::ExtensionMethods {

// --- Lists ---
// The element whose key is the largest; the earliest of equal ones. The selector is asked once for each. Raises std::invalid_argument for
// an empty list.
template <std::ranges::input_range List, class Selector, class Compare = std::less<>>
std::ranges::range_value_t<List> MaxBy(const List& source, Selector selector, Compare isLess = {}) {
  auto element = std::ranges::begin(source);
  if (element == std::ranges::end(source)) throw std::invalid_argument("source contains no elements");
  auto best = element;
  auto bestKey = std::invoke(selector, *element);
  for (++element; element != std::ranges::end(source); ++element) {
    auto key = std::invoke(selector, *element);
    if (!isLess(bestKey, key)) continue;
    best = element;
    bestKey = std::move(key);
  }
  return *best;
}
template <std::ranges::input_range List, class Selector, class Compare = std::less<>>
std::ranges::range_value_t<List> MinBy(const List& source, Selector selector, Compare isLess = {}) {
  return MaxBy(source, std::move(selector), [isLess](const auto& a, const auto& b) { return isLess(b, a); });
}

// -1 when nothing fits.
template <std::ranges::input_range List, class Predicate>
int IndexOf(const List& source, Predicate predicate) {
  int index = 0;
  for (const auto& element : source) {
    if (std::invoke(predicate, element)) return index;
    ++index;
  }
  return -1;
}
template <std::ranges::input_range List, class Predicate>
std::vector<int> IndexesOf(const List& source, Predicate predicate) {
  std::vector<int> indexes;
  int index = 0;
  for (const auto& element : source) {
    if (std::invoke(predicate, element)) indexes.push_back(index);
    ++index;
  }
  return indexes;
}

// Cuts a list into rows of `size`; the last may be shorter. An empty list gives one empty row.
template <class T>
std::vector<std::span<const T>> BufferSlice(const std::vector<T>& source, int size) {
  if (size < 1) throw std::invalid_argument("size can`t be zero or less.");
  std::vector<std::span<const T>> slices;
  std::span<const T> rest(source);
  do {
    const std::size_t count = std::min(rest.size(), static_cast<std::size_t>(size));
    slices.push_back(rest.first(count));
    rest = rest.subspan(count);
  } while (!rest.empty());
  return slices;
}

// --- Numbers ---
// Both ends belong to it.
template <class T>
bool Between(const T& value, const T& min, const T& max) {
  return !(value < min) && !(max < value);
}
// The upper limit wins when the two are the wrong way round.
std::int64_t Clamp(std::int64_t value, std::int64_t min, std::int64_t max);
// What `num` of `denom` is in parts of `baseNum`. Raises std::invalid_argument when one of the latter two is not above 0.
float WeightOf(float num, float denom, float baseNum);
inline float RateOf(float num, float denom) { return WeightOf(num, denom, 1); }
inline float PercentOf(float num, float denom) { return WeightOf(num, denom, 100); }

// --- Texts: whether one of the two begins or ends with the other ---
bool FastStartsWith(std::string_view source, std::string_view value);
bool FastEndsWith(std::string_view source, std::string_view value);

}  // namespace Radez::QV::ExtensionMethods
