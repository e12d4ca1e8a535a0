/*
 * Checks the music from its written form to its sound. The first tests read chords, form and notes
 * with ReadScore and compare the notes as short texts; the later ones play whole tunes with Play
 * or single notes with SoundNote and measure the samples. The measures compare a sound with
 * itself, so that loudness alone cannot decide them: steps beside samples, or the share of a band
 * of frequencies beside the whole.
 */
#include <gtest/gtest.h>

#include "engine/data/Errors.h"
#include "tools/sound/Instruments.h"
#include "tools/sound/Mastering.h"
#include "tools/sound/Score.h"

namespace Radez::QV::Tools {
namespace {

// At a tempo of 240 a beat lasts a quarter of a second. The one voice is a flute in octave 3,
// whose C has the key 36.
Tune Music(std::string chords, std::string notes, std::string form = "A") {
  Tune tune{.name = "song", .isMusic = true, .tempo = 240, .chords = std::move(chords), .form = std::move(form)};
  tune.voices.push_back({.timbre = Timbre::Flute, .notes = std::move(notes), .octave = 3});
  return tune;
}

// Writes each note as its key and its starting beat, rounded to a whole one.
std::string KeysOf(const Tune& tune) {
  std::string keys;
  for (const Note& note : ReadScore(tune, tune.voices[0]).Notes) keys += Engine::Format("{0}@{1} ", note.Key, std::lround(note.Start));
  return keys;
}

TEST(Music, FollowsItsPartsAndTheChordsOfEach) {
  const char* const chords = "[A] C Am7:E/2 G/2 [B] F";
  // Part A has 8 beats and B has 4, so the second A begins at 12. The figure of 4 beats is
  // repeated over the chords: at beat 4 its `0` meets Am7:E and gives the E, 40, and at beat 6 its
  // `b` meets G and gives 43.
  EXPECT_EQ(KeysOf(Music(chords, "0/2 b/2", "A B A")), "36@0 36@2 40@4 43@6 41@8 41@10 36@12 36@14 40@16 43@18 ");
  EXPECT_EQ(KeysOf(Music(chords, "[B] C5+0/4", "A B A")), "41@8 60@8 ") << "silent where it has nothing to play";
  Tune near = Music("G", "0+1+2+s/4");
  near.voices[0].isNear = true;
  // The D of the chord lies at 38, below the G at 43, rather than above it at 50, and the fourth
  // tone asked for adds no key of its own.
  EXPECT_EQ(KeysOf(near), "38@0 43@0 47@0 ");
}

// "0 C4/2": at the start, for two beats; softer ones in brackets.
std::string Played(const std::string& form, const std::string& chords, const std::string& notes, bool isMusic = true) {
  // A key is twelve times its octave plus its place in this list: 57 is 4 * 12 + 9, so A4.
  static constexpr const char* names[] = {"C", "C#", "D", "D#", "E", "F", "F#", "G", "G#", "A", "A#", "B"};
  const Tune tune{.name = "Waltz", .isMusic = isMusic, .chords = chords, .form = form};
  std::ostringstream played;
  for (const Note& note : ReadScore(tune, {.notes = notes}).Notes) {
    // Parts played at 0.5 come out in brackets, those at full force do not.
    const bool isSoft = note.Weight < 0.6f;
    played << (isSoft ? "(" : "") << note.Start << ' ' << names[note.Key % 12] << note.Key / 12 << '/' << note.Length
           << (isSoft ? ") " : " ");
  }
  return played.str();
}

TEST(Music, AccompaniesWhateverTheChordsAndTheFormDo) {
  struct Case {
    std::string form, chords, notes, played;
  };
  // In the first case the tones last 4 beats but the chord changes after 2, so they are cut there
  // and taken up again from the new chord. In `A+2/0.5` the part is two semitones higher and
  // softer. In `A/0.5>1` a steady rise over 12 beats gives the three notes about 0.5, 0.67 and
  // 0.83, so just the first is in brackets.
  const Case cases[] = {
      {"A", "C/2 G/2", "0+2/4", "0 C4/2 0 G4/2 2 G4/2 2 D5/2 "},  // a long tone goes on with the chord
      {"A", "C F/2 G/2", "b 2 3 >",
       "0 C4/1 1 G4/1 2 C5/1 3 E4/1 4 F4/1 5 C5/1 6 G4/1 7 D4/1 "},                        // the bass leads on, and round to the start
      {"A", "C G/2", "0/1.5 1/1.5 2", "0 C4/1.5 1.5 E4/1.5 3 G4/1 4 G4/1.5 5.5 B4/0.5 "},  // a figure is cut off
      {"A", "C G/2", "0/3 ~ 2/0.5 4/0.5", "0 C4/3 3 C4/1 4 G4/1 5 D5/0.5 5.5 B5/0.5 "},    // it leads on to the next part
      {"A A+2/0.5", "C", "C4/4", "0 C4/4 (4 D4/4) "},
      {"A/0.5>1", "C C C", "C4/4", "(0 C4/4) 4 C4/4 8 C4/4 "},
  };
  for (const Case& each : cases) EXPECT_EQ(Played(each.form, each.chords, each.notes), each.played) << each.notes;
  // Not being music, the tune may run to 6 beats over a chord of 4; the note that crosses beat 4
  // is still split there.
  EXPECT_EQ(Played("A", "C", "0/3 2/3", false), "0 C4/3 3 G4/1 4 G4/2 ") << "a call outlasts its chord";
  // Bar lines make a voice a melody, which is not cut to fit: 8 beats against the 6 of its part
  // are an error.
  EXPECT_THROW(Played("A", "C G/2", "C4/4 | E4/4 |"), Engine::FormatError) << "a melody is not";
}

TEST(Music, ThatDoesNotFitIsRefused) {
  for (const auto& [chords, notes, words] : {std::tuple{"C G", "C5/3 | D5", "bar 1 of part A has not 4 beats"},
                                             {"C", "C5/8 |", "a voice has 8 beats for the 4 of part A"},
                                             {"Cx", "0/4", "there is no such chord"},
                                             {"C", "H5/4", "this is no note"},
                                             {"C", "C5/x", "expected its beats behind the slash"}}) {
    try {
      // Asking for the length is enough to have the score read. If it returns at all, the mistake
      // has been overlooked.
      LengthOf(Music(chords, notes));
      ADD_FAILURE() << words;
    } catch (const Engine::FormatError& error) { EXPECT_NE(std::string(error.what()).find(words), std::string::npos) << error.what(); }
  }
}

TEST(Music, IsEquallyLoudWithOneVoiceOrMany) {
  // The second tune is copied before the volume is lowered, so its flute keeps the usual one. This
  // sets a single voice at 0.02 against four voices in a hall.
  Tune soft = Music("C G Am F", "C5 E5 - G5"), loud = soft;
  soft.voices[0].volume = 0.02f;
  for (const Timbre timbre : {Timbre::Harp, Timbre::Horn, Timbre::Bass})
    loud.voices.push_back({.timbre = timbre, .notes = "0 1 2 3", .volume = 0.8f});
  loud.hall = 1;
  for (const Tune& tune : {soft, loud}) {
    const Recording recording = Play(tune);
    EXPECT_NEAR(LoudnessOf(recording), MusicLoudness, 1);
    // The sound of the hall must not lengthen the recording: 16 beats at 240 stay 4 s.
    EXPECT_NEAR(recording.Length(), LengthOf(tune), 0.001);
  }
}

// How much of a sound is high: its steps from sample to sample beside its samples.
double BrightnessOf(std::span<const float> sound) {
  double steps = 0, all = 0;
  for (std::size_t i = 2; i < sound.size(); ++i) {
    // Looks back two samples, not one, since in a stereo recording the neighbour belongs to the
    // other side.
    steps += std::pow(sound[i] - sound[i - 2], 2);
    all += std::pow(sound[i], 2);
  }
  return std::sqrt(steps / all);
}

TEST(Music, IsDarkerWhereItIsSofter) {
  for (const Timbre timbre : {Timbre::Bow, Timbre::Horn, Timbre::Harp, Timbre::Snare}) {
    // The same part twice, first at full force and then at half, so each half of the samples holds
    // one. The rest at the end gives the loud note a beat to fade before the soft one.
    Tune tune = Music("C", "C4/3 -", "A A/0.5");
    tune.voices[0].timbre = timbre;
    const std::vector<float> samples = Play(tune).Samples;
    const std::span loud = std::span(samples).first(samples.size() / 2), soft = std::span(samples).last(samples.size() / 2);
    EXPECT_LT(BrightnessOf(soft), 0.9 * BrightnessOf(loud)) << static_cast<int>(timbre);
  }
}

// How many samples it takes to its first wave of half its height.
std::ptrdiff_t RiseOf(Timbre timbre, float force) {
  std::vector<float> note;
  SoundNote(note, {.timbre = timbre}, 48, 0.5f, 44100, {.Force = force});
  // Measured against the note's own peak, so a louder note does not count as quicker just for
  // being louder.
  const float half = *std::ranges::max_element(note) / 2;
  return std::ranges::find_if(note, [half](float sample) { return sample > half; }) - note.begin();
}

TEST(Music, ASoftNoteBeginsMoreSlowly) {
  for (const Timbre timbre : {Timbre::Bow, Timbre::Horn, Timbre::Choir, Timbre::Flute, Timbre::Harp, Timbre::Celesta})
    EXPECT_GT(RiseOf(timbre, 0.5f), RiseOf(timbre, 1)) << static_cast<int>(timbre);
}

// In decibels beside all of it.
double ShareBetween(std::span<const float> sound, int rate, double low, double high) {
  const auto size = static_cast<double>(sound.size());
  double part = 0, all = 0;
  // Each step is a wave that fits a whole number of times into the sound. For 2048 samples at
  // 44100 they lie about 21.5 Hz apart, so from 100 to 850 Hz it goes from 5 to 39.
  for (double wave = std::ceil(low * size / rate); wave < high * size / rate; ++wave) {
    const double turn = 2 * std::numbers::pi / size, swing = 2 * std::cos(turn * wave);
    double now = 0, last = 0, at = 0;
    // Goertzel's method: the recursion gathers one frequency without a whole Fourier transform.
    // The factor 1 - cos fades the sound in and out, so that a strong tone does not spill into far
    // frequencies because the piece was cut from a longer note.
    for (const float sample : sound) now = sample * (1 - std::cos(turn * at++)) + swing * now - std::exchange(last, now);
    part += now * now + last * last - swing * now * last;
  }
  // The energy of the samples in the same measure as `part`. The fading has a mean square of 1.5,
  // and half of that, 0.75, falls to the positive frequencies that are counted above.
  for (const float sample : sound) all += 0.75 * size * std::pow(sample, 2);
  // The small number keeps the logarithm finite when the band is empty; the result then is -120.
  return 10 * std::log10(part / all + 1e-12);
}

// An overtone too high for a recording comes back below the note, and breath that lasts is heard as hiss.
TEST(Music, AHeldNoteNeitherHissesNorBringsStrangeTones) {
  constexpr int rate = 44100, high = 72;  // C6, 1047 Hz
  using enum Timbre;
  for (const Timbre timbre : {Bow, Horn, Trumpet, Choir, Flute, Brass, Harp, Celesta}) {
    std::vector<float> note;
    SoundNote(note, {.timbre = timbre}, high, 1, rate, {});
    // Starts a quarter of a second in, when the attack is over.
    const std::span held = std::span(note).subspan(rate / 4, 2048);
    // The note itself lies at 1047 Hz, so whatever is found from 100 to 850 Hz does not belong to
    // it.
    EXPECT_LT(ShareBetween(held, rate, 100, 850), -40) << static_cast<int>(timbre);
    EXPECT_LT(ShareBetween(held, rate, 12000, 20000), -35) << static_cast<int>(timbre);
  }
}

// What tells an instrument from a bare tone is still there when the blow or the breath that began it is over.
TEST(Music, ANoteKeepsItsOvertones) {
  constexpr int rate = 44100, middle = 57;  // A4, 440 Hz
  struct Case {
    Timbre Instrument;
    float At;
    double From, To, Least;  // in times of the note, and in decibels beside all of it
  };
  // The bell is listened to at 0.5 s although its note is 0.4 s long, so it has to ring on after
  // its end. Its band of 1.8 to 2.6 times 440 Hz runs from 792 to 1144 Hz.
  for (const Case& each :
       {Case{Timbre::Bell, 0.5f, 1.8, 2.6, -17}, {Timbre::Mallet, 0.1f, 3.5, 4.3, -20}, {Timbre::Trumpet, 0.15f, 2.5, 3.5, -9}}) {
    std::vector<float> note;
    SoundNote(note, {.timbre = each.Instrument}, middle, 0.4f, rate, {});
    const std::span held = std::span(note).subspan(static_cast<std::size_t>(each.At * rate), 4096);
    EXPECT_GT(ShareBetween(held, rate, 440 * each.From, 440 * each.To), each.Least) << static_cast<int>(each.Instrument);
  }
}

TEST(Music, ATrumpetShinesOnItsHighNotesTheMoreTheLouder) {
  constexpr int rate = 44100, high = 67;  // G5, 784 Hz
  const auto shineOf = [](float force) {
    std::vector<float> note;
    SoundNote(note, {.timbre = Timbre::Trumpet}, high, 0.6f, rate, {.Force = force});
    // From 3528 to 5880 Hz, which holds the fifth, sixth and seventh multiple of the note. As a
    // share of the whole it grows only if the tone itself gets brighter.
    return ShareBetween(std::span(note).subspan(rate / 4, 8192), rate, 784 * 4.5, 784 * 7.5);
  };
  EXPECT_GT(shineOf(1), -15);
  EXPECT_GT(shineOf(1.25f), shineOf(0.75f) + 4);
}

TEST(Music, NoBlowOfARollIsTheOneBefore) {
  constexpr std::size_t blows = 9;
  for (const Timbre timbre : {Timbre::Snare, Timbre::Hat, Timbre::Cymbal, Timbre::Drum}) {
    Tune roll{.name = "Roll", .tempo = 240};
    roll.voices.push_back({.timbre = timbre, .notes = "C4 C4 C4 C4 C4 C4 C4 C4 C4", .volume = 0.1f, .rings = 0.2f});
    const Recording recording = Play(roll);
    // One beat at 240, a quarter of a second, so the same place in the blow before lies exactly
    // one step back.
    const auto step = static_cast<std::size_t>(recording.Rate / 4);
    // Begins with the second blow, as the first has none before it. The first quarter of each is
    // compared; a blow that merely repeated the last would leave `apart` near zero.
    for (std::size_t blow = 1; blow < blows; ++blow) {
      double apart = 0, all = 0;
      for (std::size_t i = blow * step; i < blow * step + step / 4; ++i) {
        apart += std::pow(recording.Samples[i] - recording.Samples[i - step], 2);
        all += std::pow(recording.Samples[i], 2);
      }
      EXPECT_GT(apart, 0.01 * all) << static_cast<int>(timbre) << ", blow " << blow;
    }
  }
}

TEST(Music, ACallInAHallIsAnsweredFromBothSides) {
  Tune call{.name = "Call", .tempo = 480, .hall = 0.6f};
  call.voices.push_back({.timbre = Timbre::Bell, .notes = "A5 E6"});
  const Recording recording = Play(call);
  ASSERT_EQ(recording.Channels, 2);
  EXPECT_NEAR(recording.Length(), LengthOf(call), 0.001);
  float apart = 0;
  // Left and right lie next to each other in the samples. Their largest difference must show that
  // the sides do not just carry the same sound.
  for (std::size_t i = 0; i + 1 < recording.Samples.size(); i += 2)
    apart = std::max(apart, std::abs(recording.Samples[i] - recording.Samples[i + 1]));
  EXPECT_GT(apart, 0.01f);
}

}  // namespace
}  // namespace Radez::QV::Tools
