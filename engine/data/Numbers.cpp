/*
 * Moves numbers between a field, known only by its ValueType, and a common form: 64 bits for
 * integers, a double for reals. The size in the description picks the width.
 */
#include "engine/data/Numbers.h"

namespace Engine {
namespace {

// Through copies: what stands there may be an enumeration or a span of time.
template <class Number>
Number Load(const void* from) {
  Number number;
  std::memcpy(&number, from, sizeof(Number));
  return number;
}
template <class Number>
bool Store(void* to, std::uint64_t value) {
  const auto number = static_cast<Number>(value);
  std::memcpy(to, &number, sizeof(Number));
  return true;
}

// An 8-bit field with all bits set gives -1 in 64 bits when it is signed, and 255 when it is not.
template <class Signed>
std::uint64_t Widen(const ValueType& type, const void* from) {
  if (type.IsSigned) return static_cast<std::uint64_t>(std::int64_t{Load<Signed>(from)});
  return Load<std::make_unsigned_t<Signed>>(from);
}

}  // namespace

bool SetInteger(const ValueType& type, void* to, std::uint64_t value, bool isNegative) {
  // For one byte this is 56, and the shifts give the limits: -128 to 127 signed, 0 to 255
  // unsigned. A number outside returns false before the field is touched.
  const unsigned unusedBits = 64 - 8 * type.Size;
  if (isNegative) {
    if (!type.IsSigned || static_cast<std::int64_t>(value) < INT64_MIN >> unusedBits) return false;
  } else if (value > (UINT64_MAX >> unusedBits >> (type.IsSigned ? 1 : 0))) {
    return false;
  }
  // Unsigned types serve signed fields too, because the low bytes of a two's complement are the
  // same.
  switch (type.Size) {
    case 1: return Store<std::uint8_t>(to, value);
    case 2: return Store<std::uint16_t>(to, value);
    case 4: return Store<std::uint32_t>(to, value);
    default: return Store<std::uint64_t>(to, value);
  }
}

std::uint64_t IntegerOf(const ValueType& type, const void* from) {
  switch (type.Size) {
    case 1: return Widen<std::int8_t>(type, from);
    case 2: return Widen<std::int16_t>(type, from);
    case 4: return Widen<std::int32_t>(type, from);
    default: return Widen<std::int64_t>(type, from);
  }
}

void SetReal(const ValueType& type, void* to, double value) {
  if (type.Size == sizeof(float))
    *static_cast<float*>(to) = static_cast<float>(value);
  else
    *static_cast<double*>(to) = value;
}

double RealOf(const ValueType& type, const void* from) {
  return type.Size == sizeof(float) ? *static_cast<const float*>(from) : *static_cast<const double*>(from);
}

}  // namespace Engine
