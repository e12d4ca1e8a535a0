#pragma once
#include <sys/types.h>

#include <optional>
#include <string>

namespace Engine {

// A screen in memory, for pictures on a machine without one or without disturbing the one that is there. It ends with the program.
class VirtualScreen {
public:
  static bool IsAvailable();

  VirtualScreen(int width, int height);  // throws DisplayError
  ~VirtualScreen();
  VirtualScreen(const VirtualScreen&) = delete;
  VirtualScreen& operator=(const VirtualScreen&) = delete;

private:
  pid_t process = -1;
  std::optional<std::string> before;  // the display that windows went to
};

}  // namespace Engine
