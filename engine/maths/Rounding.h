#pragma once
// From floats to whole numbers, each with its rule in its name. What is too great or too small gives the end of the range, "not a
// number" gives 0.
#include <cmath>
#include <concepts>
#include <limits>
#include <stdexcept>
#include <string>
#include <utility>

namespace Engine {

namespace Detail {
template <std::integral T, std::floating_point Real>
constexpr T WithinRange(Real whole) {
  using Range = std::numeric_limits<T>;
  if (whole != whole) return 0;
  if (whole <= static_cast<Real>(Range::min())) return Range::min();
  // The greatest integer may have no float of its own: what rounds up to the next one is already too great.
  if (whole >= static_cast<Real>(Range::max())) return Range::max();
  return static_cast<T>(whole);
}
}  // namespace Detail

// Halves go to the even neighbour: 2.5 -> 2, 3.5 -> 4.
template <std::integral T>
T RoundEven(std::floating_point auto x) {
  return Detail::WithinRange<T>(std::nearbyint(x));
}
template <std::integral T>
T Floor(std::floating_point auto x) {
  return Detail::WithinRange<T>(std::floor(x));
}
template <std::integral T>
T Ceil(std::floating_point auto x) {
  return Detail::WithinRange<T>(std::ceil(x));
}
template <std::integral T>
T Truncate(std::floating_point auto x) {
  return Detail::WithinRange<T>(std::trunc(x));
}

// Halves go away from zero: (0.125, 2) -> 0.13.
inline double RoundAway(double x, int decimals = 0) {
  if (std::isnan(x)) return 0;
  const double factor = std::pow(10.0, decimals);
  const double scaled = x * factor;
  return std::isinf(scaled) ? x : std::round(scaled) / factor;
}

// For a number that must fit: raises std::range_error when it does not.
template <std::integral T>
constexpr T Narrow(std::integral auto number) {
  if (!std::in_range<T>(number))
    throw std::range_error(std::to_string(number) + " does not fit into " + std::to_string(8 * sizeof(T)) + " bits");
  return static_cast<T>(number);
}

}  // namespace Engine
