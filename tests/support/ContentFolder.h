#pragma once
#include "engine/data/content/Content.h"
#include "tests/support/TemporaryFolders.h"

namespace Engine {

// Gives one test a content folder of its own.
class ContentFolder {
public:
  ContentFolder() { Content::Open({Folder()}); }
  static void Write(const std::string& name, std::string_view text) { WriteFile(Folder() / name, text); }

private:
  static Path Folder() { return Folders::Data() / "content"; }
  TemporaryFolders folders;
};

}  // namespace Engine
