#pragma once

namespace Engine::Device {

// Freed memory stays with the program, which makes frames quicker. This hands it back to the system; it takes some milliseconds.
void ReturnFreeMemory();

}  // namespace Engine::Device
