/*
 * Measures how loud a recording sounds, adds the echo of a room, and lifts what is high. Samples
 * of the sides take turns, so a frame is one sample for each channel. The filters and echoes
 * remember what went through them, so samples must pass in order; each call begins with fresh
 * ones. The synthesizer adds the hall, then the air, and measures last, because both change the
 * loudness.
 */
#include "tools/sound/Mastering.h"

#include "tools/sound/Lanes.h"

namespace Radez::QV::Tools {
namespace {

// The ear hardly hears the lowest notes, and finds the high ones louder: the two filters of ITU-R BS.1770, for both sides at once.
class Ear {
public:
  Lanes Hear(Lanes sample) {
    const Lanes bright = Pass(sample, {1.5351249f, -2.6916962f, 1.1983929f}, {-1.6906593f, 0.7324808f}, 0);
    return Pass(bright, {1, -2, 1}, {-1.9900475f, 0.9900723f}, 2);
  }

private:
  // Each filter keeps two cells of `state` from `at` on, hence 0 and 2 above. The second cell is
  // read for the first before it is overwritten, so these lines cannot change places.
  Lanes Pass(Lanes sample, const std::array<float, 3>& ahead, const std::array<float, 2>& back, std::size_t at) {
    const Lanes heard = ahead[0] * sample + state[at];
    state[at] = ahead[1] * sample - back[0] * heard + state[at + 1];
    state[at + 1] = ahead[2] * sample - back[1] * heard;
    return heard;
  }
  std::array<Lanes, 4> state{};
};

// A sound that runs round in the room, duller each time.
struct Echo {
  std::vector<float> way;
  std::size_t at = 0;
  float dull = 0;

  // `way` is a ring as long as the delay, and must have its size before the first sample. What
  // returns is `keeps` times a smoothed copy; with `keeps` below 1 the echo dies away.
  float Pass(float sample, float keeps) {
    const float heard = way[at];
    dull = heard + 0.3f * (dull - heard);
    way[at] = sample + keeps * dull;
    at = at + 1 == way.size() ? 0 : at + 1;
    return heard;
  }
  float Blur(float sample) {
    const float heard = way[at];
    way[at] = sample + 0.5f * heard;
    at = at + 1 == way.size() ? 0 : at + 1;
    return heard - sample;
  }
};

class Room {
public:
  // The delays are in samples at 44100 Hz and shrink with the rate: at 22050 the first wall has
  // 558, and 569 on side 1. The 23 more make the sides differ.
  Room(int rate, int side) {
    const auto build = [&](auto& echoes, std::initializer_list<int> ways) {
      for (auto echo = echoes.begin(); const int way : ways)
        (echo++)->way.resize(static_cast<std::size_t>((way + 23 * side) * rate / 44100));
    };
    build(walls, {1116, 1188, 1277, 1356, 1422, 1491, 1557, 1617});
    build(corners, {556, 441, 341, 225});
  }
  // The walls all hear the same sample and are summed; the corners then blur that sum one after
  // another.
  float Answer(float sample) {
    float answer = 0;
    for (Echo& wall : walls) answer += wall.Pass(sample, 0.84f);
    for (Echo& corner : corners) answer = corner.Blur(answer);
    return answer;
  }

private:
  std::array<Echo, 8> walls;
  std::array<Echo, 4> corners;
};

}  // namespace

// Takes the mean power of blocks of 0.4 seconds, 17640 frames at 44100 Hz. An unfinished block at
// the end is left out; with no whole block the result is about -90.7.
float LoudnessOf(const Recording& recording) {
  const auto channels = static_cast<std::size_t>(recording.Channels), block = static_cast<std::size_t>(recording.Rate * 2 / 5) * channels;
  const std::vector<float>& samples = recording.Samples;
  Ear ear;
  std::vector<double> powers;
  for (std::size_t start = 0; start + block <= samples.size(); start += block) {
    double sum = 0;
    for (std::size_t i = start; i < start + block; i += channels) {
      const Lanes heard = ear.Hear({samples[i], channels > 1 ? samples[i + 1] : 0, 0, 0});
      sum += heard[0] * heard[0] + heard[1] * heard[1];
    }
    powers.push_back(sum * static_cast<double>(channels) / static_cast<double>(block));
  }
  // Pauses do not make it softer.
  const auto mean = [&](double least) {
    double total = 0, count = 0.001;
    for (const double power : powers)
      if (power >= least) total += power, ++count;
    return total / count;
  };
  // A tenth of the mean power is 10 decibels below it: only blocks at least that strong count in
  // the second mean.
  return static_cast<float>(10 * std::log10(mean(mean(0) / 10) + 1e-9) - 0.7);
}

void AddHall(Recording& recording, const std::vector<float>& sound, float amount, bool loops) {
  constexpr int secondsOfEcho = 3;
  const std::size_t before = loops ? std::min(sound.size(), static_cast<std::size_t>(secondsOfEcho * recording.Rate)) : 0;
  for (int side = 0; side < recording.Channels; ++side) {
    Room room(recording.Rate, side);
    // Fills the echoes with the last 3 seconds, or with all of a shorter sound; the answers are
    // dropped.
    for (std::size_t i = sound.size() - before; i < sound.size(); ++i) room.Answer(sound[i]);
    float* heard = &recording.Samples[static_cast<std::size_t>(side)];
    for (const float sample : sound) {
      *heard += 0.06f * amount * room.Answer(sample);
      heard += recording.Channels;
    }
  }
}

void AddAir(Recording& recording) {
  constexpr float from = 4000, usual = 0.07f;  // so much of its strength lies above so many Hz
  const auto follow = [&](float frequency) {
    return 1 - std::exp(-2 * std::numbers::pi_v<float> * frequency / static_cast<float>(recording.Rate));
  };
  const float step = follow(from), quick = follow(60), slow = follow(1.5f);
  std::vector<float>& samples = recording.Samples;
  const auto sides = static_cast<std::size_t>(recording.Channels), size = samples.size();
  std::vector<float> high(size);
  std::array<float, 2> body{}, rest{};
  // Subtracts a slow follower twice, which leaves what is high. Each side has its own memory.
  const auto take = [&](std::size_t at) {
    const std::size_t side = at % sides;
    float sample = samples[at];
    sample -= body[side] += step * (sample - body[side]);
    return sample - (rest[side] += step * (sample - rest[side]));
  };
  // What went before its start is its end.
  for (std::size_t at = size - std::min(size, 64 * sides); at < size; ++at) take(at);
  // The small start keeps silence from dividing by 0. If the high part has 0.07 of the whole
  // strength, `more` is 1; with half that it would be 8, and is held at 3.
  double highPower = 0.0001, power = 0;
  for (std::size_t at = 0; at < size; ++at) {
    high[at] = take(at);
    highPower += high[at] * high[at];
    power += samples[at] * samples[at];
  }
  // What is soft and slow has least of it, and gets most: where a string is plucked or a bell struck, for all that lasts would hiss.
  const float more = std::clamp(std::pow(usual * usual * static_cast<float>(power / highPower), 1.5f), 0.3f, 3.0f);
  float now = 0, lately = 0;
  // Compares a quick follower of the level with a slow one: 0 for a steady sound, up to 2 at an
  // onset. `high` must be complete before, as the warm-up reads its end.
  const auto freshAt = [&](std::size_t at) {
    float level = 0;
    for (std::size_t side = 0; side < sides; ++side) level += std::abs(high[at + side]);
    now += quick * (level - now);
    lately += slow * (level - lately);
    return std::clamp(now / (lately + 1e-6f) - 1, 0.0f, 2.0f);
  };
  const std::size_t second = static_cast<std::size_t>(recording.Rate) * sides;
  for (std::size_t at = size - std::min(size, second); at < size; at += sides) freshAt(at);
  for (std::size_t at = 0; at < size; at += sides) {
    const float gain = more * (0.5f + freshAt(at));
    for (std::size_t side = 0; side < sides; ++side) samples[at + side] += gain * high[at + side];
  }
}

}  // namespace Radez::QV::Tools
