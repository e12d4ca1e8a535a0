#include "tools/sound/Instruments.h"

#include "tools/sound/Lanes.h"

namespace Radez::QV::Tools {
namespace {

constexpr float fullTurn = 6.2831853f;

double FrequencyOf(int key) { return 440 * std::exp2((key - 57) / 12.0); }

// Hiss, and the same through a filter that rings at a pitch.
class Hiss {
public:
  explicit Hiss(std::uint32_t seed = 1) : state(seed) {}
  float Next() {
    state = state * 1664525u + 1013904223u;
    return static_cast<float>(state >> 8) / 8388608.0f - 1;
  }
  Lanes White() {
    Lanes hiss;
    for (int i = 0; i < 4; ++i) hiss[i] = Next();
    return hiss;
  }
  // What is left of it above the middle.
  Lanes Bright() {
    const Lanes white = White(), one{last[2], white[0], white[1], white[2]}, two{last[1], last[2], white[0], white[1]},
                three{last[0], last[1], last[2], white[0]};
    last = {white[1], white[2], white[3]};
    return 0.42f * (white + one - two - three);
  }
  Lanes About(float step) {
    step = std::min(step, 1.0f);
    Lanes hiss = White();
    for (int i = 0; i < 4; ++i) {
      low += step * band;
      band += step * (hiss[i] - low - 0.7f * band);
      hiss[i] = band;
    }
    return hiss * (0.5f / std::sqrt(step));
  }

private:
  std::uint32_t state;
  float low = 0, band = 0;
  std::array<float, 3> last{};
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
Lanes Swell(Lanes age, float length, float attack, float release) {
  return LeastOf(age / attack, 1) * LeastOf(MostOf(1 - (age - length) / release, 0), 1);
}

// How a tone swells and fades, and what it is made of, `age` seconds after its start.
Lanes Sound(Timbre timbre, Lanes phase, float step, Lanes age, float length, float rings, Hiss& hiss) {
  const auto fade = [&](float span) { return Fade(age / (span * rings)); };
  const auto begin = [&](float span) { return LeastOf(age / span, 1); };
  switch (timbre) {
    case Timbre::Bell:
      return (Sine(phase) + 0.5f * Sine(phase * 2.76f) * fade(0.15f) + 0.25f * Sine(phase * 5.4f) * fade(0.06f)) * fade(0.5f) *
             begin(0.002f);
    case Timbre::Celesta:
      return (Sine(phase) + 0.3f * Sine(phase * 2) * fade(0.3f) + 0.35f * Sine(phase * 4) * fade(0.09f) +
              0.12f * Sine(phase * 9.1f) * fade(0.02f)) *
             0.8f * fade(0.7f) * begin(0.001f);
    case Timbre::Mallet:
      return (Sine(phase) * fade(0.22f) + 0.35f * Sine(phase * 3.93f) * fade(0.05f) + 0.15f * Sine(phase * 9.2f) * fade(0.015f)) *
             begin(0.001f);
    case Timbre::String:
      return (Sine(phase) + 0.45f * Sine(phase * 2) + 0.25f * Sine(phase * 3) * fade(0.2f) + 0.12f * Sine(phase * 4) * fade(0.1f)) * 0.7f *
             fade(0.45f) * begin(0.004f);
    case Timbre::Flute: {
      // A long note begins to sway.
      const Lanes sway = Sine(age * 33), swayed = phase + 0.22f * LeastOf(MostOf((age - 0.18f) / 0.4f, 0), 1) * sway;
      return (Sine(swayed) + 0.3f * Sine(2 * swayed) + 0.14f * Sine(3 * swayed) + 0.08f * Sine(4 * swayed) + 0.05f * Sine(5 * swayed) +
              0.25f * hiss.About(step * 2) * (0.15f + fade(0.05f))) *
             (0.9f + 0.1f * sway) * Swell(age, length, 0.05f, 0.12f);
    }
    case Timbre::Pad: return (Sine(phase) + Sine(phase * 1.004f) + 0.3f * Sine(phase * 2.003f)) * 0.4f * Swell(age, length, 0.5f, 0.7f);
    case Timbre::Drum: {
      // The skin is hit hard: it begins two octaves higher, and settles within a twentieth of a second.
      const Lanes fallen = phase * (0.6f + 0.034f * (1 - Fade(age / 0.018f)) / MostOf(age, 0.0001f));
      return (Sine(fallen) + 0.35f * Sine(2 * fallen) * fade(0.05f)) * fade(0.12f);
    }
    case Timbre::Brass: {
      // Bright as it is blown, then rounder.
      const Lanes swayed = phase + LeastOf(age, 0.4f) * Sine(age * 34);
      return Sine(swayed + (1.1f + 0.9f * fade(0.12f)) * Swell(age, length, 0.04f, 0.1f) * Sine(swayed)) * 0.8f *
             Swell(age, length, 0.02f, 0.08f);
    }
    case Timbre::Bass:
      return (0.75f * Sine(phase + (1 + 1.2f * fade(0.1f)) * Sine(phase)) + 0.3f * Sine(phase)) * (0.45f + 0.55f * fade(0.3f)) *
             Swell(age, length, 0.005f, 0.06f);
    case Timbre::Snare: return hiss.About(0.4f) * 1.6f * fade(0.06f) + 0.6f * Sine(phase) * fade(0.05f);
    case Timbre::Hat: return hiss.Bright() * fade(0.12f) * begin(0.001f);
    case Timbre::Cymbal: return 0.8f * hiss.Bright() * fade(0.5f);
    case Timbre::Wind: return hiss.About(step) * 1.5f * begin(length) * Fade(MostOf(age - length, 0) / (0.2f * rings));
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
    string[i] = 2 * std::min(place / pulledAt, (1 - place) / (1 - pulledAt)) - 1 + nail * hiss.Next();
  }
  float middle = 0;
  for (const float part : string) middle += part / static_cast<float>(length);
  for (float& part : string) part -= middle;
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
  std::size_t players;
  float spread, attack, release, sway;
  float brightness, bloom;  // overtones that get through, and how many more as it begins
  float dullness = 1.2f;    // of the last of them: a bell of brass makes them ring
};

Section SectionOf(Timbre timbre) {
  if (timbre == Timbre::Horn) return {2, 0.0015f, 0.045f, 0.14f, 0.002f, 4, 4};
  if (timbre == Timbre::Trumpet) return {2, 0.0012f, 0.025f, 0.1f, 0.003f, 2.3f, 3, 0.45f};
  if (timbre == Timbre::Choir) return {3, 0.004f, 0.22f, 0.5f, 0.005f, 0, 0};
  return {3, 0.0035f, 0.09f, 0.28f, 0.0045f, 6.5f, 2};
}

void PlayTogether(std::vector<float>& samples, const Section& section, float frequency, float length, float rate, int take) {
  constexpr std::pair<float, float> vowel[]{{700, 1}, {1150, 0.6f}, {2700, 0.25f}};
  constexpr std::size_t steadySamples = 32;  // hands and lips are slower
  struct Player {
    float phase, share, step = 0, wavelength = 0;  // in samples
  };
  std::array<Player, 3> everybody{{{0.2f, 0.25f}, {0.13f, 1}, {0.2f, 0.25f}}};
  const std::span players = std::span(everybody).first(section.players);
  std::array<Filter, 3> filters;
  const float tone = frequency / rate, attack = std::min(section.attack, 0.35f * length);
  float opening = 0;
  for (std::size_t i = 0; i < samples.size(); ++i) {
    if (i % steadySamples == 0) {
      const float age = static_cast<float>(i) / rate;
      const float sway = section.sway * std::clamp((age - 0.15f) / 0.5f, 0.0f, 1.0f) * std::sin(age * (32 + 2 * static_cast<float>(take)));
      float place = 0.37f * static_cast<float>(take) - 1;
      for (Player& player : players) {
        player.step = tone * (1 + sway + section.spread * place++);
        player.wavelength = 1 / player.step;
      }
      const float cut = frequency * (section.brightness + section.bloom * std::exp(-age * 7)) + 300;
      opening = std::min(fullTurn * cut / rate, 0.9f);
    }
    float sum = 0;
    for (auto& [phase, share, step, wavelength] : players) {
      phase += step;
      phase -= phase >= 1 ? 1.0f : 0.0f;
      // The edge of the saw is rounded, or it would whistle.
      const float behind = std::max(1 - phase * wavelength, 0.0f), ahead = std::max(1 - (1 - phase) * wavelength, 0.0f);
      sum += share * (2 * phase - 1 + behind * behind - ahead * ahead);
    }
    sum /= section.players == 2 ? 1.25f : 1.5f;
    if (section.brightness > 0) {
      filters[0].Take(sum, opening, section.dullness);
      samples[i] = filters[0].low;
    } else {
      float sung = 0.25f * sum * std::min(1.0f, 200 / frequency);
      for (std::size_t formant = 0; formant < 3; ++formant) {
        filters[formant].Take(sum, fullTurn * vowel[formant].first / rate, 0.18f);
        sung += 0.5f * vowel[formant].second * filters[formant].band;
      }
      samples[i] = sung;
    }
  }
  // Who holds a note for long lets it grow, and takes it back.
  const float swell = 0.35f * std::clamp(length - 0.5f, 0.0f, 1.0f);
  for (std::size_t i = 0; i < samples.size(); ++i) {
    const float age = static_cast<float>(i) / rate, fromMiddle = std::min(2 * age / length - 1, 1.0f);
    samples[i] *=
        (1 - swell * fromMiddle * fromMiddle) * std::min(age / attack, 1.0f) * std::clamp(1 - (age - length) / section.release, 0.0f, 1.0f);
  }
}

}  // namespace

bool IsOfMany(Timbre timbre) {
  using enum Timbre;
  return timbre == Bow || timbre == Choir || timbre == Horn || timbre == Trumpet;
}

void TakeOvertones(std::vector<float>& overtones, const std::vector<float>& sound, int key, int rate) {
  const float step = 1 - std::exp(-fullTurn * 3 * static_cast<float>(FrequencyOf(key)) / static_cast<float>(rate));
  float body = 0;
  overtones.resize(sound.size());
  for (std::size_t i = 0; i < sound.size(); ++i) overtones[i] = sound[i] - (body += step * (sound[i] - body));
  while (!overtones.empty() && std::abs(overtones.back()) < 0.0003f) overtones.pop_back();
}

void SoundNote(std::vector<float>& samples, const Voice& voice, int key, float seconds, int rate, int take) {
  const auto samplesASecond = static_cast<float>(rate);
  const double frequency = FrequencyOf(key);
  const float ringsOn = IsOfMany(voice.timbre) ? std::min(SectionOf(voice.timbre).release, 1.2f * voice.rings) : 1.2f * voice.rings;
  samples.resize(static_cast<std::size_t>((seconds + ringsOn) * samplesASecond));
  if (IsOfMany(voice.timbre)) {
    PlayTogether(samples, SectionOf(voice.timbre), static_cast<float>(frequency), seconds, samplesASecond, take);
  } else if (voice.timbre == Timbre::Harp) {
    Pluck(samples, static_cast<float>(frequency), voice.rings, samplesASecond, take);
  } else {
    const double glide = std::exp2(static_cast<double>(voice.slide) / rate);
    double step = fullTurn * frequency / rate, phase = 0;
    Hiss hiss;
    for (std::size_t i = 0; i < samples.size(); i += 4) {
      Lanes phases;
      for (int lane = 0; lane < 4; ++lane) phases[lane] = static_cast<float>(phase += step *= glide);
      const Lanes age = (static_cast<float>(i) + Lanes{0, 1, 2, 3}) / samplesASecond;
      const Lanes sound = Sound(voice.timbre, phases, static_cast<float>(step), age, seconds, voice.rings, hiss);
      for (std::size_t lane = 0; lane < std::min<std::size_t>(samples.size() - i, 4); ++lane) samples[i + lane] = sound[lane];
    }
  }
  for (std::size_t i = 0; i < samples.size(); ++i)
    samples[i] *= voice.volume * std::min(static_cast<float>(samples.size() - i) / samplesASecond / 0.05f, 1.0f);
  while (samples.size() > 1 && std::abs(samples.back()) < 0.0001f) samples.pop_back();
}

}  // namespace Radez::QV::Tools
