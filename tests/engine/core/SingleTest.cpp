#include "engine/core/Single.h"

#include <gtest/gtest.h>

#include <thread>

namespace Engine {
namespace {

// The packer's threads all ask for the keys with their first table.
TEST(SingleTest, ThreadsThatAskAtOnceGetTheSameOne) {
  struct Slow {
    Slow() { std::this_thread::sleep_for(std::chrono::milliseconds(20)); }
  };
  std::vector<const Slow*> found(8);
  std::vector<std::jthread> threads;
  for (const Slow*& each : found) threads.emplace_back([&each] { each = &Single<Slow>(); });
  threads.clear();
  for (const Slow* each : found) EXPECT_EQ(each, &Single<Slow>());
}

}  // namespace
}  // namespace Engine
