#pragma once
#include "engine/data/Files.h"

namespace Engine {

// Gives one test a data and a cache folder of its own.
class TemporaryFolders {
public:
  TemporaryFolders() : root(std::filesystem::temp_directory_path() / RandomName()) { Folders::Use(root / "data", root / "cache"); }
  ~TemporaryFolders() {
    Folders::Use({}, {});
    DeleteTree(root);
  }
  TemporaryFolders(const TemporaryFolders&) = delete;
  TemporaryFolders& operator=(const TemporaryFolders&) = delete;

private:
  Path root;
};

}  // namespace Engine
