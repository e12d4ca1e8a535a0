/*
 * Recognises the game's own errors in the log by the name before the colon.
 */
#include "game/foundation/Exceptions.h"

#include <algorithm>

namespace Radez::QV::Exceptions {

// Pure virtual destructors still need a body, since those of derived classes call them.
QVException::~QVException() = default;
QVError::~QVError() = default;

bool QVException::IsQVExceptionLog(std::string_view line) {
  // Names must match whole, so a new class needs its own entry.
  static constexpr std::string_view family[] = {
      "QVError",
      "SceneException",
      "ScreenException",
      "ArenaException",
      "PopupException",
      "MovieException",
      "ReturnToTitleException",
      "ReturnToHomeException",
      "AssetBundleLoadException",
      "AssetNotFoundException",
      "QVResponseException",
  };
  return std::ranges::count(family, line.substr(0, line.find(':'))) > 0;
}

}  // namespace Radez::QV::Exceptions
