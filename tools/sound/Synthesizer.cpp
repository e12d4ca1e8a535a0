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

std::vector<Note> ReadNotes(const Voice& voice) {
  std::vector<Note> notes;
  float beat = voice.start;
  const std::vector<std::string> chords = voice.chords.empty() ? std::vector<std::string>{""} : Words(voice.chords);
  for (const std::string& chord : chords)
    for (const std::string& word : Words(voice.notes)) {
      const auto slash = word.find('/');
      const std::string name = word.substr(0, slash);
      const float length = slash == std::string::npos ? 1 : Engine::Parse<float>(word.substr(slash + 1)).value_or(1);
      if (name != "-")
        notes.push_back(
            {beat, length, chord.empty() ? KeyOf(name, voice.octave) : ToneOf(chord, Engine::Parse<int>(name).value_or(0), voice.octave)});
      beat += length;
    }
  return notes;
}

// How a tone swells and fades, and what it is made of, `age` seconds after its start.
float Sound(Timbre timbre, float phase, float age, float length, float rings, std::uint32_t& noise) {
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
    case Timbre::Noise: break;
  }
  noise = noise * 1664525u + 1013904223u;
  return (static_cast<float>(noise >> 8) / 8388608.0f - 1) * fade(0.08f);
}

}  // namespace

Recording Play(const Tune& tune) {
  const float beat = 60 / tune.tempo;
  Recording recording;
  float end = 0, last = 0;
  for (const Voice& voice : tune.voices)
    for (const Note& note : ReadNotes(voice)) {
      end = std::max(end, (note.start + note.length) * beat);
      last = std::max(last, (note.start + note.length) * beat + 1.2f * voice.rings);
    }
  const auto whole = static_cast<std::size_t>((tune.isMusic ? end : last) * Recording::Rate);
  recording.Samples.resize(std::max<std::size_t>(whole, 1));
  for (const Voice& voice : tune.voices)
    for (const Note& note : ReadNotes(voice)) {
      const float length = note.length * beat, pitch = 440 * std::exp2(static_cast<float>(note.key - 57) / 12);
      const auto first = static_cast<std::size_t>(note.start * beat * Recording::Rate);
      const auto count = static_cast<std::size_t>((length + 1.2f * voice.rings) * Recording::Rate);
      std::uint32_t noise = static_cast<std::uint32_t>(first) + 1;
      float phase = 0;
      for (std::size_t i = 0; i < count; ++i) {
        const float age = static_cast<float>(i) / Recording::Rate;
        phase += fullTurn * pitch * std::exp2(voice.slide * age) / Recording::Rate;
        const std::size_t place = first + i;
        if (place >= recording.Samples.size() && !tune.isMusic) break;
        recording.Samples[place % recording.Samples.size()] += Sound(voice.timbre, phase, age, length, voice.rings, noise) * voice.volume;
      }
    }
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
  for (const float sample : Samples) add(static_cast<std::int16_t>(std::clamp(sample, -1.0f, 1.0f) * 32000));
  return file;
}

}  // namespace Radez::QV::Tools
