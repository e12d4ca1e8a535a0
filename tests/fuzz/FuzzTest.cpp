#include "tests/fuzz/targets/Target.h"

namespace Radez::QV::Fuzz {
namespace {

// A seed that is turned down at the door would leave all behind it untried.
TEST(Fuzz, EveryTargetTakesMostOfItsSeeds) {
  for (const auto& [name, target] : Target::All()) {
    SCOPED_TRACE(name);
    const Inputs seeds = target->Seeds();
    const auto taken = std::ranges::count_if(seeds, [target = target](const std::string& seed) { return target->Read(seed); });
    EXPECT_GT(2 * taken, std::ssize(seeds));
  }
}

}  // namespace
}  // namespace Radez::QV::Fuzz
