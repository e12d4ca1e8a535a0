#include <gtest/gtest.h>

#include "engine/data/Errors.h"
#include "tools/sound/Mastering.h"
#include "tools/sound/Score.h"

namespace Radez::QV::Tools {
namespace {

Tune Music(std::string chords, std::string notes, std::string form = "A") {
  Tune tune{.name = "song", .isMusic = true, .tempo = 240, .chords = std::move(chords), .form = std::move(form)};
  tune.voices.push_back({.timbre = Timbre::Flute, .notes = std::move(notes), .octave = 3});
  return tune;
}

std::string KeysOf(const Tune& tune) {
  std::string keys;
  for (const Note& note : ReadScore(tune, tune.voices[0]).Notes) keys += Engine::Format("{0}@{1} ", note.Key, std::lround(note.Start));
  return keys;
}

TEST(Music, FollowsItsPartsAndTheChordsOfEach) {
  const char* const chords = "[A] C Am7:E/2 G/2 [B] F";
  EXPECT_EQ(KeysOf(Music(chords, "0/2 b/2", "A B A")), "36@0 36@2 45@4 43@6 41@8 41@10 36@12 36@14 45@16 43@18 ");
  EXPECT_EQ(KeysOf(Music(chords, "[B] C5+0/4", "A B A")), "41@8 60@8 ") << "silent where it has nothing to play";
  Tune near = Music("G", "0+1+2+s/4");
  near.voices[0].isNear = true;
  EXPECT_EQ(KeysOf(near), "38@0 43@0 47@0 ");
}

TEST(Music, ThatDoesNotFitIsRefused) {
  for (const auto& [chords, notes, words] : {std::tuple{"C G", "C5/3 | D5", "bar 1 of part A has not 4 beats"},
                                             {"C", "C5/3", "a voice has 6 beats for the 4 of part A"},
                                             {"Cx", "0/4", "there is no such chord"},
                                             {"C", "H5/4", "this is no note"},
                                             {"C", "C5/x", "expected its beats behind the slash"}}) {
    try {
      LengthOf(Music(chords, notes));
      ADD_FAILURE() << words;
    } catch (const Engine::FormatError& error) { EXPECT_NE(std::string(error.what()).find(words), std::string::npos) << error.what(); }
  }
}

TEST(Music, IsEquallyLoudWithOneVoiceOrMany) {
  Tune soft = Music("C G Am F", "C5 E5 - G5"), loud = soft;
  soft.voices[0].volume = 0.02f;
  for (const Timbre timbre : {Timbre::Harp, Timbre::Horn, Timbre::Bass})
    loud.voices.push_back({.timbre = timbre, .notes = "0 1 2 3", .volume = 0.8f});
  loud.hall = 1;
  for (const Tune& tune : {soft, loud}) {
    const Recording recording = Play(tune);
    EXPECT_NEAR(LoudnessOf(recording), MusicLoudness, 1);
    EXPECT_NEAR(recording.Length(), LengthOf(tune), 0.001);
  }
}

}  // namespace
}  // namespace Radez::QV::Tools
