#pragma once
#include <exception>
#include <functional>
#include <string>

namespace Engine {

// Where errors go that nobody handles: out of a component's callback, a handler, a timer, a routine. Until the game sets a hook they
// are written to the log.
using ErrorHook = std::function<void(const std::exception_ptr&)>;
void SetErrorHook(ErrorHook hook);
void ReportError(const std::exception_ptr& error) noexcept;

// Runs a callback of the game; what it throws stops here.
template <class Action>
void Guarded(Action&& action) noexcept {
  try {
    action();
  } catch (...) { ReportError(std::current_exception()); }
}

std::string MessageOf(const std::exception_ptr& error);

}  // namespace Engine
