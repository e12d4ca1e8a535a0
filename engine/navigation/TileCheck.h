#pragma once
// The library believes every number in a tile, so one that comes from a file is looked through first.
#include <span>

namespace Engine {

// Coordinates that can be reckoned with: numbers, and not far beyond any map.
bool ArePlaces(std::span<const float> coordinates);

// A tile for that place, without links, in which nothing points beyond its end. The memory is aligned as the library hands it out.
bool IsSoundTile(std::span<const unsigned char> tile, int x, int z, int mostPolygons);

}  // namespace Engine
