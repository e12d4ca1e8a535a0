/*
 * Drives the game to its home and provokes three mishaps of sound there: silence where music
 * belongs, too many waves at once, and a cue that no sheet has. Each provocation runs inside
 * MishapOf, which turns the thrown Mishap into its text, so the same driver can go on to the next
 * one.
 */
#include "driver/Ear.h"

#include "driver/Road.h"
#include "game/app/sound/SharedSoundSource.h"
#include "game/ui/media/SystemCueSheets.h"
#include "game/ui/media/UiSounds.h"

namespace Radez::QV::Roads {
namespace {

std::string MishapOf(const std::function<void()>& play) {
  try {
    play();
  } catch (const Mishap& mishap) { return mishap.what(); }
  return "none";
}

TEST(Ear, MissesWhatShouldSoundAndHearsWhatCrackles) {
  Driver driver(HOUSE_ROOT);
  Go(driver, "follow common/home\nseconds 3");
  SharedSoundSource::Instance()->Stop();
  // This much silence must still pass without a mishap; the second that follows takes it to 2.5 s,
  // beyond the 2 s in the message.
  driver.Pass(1.5s);
  EXPECT_THAT(MishapOf([&] { driver.Pass(1s); }), testing::HasSubstr("no music for 2 s (scene HomeScene"));
  EXPECT_THAT(MishapOf([&] {
                const Engine::CueSheetPtr fight = Media::SystemCueSheets::Battle();
                for (const Engine::Cue& cue : fight->Cues()) Media::Play(fight->Name(), cue.Name);
                driver.Frames();
              }),
              testing::HasSubstr("full waves at once"));
  EXPECT_THAT(MishapOf([&] {
                Media::PlayBuiltin("SE_9999");
                driver.Frames();
              }),
              testing::HasSubstr("there is no Sonneta/builtin.sheet/SE_9999"));
}

}  // namespace
}  // namespace Radez::QV::Roads
