#include "tools/sound/Synthesizer.h"

#include <iterator>

#include "engine/data/Errors.h"
#include "engine/data/Text.h"

namespace Radez::QV::Tools {

REGISTER(SoundSheetDrawing)

namespace {

constexpr float fullTurn = 6.2831853f;

struct Note {
  float start, length;  // in beats
  int key;              // half steps above C of octave 0
};

int KeyOf(std::string_view name, int octave) {
  static constexpr std::string_view letters = "C D EF G A B";
  const std::size_t step = name.empty() ? std::string_view::npos : letters.find(name[0]);
  if (step == std::string_view::npos || name[0] == ' ') throw Engine::FormatError(std::string(name), "this is no note");
  int key = static_cast<int>(step);
  name.remove_prefix(1);
  if (name.starts_with('#'))
    ++key, name.remove_prefix(1);
  else if (name.starts_with('b'))
    --key, name.remove_prefix(1);
  if (const auto own = Engine::Parse<int>(name)) octave = *own;
  return octave * 12 + key;
}

std::vector<std::string> Words(const std::string& text) {
  std::istringstream stream(text);
  return {std::istream_iterator<std::string>(stream), {}};
}

// Its tones, lowest first; beyond the third they go on an octave higher.
int ToneOf(const std::string& chord, int step, int octave) {
  const bool isMinor = chord.ends_with('m');
  const int tones[] = {0, isMinor ? 3 : 4, 7};
  return KeyOf(isMinor ? chord.substr(0, chord.size() - 1) : chord, octave) + tones[step % 3] + step / 3 * 12;
}

std::vector<Note> ReadNotes(const Tune& tune, const Voice& voice, float& beat) {
  const bool namesSteps = voice.notes.find_first_of("ABCDEFG") == std::string::npos;
  std::vector<std::string> chords = Words(voice.chords.empty() && namesSteps ? tune.chords : voice.chords);
  if (chords.empty()) chords.emplace_back();
  const std::vector<std::string> words = Words(voice.notes);
  std::vector<Note> notes;
  beat = voice.start;
  for (std::size_t round = 0; round < chords.size() * std::max(voice.times, 0); ++round)
    for (const std::string& word : words) {
      if (word == "|") {
        if (std::abs(std::remainder(beat, 4)) < 0.01f) continue;
        throw Engine::FormatError(tune.name, "bar " + std::to_string(std::lround(beat / 4)) + " of a voice has not four beats");
      }
      const std::string& chord = chords[round % chords.size()];
      const auto slash = word.find('/');
      const float length = slash == std::string::npos ? 1 : Engine::Parse<float>(word.substr(slash + 1)).value_or(0);
      if (!(length > 0)) throw Engine::FormatError(word, "expected its beats behind the slash");
      std::istringstream together(word.substr(0, slash));
      for (std::string name; std::getline(together, name, '+') && name != "-";)
        notes.push_back(
            {beat, length, chord.empty() ? KeyOf(name, voice.octave) : ToneOf(chord, Engine::Parse<int>(name).value_or(0), voice.octave)});
      beat += length;
    }
  return notes;
}

// Hiss, and the same through a filter that rings at a pitch.
class Hiss {
public:
  float White() {
    state = state * 1664525u + 1013904223u;
    return static_cast<float>(state >> 8) / 8388608.0f - 1;
  }
  float About(float step) {
    step = std::min(step, 1.0f);
    low += step * band;
    band += step * (White() - low - 0.7f * band);
    return band * 0.5f / std::sqrt(step);
  }

private:
  std::uint32_t state = 1;
  float low = 0, band = 0;
};

// How a tone swells and fades, and what it is made of, `age` seconds after its start.
float Sound(Timbre timbre, float phase, float step, float age, float length, float rings, Hiss& hiss) {
  const auto fade = [&](float span) { return std::exp(-age / (span * rings)); };
  const auto swell = [&](float attack, float release) {
    return std::min(age / attack, 1.0f) * (age < length ? 1 : std::max(0.0f, 1 - (age - length) / release));
  };
  switch (timbre) {
    case Timbre::Bell:
      return (std::sin(phase) + 0.5f * std::sin(phase * 2.76f) * fade(0.15f) + 0.25f * std::sin(phase * 5.4f) * fade(0.06f)) * fade(0.5f) *
             std::min(age / 0.002f, 1.0f);
    case Timbre::String:
      return (std::sin(phase) + 0.45f * std::sin(phase * 2) + 0.25f * std::sin(phase * 3) * fade(0.2f) +
              0.12f * std::sin(phase * 4) * fade(0.1f)) *
             0.7f * fade(0.45f) * std::min(age / 0.004f, 1.0f);
    case Timbre::Flute: return (std::sin(phase + 0.15f * std::sin(age * 32)) + 0.12f * std::sin(phase * 2)) * swell(0.06f, 0.12f);
    case Timbre::Pad: return (std::sin(phase) + std::sin(phase * 1.004f) + 0.3f * std::sin(phase * 2.003f)) * 0.4f * swell(0.5f, 0.7f);
    case Timbre::Drum: return std::sin(phase * std::exp(-age * 6)) * fade(0.12f);
    case Timbre::Brass:
      // Bright as it is blown, then rounder.
      return std::sin(phase + (1.1f + 0.9f * fade(0.12f)) * swell(0.04f, 0.1f) * std::sin(phase) +
                      std::min(age, 0.4f) * std::sin(age * 34)) *
             0.8f * swell(0.02f, 0.08f);
    case Timbre::Bass:
      return std::sin(phase + (0.7f + 1.2f * fade(0.08f)) * std::sin(phase)) * (0.55f + 0.45f * fade(0.2f)) * swell(0.006f, 0.03f);
    case Timbre::Snare: return hiss.About(0.9f) * 1.6f * fade(0.06f) + 0.6f * std::sin(phase) * fade(0.03f);
    case Timbre::Wind:
      return hiss.About(step) * 1.5f * std::min(age / length, 1.0f) * (age < length ? 1 : std::exp((length - age) / (0.2f * rings)));
    case Timbre::Noise: break;
  }
  return hiss.White() * fade(0.08f);
}

std::vector<float> SoundNote(const Voice& voice, int key, float length) {
  std::vector<float> samples(static_cast<std::size_t>((length + 1.2f * voice.rings) * Recording::Rate));
  const double glide = std::exp2(static_cast<double>(voice.slide) / Recording::Rate);
  double step = fullTurn * 440 * std::exp2((key - 57) / 12.0) / Recording::Rate, phase = 0;
  Hiss hiss;
  for (std::size_t i = 0; i < samples.size(); ++i) {
    phase += step *= glide;
    const float age = static_cast<float>(i) / Recording::Rate, left = static_cast<float>(samples.size() - i) / Recording::Rate;
    samples[i] = Sound(voice.timbre, static_cast<float>(phase), static_cast<float>(step), age, length, voice.rings, hiss) * voice.volume *
                 std::min(left / 0.05f, 1.0f);
  }
  return samples;
}

// A few echoes, each duller than the sound. Music hears its own end at its start.
void AddHall(std::vector<float>& samples, float amount, bool loops) {
  std::vector<float> dull(samples.size());
  float last = 0;
  for (std::size_t i = 0; i < samples.size(); ++i) dull[i] = last += 0.35f * (samples[i] - last);
  for (const float delay : {0.031f, 0.057f, 0.089f, 0.131f, 0.187f, 0.263f, 0.359f, 0.487f}) {
    const auto shift = static_cast<std::size_t>(delay * Recording::Rate);
    const float gain = amount * 0.5f * std::exp(-3 * delay);
    for (std::size_t i = 0; i < samples.size() && (loops || i + shift < samples.size()); ++i)
      samples[(i + shift) % samples.size()] += dull[i] * gain;
    amount = -amount;  // so that the low notes do not pile up
  }
}

}  // namespace

void Proofread(const Tune& tune) {
  if (!(tune.tempo > 0)) throw Engine::FormatError(tune.name, "expected a tempo above 0");
  for (const Voice& voice : tune.voices) {
    if (!(voice.rings > 0)) throw Engine::FormatError(tune.name, "expected `rings` above 0");
    float beats = 0;
    ReadNotes(tune, voice, beats);
  }
}

Recording Play(const Tune& tune) {
  const float beat = 60 / tune.tempo;
  std::vector<std::vector<Note>> notes;
  float end = 0;
  for (const Voice& voice : tune.voices) {
    float beats = 0;
    notes.push_back(ReadNotes(tune, voice, beats));
    end = std::max(end, beats * beat + (tune.isMusic ? 0 : 1.2f * voice.rings));
  }
  Recording recording;
  recording.Samples.resize(std::max<std::size_t>(static_cast<std::size_t>(end * Recording::Rate), 1));
  for (std::size_t number = 0; number < notes.size(); ++number) {
    std::map<std::pair<int, float>, std::vector<float>> sounded;  // a voice has few different notes
    for (const Note& note : notes[number]) {
      std::vector<float>& samples = sounded[{note.key, note.length}];
      if (samples.empty()) samples = SoundNote(tune.voices[number], note.key, note.length * beat);
      auto place = static_cast<std::size_t>(note.start * beat * Recording::Rate);
      for (const float sample : samples) {
        if (place >= recording.Samples.size() && !tune.isMusic) break;
        if (place >= recording.Samples.size()) place = 0;
        recording.Samples[place++] += sample;
      }
    }
  }
  if (tune.hall > 0) AddHall(recording.Samples, tune.hall, tune.isMusic);
  float loudest = 0.01f;
  for (const float sample : recording.Samples) loudest = std::max(loudest, std::abs(sample));
  const float gain = std::min(1.0f, 0.9f / loudest);
  for (std::size_t i = 0; i < recording.Samples.size(); ++i) {
    // No click at the end of what does not go on.
    const float left = static_cast<float>(recording.Samples.size() - i) / Recording::Rate;
    recording.Samples[i] *= gain * (tune.isMusic ? 1 : std::min(left / 0.02f, 1.0f));
  }
  return recording;
}

Engine::Bytes Recording::ToWav() const {
  Engine::Bytes file;
  const auto add = [&file](const auto& value) {
    const auto bytes = std::as_bytes(std::span(&value, 1));
    file.insert(file.end(), bytes.begin(), bytes.end());
  };
  const auto addText = [&file](std::string_view text) {
    const auto bytes = Engine::AsBytes(text);
    file.insert(file.end(), bytes.begin(), bytes.end());
  };
  const auto size = static_cast<std::uint32_t>(Samples.size() * 2);
  addText("RIFF");
  add(size + 36);
  addText("WAVEfmt ");
  add(std::uint32_t(16));
  add(std::uint16_t(1));  // plain numbers
  add(std::uint16_t(1));  // one channel
  add(std::uint32_t(Rate));
  add(std::uint32_t(Rate * 2));
  add(std::uint16_t(2));
  add(std::uint16_t(16));
  addText("data");
  add(size);
  std::vector<std::int16_t> numbers;
  for (const float sample : Samples) numbers.push_back(static_cast<std::int16_t>(std::clamp(sample, -1.0f, 1.0f) * 32000));
  const auto bytes = std::as_bytes(std::span(numbers));
  file.insert(file.end(), bytes.begin(), bytes.end());
  return file;
}

}  // namespace Radez::QV::Tools
