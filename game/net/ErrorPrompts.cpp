#include "game/net/ErrorPrompts.h"

#include "engine/data/Files.h"
#include "engine/data/Localization.h"
#include "engine/ui/RichText.h"
#include "game/foundation/Exceptions.h"

namespace Radez::QV::Networking {
namespace {

// What the disk said, through however many hands the error has gone.
std::optional<Engine::FileError> RefusalIn(const std::exception_ptr& error) {
  try {
    if (error) std::rethrow_exception(error);
  } catch (const Engine::FileError& refusal) { return refusal; } catch (const Exceptions::QVException& wrapped) {
    return RefusalIn(wrapped.Inner());
  } catch (...) {}
  return std::nullopt;
}

// The system's own words end the message.
bool EndsWithReason(std::string_view message, int code) { return message.ends_with(std::generic_category().message(code)); }

}  // namespace

bool IsDiskFull(const std::exception_ptr& error) {
  const auto refusal = RefusalIn(error);
  return EndsWithReason(refusal ? refusal->what() : Engine::MessageOf(error), ENOSPC);
}

std::optional<std::string> DiskTrouble(const std::exception_ptr& error) {
  if (IsDiskFull(error)) return Engine::Localize("Messages/DiskFull_Message");
  const auto refusal = RefusalIn(error);
  const auto isBecause = [&](int code) { return refusal && EndsWithReason(refusal->what(), code); };
  if (!isBecause(EACCES) && !isBecause(EPERM) && !isBecause(EROFS)) return std::nullopt;
  return Engine::Localize("Messages/FolderLocked_Message", Engine::RichText::Escape(Engine::Path(refusal->Where()).parent_path().native()));
}

}  // namespace Radez::QV::Networking
