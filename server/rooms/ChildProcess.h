#pragma once
#include <string>
#include <vector>

#include "engine/data/Files.h"

namespace Radez::QV::Server {

// Another program that never outlives this object, nor the thread that made it, however that ends.
class ChildProcess {
public:
  // All that it prints goes into the file.
  ChildProcess(const Engine::Path& program, std::vector<std::string> arguments, const Engine::Path& output);
  ~ChildProcess();
  ChildProcess(const ChildProcess&) = delete;
  ChildProcess& operator=(const ChildProcess&) = delete;

  int Id() const { return id; }
  std::optional<int> ExitCode();  // none while it runs; 128 and its number after a signal
  void Signal(int number);

private:
  int id;
  std::optional<int> exitCode;
};

}  // namespace Radez::QV::Server
