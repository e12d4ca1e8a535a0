#include "game/data/sorting/Places.h"

#include <bit>
#include <numeric>

namespace Radez::QV::Models {
namespace {

// From the lowest to the highest of one of the keys' two numbers.
struct Spread {
  Spread(std::span<const SortKey> keys, std::uint64_t SortKey::*number) {
    std::uint64_t highest = 0;
    for (const SortKey& key : keys) {
      Lowest = std::min(Lowest, key.*number);
      highest = std::max(highest, key.*number);
    }
    Bits = std::bit_width(highest - Lowest);
  }

  std::uint64_t Lowest = UINT64_MAX;
  int Bits;
};

// By so many bits from that one upwards, digit by digit: no two numbers are ever compared.
void SortByDigits(std::vector<std::uint64_t>& numbers, int lowestBit, int bits) {
  constexpr int widestDigit = 12;
  const int digits = (bits + widestDigit - 1) / widestDigit;
  if (digits == 0) return;
  const int width = (bits + digits - 1) / digits;
  const std::uint64_t mask = (1u << width) - 1;
  std::vector<std::uint64_t> sorted(numbers.size());
  std::vector<std::uint32_t> starts;
  for (int shift = lowestBit; shift < lowestBit + bits; shift += width) {
    starts.assign(mask + 1, 0);
    for (const std::uint64_t number : numbers) ++starts[number >> shift & mask];
    std::exclusive_scan(starts.begin(), starts.end(), starts.begin(), 0u);
    for (const std::uint64_t number : numbers) sorted[starts[number >> shift & mask]++] = number;
    numbers.swap(sorted);
  }
}

// None when a key and its place do not fit into one number.
std::optional<std::vector<std::uint32_t>> PackedPlaces(std::span<const SortKey> keys) {
  const Spread first(keys, &SortKey::First), second(keys, &SortKey::Second);
  const int placeBits = std::bit_width(keys.size());
  if (first.Bits + second.Bits + placeBits > 64) return std::nullopt;

  std::vector<std::uint64_t> packed(keys.size());
  for (std::size_t place = 0; place < keys.size(); ++place)
    packed[place] = ((keys[place].First - first.Lowest) << second.Bits | (keys[place].Second - second.Lowest)) << placeBits | place;
  SortByDigits(packed, placeBits, first.Bits + second.Bits);

  std::vector<std::uint32_t> places(keys.size());
  const std::uint64_t placeMask = (std::uint64_t{1} << placeBits) - 1;
  std::ranges::transform(packed, places.begin(), [placeMask](std::uint64_t each) { return static_cast<std::uint32_t>(each & placeMask); });
  return places;
}

}  // namespace

std::vector<std::uint32_t> OrderedPlaces(std::span<const SortKey> keys) {
  constexpr std::size_t longList = 256;  // shorter ones are compared sooner than their digits are counted
  if (keys.size() >= longList)
    if (auto places = PackedPlaces(keys)) return std::move(*places);

  std::vector<std::uint32_t> places(keys.size());
  std::iota(places.begin(), places.end(), 0u);
  std::ranges::stable_sort(places, {}, [&](std::uint32_t place) -> const SortKey& { return keys[place]; });
  return places;
}

}  // namespace Radez::QV::Models
