#pragma once
#include "tools/sound/Synthesizer.h"

namespace Radez::QV::Tools {

// Writes one note of a voice, as long as it rings. Two takes of many players at once differ, and sound wide beside each other.
void SoundNote(std::vector<float>& samples, const Voice& voice, int key, float seconds, int rate, int take);
bool IsOfMany(Timbre timbre);
// What is above the first overtones of such a note: the part that grows fastest as one plays louder.
void TakeOvertones(std::vector<float>& overtones, const std::vector<float>& sound, int key, int rate);

}  // namespace Radez::QV::Tools
