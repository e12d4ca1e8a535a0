// The fuzzer: `fuzzer` names the targets, `fuzzer TARGET --seeds FOLDER` writes the seeds of one, and `fuzzer TARGET ...` takes what
// libFuzzer takes: a folder to go on from, or files to read once.
#include <iostream>

#include "tests/fuzz/targets/Target.h"

namespace {

using Radez::QV::Fuzz::Target;

const Target* target = nullptr;

int Read(const std::uint8_t* data, std::size_t size) {
  target->Read({reinterpret_cast<const char*>(data), size});
  return 0;
}

}  // namespace

extern "C" {

int LLVMFuzzerRunDriver(int* count, char*** arguments, int (*read)(const std::uint8_t*, std::size_t));
std::size_t LLVMFuzzerMutate(std::uint8_t* data, std::size_t size, std::size_t room);

std::size_t LLVMFuzzerCustomMutator(std::uint8_t* data, std::size_t size, std::size_t room, unsigned seed) {
  Radez::QV::Fuzz::Luck luck(seed);
  std::string input(data, data + size);
  if (luck() % 3 == 0 || !target->Mutate(input, luck)) return LLVMFuzzerMutate(data, size, room);
  return input.copy(reinterpret_cast<char*>(data), room);
}
}

int main(int count, char** arguments) {
  const auto found = Target::All().find(count > 1 ? arguments[1] : "");
  if (found == Target::All().end()) {
    for (const auto& [name, each] : Target::All()) std::cout << name << '\n';
    return count > 1;
  }
  target = found->second;
  if (count == 4 && arguments[2] == std::string_view("--seeds")) {
    int number = 0;
    for (const std::string& seed : target->Seeds())
      Engine::WriteFile(Engine::Path(arguments[3]) / ("seed-" + std::to_string(++number)), seed);
    return 0;
  }
  arguments[1] = arguments[0];
  --count;
  ++arguments;
  return LLVMFuzzerRunDriver(&count, &arguments, Read);
}
