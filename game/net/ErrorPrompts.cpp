#include "game/net/ErrorPrompts.h"

#include "engine/data/Files.h"
#include "engine/data/Localization.h"
#include "engine/ui/RichText.h"
#include "game/foundation/Exceptions.h"

namespace Radez::QV::Networking {
namespace {

// The file or folder that the disk refused, through however many hands the error has gone.
std::optional<Engine::Path> RefusedPlace(const std::exception_ptr& error) {
  try {
    if (error) std::rethrow_exception(error);
  } catch (const Engine::FileError& refusal) { return refusal.Where(); } catch (const Exceptions::QVException& wrapped) {
    return RefusedPlace(wrapped.Inner());
  } catch (...) {}
  return std::nullopt;
}

bool EndsWithReason(const std::exception_ptr& error, int code) {
  return Engine::MessageOf(error).ends_with(std::generic_category().message(code));
}

}  // namespace

bool IsDiskFull(const std::exception_ptr& error) { return EndsWithReason(error, ENOSPC); }

std::optional<std::string> DiskTrouble(const std::exception_ptr& error) {
  if (IsDiskFull(error)) return Engine::Localize("Messages/DiskFull_Message");
  const std::optional<Engine::Path> place = RefusedPlace(error);
  const bool isLocked = EndsWithReason(error, EACCES) || EndsWithReason(error, EPERM) || EndsWithReason(error, EROFS);
  if (!place || !isLocked) return std::nullopt;
  return Engine::Localize("Messages/FolderLocked_Message", Engine::RichText::Escape(place->parent_path().native()));
}

}  // namespace Radez::QV::Networking
