#pragma once
#include "protocol/Keys.h"

namespace Radez::QV::Protocol {

// While a test runs, client and server use these keys instead of those of the build: for results that are written in the test.
struct FixedKeys {
  static constexpr std::string_view Pad =
      "97d64d8e8eaf870831420865eb47fdc4fdff7ccb34f8e65b042a1551ac1fd0e09b3a8b0c0d26a3ec3883beb87c796d532c04666b9add4e3c2e4356633f86f4f1"
      "5fa9d39429b2aa555162536aa25ed25c8af1471d183457659d44cdc1d4a861817ad1a0599609f784f78e07000ca010feb3f05381c3b2cc2d48901a1470db4135"
      "a8ef28453ce29327ec475ea06673251f8970cdf45c3d5b52b7e0e099c435b1f02e6d5f22b4bfe6d3d3e6bdddf7e95fe3f1df5b6b42504c4ebcefa2f9e421c0ac"
      "05449b5ed9354059c96fa018010d39078a1eee53bd249c740bb3156e54fde1ea1da35922b84f3786e3cf29c1372f7e27842eb961b0b0a847a0a4434c2479e348";

  FixedKeys() {
    UseKeys(
        {.ApplicationPad = Pad, .VectorOffset = 0x9e3779b9, .KeyStep = 77, .UserKey = 0x10203040, .MasterData = 0x81b2c3d4, .UserData = 7});
  }
};

}  // namespace Radez::QV::Protocol
