#pragma once
// Plays what content/sounds describes: a small orchestra, drums and noises.
#include "engine/core/Asset.h"
#include "engine/data/Bytes.h"

namespace Radez::QV::Tools {

// Bell, Celesta and Mallet are struck, String and Harp plucked, Flute and Brass blown, Bow, Choir, Horn and Trumpet are many at once; a
// Singer calls alone, "ah", "oh", "oo". Wind is noise that swells and fades about its note: swings, gusts, rumbles. A Harp does not slide.
enum class Timbre : std::uint8_t {
  Bell,
  String,
  Flute,
  Pad,
  Drum,
  Noise,
  Brass,
  Bass,
  Snare,
  Wind,
  Harp,
  Celesta,
  Mallet,
  Bow,
  Choir,
  Horn,
  Trumpet,
  Hat,
  Cymbal,
  Singer
};
ENUM_NAMES(Timbre, Bell, String, Flute, Pad, Drum, Noise, Brass, Bass, Snare, Wind, Harp, Celesta, Mallet, Bow, Choir, Horn, Trumpet, Hat,
           Cymbal, Singer)

// Notes one after the other: "C5 E5/2 -/4": a name with its octave, after the slash its length in beats; "-" rests, "C4+E4" sounds
// together, "C5!" is loud and "C5." soft, and "|" says that a bar ends here. "0 1 2" are the tones of the chord that sounds then, from "3"
// on an octave higher, "s" its colour (the seventh, or what else it has), "b" its bass and ">" a step that leads to the next one's. They go
// on with the chord when it changes, and where there is a "b", each chord begins with it.
// A voice that `isNear` keeps each tone within the octave above its own, so that chords lead into one another. A slide is in octaves a
// second, a pan from -1, left, to 1. Who sings with a `throat` above 1 has a smaller one: a child's is 1.3, a giant's 0.7.
struct Voice {
  FIELDS(Voice, (Timbre, timbre), (std::string, notes), (int, octave, 4), (float, volume, 0.5f), (float, rings, 1), (float, slide),
         (float, pan), (bool, isNear), (float, throat, 1))
};

// Music is made of parts, which come in the order of its `form`: "A B A/0.8 C+3/0.6>1", the second time softer, and C three half steps
// higher than written, and growing. In chords and notes, "[AC]" says that what follows is for these parts; without a mark it is for all.
// Chords, "Am F/2 G7:B/2", last a bar, and give each part its length. Notes are repeated until it is full; those without bars are a figure,
// which may be cut off. What stands behind a "~" comes once, at the part's end: "G2 G2 ~ G2/0.5 G2/0.5 G2!" leads on to the next one.
// `hall` is how much the room answers, `swing` how late every second half beat comes, and `raised` by how many half steps all of it is
// higher than written. A cue that is played at every moment, as a number counts, `rests` for so many seconds before it is heard again. With
// a `file`, an OGG beside the description, nothing is synthesized.
struct Tune {
  FIELDS(Tune, (std::string, name), (std::string, category, "SE"), (bool, isMusic), (bool, isPausable), (float, tempo, 120),
         (std::vector<Voice>, voices), (float, volume, 1), (std::string, chords), (float, hall), (std::string, file),
         (std::string, form, "A"), (int, bar, 4), (float, swing), (int, raised), (float, rests))
};

struct SoundSheetDrawing : Engine::Asset {
  FIELDS(SoundSheetDrawing, (std::vector<Tune>, cues))
};

// Music, and all that sounds in a hall, has two sides, whose samples take turns.
struct Recording {
  std::vector<float> Samples;
  int Channels = 1, Rate = 44100;
  float Length() const { return static_cast<float>(Samples.size()) / static_cast<float>(Channels * Rate); }
  Engine::Bytes ToWav() const;
};

// In seconds. Raises the FormatError that playing it would.
float LengthOf(const Tune& tune);
// Music ends where it begins again: what still rings is heard over its start. All of it is equally loud.
Recording Play(const Tune& tune);

}  // namespace Radez::QV::Tools
