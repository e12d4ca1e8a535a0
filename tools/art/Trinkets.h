#pragma once
// Small models that follow from a number alone, written as content.
#include <cstdint>
#include <string>

namespace Radez::QV::Tools {

// An item that lies on the ground, by its colour.
std::string WriteThing(const std::string& name, std::uint32_t code);
// What stands in the town: a building (1), a decoration (2), an infrastructure (3).
std::string WriteTownPiece(const std::string& name, std::uint32_t type, std::uint32_t number);

}  // namespace Radez::QV::Tools
