#pragma once
#include <cstddef>

namespace Engine::Device {

// Freed memory stays with the program, which makes frames quicker. This hands it back to the system; it takes some milliseconds.
void ReturnFreeMemory();
// The bytes that have been asked for and not freed, with the large blocks that lie apart.
std::size_t HeapInUse();

}  // namespace Engine::Device
