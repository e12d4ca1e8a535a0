#pragma once
#include <stdexcept>

#include "engine/data/Files.h"

namespace Engine {

struct FolderTaken : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Two programs that write into the same folder would spoil each other's files. A program holds the claim to its folder until it ends,
// however it ends, and hears when another one wanted it.
class FolderClaim {
public:
  // Raises FolderTaken when another program has it; that one is told.
  explicit FolderClaim(const Path& folder);
  ~FolderClaim();
  FolderClaim(const FolderClaim&) = delete;

  bool WasWanted() const;  // since the last call

private:
  int place;
};

}  // namespace Engine
