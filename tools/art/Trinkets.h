#pragma once
// Small models that follow from a number alone, written as content.
#include <cstdint>
#include <string>

namespace Radez::QV::Tools {

// An item that lies on the ground, by its colour.
std::string WriteThing(const std::string& name, std::uint32_t code);

}  // namespace Radez::QV::Tools
