#pragma once
#include "tools/sound/Synthesizer.h"

namespace Radez::QV::Tools {

// One note of a voice, as long as it rings. Two takes of many players at once differ, and sound wide beside each other.
std::vector<float> SoundNote(const Voice& voice, int key, float seconds, int rate, int take = 0);
bool IsOfMany(Timbre timbre);

}  // namespace Radez::QV::Tools
