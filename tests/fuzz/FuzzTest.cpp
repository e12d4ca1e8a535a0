/*
 * Puts the fuzzer's targets through plain tests, without libFuzzer: each reads its own seeds, then
 * a fixed list of inputs is read and each verdict is compared with the one written beside it.
 */
#include "engine/render/ImageFile.h"
#include "protocol/api/Endpoint.h"
#include "tests/fuzz/targets/Target.h"

namespace Radez::QV::Fuzz {
namespace {

// A seed that is turned down at the door would leave all behind it untried.
TEST(Fuzz, EveryTargetTakesMostOfItsSeeds) {
  for (const auto& [name, target] : Target::All()) {
    SCOPED_TRACE(name);
    const Inputs seeds = target->Seeds();
    const auto taken = std::ranges::count_if(seeds, [target = target](const std::string& seed) { return target->Read(seed); });
    // Of five seeds three must be taken; a target without seeds fails too, as 0 is not above 0.
    EXPECT_GT(2 * taken, std::ssize(seeds));
  }
}

TEST(Fuzz, WhatWasOnceFoundDoesNoHarm) {
  const auto answerWith = [](Protocol::MetaData meta) {
    return Joined("200 /users/login 1", Engine::Pack(Protocol::ResponseBase{.Meta = meta}));
  };
  Engine::Bytes vastPicture = Engine::EncodePng({1, 1, {0, 0, 0, 0}});
  // Each is four bytes, highest first, so 1 becomes 0xFF01 or 65281, and 65281 * 65281 * 4 bytes
  // are 17 GB. The target mends the sum that this breaks.
  vastPicture[18] = vastPicture[22] = std::byte{0xFF};  // of its width and its height
  const struct {
    const char *What, *Target;
    std::string Input;
    bool IsTaken;
  } findings[] = {
      {"a key of bundles that is no name", "answers", answerWith({.NewAssetBundleKey = ".."}), false},
      {"the end of time", "answers", answerWith({.Now = INT64_MAX}), true},
      {"a picture of 17 GB", "assets", Joined(".png", vastPicture), false},
      {"louder than loud", "preferences", R"({"Radez.QV.Option.Sound.CV":2.0})", true},
      {"a quality that there is not", "preferences", R"({"Radez.QV.Option.Graphic.Quality":7})", true},
  };
  for (const auto& [what, target, input, isTaken] : findings) {
    SCOPED_TRACE(what);
    EXPECT_EQ(Target::All().at(target)->Read(input), isTaken);
  }
}

}  // namespace
}  // namespace Radez::QV::Fuzz
