/*
 * Runs cues and movies through simulated frames and checks what still plays, is heard or stands on
 * the stage. The fixture packs a small cue bank, hands it to Audio as "sheet" and plays from it
 * through one SoundSource, whose Play returns a handle that can be asked for its status later.
 * Time moves by the FrameLoop steps that a test takes. Where volume and pauses matter, a Card that
 * writes into a map serves as the device, and has to be taken away again.
 */
#include "engine/audio/Audio.h"

#include <gtest/gtest.h>

#include "engine/audio/MoviePlayer.h"
#include "engine/audio/SoundDevice.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Errors.h"
#include "engine/data/MessagePack.h"
#include "engine/data/content/Content.h"
#include "engine/device/App.h"
#include "tests/support/ContentFolder.h"

namespace Engine {
namespace {

class AudioTest : public testing::Test {
protected:
  AudioTest() {
    CueBank bank;
    const auto add = [&](const char* name, float length, bool loops, bool isMusic) {
      Cue cue;
      cue.Name = name;
      cue.Category = isMusic ? "BGM" : "SE";
      cue.Length = length;
      cue.Loops = loops;
      cue.IsMusic = isMusic;
      cue.IsPausable = !isMusic;
      bank.Cues.push_back(cue);
    };
    add("short", 0.5f, false, false);
    add("song", 20, true, true);
    add("other song", 20, true, true);
    add("transition", 0, false, false);
    add("tick", 0.1f, false, false);
    // back() is the cue added last, so these two lines must stay right behind "tick": 0.1 s long,
    // 0.4 s of rest, and not halted with the pausable ones.
    bank.Cues.back().Rests = 0.4f;
    bank.Cues.back().IsPausable = false;
    Audio::AddCueSheet("sheet", Pack(bank));
    source = NewObject("source")->AddComponent<SoundSource>();
    source->SetCueSheet("sheet");
  }
  Playback Play(const char* cue) {
    source->SetCueName(cue);
    return source->Play();
  }
  static bool IsPlaying(const Playback& playback) { return playback.Status() == PlaybackStatus::Playing; }
  Ref<SoundSource> source;
};

TEST_F(AudioTest, WithoutASoundCardCuesStillTakeTheirTime) {
  // The game's clock stands still, yet cues run on the time of the steps: 0.4 s leave the
  // half-second "short" playing, the 2 s of pause do not count, and one more step reaches 0.5 s.
  Clock::SetScale(0);
  const Playback sound = Play("short"), song = Play("song");
  FrameLoop::Steps(4, Seconds(0.1));
  EXPECT_TRUE(IsPlaying(sound));
  Audio::Pause("Pausable", true);
  FrameLoop::Steps(20, Seconds(0.1));
  EXPECT_TRUE(IsPlaying(sound));
  Audio::Pause("Pausable", false);
  FrameLoop::Step(Seconds(0.1));
  EXPECT_FALSE(IsPlaying(sound));
  EXPECT_TRUE(IsPlaying(song));
  EXPECT_EQ(Audio::Log().size(), 2u);
}

TEST_F(AudioTest, MusicGivesWayAndATransitionLetsAllGoButTheTapThatLedToIt) {
  const Playback first = Play("song"), second = Play("other song"), sound = Play("short"), tap = Play("tick");
  EXPECT_FALSE(IsPlaying(first));
  EXPECT_TRUE(IsPlaying(second));
  // No sheet of this name was added, so the call must leave "sheet" alone, where the transition is
  // looked up next.
  Audio::RemoveCueSheet("none");
  Play("transition");
  EXPECT_FALSE(IsPlaying(second));
  EXPECT_FALSE(IsPlaying(sound));
  EXPECT_TRUE(IsPlaying(tap));
}

bool isInRoom = false;
// Asks the flag through a function, so that a test can switch it at run time. The flag is global
// and has to be false again afterwards.
const App::Company room([] { return isInRoom; });

struct Sound {
  float volume = 0;
  bool isPaused = false;
};
using Sounds = std::map<std::uint32_t, Sound>;
// Keeps an entry from Start until Stop; a sound that merely ended stays in the map. The map
// belongs to the test, so Audio has to give up the card before the map goes out of scope.
struct Card final : SoundDevice {
  explicit Card(Sounds& sounds) : sounds(sounds) {}
  void Start(std::uint32_t id, const CueSheetPtr&, const Cue&, bool, float volume) override { sounds[id].volume = volume; }
  void SetVolume(std::uint32_t id, float volume) override { sounds[id].volume = volume; }
  void Pause(std::uint32_t id, bool isPaused) override { sounds[id].isPaused = isPaused; }
  void Stop(std::uint32_t id, Seconds) override { sounds.erase(id); }
  void FreeUnused() override {}
  Sounds& sounds;
};

TEST_F(AudioTest, ANumberThatCountsIsHeardNowAndThen) {
  Sounds sounds;
  Audio::PlayOn(std::make_unique<Card>(sounds));
  for (int i = 0; i < 10; ++i) {
    Play("tick");
    FrameLoop::Step(Seconds(0.1));
  }
  // The ten plays fall at 0 to 0.9 s. With 0.1 s of length and 0.4 s of rest, those at 0 and 0.5 s
  // get through; the next would come at 1.0 s.
  EXPECT_EQ(sounds.size(), 2u) << "at once, and after half a second";
  Audio::PlayOn(nullptr);
}

TEST_F(AudioTest, NothingIsHeardWhileTheAppIsAway) {
  Sounds sounds;
  const auto heard = [&] {
    return std::ranges::count_if(sounds, [](const auto& each) { return each.second.volume > 0 && !each.second.isPaused; });
  };
  Audio::PlayOn(std::make_unique<Card>(sounds));
  Play("song");
  App::SetPaused(true);
  Play("short");  // by an answer that comes only now
  // A new volume must not make the song audible while the app is away. No frame is stepped, so
  // "short" cannot run out before the return.
  Audio::SetVolume("BGM", 0.5f);
  EXPECT_EQ(heard(), 0);
  App::SetPaused(false);
  EXPECT_EQ(heard(), 2);

  isInRoom = true;  // where the game goes on
  App::SetHidden(true);
  EXPECT_EQ(heard(), 0);
  App::SetHidden(false);
  EXPECT_EQ(heard(), 2);
  isInRoom = false;
  Audio::PlayOn(nullptr);
}

TEST_F(AudioTest, WhatIsNotThereIsSilent) {
  EXPECT_EQ(Play("unknown").Status(), PlaybackStatus::Removed);
  EXPECT_EQ(Playback().Status(), PlaybackStatus::Removed);
  EXPECT_FALSE(Audio::FindCueSheet("sheet")->Find("unknown"));
  EXPECT_THROW(Audio::AddCueSheet("broken", Bytes(3)), FormatError);
  const Playback sound = Play("short");
  // What was started keeps sounding without its sheet, whereas a new Play finds nothing.
  Audio::RemoveCueSheet("sheet");
  EXPECT_TRUE(IsPlaying(sound)) << "it rings out";
  EXPECT_EQ(Play("short").Status(), PlaybackStatus::Removed);
}

TEST(Movies, ShowOneStageAtATime) {
  ContentFolder content;
  for (const char* name : {"valley", "summit"})
    content.Write(std::string("templates/") + name + ".yaml", std::string("name: ") + name + "\n");
  content.Write("resources/Movies/opening.yaml",
                "type: Movie\nlength: 2\nshots: [{time: 0, stage: {template: valley}}, {time: 1, stage: {template: summit}}]\n");
  const auto stands = [](std::string_view name) {
    return std::ranges::any_of(FindObjects<Transform>(), [&](const Ref<Transform>& each) { return each->Host()->Name() == name; });
  };
  const Ref<MoviePlayer> player = NewObject("movie")->AddComponent<MoviePlayer>();
  player->SetFile("Movies/opening");
  player->Start();
  // 0.5 s lies in the first shot and 1.1 s in the second, which begins at 1 s and has to take the
  // valley away.
  FrameLoop::Steps(5, Seconds(0.1));
  EXPECT_TRUE(stands("valley") && !stands("summit"));
  FrameLoop::Steps(6, Seconds(0.1));
  EXPECT_TRUE(stands("summit") && !stands("valley"));
  Destroy(player->Host());
  FrameLoop::Steps(2, Seconds(0.1));
  EXPECT_FALSE(stands("summit"));
}

TEST(Movies, TellTheirEndOnceAndNeverStopBeforeIt) {
  ContentFolder content;
  content.Write("resources/Movies/opening.yaml", "type: Movie\nlength: 0.35\n");
  const Ref<MoviePlayer> player = NewObject("movie")->AddComponent<MoviePlayer>();
  player->SetFile("Movies/opening");
  player->Prepare();
  player->Start();
  // 0.3 s is short of the length of 0.35 s, 0.5 s is past it.
  FrameLoop::Steps(3, Seconds(0.1));
  EXPECT_EQ(player->Status(), MovieStatus::Playing);
  FrameLoop::Steps(2, Seconds(0.1));
  EXPECT_EQ(player->Status(), MovieStatus::PlayEnd);
  const Ref<MoviePlayer> missing = NewObject("missing")->AddComponent<MoviePlayer>();
  missing->SetFile("Movies/none");
  missing->Start();
  EXPECT_EQ(missing->Status(), MovieStatus::Error);
}

}  // namespace
}  // namespace Engine
