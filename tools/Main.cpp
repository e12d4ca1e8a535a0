// Makes of content/ what the game, its server and its content host read:
//
//   packer [--output FOLDER]          below build/content, unless another folder is named
#include <iostream>

#include "engine/data/Content.h"
#include "tools/Sprites.h"
#include "tools/Tables.h"

using namespace Radez::QV::Tools;

constexpr const char* version =
#include "PackerVersion.inc"
    ;

int main(int count, char** arguments) {
  const Path content = "content";
  Path folder = "build/content";
  for (int i = 1; i + 1 < count; i += 2)
    if (std::string_view(arguments[i]) == "--output") folder = arguments[i + 1];
  try {
    Engine::Content::Open({content, folder});
    OutputFolder output(folder, version);
    PlanTables(output, content);
    PlanSprites(output, content);
    output.Make();
    output.Finish();
    std::cout << output.MadeCount() << " made\n";
  } catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
  }
}
