#pragma once
#include <optional>
#include <stdexcept>
#include <string>

#include "engine/data/Files.h"

namespace Engine {

struct FolderTaken : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Two programs that write into the same folder would spoil each other's files. A program holds the claim to its folder until it ends,
// however it ends, and hears when another one of the same user wanted it, and what for.
class FolderClaim {
public:
  // Raises FolderTaken when another program has it; that one is told these words.
  explicit FolderClaim(const Path& folder, std::string_view words = "");
  ~FolderClaim();
  FolderClaim(const FolderClaim&) = delete;

  std::optional<std::string> WasWanted() const;  // since the last call; by several, the last words

private:
  int place;
};

}  // namespace Engine
