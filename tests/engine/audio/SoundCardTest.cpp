// The real mixer, on a card that nobody hears.
#include <SDL2/SDL_events.h>
#include <SDL2/SDL_mixer.h>

#include <condition_variable>
#include <mutex>
#include <thread>

#include "engine/audio/Levels.h"
#include "engine/audio/SoundDevice.h"
#include "engine/audio/Vorbis.h"
#include "tests/support/ContentFolder.h"
#include "tests/support/TemporaryFolders.h"

namespace Engine {
namespace {

constexpr int cardRate = 44100;
using Samples = std::vector<std::int16_t>;

// One channel at half the card's rate, so that it has to be converted.
Bytes WaveFile(const Samples& samples) {
  const auto size = static_cast<std::uint32_t>(2 * samples.size());
  // These are 44 bytes without padding, since each member falls on its own alignment. FileSize
  // leaves out the first 8 bytes, hence 36 more than the samples; 22,050 samples of 2 bytes make
  // 44,100 bytes a second. The numbers are copied as they lie in memory, so the machine has to be
  // little-endian, as the format is.
  const struct {
    char Riff[4]{'R', 'I', 'F', 'F'};
    std::uint32_t FileSize;
    char Form[8]{'W', 'A', 'V', 'E', 'f', 'm', 't', ' '};
    std::uint32_t FormSize = 16;
    std::uint16_t Coding = 1, Channels = 1;
    std::uint32_t Rate = cardRate / 2, BytesASecond = cardRate;
    std::uint16_t BytesASample = 2, Bits = 16;
    char Data[4]{'d', 'a', 't', 'a'};
    std::uint32_t Size;
  } head{.FileSize = size + 36, .Size = size};
  Bytes file(sizeof head + size);
  std::memcpy(file.data(), &head, sizeof head);
  std::memcpy(file.data() + sizeof head, samples.data(), size);
  return file;
}

class SoundCardTest : public testing::Test {
protected:
  void SetUp() override {
    // SDL picks its driver when the audio is opened, so this comes before OpenSoundCard.
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    card = OpenSoundCard();
    ASSERT_TRUE(card);
    Mix_SetPostMix([](void* test, Uint8* mixed, int size) { static_cast<SoundCardTest*>(test)->Hear(mixed, size); }, this);
  }
  // The mixer calls Hear from its own thread. It has to be unhooked here, because heard and the
  // mutex are destroyed before the card is.
  void TearDown() override { Mix_SetPostMix(nullptr, nullptr); }

  // The left side of the next fifth of a second, behind the beginning of what was just started.
  Samples Listen() {
    constexpr std::size_t skipped = 4096, count = cardRate / 5;
    std::unique_lock lock(mutex);
    // Emptied under the lock, the list then holds what is mixed from now on; wait lets go of the
    // lock so that Hear can append. With 4,096 samples skipped and 8,820 returned, a call takes
    // about 0.29 s of sound.
    heard.clear();
    hasHeard.wait(lock, [&] { return heard.size() >= skipped + count; });
    return {heard.begin() + skipped, heard.begin() + skipped + count};
  }

  ContentFolder content;
  std::unique_ptr<SoundDevice> card;

private:
  void Hear(const Uint8* mixed, int size) {
    const std::lock_guard lock(mutex);
    // Four bytes are one moment, left and right at two bytes each; the first two are kept.
    for (int at = 0; at < size; at += 4) std::memcpy(&heard.emplace_back(), mixed + at, 2);
    hasHeard.notify_one();
  }

  std::mutex mutex;
  std::condition_variable hasHeard;
  Samples heard;
};

TEST_F(SoundCardTest, MusicFromAFileOfItsOwnGoesRoundWithoutASeamAndLeavesItsChannelClean) {
  // Thirty waves of 441 Hz: a piece that is heard three times in a listening, and does not end with one of the mixer's blocks.
  constexpr int height = 16'000, waveLength = 50;
  std::vector<float> tone(30 * waveLength);
  // A cosine begins and ends near its crest, so silence slipped in at the seam would be a jump of
  // nearly the full height.
  for (std::size_t at = 0; at < tone.size(); ++at)
    tone[at] = height / 32768.0f * std::cos(glm::radians(360.0f * static_cast<float>(at) / waveLength));
  content.Write("music/song", AsText(PackVorbis(tone, 1, cardRate / 2)));
  CueBank bank{.Cues = std::vector<Cue>(2)};
  bank.Cues[0].IsMusic = true;
  const auto name = AsBytes("music/song");
  // The music cue names a content file, where the other cue holds its sound itself.
  bank.Cues[0].File.assign(name.begin(), name.end());
  bank.Cues[1].File = WaveFile(Samples(1000));
  const auto sheet = std::make_shared<const CueSheet>("sheet", std::move(bank));

  for (const float volume : {1.0f, 0.5f}) {
    SCOPED_TRACE(volume);
    card->Start(1, sheet, sheet->Cues()[0], true, volume);
    card->FreeUnused();
    const Samples music = Listen();
    const float loudest = height * volume * 0.85f;  // the rest is left for the sounds of a fight
    EXPECT_NEAR(std::ranges::max(music), loudest, loudest / 20);
    // One wave is 50 samples in the file and 100 at the card's rate. In an unbroken tone a sample
    // nearly equals the one a wave before it; a gap or jump at the seam would exceed a twentieth
    // of the height, 680 of 13,600 at full volume.
    int widestSeam = 0;
    for (std::size_t at = 2 * waveLength; at < music.size(); ++at)
      widestSeam = std::max(widestSeam, std::abs(music[at] - music[at - 2 * waveLength]));
    EXPECT_LT(widestSeam, loudest / 20);

    card->Stop(1, Seconds(0));
    card->Start(2, sheet, sheet->Cues()[1], true, 1);  // silence, on the channel that the music had
    card->FreeUnused();
    EXPECT_EQ(std::ranges::max(Listen()), 0);
    card->Stop(2, Seconds(0));
  }
}

TEST_F(SoundCardTest, ASoundIsHeardToItsEndAndFreesItsPlace) {
  CueBank bank{.Cues = std::vector<Cue>(2)};
  bank.Cues[0].File = WaveFile(Samples(cardRate / 5, 10'000));  // 0.4 s
  bank.Cues[1].File = {std::byte{'?'}};
  const auto sheet = std::make_shared<const CueSheet>("sheet", std::move(bank));
  card->Start(1, sheet, sheet->Cues()[0], false, 1);
  card->Start(2, sheet, sheet->Cues()[1], false, 1);  // a damaged one is not heard
  // The first Listen is over after about 0.29 s, before the sound is; the second runs past its end
  // at 0.4 s, so the third hears silence. One channel in use shows that the damaged cue took none.
  EXPECT_GT(std::ranges::min(Listen()), 8000);
  EXPECT_EQ(Mix_Playing(-1), 1);
  Listen();
  EXPECT_EQ(std::ranges::max(Listen()), 0);
  card->FreeUnused();
  EXPECT_EQ(Mix_Playing(-1), 0);
}

TEST_F(SoundCardTest, ACrowdOfLoudSoundsStaysBelowTheTop) {
  const Samples wave(cardRate, 29'000);  // one crest, so that it does not matter when each begins
  CueBank bank{.Cues = std::vector<Cue>(3)};
  for (Cue& cue : bank.Cues) cue.File = WaveFile(wave);
  const auto sheet = std::make_shared<const CueSheet>("sheet", std::move(bank));
  for (std::uint32_t id = 1; id <= 3; ++id) card->Start(id, sheet, sheet->Cues()[id - 1], true, 1);
  const Samples crowd = Listen();
  // Three times 29,000 is more than twice what a 16-bit sample can hold. The sum has to stay
  // within MostLevel, yet above 0.8, so merely turning everything far down fails too.
  EXPECT_LE(std::ranges::max(crowd), MostLevel * 32768);
  EXPECT_GT(std::ranges::max(crowd), 0.8 * 32768);

  card->Stop(1, Seconds(0));
  card->Pause(2, true);
  EXPECT_NEAR(std::ranges::max(Listen()), 0.7 * 32768, 2000);
  card->Pause(3, true);
  EXPECT_EQ(std::ranges::max(Listen()), 0);
}

TEST_F(SoundCardTest, WhatWasStoppedUnheardLeavesItsChannel) {
  CueBank bank{.Cues = std::vector<Cue>(1)};
  bank.Cues[0].File = WaveFile(Samples(cardRate / 2, 10'000));
  const auto sheet = std::make_shared<const CueSheet>("sheet", std::move(bank));
  for (std::uint32_t id = 1; id <= 100; ++id) {  // more than there are channels
    // Odd ones are loud but paused, even ones run at volume 0, so the short fade goes unheard
    // either way. If they kept their channels, none would be left for number 101.
    const bool isMuted = id % 2 == 0;
    card->Start(id, sheet, sheet->Cues()[0], true, isMuted ? 0 : 1);
    card->Pause(id, !isMuted);
    card->Stop(id, Seconds(0.01));
    card->FreeUnused();
  }
  card->Start(101, sheet, sheet->Cues()[0], true, 1);
  EXPECT_GT(std::ranges::max(Listen()), 0);
}

// Each card writes down what it plays.
TEST(SoundServer, IsFoundAgainWhenItStartsAnew) {
  TemporaryFolders folders;
  const auto record = [](const Path& file) { setenv("SDL_DISKAUDIOFILE", file.c_str(), 1); };
  const auto isHeardIn = [](const Path& file) {
    const Bytes samples = std::filesystem::exists(file) ? ReadFile(file) : Bytes();
    return std::ranges::any_of(samples, [](std::byte each) { return each != std::byte(0); });
  };
  const Path before = Folders::Cache() / "before", after = Folders::Cache() / "after";
  std::filesystem::create_directories(Folders::Cache());
  setenv("SDL_AUDIODRIVER", "disk", 1);
  record(before);
  const std::unique_ptr<SoundDevice> card = OpenSoundCard();
  ASSERT_TRUE(card);
  CueBank bank{.Cues = std::vector<Cue>(1)};
  bank.Cues[0].File = WaveFile(Samples(cardRate / 5, 10'000));
  const auto sheet = std::make_shared<const CueSheet>("sheet", std::move(bank));
  card->Start(1, sheet, sheet->Cues()[0], true, 1);
  const auto wait = [&](const Path& file) {
    // FreeUnused is the one call that the card gets while the test waits, for at most about 10 s,
    // so finding the server again may not depend on another.
    for (const Stopwatch time; !isHeardIn(file) && time.Elapsed() < 10s; std::this_thread::sleep_for(10ms)) card->FreeUnused();
    return isHeardIn(file);
  };
  ASSERT_TRUE(wait(before));
  // Set before the loss is told, so that the card opened anew writes to a second file. The cue
  // loops and is thus still due to be heard there.
  record(after);
  SDL_Event loss{.adevice = {.type = SDL_AUDIODEVICEREMOVED, .which = 2}};
  SDL_PushEvent(&loss);
  EXPECT_TRUE(wait(after)) << "the music goes on";
}

}  // namespace
}  // namespace Engine
