#pragma once
#include "tools/sound/Synthesizer.h"

namespace Radez::QV::Tools {

// How loud all music is, and how loud an ear finds a recording, in decibels below a full tone.
inline constexpr float MusicLoudness = -15;
float LoudnessOf(const Recording& recording);

// The walls' answer to a sound, in stereo. Where it `loops`, the end is still heard at the start.
void AddHall(std::array<std::vector<float>, 2>& sides, const std::vector<float>& sound, float amount, int rate, bool loops);

}  // namespace Radez::QV::Tools
