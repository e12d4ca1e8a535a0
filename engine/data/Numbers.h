#pragma once
// Numbers of every width, for code that knows a field only by its description. Inline, since a table has a million of them.
#include <cstdint>
#include <cstring>
#include <type_traits>

#include "engine/core/Fields.h"

namespace Engine {

// Whole numbers and enumerations; negative ones as their two's complement in 64 bits. False when it does not fit the field.
bool SetInteger(const ValueType& type, void* to, std::uint64_t value, bool isNegative);
std::uint64_t IntegerOf(const ValueType& type, const void* from);

// A list of them may come as a block of bytes.
inline bool IsByte(const ValueType& type) { return &type == &valueTypeOf<std::byte> || &type == &valueTypeOf<std::uint8_t>; }

void SetReal(const ValueType& type, void* to, double value);
double RealOf(const ValueType& type, const void* from);

namespace Detail {

// Through copies: what stands there may be an enumeration or a span of time.
template <class Number>
bool StoreInteger(void* to, std::uint64_t value) {
  const auto number = static_cast<Number>(value);
  std::memcpy(to, &number, sizeof(Number));
  return true;
}

template <class Signed>
std::uint64_t LoadInteger(const ValueType& type, const void* from) {
  Signed number;
  std::memcpy(&number, from, sizeof(Signed));
  if (type.IsSigned) return static_cast<std::uint64_t>(std::int64_t{number});
  return static_cast<std::make_unsigned_t<Signed>>(number);
}

}  // namespace Detail

inline bool SetInteger(const ValueType& type, void* to, std::uint64_t value, bool isNegative) {
  const unsigned unusedBits = 64 - 8 * type.Size;
  if (isNegative) {
    if (!type.IsSigned || static_cast<std::int64_t>(value) < INT64_MIN >> unusedBits) return false;
  } else if (value > (UINT64_MAX >> unusedBits >> (type.IsSigned ? 1 : 0))) {
    return false;
  }
  switch (type.Size) {
    case 1: return Detail::StoreInteger<std::uint8_t>(to, value);
    case 2: return Detail::StoreInteger<std::uint16_t>(to, value);
    case 4: return Detail::StoreInteger<std::uint32_t>(to, value);
    default: return Detail::StoreInteger<std::uint64_t>(to, value);
  }
}

inline std::uint64_t IntegerOf(const ValueType& type, const void* from) {
  switch (type.Size) {
    case 1: return Detail::LoadInteger<std::int8_t>(type, from);
    case 2: return Detail::LoadInteger<std::int16_t>(type, from);
    case 4: return Detail::LoadInteger<std::int32_t>(type, from);
    default: return Detail::LoadInteger<std::int64_t>(type, from);
  }
}

inline void SetReal(const ValueType& type, void* to, double value) {
  if (type.Size == sizeof(float))
    *static_cast<float*>(to) = static_cast<float>(value);
  else
    *static_cast<double*>(to) = value;
}

inline double RealOf(const ValueType& type, const void* from) {
  return type.Size == sizeof(float) ? *static_cast<const float*>(from) : *static_cast<const double*>(from);
}

}  // namespace Engine
