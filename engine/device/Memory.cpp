#include "engine/device/Memory.h"

#include <malloc.h>

namespace Engine::Device {

void ReturnFreeMemory() { malloc_trim(0); }

}  // namespace Engine::Device
