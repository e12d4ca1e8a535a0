#pragma once
#include "tools/OutputFolder.h"

namespace Radez::QV::Tools {

// While it lives, the game's rows are those that have just been packed, and its player is a new one.
class Device {
public:
  explicit Device(const OutputFolder& output);
  ~Device();
  Device(const Device&) = delete;

private:
  Path dataBefore, cacheBefore, folder;
};

}  // namespace Radez::QV::Tools
