#include "tools/sound/Synthesizer.h"

#include "engine/audio/Levels.h"
#include "engine/data/Errors.h"
#include "tools/sound/Instruments.h"
#include "tools/sound/Mastering.h"
#include "tools/sound/Score.h"

namespace Radez::QV::Tools {

REGISTER(SoundSheetDrawing)

namespace {

// A fight plays half a dozen sounds at once, and each has to leave room for the others.
constexpr float mostOfOne = 0.65f;

// A note as loud as this sounds as its instrument does. A softer one is darker, a louder one brighter.
constexpr float usualWeight = 0.8f, shadesOfForce = 4;

// The floor does not boom.
float EchoOf(Timbre timbre) {
  using enum Timbre;
  return timbre == Bass || timbre == Hat || timbre == Cymbal ? 0.15f : timbre == Drum ? 0.25f : timbre == Snare ? 0.7f : 1;
}

// Only these sound as high as a young ear can hear. All else takes half the room.
bool IsHiss(Timbre timbre) {
  using enum Timbre;
  return timbre == Hat || timbre == Cymbal || timbre == Snare || timbre == Noise;
}

// No hand is a machine: each note is another bit late, and soft. From 0 to 1.
float WhimOf(std::size_t number) { return static_cast<float>(number * 7919 % 5) / 4; }

// In seconds. A chord is stroked.
float DelayOf(const Voice& voice, const std::vector<Note>& notes, std::size_t number) {
  std::size_t first = number;
  while (first > 0 && notes[first - 1].Start == notes[number].Start) --first;
  const float stroke = voice.timbre == Timbre::Harp ? 0.014f : 0;
  return stroke * static_cast<float>(number - first) + 0.008f * WhimOf(first);
}

// To all sides, whose samples take turns. What goes round goes on at the start.
template <std::size_t Sides>
void Add(std::vector<float>& to, std::size_t place, std::span<const float> samples, std::array<float, Sides> gains, bool goesRound) {
  const std::size_t size = to.size() / Sides;
  while (!samples.empty() && place < size) {
    const std::span<const float> part = samples.first(std::min(samples.size(), size - place));
    float* heard = &to[place * Sides];
    for (const float sample : part)
      for (const float gain : gains) *heard++ += sample * gain;
    samples = samples.subspan(part.size());
    place = goesRound ? 0 : size;
  }
}

// A little lower than a sound card's limit, for between two samples a wave is higher than both.
void Bend(std::vector<float>& samples, float gain) {
  constexpr float lower = 0.7f;
  for (float& sample : samples) sample = lower * Engine::Bend(sample * gain / lower);
}

float LoudestOf(const std::vector<float>& samples) {
  float loudest = 0.01f;
  for (const float sample : samples) loudest = std::max(loudest, std::abs(sample));
  return loudest;
}

}  // namespace

float LengthOf(const Tune& tune) {
  if (!(tune.tempo > 0)) throw Engine::FormatError(tune.name, "expected a tempo above 0");
  float end = 0;
  for (const Voice& voice : tune.voices) {
    if (!(voice.rings > 0)) throw Engine::FormatError(tune.name, "expected `rings` above 0");
    end = std::max(end, ReadScore(tune, voice).Beats * 60 / tune.tempo + (tune.isMusic ? 0 : 1.2f * voice.rings));
  }
  return end;
}

Recording Play(const Tune& tune) {
  const bool hisses = std::ranges::any_of(tune.voices, [](const Voice& voice) { return IsHiss(voice.timbre); });
  const bool isStereo = tune.isMusic || tune.hall > 0;  // a room is about the ear
  Recording recording{.Samples = {}, .Channels = isStereo ? 2 : 1, .Rate = tune.isMusic || hisses ? 44100 : 22050};
  const float beat = 60 / tune.tempo;
  const auto rate = static_cast<float>(recording.Rate);
  const std::size_t size = std::max<std::size_t>(static_cast<std::size_t>(LengthOf(tune) * rate), 1);
  recording.Samples.resize(size * static_cast<std::size_t>(recording.Channels));
  std::vector<float> sent(tune.hall > 0 ? size : 0);

  std::vector<float> sound;
  for (const Voice& voice : tune.voices) {
    const std::vector<Note> notes = ReadScore(tune, voice).Notes;
    const float angle = (voice.pan + 1) * std::numbers::pi_v<float> / 4;
    const float left = 1.414f * std::cos(angle), right = 1.414f * std::sin(angle);
    std::map<std::tuple<int, float, float, int, int>, std::vector<std::size_t>> alike;  // a voice has few different notes
    const auto weightOf = [&](std::size_t number) { return notes[number].Weight * (tune.isMusic ? 1 - 0.12f * WhimOf(number) : 1); };
    for (std::size_t number = 0; number < notes.size(); ++number) {
      const Note& note = notes[number];
      const float force = tune.isMusic ? std::round(weightOf(number) / usualWeight * shadesOfForce) / shadesOfForce : 1;
      const int syllable = tune.isMusic ? static_cast<int>(note.Start) / tune.bar : static_cast<int>(number);
      const int vowel = Sings(voice.timbre) ? syllable % 3 : 0;
      // Neither neighbours are the same blow, nor the first of each four.
      const int turn = IsStruck(voice.timbre) ? static_cast<int>(number + number / TakesOfBlows) % TakesOfBlows : 0;
      alike[{note.Key, note.Length, std::max(force, 1 / shadesOfForce), vowel, turn}].push_back(number);
    }
    const bool isWide = isStereo && IsOfMany(voice.timbre);  // another take on each side
    for (const auto& [note, numbers] : alike)
      for (int take = 0; take <= int{isWide}; ++take) {
        const auto& [key, length, force, vowel, turn] = note;
        SoundNote(sound, voice, key, length * beat, recording.Rate, {.Take = take + turn, .Force = force, .Vowel = vowel});
        for (const std::size_t number : numbers) {
          const float weight = weightOf(number), delay = tune.isMusic ? DelayOf(voice, notes, number) : 0;
          auto start = static_cast<std::size_t>((notes[number].Start * beat + delay) * rate);
          if (tune.isMusic) start %= size;
          if (isStereo) {
            const std::array gains{isWide && take == 1 ? 0 : left * weight, isWide && take == 0 ? 0 : right * weight};
            Add<2>(recording.Samples, start, sound, gains, tune.isMusic);
          } else {
            Add<1>(recording.Samples, start, sound, {weight}, false);
          }
          if (take == 0 && !sent.empty()) Add<1>(sent, start, sound, {weight * EchoOf(voice.timbre)}, tune.isMusic);
        }
      }
  }
  if (!sent.empty()) AddHall(recording, sent, tune.hall, tune.isMusic);

  if (tune.isMusic) {
    AddAir(recording);
    Bend(recording.Samples, std::pow(10.0f, (MusicLoudness - LoudnessOf(recording)) / 20));
    return recording;
  }
  const float gain = std::min(1.0f, mostOfOne / LoudestOf(recording.Samples));
  // No click at the end of what does not go on.
  const float end = recording.Length();
  for (std::size_t i = 0; i < recording.Samples.size(); ++i) {
    const float left = end - static_cast<float>(i / static_cast<std::size_t>(recording.Channels)) / rate;
    recording.Samples[i] *= gain * std::min(left / 0.02f, 1.0f);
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
  add(static_cast<std::uint16_t>(Channels));
  add(static_cast<std::uint32_t>(Rate));
  add(static_cast<std::uint32_t>(Rate * Channels * 2));
  add(static_cast<std::uint16_t>(Channels * 2));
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
