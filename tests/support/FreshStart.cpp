#include <gtest/gtest.h>

#include "engine/core/Single.h"

namespace {

// Tests do not meet each other: each finds a process that has used nothing.
class FreshStart : public testing::EmptyTestEventListener {
  void OnTestEnd(const testing::TestInfo&) override { Engine::ResetSingles(); }
};

}  // namespace

int main(int count, char** arguments) {
  testing::InitGoogleTest(&count, arguments);
  testing::UnitTest::GetInstance()->listeners().Append(new FreshStart());
  return RUN_ALL_TESTS();
}
