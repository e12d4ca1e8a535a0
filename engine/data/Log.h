#pragma once
// The development log, on the terminal and in a file. May be called from any thread and never throws. No secret goes in: no key, token,
// transfer code or request body.
#include <array>
#include <cstdint>
#include <exception>
#include <filesystem>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

namespace Engine::Log {

enum class Level : std::uint8_t { Info, Warn, Error };

using Argument = std::variant<bool, std::int64_t, std::uint64_t, double, std::string_view>;
template <class T>
Argument AsArgument(const T& value);
void Write(Level level, std::string_view format, std::span<const Argument> arguments);

// Log::Warn("{} of {} files are missing in {}", 3, files.size(), folder);
template <class... Values>
void Info(std::string_view format, const Values&... values) {
  Write(Level::Info, format, std::array<Argument, sizeof...(Values)>{AsArgument(values)...});
}
template <class... Values>
void Warn(std::string_view format, const Values&... values) {
  Write(Level::Warn, format, std::array<Argument, sizeof...(Values)>{AsArgument(values)...});
}
template <class... Values>
void Error(std::string_view format, const Values&... values) {
  Write(Level::Error, format, std::array<Argument, sizeof...(Values)>{AsArgument(values)...});
}
// What nobody handled, and where it came from.
void Exception(const std::exception_ptr& error, std::string_view where);

// From now on also into this file, whose predecessor is kept. No path: the terminal only.
void UseFile(const std::filesystem::path& file);

// One further receiver; the log is written whatever it does. It is called on the thread that logs.
class Handler {
public:
  virtual ~Handler() = default;
  virtual void OnMessage(Level level, const std::string& message) = 0;
  virtual void OnException(const std::exception_ptr& error, const std::string& where) = 0;
};
void SetHandler(std::shared_ptr<Handler> handler);

// For tests: while it lives, it takes what would be written. An inner one takes it from the outer.
class Recording {
public:
  struct Entry {
    Level Severity;
    bool IsException;
    std::string Text;
  };
  enum class Writing { Stops, GoesOn };

  explicit Recording(Writing writing = Writing::Stops);
  ~Recording();
  Recording(const Recording&) = delete;
  Recording& operator=(const Recording&) = delete;

  // All since the last call.
  std::vector<Entry> Take();

private:
  friend struct Journal;
  Writing writing;
  std::vector<Entry> entries;
};

template <class T>
Argument AsArgument(const T& value) {
  if constexpr (std::is_same_v<T, bool>)
    return value;
  else if constexpr (std::is_enum_v<T>)
    return static_cast<std::int64_t>(value);
  else if constexpr (std::is_integral_v<T> && std::is_signed_v<T>)
    return std::int64_t{value};
  else if constexpr (std::is_integral_v<T>)
    return std::uint64_t{value};
  else if constexpr (std::is_floating_point_v<T>)
    return static_cast<double>(value);
  else if constexpr (std::is_same_v<T, std::filesystem::path>)
    return std::string_view(value.native());
  else
    return std::string_view(value);
}

}  // namespace Engine::Log
