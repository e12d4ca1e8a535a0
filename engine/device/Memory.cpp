/*
 * Measures the memory of this process and gives parts of it back to Linux, by way of glibc's
 * allocator, the loaded modules and /proc.
 */
#include "engine/device/Memory.h"

#include <link.h>
#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

#include <fstream>
#include <span>

namespace Engine::Device {

void ReturnFreeMemory() { malloc_trim(0); }

void ReturnCode(std::string_view library) {
  const auto returnFrom = [](dl_phdr_info* module, std::size_t, void* wanted) {
    if (std::string_view(module->dlpi_name).find(*static_cast<std::string_view*>(wanted)) == std::string_view::npos) return 0;
    const auto page = static_cast<std::uintptr_t>(sysconf(_SC_PAGESIZE));
    for (const auto& part : std::span(module->dlpi_phdr, module->dlpi_phnum)) {
      if (part.p_type != PT_LOAD || part.p_flags != (PF_R | PF_X)) continue;  // nobody has written to it
      // madvise wants the start of a page, so the address is rounded down: with pages of 4096
      // bytes, 0x1234 becomes 0x1000.
      const std::uintptr_t start = module->dlpi_addr + part.p_vaddr, first = start / page * page;
      madvise(reinterpret_cast<void*>(first), start + part.p_memsz - first, MADV_DONTNEED);
    }
    // Zero lets the walk go on to the next module.
    return 0;
  };
  dl_iterate_phdr(returnFrom, &library);
}

std::size_t HeapInUse() {
  const struct mallinfo2 heap = mallinfo2();
  return heap.uordblks + heap.hblkhd;
}

std::size_t SystemCount(std::string_view name) {
  std::ifstream status("/proc/self/status");
  const std::string label = std::string(name) + ":";
  // If the label never comes, the stream ends and the count stays 0.
  for (std::string word; status >> word && word != label;) {}
  std::size_t count = 0;
  status >> count;
  return count;
}

}  // namespace Engine::Device
