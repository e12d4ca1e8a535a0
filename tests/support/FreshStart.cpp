#include <gtest/gtest.h>

#include "engine/core/Single.h"

namespace {

// Tests do not meet each other: each finds a process that has used nothing.
class FreshStart : public testing::EmptyTestEventListener {
  void OnTestEnd(const testing::TestInfo&) override { Engine::ResetSingles(); }
};

// The names of all tests whose sources lie there, as a filter.
std::string TestsBelow(std::string_view folder) {
  std::string names;
  const testing::UnitTest& all = *testing::UnitTest::GetInstance();
  for (int i = 0; i < all.total_test_suite_count(); ++i) {
    const testing::TestSuite& suite = *all.GetTestSuite(i);
    for (int j = 0; j < suite.total_test_count(); ++j)
      if (const testing::TestInfo& test = *suite.GetTestInfo(j); std::string_view(test.file()).find(folder) != std::string_view::npos)
        names.append(suite.name()).append(".").append(test.name()).append(":");
  }
  return names;
}

}  // namespace

// test_game [FOLDER/] runs the tests below that folder, or all.
int main(int count, char** arguments) {
  testing::InitGoogleTest(&count, arguments);
  if (count > 1) {
    const std::string names = TestsBelow(arguments[1]);
    if (names.empty()) {
      std::cerr << "there are no tests below " << arguments[1] << '\n';
      return 2;
    }
    testing::GTEST_FLAG(filter) = names;
  }
  testing::UnitTest::GetInstance()->listeners().Append(new FreshStart());
  return RUN_ALL_TESTS();
}
