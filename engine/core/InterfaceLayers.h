#pragma once
#include <cstdint>

namespace Engine {

// A bit for each layer that belongs to the interface, with its models and effects. All others are the world.
inline constexpr std::uint32_t InterfaceLayers = 1u << 5 | 1u << 22 | 1u << 24 | 1u << 27 | 1u << 28 | 1u << 29;

}  // namespace Engine
