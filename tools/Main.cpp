// The packer: `usage` says what it does.
#include <fcntl.h>
#include <sys/file.h>

#include <iostream>

#include "tools/Packer.h"

constexpr const char* version =
#include "PackerVersion.inc"
    ;

constexpr const char* usage = R"(Makes of content/ what the game, its server and its content host read.

  packer [FOLDER]     into build/content, unless another folder is named
)";

// As cmake/take-turns does it for what builds: the second waits until the first has done its work.
void TakeTurn() {
  if (std::getenv("HAS_TURN")) return;  // a build has started this
  const int house = open(".", O_RDONLY | O_CLOEXEC);
  if (flock(house, LOCK_EX | LOCK_NB) == 0) return;
  std::cerr << "Another start is at work here; this one waits for it.\n";
  flock(house, LOCK_EX);
}

int main(int count, char** arguments) {
  const std::string folder = count > 1 ? arguments[1] : "build/content";
  if (folder == "--help" || folder == "-h") {
    std::cout << usage;
    return 0;
  }
  if (count > 2 || folder.empty() || folder.starts_with('-')) {
    std::cerr << "packer takes one folder at most, and no option but --help\n";
    return 2;
  }
  try {
    TakeTurn();
    const auto packing = Radez::QV::Tools::Pack("content", folder, version);
    for (const std::string& problem : packing.Problems) std::cerr << problem << '\n';
    if (packing.MadeCount > 0) std::cout << packing.MadeCount << " content files made\n";
    return 0;
  } catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
  }
}
