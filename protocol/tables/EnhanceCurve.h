#pragma once
#include "protocol/tables/Growth.h"

namespace Radez::QV::Protocol {

// How a stat rises from the first level to the last. What does not depend on the level is worked out once.
class EnhanceCurve {
public:
  EnhanceCurve(std::uint32_t paramMax, std::uint32_t paramMin, std::uint32_t maxLevel, std::uint32_t minLevel, float coefficient);
  static EnhanceCurve Of(const GrowthStage& stage, Stat stat, std::uint16_t maxLevel);

  std::int32_t OnLevel(std::int32_t level) const { return OnLevel(level, PowerOf(level, coefficient)); }
  // For who asks very often: the power is the costly part, and all curves of one coefficient share it.
  static float PowerOf(std::int32_t level, float coefficient);
  std::int32_t OnLevel(std::int32_t level, float power) const;

private:
  std::uint32_t paramMax, paramMin, minLevel;
  float coefficient;
  float slope = 0, base = 0;
  bool isStep;  // nothing lies between its ends
};

}  // namespace Radez::QV::Protocol
