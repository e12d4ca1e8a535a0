/*
 * Checks the log's placeholders, its handler and its file. The fixture records what is logged, so
 * the tests compare texts and leave levels aside. A message goes to the recording and to the
 * handler, and what a handler logs or throws is recorded without going back to it.
 */
#include "engine/data/Log.h"

#include <gmock/gmock.h>

#include <thread>

#include "engine/data/Files.h"
#include "tests/support/TemporaryFolders.h"

namespace Engine {
namespace {

using testing::ElementsAre;

class LogTest : public testing::Test {
protected:
  std::vector<std::string> Logged() {
    std::vector<std::string> texts;
    for (const Log::Recording::Entry& entry : recording.Take()) texts.push_back(entry.Text);
    return texts;
  }

  Log::Recording recording;
};

struct Listener : Log::Handler {
  std::vector<std::string> heard;
  void OnMessage(Log::Level, const std::string& message) override {
    heard.push_back(message);
    // Logging from inside the handler would call it again without end if the log let it; the
    // exception below must not reach the caller of Info either.
    Log::Info("heard");
    throw std::runtime_error("deaf");
  }
  void OnException(const std::exception_ptr&, const std::string& where) override { heard.push_back(where); }
};

TEST_F(LogTest, FillsItsPlaceholdersAndNeverThrows) {
  // A uint8_t is written as a number, not as the letter A, and a path without quotes.
  Log::Info("{} {} {} {} {}", std::uint8_t{65}, -1, true, 0.5f, std::filesystem::path("/a"));
  // A pattern that is broken or lacks values is logged as it stands, since an exception from a log
  // line would hurt the caller.
  Log::Warn("{} of {", "one");
  Log::Error("{}");
  Log::Info("no {placeholder}");
  EXPECT_THAT(Logged(), ElementsAre("65 -1 true 0.5 /a", "{} of {", "{}", "no {placeholder}"));
}

TEST_F(LogTest, TheHandlerHearsAllButItself) {
  const auto listener = std::make_shared<Listener>();
  Log::SetHandler(listener);
  Log::Info("one");
  Log::Exception(std::make_exception_ptr(FormatError("field", "wrong")), "a table");
  Log::SetHandler(nullptr);
  Log::Info("two");
  EXPECT_THAT(listener->heard, ElementsAre("one", "a table"));
  // Message "one" leaves three records: itself, the handler's own "heard", and the failure. Only
  // the first reached the handler.
  EXPECT_THAT(Logged(), ElementsAre("one", "heard", "The log's handler failed: std::runtime_error: deaf",
                                    "a table: Engine::FormatError: field: wrong", "two"));
}

TEST_F(LogTest, WritesAFileFromAllThreads) {
  const TemporaryFolders folders;
  const Path file = Folders::Cache() / "log.txt";
  Log::UseFile(file);
  {
    const Log::Recording also(Log::Recording::Writing::GoesOn);
    // Declared after the recording, the threads are joined before it ends, and before the file is
    // closed and read.
    std::vector<std::jthread> threads;
    for (int thread = 0; thread < 2; ++thread)
      threads.emplace_back([] {
        for (int line = 0; line < 5; ++line) Log::Info("line {}", line);
      });
  }
  Log::UseFile({});
  const std::string text = ReadText(file);
  // Two threads with five lines give ten line ends. Their order is left open.
  EXPECT_EQ(std::count(text.begin(), text.end(), '\n'), 10);
}

}  // namespace
}  // namespace Engine
