#include "server/rooms/ChildProcess.h"

#include <fcntl.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

namespace Radez::QV::Server {

ChildProcess::ChildProcess(const Engine::Path& program, std::vector<std::string> arguments, const Engine::Path& output) {
  arguments.insert(arguments.begin(), program);
  std::vector<char*> words;
  for (std::string& argument : arguments) words.push_back(argument.data());
  words.push_back(nullptr);

  const pid_t parent = getpid();
  id = fork();
  if (id < 0) throw std::system_error(errno, std::generic_category(), program.native() + " cannot be started");
  if (id > 0) return;

  // Other threads may have held any lock: from here on, calls of the system only.
  sigset_t none;
  sigemptyset(&none);
  sigprocmask(SIG_SETMASK, &none, nullptr);
  const int file = open(output.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_APPEND, 0600);
  if (prctl(PR_SET_PDEATHSIG, SIGKILL) == 0 && getppid() == parent && dup2(file, STDOUT_FILENO) >= 0 && dup2(file, STDERR_FILENO) >= 0) {
    close_range(STDERR_FILENO + 1, ~0u, 0);
    execv(words.front(), words.data());
  }
  _exit(127);
}

ChildProcess::~ChildProcess() {
  Signal(SIGKILL);
  if (!exitCode) waitpid(id, nullptr, 0);
}

std::optional<int> ChildProcess::ExitCode() {
  if (int status = 0; !exitCode && waitpid(id, &status, WNOHANG) == id)
    exitCode = WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
  return exitCode;
}

void ChildProcess::Signal(int number) {
  if (!ExitCode()) kill(id, number);
}

}  // namespace Radez::QV::Server
