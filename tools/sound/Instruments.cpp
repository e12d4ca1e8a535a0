#include "tools/sound/Instruments.h"

namespace Radez::QV::Tools {
namespace {

constexpr float fullTurn = 6.2831853f;

// Hiss, and the same through a filter that rings at a pitch.
class Hiss {
public:
  explicit Hiss(std::uint32_t seed = 1) : state(seed) {}
  float White() {
    state = state * 1664525u + 1013904223u;
    return static_cast<float>(state >> 8) / 8388608.0f - 1;
  }
  // What is left of it above the middle.
  float Bright() {
    const float white = White(), edge = white - last;
    last = white;
    return 0.6f * edge;
  }
  float About(float step) {
    step = std::min(step, 1.0f);
    low += step * band;
    band += step * (White() - low - 0.7f * band);
    return band * 0.5f / std::sqrt(step);
  }

private:
  std::uint32_t state;
  float low = 0, band = 0, last = 0;
};

// Lets through what lies below a pitch, or about it.
struct Filter {
  float low = 0, band = 0;
  void Take(float sample, float step, float damping) {
    low += step * band;
    band += step * (sample - low - damping * band);
  }
};

// Up in so many seconds, down again after the note's end.
float Swell(float age, float length, float attack, float release) {
  return std::min(age / attack, 1.0f) * (age < length ? 1 : std::max(0.0f, 1 - (age - length) / release));
}

// How a tone swells and fades, and what it is made of, `age` seconds after its start.
float Sound(Timbre timbre, float phase, float step, float age, float length, float rings, Hiss& hiss) {
  const auto fade = [&](float span) { return std::exp(-age / (span * rings)); };
  switch (timbre) {
    case Timbre::Bell:
      return (std::sin(phase) + 0.5f * std::sin(phase * 2.76f) * fade(0.15f) + 0.25f * std::sin(phase * 5.4f) * fade(0.06f)) * fade(0.5f) *
             std::min(age / 0.002f, 1.0f);
    case Timbre::Celesta:
      return (std::sin(phase) + 0.3f * std::sin(phase * 2) * fade(0.3f) + 0.35f * std::sin(phase * 4) * fade(0.09f) +
              0.12f * std::sin(phase * 9.1f) * fade(0.02f)) *
             0.8f * fade(0.7f) * std::min(age / 0.001f, 1.0f);
    case Timbre::Mallet:
      return (std::sin(phase) * fade(0.22f) + 0.35f * std::sin(phase * 3.93f) * fade(0.05f) +
              0.15f * std::sin(phase * 9.2f) * fade(0.015f)) *
             std::min(age / 0.001f, 1.0f);
    case Timbre::String:
      return (std::sin(phase) + 0.45f * std::sin(phase * 2) + 0.25f * std::sin(phase * 3) * fade(0.2f) +
              0.12f * std::sin(phase * 4) * fade(0.1f)) *
             0.7f * fade(0.45f) * std::min(age / 0.004f, 1.0f);
    case Timbre::Flute: {
      // A long note begins to sway.
      const float sway = 0.22f * std::clamp((age - 0.18f) / 0.4f, 0.0f, 1.0f) * std::sin(age * 33);
      return (std::sin(phase + sway) + 0.3f * std::sin(2 * (phase + sway)) + 0.14f * std::sin(3 * (phase + sway)) +
              0.25f * hiss.About(step * 2) * (0.15f + fade(0.05f))) *
             (0.9f + 0.1f * std::sin(age * 33)) * Swell(age, length, 0.05f, 0.12f);
    }
    case Timbre::Pad:
      return (std::sin(phase) + std::sin(phase * 1.004f) + 0.3f * std::sin(phase * 2.003f)) * 0.4f * Swell(age, length, 0.5f, 0.7f);
    case Timbre::Drum: return std::sin(phase * std::exp(-age * 6)) * fade(0.12f);
    case Timbre::Brass:
      // Bright as it is blown, then rounder.
      return std::sin(phase + (1.1f + 0.9f * fade(0.12f)) * Swell(age, length, 0.04f, 0.1f) * std::sin(phase) +
                      std::min(age, 0.4f) * std::sin(age * 34)) *
             0.8f * Swell(age, length, 0.02f, 0.08f);
    case Timbre::Bass:
      return (0.75f * std::sin(phase + (0.5f + 1.3f * fade(0.07f)) * std::sin(phase)) + 0.3f * std::sin(phase)) *
             (0.45f + 0.55f * fade(0.3f)) * Swell(age, length, 0.005f, 0.06f);
    case Timbre::Snare: return hiss.About(0.9f) * 1.6f * fade(0.06f) + 0.6f * std::sin(phase) * fade(0.03f);
    case Timbre::Hat: return hiss.Bright() * fade(0.12f) * std::min(age / 0.001f, 1.0f);
    case Timbre::Cymbal: return (0.7f * hiss.Bright() + 0.3f * std::sin(phase * 5.43f) * std::sin(phase * 7.21f)) * fade(0.5f);
    case Timbre::Wind:
      return hiss.About(step) * 1.5f * std::min(age / length, 1.0f) * (age < length ? 1 : std::exp((length - age) / (0.2f * rings)));
    default: break;
  }
  return hiss.White() * fade(0.08f);
}

// A string that was pulled aside near its end. The kink runs round in it, and grows duller with each round.
void Pluck(std::vector<float>& samples, float frequency, float rings, float rate, int take) {
  constexpr float pulledAt = 0.09f, nail = 0.2f;
  const float softness = 0.5f * std::clamp(330 / frequency, 0.3f, 1.0f), round = rate / frequency - softness;
  const auto length = static_cast<std::size_t>(round);
  const float rest = round - static_cast<float>(length), shift = (1 - rest) / (1 + rest);
  const float keeps = std::pow(0.001f, 1 / (frequency * 2.6f * rings * std::pow(220 / frequency, 0.35f)));
  Hiss hiss(static_cast<std::uint32_t>(take) + 3);
  std::vector<float> string(length);
  for (std::size_t i = 0; i < length; ++i) {
    const float place = static_cast<float>(i) / static_cast<float>(length);
    string[i] = 2 * std::min(place / pulledAt, (1 - place) / (1 - pulledAt)) - 1 + nail * hiss.White();
  }
  float last = 0, passed = 0, given = 0;
  auto at = static_cast<std::size_t>(pulledAt / 2 * static_cast<float>(length));  // where it crosses its middle
  for (std::size_t i = 0; i < samples.size(); ++i, at = at + 1 == length ? 0 : at + 1) {
    const float now = string[at], mean = ((1 - softness) * now + softness * last) * keeps;
    given = shift * (mean - given) + passed;
    passed = mean;
    last = now;
    string[at] = given;
    samples[i] = 0.7f * now;
  }
}

// Saws that are never quite in tune, behind a filter: a section of bows or horns; a choir sings "ah".
struct Section {
  int players;
  float spread, attack, release, sway;
  float brightness, bloom;  // overtones that get through, and how many more as it begins
};

Section SectionOf(Timbre timbre) {
  if (timbre == Timbre::Horn) return {2, 0.0015f, 0.045f, 0.14f, 0.002f, 4, 4};
  if (timbre == Timbre::Choir) return {3, 0.004f, 0.22f, 0.5f, 0.005f, 0, 0};
  return {3, 0.0035f, 0.09f, 0.28f, 0.0045f, 6.5f, 2};
}

void PlayTogether(std::vector<float>& samples, const Section& section, float frequency, float length, float rate, int take) {
  constexpr std::pair<float, float> vowel[]{{700, 1}, {1150, 0.6f}, {2700, 0.25f}};
  std::array<float, 3> phases{0.13f, 0.52f, 0.81f};
  std::array<Filter, 3> filters;
  const float tone = frequency / rate;
  for (std::size_t i = 0; i < samples.size(); ++i) {
    const float age = static_cast<float>(i) / rate;
    const float sway = section.sway * std::clamp((age - 0.15f) / 0.5f, 0.0f, 1.0f) * std::sin(age * (32 + 2 * static_cast<float>(take)));
    float sum = 0;
    for (int player = 0; player < section.players; ++player) {
      const float step = tone * (1 + sway + section.spread * (static_cast<float>(player) - 1 + 0.37f * static_cast<float>(take)));
      float& phase = phases[static_cast<std::size_t>(player)];
      phase += step;
      if (phase >= 1) phase -= 1;
      float saw = 2 * phase - 1;
      // Its edge is rounded, or it would whistle.
      if (phase < step)
        saw -= 2 * phase / step - phase * phase / (step * step) - 1;
      else if (const float left = (phase - 1) / step; left > -1)
        saw -= left * left + 2 * left + 1;
      sum += saw;
    }
    sum /= static_cast<float>(section.players);
    if (section.brightness > 0) {
      const float cut = frequency * (section.brightness + section.bloom * std::exp(-age * 7)) + 300;
      filters[0].Take(sum, std::min(fullTurn * cut / rate, 0.9f), 1.2f);
      samples[i] = filters[0].low;
    } else {
      for (std::size_t formant = 0; formant < 3; ++formant) {
        filters[formant].Take(sum, fullTurn * vowel[formant].first / rate, 0.18f);
        samples[i] += 0.5f * vowel[formant].second * filters[formant].band;
      }
      samples[i] += 0.25f * sum * std::min(1.0f, 200 / frequency);
    }
    samples[i] *= Swell(age, length, std::min(section.attack, 0.35f * length), section.release);
  }
}

}  // namespace

bool IsOfMany(Timbre timbre) { return timbre == Timbre::Bow || timbre == Timbre::Choir || timbre == Timbre::Horn; }

std::vector<float> SoundNote(const Voice& voice, int key, float seconds, int rate, int take) {
  const auto samplesASecond = static_cast<float>(rate);
  const double frequency = 440 * std::exp2((key - 57) / 12.0);
  std::vector<float> samples(static_cast<std::size_t>((seconds + 1.2f * voice.rings) * samplesASecond));
  if (IsOfMany(voice.timbre)) {
    samples.resize(std::min(samples.size(), static_cast<std::size_t>((seconds + SectionOf(voice.timbre).release) * samplesASecond)));
    PlayTogether(samples, SectionOf(voice.timbre), static_cast<float>(frequency), seconds, samplesASecond, take);
  } else if (voice.timbre == Timbre::Harp) {
    Pluck(samples, static_cast<float>(frequency), voice.rings, samplesASecond, take);
  } else {
    const double glide = std::exp2(static_cast<double>(voice.slide) / rate);
    double step = fullTurn * frequency / rate, phase = 0;
    Hiss hiss;
    for (std::size_t i = 0; i < samples.size(); ++i) {
      phase += step *= glide;
      samples[i] = Sound(voice.timbre, static_cast<float>(phase), static_cast<float>(step), static_cast<float>(i) / samplesASecond, seconds,
                         voice.rings, hiss);
    }
  }
  for (std::size_t i = 0; i < samples.size(); ++i)
    samples[i] *= voice.volume * std::min(static_cast<float>(samples.size() - i) / samplesASecond / 0.05f, 1.0f);
  while (samples.size() > 1 && std::abs(samples.back()) < 0.0001f) samples.pop_back();
  return samples;
}

}  // namespace Radez::QV::Tools
