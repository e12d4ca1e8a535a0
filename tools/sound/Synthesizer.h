#pragma once
// Plays what content/sounds describes: bells, plucked strings, breath and noise.
#include "engine/core/Asset.h"
#include "engine/data/Bytes.h"

namespace Radez::QV::Tools {

enum class Timbre : std::uint8_t { Bell, String, Flute, Pad, Drum, Noise };
ENUM_NAMES(Timbre, Bell, String, Flute, Pad, Drum, Noise)

// Notes one after the other: "C5 E5/2 -/4": a name with its octave, after the slash its length in beats; "-" rests. With chords, the notes
// are their steps: chords "Am F C G" and notes "0 2 1 2" pluck each chord in turn.
struct Voice {
  FIELDS(Voice, (Timbre, timbre), (std::string, notes), (std::string, chords), (int, octave, 4), (float, volume, 0.5f), (float, start),
         (float, rings, 1), (float, slide))
};

struct Tune {
  FIELDS(Tune, (std::string, name), (std::string, category, "SE"), (bool, isMusic), (bool, isPausable), (float, tempo, 120),
         (std::vector<Voice>, voices), (float, volume, 1))
};

struct SoundSheetDrawing : Engine::Asset {
  FIELDS(SoundSheetDrawing, (std::vector<Tune>, cues))
};

struct Recording {
  std::vector<float> Samples;
  static constexpr int Rate = 22050;
  float Length() const { return static_cast<float>(Samples.size()) / Rate; }
  Engine::Bytes ToWav() const;
};

// Music ends where it begins again: what still rings is heard over its start. A note that cannot be read raises a FormatError.
Recording Play(const Tune& tune);

}  // namespace Radez::QV::Tools
