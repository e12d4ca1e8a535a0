#pragma once
// Plays what content/sounds describes: bells, plucked strings, breath, brass, drums and noise.
#include "engine/core/Asset.h"
#include "engine/data/Bytes.h"

namespace Radez::QV::Tools {

// Wind is noise that swells and fades about its note: swings, gusts, rumbles.
enum class Timbre : std::uint8_t { Bell, String, Flute, Pad, Drum, Noise, Brass, Bass, Snare, Wind };
ENUM_NAMES(Timbre, Bell, String, Flute, Pad, Drum, Noise, Brass, Bass, Snare, Wind)

// Notes one after the other: "C5 E5/2 -/4": a name with its octave, after the slash its length in beats; "-" rests, "C4+E4" sounds
// together, and "|" says that a bar of four beats ends here. With chords, the notes are their steps: chords "Am F C G" and notes "0 2 1 2"
// pluck each chord in turn. All of it is played so many `times`; a slide is in octaves a second.
struct Voice {
  FIELDS(Voice, (Timbre, timbre), (std::string, notes), (std::string, chords), (int, octave, 4), (float, volume, 0.5f), (float, start),
         (float, rings, 1), (float, slide), (int, times, 1))
};

// A voice without chords of its own that names steps takes those of the tune. `hall` is how much the room answers. With a `file`, an OGG
// beside the description, nothing is synthesized.
struct Tune {
  FIELDS(Tune, (std::string, name), (std::string, category, "SE"), (bool, isMusic), (bool, isPausable), (float, tempo, 120),
         (std::vector<Voice>, voices), (float, volume, 1), (std::string, chords), (float, hall), (std::string, file))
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

// Raises the FormatError that playing it would.
void Proofread(const Tune& tune);
// Music ends where it begins again: what still rings is heard over its start.
Recording Play(const Tune& tune);

}  // namespace Radez::QV::Tools
