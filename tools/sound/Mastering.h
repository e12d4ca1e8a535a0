#pragma once
#include "tools/sound/Synthesizer.h"

namespace Radez::QV::Tools {

// How loud all music is, and how loud an ear finds a recording, in decibels below a full tone.
inline constexpr float MusicLoudness = -15;
float LoudnessOf(const Recording& recording);

// The walls' answer to a sound, another on each side. Where it `loops`, the end is still heard at the start.
void AddHall(Recording& recording, const std::vector<float>& sound, float amount, bool loops);

// Music that loops gets more of what is high, so that it does not sound as if behind a curtain.
void AddAir(Recording& recording);

}  // namespace Radez::QV::Tools
