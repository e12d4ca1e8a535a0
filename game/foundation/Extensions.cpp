/*
 * Holds the plain functions on numbers and texts; the templates stay in the header.
 */
#include "game/foundation/Extensions.h"

namespace Radez::QV::ExtensionMethods {

std::int64_t Clamp(std::int64_t value, std::int64_t min, std::int64_t max) { return std::min(std::max(value, min), max); }

float WeightOf(float num, float denom, float baseNum) {
  // Written as a negation so that NaN is refused too.
  if (!(denom > 0)) throw std::invalid_argument("denom can't be zero or less.");
  if (!(baseNum > 0)) throw std::invalid_argument("baseNum can't be zero or less.");
  const float weighted = num * baseNum;
  return weighted / denom;
}

// The order doesn't matter: "Home" and "HomeScreen" match either way, and an empty text matches
// everything.
bool FastStartsWith(std::string_view source, std::string_view value) { return source.starts_with(value) || value.starts_with(source); }
bool FastEndsWith(std::string_view source, std::string_view value) { return source.ends_with(value) || value.ends_with(source); }

}  // namespace Radez::QV::ExtensionMethods
