/*
 * Checks that loading a resource that does not exist ends in the error handler of its stream with
 * an AssetNotFoundException, within five frames and without delivering a value.
 */
#include "game/app/bundles/ObservableResources.h"

#include <gtest/gtest.h>

#include "engine/core/FrameLoop.h"

namespace Radez::QV {
namespace {

TEST(ObservableResources, AMissingOneIsAnErrorOfItsStream) {
  std::exception_ptr error;
  ObservableResources::LoadAsync<Engine::DataFile>("Nowhere").Subscribe([](const auto&) { FAIL(); },
                                                                        [&](std::exception_ptr told) { error = told; });
  Engine::FrameLoop::Steps(5);
  ASSERT_TRUE(error);
  EXPECT_THROW(std::rethrow_exception(error), Exceptions::AssetNotFoundException);
}

}  // namespace
}  // namespace Radez::QV
