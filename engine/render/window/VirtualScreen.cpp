/*
 * Runs an X server that draws into memory as a child process, and points DISPLAY at it. The
 * constructor waits until the server has written its number into a pipe; the destructor ends it
 * and puts the old DISPLAY back. DISPLAY counts for the whole program, so the object must be made
 * before video starts and outlive it.
 */
#include "engine/render/window/VirtualScreen.h"

#include <fcntl.h>
#include <poll.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>

#include "engine/render/Display.h"

namespace Engine {
namespace {

constexpr const char* Program = "/usr/bin/Xvfb";
constexpr int LongestStart = 10'000;  // milliseconds

}  // namespace

bool VirtualScreen::IsAvailable() { return access(Program, X_OK) == 0; }

VirtualScreen::VirtualScreen(int width, int height) {
  int ready[2];
  if (pipe(ready) != 0) throw DisplayError("No screen can be started: there are too many open files.");
  const std::string size = std::to_string(width) + "x" + std::to_string(height) + "x24", channel = std::to_string(ready[1]);
  const pid_t parent = getpid();
  process = fork();
  if (process == 0) {
    prctl(PR_SET_PDEATHSIG, SIGTERM);
    // If the parent ended before the line above took hold, its signal would not come any more; a
    // changed parent tells.
    if (getppid() != parent) _exit(1);
    close(ready[0]);
    // Not with the terminal's own signals: the window must be closed before its screen goes.
    setpgid(0, 0);
    dup2(open("/dev/null", O_WRONLY), STDERR_FILENO);
    execl(Program, Program, "-displayfd", channel.c_str(), "-screen", "0", size.c_str(), "-nolisten", "tcp", static_cast<char*>(nullptr));
    _exit(1);
  }
  // While this end stayed open here, a server that fails would not end the pipe, and the loop
  // would wait out its time.
  close(ready[1]);

  // It finds a free number itself, and tells it when windows may come.
  std::string number;
  pollfd waiting{ready[0], POLLIN, 0};
  for (char letter; process > 0 && poll(&waiting, 1, LongestStart) > 0 && read(ready[0], &letter, 1) == 1 && letter != '\n';)
    number += letter;
  close(ready[0]);
  if (number.empty()) {
    if (process > 0) kill(process, SIGTERM), waitpid(process, nullptr, 0);
    throw DisplayError("No screen can be started: is the package xvfb installed?");
  }
  if (const char* display = getenv("DISPLAY")) before = display;
  setenv("DISPLAY", (":" + number).c_str(), 1);
}

VirtualScreen::~VirtualScreen() {
  kill(process, SIGTERM);
  waitpid(process, nullptr, 0);
  before ? setenv("DISPLAY", before->c_str(), 1) : unsetenv("DISPLAY");
}

}  // namespace Engine
