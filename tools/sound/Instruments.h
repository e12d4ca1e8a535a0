#pragma once
#include "tools/sound/Synthesizer.h"

namespace Radez::QV::Tools {

// How a note is played. With a force of 1 it sounds as its instrument does; a softer one is darker and begins more slowly. Two takes of
// many players at once differ, and sound wide beside each other; so do those of a blow, which come in turn. A choir sings "ah", "oh" and
// "oo" in turn.
struct Manner {
  int Take = 0;
  float Force = 1;
  int Vowel = 0;
};

// Writes one note of a voice, as long as it rings.
void SoundNote(std::vector<float>& samples, const Voice& voice, int key, float seconds, int rate, const Manner& manner);
bool IsOfMany(Timbre timbre);
bool IsStruck(Timbre timbre);  // a drum, whose blows have so many takes
inline constexpr int TakesOfBlows = 4;
bool Sings(Timbre timbre);

}  // namespace Radez::QV::Tools
