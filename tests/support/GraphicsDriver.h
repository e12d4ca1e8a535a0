#pragma once
#include <dlfcn.h>
#include <link.h>

#include <string_view>

namespace Engine {

// Leaks of the graphics driver can only be told from ours while it stays loaded. For tests with a real window, once that is open.
inline void KeepDriver() {
  const auto keep = [](dl_phdr_info* module, std::size_t, void*) {
    if (std::string_view(module->dlpi_name).ends_with("_dri.so")) dlopen(module->dlpi_name, RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
    return 0;
  };
  dl_iterate_phdr(keep, nullptr);
}

}  // namespace Engine
