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

// Lets through what lies below a pitch, and nothing at the upper end of what a recording holds.
class Filter {
public:
  void Tune(float step, float damping) {
    bend = std::tan(step / 2);
    share = 1 / (1 + bend * (bend + damping));
  }
  float Pass(float sample) {
    const float band = share * (first + bend * (sample - second)), low = second + bend * band;
    first = 2 * band - first;
    second = 2 * low - second;
    return low;
  }

private:
  float bend = 0, share = 0, first = 0, second = 0;
};

// Up in so many seconds, down again after the note's end.
Lanes Swell(Lanes age, float length, float attack, float release) {
  return LeastOf(age / attack, 1) * LeastOf(MostOf(1 - (age - length) / release, 0), 1);
}

// No hand strikes the same place twice: where each take does, from -1, at the edge, to 1.
constexpr float struckAt[TakesOfBlows] = {0, 0.9f, -0.7f, 0.4f};

// How a tone swells and fades, and what it is made of, `age` seconds after its start.
Lanes Sound(Timbre timbre, Lanes phase, float step, Lanes age, float length, float rings, float place, Hiss& hiss) {
  const auto fade = [&](float span) { return Fade(age / (span * rings)); };
  const auto begin = [&](float span) { return LeastOf(age / span, 1); };
  // An overtone that is too high for the recording would come back from its upper end as another tone.
  const auto over = [&](float ratio) { return Sine(phase * ratio) * std::clamp(10 - 3.6f * step * ratio, 0.0f, 1.0f); };
  // What strikes it is heard, too: wood, felt or a nail.
  const auto knock = [&](float loudness, float span) { return age[0] < 6 * span ? loudness * hiss.Bright() * Fade(age / span) : Lanes{}; };
  switch (timbre) {
    case Timbre::Bell:
      // Its hum lies an octave below and outlasts all; a minor third and the octave above ring on with the tone.
      return (0.8f * Sine(phase) * fade(0.5f) + 0.16f * Sine(0.5f * phase) * fade(0.7f) + 0.3f * over(2.004f) * fade(0.4f) +
              0.14f * over(2.4f) * fade(0.35f) + 0.2f * over(3.01f) * fade(0.2f) + 0.25f * over(5.4f) * fade(0.07f)) *
                 begin(0.002f) +
             knock(0.1f, 0.002f);
    case Timbre::Celesta:
      return (Sine(phase) + 0.3f * over(2.003f) * fade(0.3f) + 0.35f * over(4.02f) * fade(0.09f) + 0.12f * over(9.1f) * fade(0.02f)) *
                 0.8f * fade(0.7f) * begin(0.001f) +
             knock(0.12f, 0.003f);
    case Timbre::Mallet:
      // Wood, and the pipe below it.
      return (Sine(phase) * fade(0.22f) + 0.1f * over(2.01f) * fade(0.18f) + 0.32f * over(3.93f) * fade(0.12f) +
              0.15f * over(9.2f) * fade(0.025f)) *
                 begin(0.001f) +
             knock(0.15f, 0.002f);
    case Timbre::String:
      // It is stiff: the upper tones are a little sharp, and soon gone.
      return (Sine(phase) + 0.45f * over(2.002f) * fade(0.5f) + 0.3f * over(3.007f) * fade(0.2f) + 0.2f * over(4.016f) * fade(0.1f) +
              0.12f * over(6.05f) * fade(0.05f)) *
                 0.7f * fade(0.45f) * begin(0.002f) +
             knock(0.2f, 0.004f);
    case Timbre::Flute: {
      // A long note begins to sway.
      const Lanes sway = Sine(age * 33), swayed = phase + 0.22f * LeastOf(MostOf((age - 0.18f) / 0.4f, 0), 1) * sway;
      return (Sine(swayed) + 0.3f * Sine(2 * swayed) + 0.14f * Sine(3 * swayed) + 0.08f * Sine(4 * swayed) + 0.05f * Sine(5 * swayed) +
              (0.06f + fade(0.05f)) * (0.22f * hiss.About(step * 2) + 0.07f * hiss.Bright())) *
             (0.9f + 0.1f * sway) * Swell(age, length, 0.05f, 0.12f);
    }
    case Timbre::Pad: return (Sine(phase) + Sine(phase * 1.004f) + 0.3f * over(2.003f)) * 0.4f * Swell(age, length, 0.5f, 0.7f);
    case Timbre::Drum: {
      // The skin is hit hard: it begins two octaves higher, and settles within a twentieth of a second.
      const Lanes fallen = phase * (0.6f + 0.034f * (1 - Fade(age / 0.018f)) / MostOf(age, 0.0001f));
      return (Sine(fallen) + (0.35f - 0.2f * place) * Sine((2 - 0.1f * place) * fallen) * fade(0.05f)) * fade(0.12f) + knock(0.15f, 0.003f);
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
    case Timbre::Snare: return hiss.About(0.4f + 0.06f * place) * 1.6f * fade(0.06f) + (0.6f + 0.2f * place) * Sine(phase) * fade(0.05f);
    case Timbre::Hat: return hiss.Bright() * fade(0.12f + 0.02f * place) * begin(0.001f);
    case Timbre::Cymbal: return 0.8f * hiss.Bright() * fade(0.5f + 0.05f * place);
    case Timbre::Wind: return hiss.About(step) * 1.5f * begin(length) * Fade(MostOf(age - length, 0) / (0.2f * rings));
    default: break;
  }
  return hiss.White() * fade(0.08f);
}

// A string that was pulled aside near its end. The kink runs round in it, and grows duller with each round.
void Pluck(std::vector<float>& samples, float frequency, float rings, float rate, int take) {
  constexpr float pulledAt = 0.09f, nail = 0.2f;
  const float softness = 0.5f * std::clamp(330 / frequency, 0.3f, 1.0f), round = rate / frequency - softness;
  // The rest of the way is quicker for what is high: a string is stiff, and its upper tones are a little sharp.
  const auto length = static_cast<std::size_t>(round - 1.5f);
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
  float before = 0;
  for (std::size_t i = 0; i < std::min(samples.size(), static_cast<std::size_t>(0.03f * rate)); ++i) {
    const float scratch = hiss.Next();
    samples[i] += 0.12f * (scratch - std::exchange(before, scratch)) * std::exp(-static_cast<float>(i) / (0.005f * rate));
  }
}

// Four who play together, and never quite are: each a little late and out of tune, with a sway of his own that begins late and grows.
struct Section {
  float volume, attack, release, spread, sway;
  float overtones, bloom, late;  // that get through; how many more as one plays with force, and after how many seconds
  // What rings along at its own pitches, whatever the note is: wood, brass, or a mouth.
  Lanes body, answer;
  float sharpness, breath, bite;  // air, and how much more of it there is as it begins
};

constexpr Lanes vowels[] = {{720, 1150, 2700, 3400}, {480, 850, 2600, 3300}, {340, 700, 2450, 3200}};  // ah, oh, oo

Section SectionOf(const Voice& voice, const Manner& manner) {
  switch (voice.timbre) {
    case Timbre::Horn:
      return {0.58f, 0.05f, 0.14f, 0.0012f, 0.0015f, 2, 4.5f, 0.09f, {370, 700, 1500, 2400}, {0.15f, 0.1f, 0.12f, 0.06f}, 0.6f, 0.01f, 4};
    case Timbre::Trumpet:
      return {0.68f, 0.025f, 0.1f, 0.001f, 0.003f, 3.4f, 2.4f, 0.04f, {430, 1390, 2530, 5500}, {-0.27f, 2.97f, -2.65f, -1.7f},
              0.95f, 0.01f,  4};
    case Timbre::Choir:
      return {0.54f, 0.2f,  0.5f, 0.003f, 0.005f, 9, 4, 0.1f, voice.throat * vowels[manner.Vowel % 3], {0.8f, 0.6f, 0.35f, 0.25f},
              0.32f, 0.05f, 2};
    case Timbre::Singer:
      return {0.6f, 0.035f, 0.09f, 0, 0.008f, 7, 5, 0.05f, voice.throat * vowels[manner.Vowel % 3], {0.8f, 0.7f, 0.5f, 0.3f},
              0.3f, 0.09f,  5};
    default:
      return {0.54f, 0.09f, 0.28f, 0.003f, 0.0045f, 4.5f, 5, 0.04f, {290, 490, 1050, 2500}, {0.2f, 0.25f, 0.2f, 0.35f}, 0.35f, 0.02f, 6};
  }
}

// Four saws at once. Their edges are rounded over four samples, or their overtones would come back as tones that nobody plays.
struct Saws {
  Lanes phases{0.13f, 0.2f, 0.24f, 0.17f};
  Lanes Next(Lanes steps, Lanes wavelengths) {
    phases += steps;
    phases += __builtin_convertvector(phases >= 1, Lanes);
    const Lanes saw = 2 * phases - 1, fromEdge = (0.5f - 0.5f * __builtin_elementwise_abs(saw)) * wavelengths;
    Lanes far = MostOf(2 - fromEdge, 0), near = MostOf(1 - fromEdge, 0);
    far *= far;
    near *= near;
    return saw - __builtin_elementwise_copysign((far * far - 4 * near * near) / 12, saw);
  }
};

float SumOf(Lanes lanes) { return lanes[0] + lanes[1] + lanes[2] + lanes[3]; }

void PlayTogether(std::vector<float>& samples, const Voice& voice, float frequency, float length, float rate, const Manner& manner) {
  constexpr std::size_t steadySamples = 32;  // hands and lips are slower
  constexpr Lanes lateness{0, 0.013f, 0.021f, 0.008f}, places{0, 1, -0.8f, 0.5f}, speeds{32, 35.5f, 29.5f, 37};
  const Section section = SectionOf(voice, manner);
  // One leads. Four who are equally loud would cancel each other now and then.
  const Lanes shares = voice.timbre == Timbre::Singer ? Lanes{1, 0, 0, 0} : Lanes{0.8f, 0.22f, 0.22f, 0.22f};
  const float force = std::clamp(manner.Force, 0.4f, 1.6f), other = manner.Take == 0 ? 1 : -1;
  const float attack = std::min(section.attack / force, 0.35f * length), past = Sings(voice.timbre) ? 0.3f : 0.6f;
  // Who holds a note for long lets it grow, and takes it back.
  const float swell = 0.35f * std::clamp(length - 0.5f, 0.0f, 1.0f);
  const auto swellAt = [&](float age) {
    const float fromMiddle = std::min(2 * age / length - 1, 1.0f);
    return 1 - swell * fromMiddle * fromMiddle;
  };
  Lanes body = section.body, gains{}, low{}, band{};
  if (Sings(voice.timbre)) body[0] = std::max(body[0], frequency);  // the mouth opens for a high note
  body = LeastOf(fullTurn / rate * body, 1);
  Saws saws;
  Filter filter;
  Hiss hiss(static_cast<std::uint32_t>(manner.Take) + 5);
  float heard = 0, played = 0;
  for (std::size_t start = 0; start < samples.size(); start += steadySamples) {
    const float age = static_cast<float>(start) / rate, then = age + steadySamples / rate;
    const Lanes sway = section.sway * std::clamp((age - 0.2f) / 0.8f, 0.0f, 1.0f) * Sine(age * (speeds + 1.3f * other) + 2 * places);
    const float spread = section.spread * other * (1 + 2 * std::exp(-age / 0.05f));  // each finds his note
    const Lanes steps = frequency / rate * std::exp2(voice.slide * age) * (1 + sway + spread * places), wavelengths = 1 / steps;
    const float ending = std::clamp(1 - (then - length) / section.release, 0.0f, 1.0f);
    const Lanes rise = (swellAt(then) * ending * shares * LeastOf(MostOf((then - lateness) / attack, 0), 1) - gains) / steadySamples;
    const float open = force * force * swellAt(age) * std::min(age / (section.late / force), 1.0f);
    // However high the note is, wood and brass let little through above some 9000 Hz.
    const float reach = frequency * (section.overtones + section.bloom * open) + 200;
    filter.Tune(std::min(fullTurn * reach / std::sqrt(1 + reach * reach / 8e7f) / rate, 2.0f), 1.2f);
    const Lanes answer = section.answer * (Sings(voice.timbre) ? 1 : 0.3f + 0.7f * std::min(open, 1.5f));
    const float air = section.breath * (1 + section.bite * std::exp(-age / 0.05f));
    for (std::size_t i = start; i < std::min(start + steadySamples, samples.size()); ++i) {
      gains += rise;
      const float sound = filter.Pass(SumOf(gains * saws.Next(steps, wavelengths)) + air * gains[0] * hiss.Next());
      low += body * band;
      band += body * (sound - low - section.sharpness * band);
      samples[i] = past * sound + SumOf(answer * band);
      heard += samples[i] * samples[i];
      played += gains[0] * gains[0];
    }
  }
  // The body colours a note, and makes none louder than the next.
  const float level = section.volume * std::pow(260 / frequency, 0.15f) * std::sqrt(played / std::max(heard, 1e-9f));
  for (float& sample : samples) sample *= level;
}

// A soft note begins more slowly, and has less of what is above the first overtones.
void PlayWithForce(std::vector<float>& samples, float frequency, float rate, float force, float slowest) {
  const float step = 1 - std::exp(-fullTurn * 3 * frequency / rate), attack = slowest * std::max(1 - force, 0.0f) * rate;
  float body = 0;
  for (std::size_t i = 0; i < samples.size(); ++i) {
    body += step * (samples[i] - body);
    samples[i] = (body + force * (samples[i] - body)) * (static_cast<float>(i) < attack ? static_cast<float>(i) / attack : 1);
  }
}

}  // namespace

bool IsOfMany(Timbre timbre) {
  using enum Timbre;
  return timbre == Bow || timbre == Choir || timbre == Horn || timbre == Trumpet || timbre == Singer;
}
bool IsStruck(Timbre timbre) {
  using enum Timbre;
  return timbre == Drum || timbre == Snare || timbre == Hat || timbre == Cymbal || timbre == Noise;
}
bool Sings(Timbre timbre) { return timbre == Timbre::Choir || timbre == Timbre::Singer; }

void SoundNote(std::vector<float>& samples, const Voice& voice, int key, float seconds, int rate, const Manner& manner) {
  const auto samplesASecond = static_cast<float>(rate);
  const auto frequency = static_cast<float>(FrequencyOf(key));
  const bool isOfMany = IsOfMany(voice.timbre);
  const float ringsOn = isOfMany ? std::min(SectionOf(voice, manner).release, 1.2f * voice.rings) : 1.2f * voice.rings;
  samples.resize(static_cast<std::size_t>((seconds + ringsOn) * samplesASecond));
  if (isOfMany) {
    PlayTogether(samples, voice, frequency, seconds, samplesASecond, manner);
  } else if (voice.timbre == Timbre::Harp) {
    Pluck(samples, frequency, voice.rings, samplesASecond, manner.Take);
  } else {
    const double glide = std::exp2(static_cast<double>(voice.slide) / rate);
    const float place = IsStruck(voice.timbre) ? struckAt[manner.Take % TakesOfBlows] : 0;
    double step = fullTurn * FrequencyOf(key) * (1 + 0.006 * place) / rate, phase = 0;
    Hiss hiss(static_cast<std::uint32_t>(manner.Take) + 1);
    for (std::size_t i = 0; i < samples.size(); i += 4) {
      Lanes phases;
      for (int lane = 0; lane < 4; ++lane) phases[lane] = static_cast<float>(phase += step *= glide);
      const Lanes age = (static_cast<float>(i) + Lanes{0, 1, 2, 3}) / samplesASecond;
      const Lanes sound = Sound(voice.timbre, phases, static_cast<float>(step), age, seconds, voice.rings, place, hiss);
      for (std::size_t lane = 0; lane < std::min<std::size_t>(samples.size() - i, 4); ++lane) samples[i + lane] = sound[lane];
    }
  }
  if (!isOfMany && manner.Force != 1)
    PlayWithForce(samples, frequency, samplesASecond, manner.Force, voice.timbre == Timbre::Flute ? 0.1f : 0.015f);
  for (std::size_t i = 0; i < samples.size(); ++i)
    samples[i] *= voice.volume * std::min(static_cast<float>(samples.size() - i) / samplesASecond / 0.05f, 1.0f);
  while (samples.size() > 1 && std::abs(samples.back()) < 0.0001f) samples.pop_back();
}

}  // namespace Radez::QV::Tools
