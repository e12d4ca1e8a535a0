// Makes of content/ what the game, its server and its content host read:
//
//   packer [FOLDER]          below build/content, unless another folder is named
#include <iostream>

#include "tools/Packer.h"

constexpr const char* version =
#include "PackerVersion.inc"
    ;

int main(int count, char** arguments) {
  try {
    const auto packing = Radez::QV::Tools::Pack("content", count > 1 ? arguments[1] : "build/content", version);
    for (const std::string& problem : packing.Problems) std::cerr << problem << '\n';
    if (packing.MadeCount > 0) std::cout << packing.MadeCount << " content files made\n";
    return 0;
  } catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
  }
}
