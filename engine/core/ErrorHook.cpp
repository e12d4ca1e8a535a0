#include "engine/core/ErrorHook.h"

#include "engine/data/Log.h"

namespace Engine {
namespace {

ErrorHook& Hook() {
  static auto* hook = new ErrorHook();
  return *hook;
}

}  // namespace

void SetErrorHook(ErrorHook hook) { Hook() = std::move(hook); }

void ReportError(const std::exception_ptr& error) noexcept {
  try {
    if (const ErrorHook hook = Hook()) return hook(error);
  } catch (...) {
    // An error handler that fails must not hide the first error.
  }
  Log::Exception(error, "Nobody handled");
}

std::string MessageOf(const std::exception_ptr& error) {
  try {
    if (error) std::rethrow_exception(error);
    return "no error";
  } catch (const std::exception& exception) { return exception.what(); } catch (...) {
    return "an unknown kind of error";
  }
}

}  // namespace Engine
