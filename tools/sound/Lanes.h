#pragma once
// Four samples at once: sound is reckoned millions of times a second.
#include <bit>

namespace Radez::QV::Tools {

using Lanes = float __attribute__((ext_vector_type(4)));
using WholeLanes = int __attribute__((ext_vector_type(4)));

inline Lanes LeastOf(Lanes a, Lanes b) { return __builtin_elementwise_min(a, b); }
inline Lanes MostOf(Lanes a, Lanes b) { return __builtin_elementwise_max(a, b); }

// So far from 0 a float has no fractions.
inline Lanes Round(Lanes value) {
  constexpr float far = 12582912;
  return value + far - far;
}

// Both are right to 1/100000.
inline Lanes Sine(Lanes angle) {
  Lanes turns = angle * 0.15915494f - 0.25f;
  turns = 0.25f - __builtin_elementwise_abs(turns - Round(turns));
  const Lanes square = turns * turns;
  return turns * (6.2831853f + square * (-41.341702f + square * (81.605249f + square * (-76.705859f + square * 42.058694f))));
}
// What is left after so many time constants.
inline Lanes Fade(Lanes age) {
  const Lanes halvings = LeastOf(age * 1.442695f, 126), whole = Round(halvings), rest = whole - halvings;
  const Lanes part = 1 + rest * (0.6931472f + rest * (0.2402265f + rest * (0.0555041f + rest * (0.0096181f + rest * 0.0013334f))));
  return part * std::bit_cast<Lanes>((127 - __builtin_convertvector(whole, WholeLanes)) << 23);
}

}  // namespace Radez::QV::Tools
