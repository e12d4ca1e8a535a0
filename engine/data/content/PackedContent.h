#pragma once
#include "engine/data/Bytes.h"

namespace Engine {

struct ContentNode;

// What a content file says in a form that is small and quick to read. The lines stay, for errors.
Bytes PackContent(const ContentNode& content);
ContentNode UnpackContent(std::span<const std::byte> bytes);

}  // namespace Engine
