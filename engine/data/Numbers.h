#pragma once
// Numbers of every width, for code that knows a field only by its description.
#include <cstdint>

#include "engine/core/Fields.h"

namespace Engine {

// Whole numbers and enumerations; negative ones as their two's complement in 64 bits. False when it does not fit the field.
bool SetInteger(const ValueType& type, void* to, std::uint64_t value, bool isNegative);
std::uint64_t IntegerOf(const ValueType& type, const void* from);

void SetReal(const ValueType& type, void* to, double value);
double RealOf(const ValueType& type, const void* from);

}  // namespace Engine
