#pragma once
#include "game/data/Table.h"

namespace Radez::QV::Models {

// The places of the keys, from that of the lowest upwards. Equal ones stay as they are.
std::vector<std::uint32_t> OrderedPlaces(std::span<const SortKey> keys);

}  // namespace Radez::QV::Models
