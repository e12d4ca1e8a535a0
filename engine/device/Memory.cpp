#include "engine/device/Memory.h"

#include <malloc.h>

namespace Engine::Device {

void ReturnFreeMemory() { malloc_trim(0); }

std::size_t HeapInUse() {
  const struct mallinfo2 heap = mallinfo2();
  return heap.uordblks + heap.hblkhd;
}

}  // namespace Engine::Device
