#pragma once
#include "engine/core/Asset.h"

namespace Radez::QV::Battle::Adjusters {

// How much is made ahead while the loading screen still stands, so that the first blows make nothing.
class PerformanceTuner : public Engine::Asset {
public:
  FIELDS(PerformanceTuner, (std::int32_t, PreloadHitEffectNum, 10), (std::int32_t, PreloadSkillEffectNum, 1),
         (std::int32_t, PreloadItemNum, 10), (std::int32_t, PreloadDamageUINum, 10),
         (std::int32_t, IntervalCount, 10))  // one more than so many objects are made in a frame
};

// How the copy of another client's actor follows it: from the larger distance on it jumps, below the smaller one it stays.
class SynchronizeSettings : public Engine::Asset {
public:
  FIELDS(SynchronizeSettings, (float, SqrMaxMoveDistance, 9.0f), (float, SqrMinMoveDistance, 0.1f),
         (float, BlastCutRate, 0.5f))  // the share of a blast that the others are told of
};

class MemberChangeAdjuster : public Engine::Asset {
public:
  FIELDS(MemberChangeAdjuster, (float, CoolTime))  // seconds of real time
};

}  // namespace Radez::QV::Battle::Adjusters
