/*
 * Sends each message to the terminal, to a file if one is set, and to one handler. Write and
 * Exception build the text, pass it to Journal::Add, where the innermost Recording may keep it
 * from being written, and then tell the handler in either case. Threads share one Journal behind
 * one mutex, which is not held while the handler runs.
 */
#include "engine/data/Log.h"

#include <cxxabi.h>
#include <fmt/args.h>
#include <spdlog/logger.h>
#include <spdlog/sinks/rotating_file_sink.h>
#include <spdlog/sinks/stdout_color_sinks.h>
#include <unistd.h>

#include <mutex>
#include <typeinfo>

#include "engine/core/Single.h"

namespace Engine::Log {

// Everything about the log that threads share.
struct Journal {
  // Also guards the entries of each Recording. A thread cannot lock it twice, so nothing may log
  // while holding it.
  std::mutex mutex;
  std::shared_ptr<spdlog::logger> logger = MakeLogger({});
  std::shared_ptr<Handler> handler;
  // Not owned: each Recording enters itself when it is made and leaves when it ends. The last one
  // is the innermost.
  std::vector<Recording*> recordings;

  static std::shared_ptr<spdlog::logger> MakeLogger(const spdlog::sink_ptr& file);
  static Journal& Instance();

  void Add(Level level, bool isException, const std::string& text);
  template <class Call>
  void TellHandler(Call call);
};

namespace {

constexpr std::size_t mostFileSize = 4 << 20;

spdlog::level::level_enum LibraryLevel(Level level) {
  return level == Level::Info ? spdlog::level::info : level == Level::Warn ? spdlog::level::warn : spdlog::level::err;
}

std::string Fill(std::string_view format, std::span<const Argument> arguments) {
  try {
    fmt::dynamic_format_arg_store<fmt::format_context> store;
    for (const Argument& argument : arguments) std::visit([&](const auto& value) { store.push_back(value); }, argument);
    return fmt::vformat(fmt::string_view(format.data(), format.size()), store);
  } catch (const fmt::format_error&) {
    // A slip in a message must not cost the message.
    return std::string(format);
  }
}

// An exception_ptr shows what it holds only when it is rethrown and caught, hence the throw inside
// the function.
std::string Describe(const std::exception_ptr& error) {
  try {
    if (!error) return "no error";
    std::rethrow_exception(error);
  } catch (const std::exception& exception) {
    int status = 0;
    // The demangled name is allocated with malloc, so std::free must release it. It is null when
    // demangling fails.
    const std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(typeid(exception).name(), nullptr, nullptr, &status), std::free);
    return std::string(name ? name.get() : "exception") + ": " + exception.what();
  } catch (...) { return "an unknown kind of error"; }
}

// What somebody set up ends with the other singles.
struct Settings {
  // Drops the handler and the file, while the Journal itself stays usable for threads that still
  // log.
  ~Settings() {
    SetHandler(nullptr);
    UseFile({});
  }
};

}  // namespace

Journal& Journal::Instance() {
  // Threads may still log while the process ends.
  [[clang::no_destroy]] static Journal journal;
  return journal;
}

std::shared_ptr<spdlog::logger> Journal::MakeLogger(const spdlog::sink_ptr& file) {
  std::vector<spdlog::sink_ptr> sinks{std::make_shared<spdlog::sinks::stderr_color_sink_mt>()};
  if (file) sinks.push_back(file);
  auto logger = std::make_shared<spdlog::logger>("", sinks.begin(), sinks.end());
  logger->set_pattern("%H:%M:%S.%e %^%L%$ %v");
  // The last lines before a crash are the ones that matter.
  logger->flush_on(spdlog::level::info);
  return logger;
}

void Journal::Add(Level level, bool isException, const std::string& text) {
  const std::lock_guard lock(mutex);
  if (!recordings.empty()) {
    recordings.back()->entries.push_back({level, isException, text});
    if (recordings.back()->writing == Recording::Writing::Stops) return;
  }
  // Passed as a finished text, so that braces in it are not taken for placeholders a second time.
  logger->log(LibraryLevel(level), text);
}

template <class Call>
void Journal::TellHandler(Call call) {
  // What a handler logs itself is written, but does not come back to it.
  thread_local bool isInside = false;
  // The flag belongs to the thread, so messages of other threads still reach the handler
  // meanwhile.
  if (isInside) return;
  std::shared_ptr<Handler> receiver;
  {
    // The copy keeps the handler alive through the call even if SetHandler replaces it. The lock
    // ends before the call, because a handler that logs needs the mutex for Add.
    const std::lock_guard lock(mutex);
    receiver = handler;
  }
  if (!receiver) return;
  isInside = true;
  // An exception that escaped would leave the flag set, and this thread would never tell the
  // handler anything again.
  try {
    call(*receiver);
  } catch (...) { Add(Level::Error, false, "The log's handler failed: " + Describe(std::current_exception())); }
  isInside = false;
}

void Write(Level level, std::string_view format, std::span<const Argument> arguments) {
  const std::string text = Fill(format, arguments);
  Journal::Instance().Add(level, false, text);
  Journal::Instance().TellHandler([&](Handler& handler) { handler.OnMessage(level, text); });
}

void Exception(const std::exception_ptr& error, std::string_view where) {
  const std::string place(where);
  Journal::Instance().Add(Level::Error, true, place + ": " + Describe(error));
  Journal::Instance().TellHandler([&](Handler& handler) { handler.OnException(error, place); });
}

void UseFile(const std::filesystem::path& file) {
  spdlog::sink_ptr sink;
  try {
    // Another user of the machine may have left one that cannot be written; the folder is the player's.
    if (access(file.c_str(), F_OK) == 0 && access(file.c_str(), W_OK) != 0) std::filesystem::remove(file);
    // Rotates on opening as well as when the file would pass 4 << 20 = 4194304 bytes, and keeps
    // one older file.
    if (!file.empty()) sink = std::make_shared<spdlog::sinks::rotating_file_sink_mt>(file.native(), mostFileSize, 1, true);
  } catch (const std::exception& error) { return Warn("The log has no file: {}", error.what()); }
  // The lock is taken only below, since the Warn above needs the mutex too. After that failure the
  // present logger stays in use.
  std::shared_ptr<spdlog::logger> logger = Journal::MakeLogger(sink);
  // Brings the Settings into being, whose destructor undoes this setup at the end.
  Single<Settings>();
  const std::lock_guard lock(Journal::Instance().mutex);
  Journal::Instance().logger = std::move(logger);
}

void SetHandler(std::shared_ptr<Handler> handler) {
  Single<Settings>();
  const std::lock_guard lock(Journal::Instance().mutex);
  // The parameter now holds the old handler and releases it after the lock is gone, so that its
  // destructor may log.
  Journal::Instance().handler.swap(handler);
}

Recording::Recording(Writing writing) : writing(writing) {
  const std::lock_guard lock(Journal::Instance().mutex);
  Journal::Instance().recordings.push_back(this);
}

Recording::~Recording() {
  const std::lock_guard lock(Journal::Instance().mutex);
  // Removed by address, so it need not be the innermost one that ends.
  std::erase(Journal::Instance().recordings, this);
}

std::vector<Recording::Entry> Recording::Take() {
  const std::lock_guard lock(Journal::Instance().mutex);
  return std::exchange(entries, {});
}

}  // namespace Engine::Log
