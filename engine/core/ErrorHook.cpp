/*
 * Keeps one hook for the whole program and passes it the errors that reach ReportError. A
 * NullReference is first replaced by one that names fields which may have caused it.
 */
#include "engine/core/ErrorHook.h"

#include "engine/core/EmptyFields.h"
#include "engine/core/Object.h"
#include "engine/data/Log.h"

namespace Engine {
namespace {

ErrorHook& Hook() {
  // Never deleted, so errors during shutdown still find it.
  static auto* hook = new ErrorHook();
  return *hook;
}

// Tells whose field it may have been.
std::exception_ptr Explained(const std::exception_ptr& error) {
  try {
    if (error) std::rethrow_exception(error);
  } catch (const NullReference& mistake) {
    const std::string told = mistake.what(), type = told.substr(told.find(": ") + 2), empty = EmptyFieldsOf(type);
    if (!empty.empty()) return std::make_exception_ptr(NullReference(type + ". Such a field is empty in " + empty));
  } catch (...) {}
  return error;
}

}  // namespace

void SetErrorHook(ErrorHook hook) { Hook() = std::move(hook); }

void ReportError(const std::exception_ptr& unexplained) noexcept {
  std::exception_ptr error = unexplained;
  try {
    error = Explained(unexplained);
    // The copy lets a hook call SetErrorHook while it runs. If the hook throws or none is set, the
    // error goes to the log.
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
