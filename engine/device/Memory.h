#pragma once
#include <cstddef>
#include <string_view>

namespace Engine::Device {

// Freed memory stays with the program, which makes frames quicker. This hands it back to the system; it takes some milliseconds.
void ReturnFreeMemory();
// The same for the code of a library that has done its work for now. Whoever calls it again finds it all the same.
void ReturnCode(std::string_view library);
// The bytes that have been asked for and not freed, with the large blocks that lie apart.
std::size_t HeapInUse();
// What the system counts of this process now, in kB: "VmHWM", the most that it has held at once; "RssAnon", what is no copy of a file.
std::size_t SystemCount(std::string_view name);

}  // namespace Engine::Device
