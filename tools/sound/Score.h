#pragma once
#include "tools/sound/Synthesizer.h"

namespace Radez::QV::Tools {

struct Note {
  float Start, Length;  // in beats
  int Key;              // half steps above C of octave 0
  float Weight;         // 1 on the first beat of a bar
};

// What a voice plays in the whole tune, and how many beats that takes with its rests. A mistake in the text is a FormatError.
struct Score {
  std::vector<Note> Notes;
  float Beats = 0;
};
Score ReadScore(const Tune& tune, const Voice& voice);

}  // namespace Radez::QV::Tools
