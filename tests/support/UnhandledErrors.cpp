#include <gtest/gtest.h>

#include "engine/data/Log.h"

namespace {

// Fails a test in which an error was logged that nobody handled. A test that provokes one has a Log::Recording of its own.
class UnhandledErrors : public testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override { recording.emplace(Engine::Log::Recording::Writing::GoesOn); }
  void OnTestEnd(const testing::TestInfo&) override {
    for (const Engine::Log::Recording::Entry& entry : recording->Take())
      if (entry.IsException) ADD_FAILURE() << entry.Text;
    recording.reset();
  }

  std::optional<Engine::Log::Recording> recording;
};

[[maybe_unused]] const bool isListening = [] {
  testing::UnitTest::GetInstance()->listeners().Append(new UnhandledErrors());
  return true;
}();

}  // namespace
