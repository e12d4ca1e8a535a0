#pragma once
// PNG and JPEG files as pixels, and back. Pictures also come from outside: what is broken or too large gives nothing.
#include <optional>
#include <span>
#include <vector>

#include "engine/data/Bytes.h"
#include "engine/maths/Vectors.h"

namespace Engine {

// Four bytes a pixel (red, green, blue, alpha), the top row first.
struct Pixels {
  int width = 0;
  int height = 0;
  std::vector<std::uint8_t> bytes;
};

inline constexpr int MostPixelsASide = 4096;

// Reads only the header.
std::optional<glm::ivec2> ImageSize(std::span<const std::byte> file);
std::optional<Pixels> DecodeImage(std::span<const std::byte> file);
Bytes EncodePng(const Pixels& pixels);

}  // namespace Engine
