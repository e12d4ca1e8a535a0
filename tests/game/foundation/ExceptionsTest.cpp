/*
 * Checks that log lines of the game's exceptions are recognised by their beginning, and that an
 * exception keeps its message and its cause.
 */
#include "game/foundation/Exceptions.h"

#include <gtest/gtest.h>

namespace Radez::QV::Exceptions {
namespace {

TEST(Exceptions, OfTheGameAreKnownByTheFirstWordOfTheirLogLine) {
  EXPECT_TRUE(QVException::IsQVExceptionLog("ScreenException: 現在遷移中のため、遷移できません"));
  EXPECT_TRUE(QVException::IsQVExceptionLog("SceneException"));
  // A known name further back does not count, nor does the name of the base class.
  for (const char* line : {"", ": SceneException", "QVException: x", "std::bad_alloc: x", "x SceneException: y"})
    EXPECT_FALSE(QVException::IsQVExceptionLog(line)) << line;
}

TEST(Exceptions, KeepWhatLedToThem) {
  const ArenaException error("no lobby", std::make_exception_ptr(std::runtime_error("offline")));
  EXPECT_THROW(std::rethrow_exception(error.Inner()), std::runtime_error);
  // The message is compared as a std::string, since two char pointers would be compared by
  // address.
  EXPECT_EQ(static_cast<const QVError&>(error).what(), std::string("no lobby"));
}

}  // namespace
}  // namespace Radez::QV::Exceptions
