#pragma once
#include "tools/sound/Synthesizer.h"

namespace Radez::QV::Tools {

// Writes one note of a voice, as long as it rings. Two takes of many players at once differ, and sound wide beside each other.
void SoundNote(std::vector<float>& samples, const Voice& voice, int key, float seconds, int rate, int take);
bool IsOfMany(Timbre timbre);

}  // namespace Radez::QV::Tools
