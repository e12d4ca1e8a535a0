#pragma once
#include "tools/OutputFolder.h"

namespace Radez::QV::Tools {

struct Packing {
  std::size_t MadeCount;              // files; 0 when nothing has changed
  std::vector<std::string> Problems;  // that do not keep the game from running
};

// Makes of the content folder what the game, its server and its content host read. The version stands for the packer itself. A mistake in
// the content raises an error and leaves the output as it was.
Packing Pack(const Path& content, const Path& output, const std::string& version);

}  // namespace Radez::QV::Tools
