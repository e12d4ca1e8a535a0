#include "driver/Ear.h"

#include "driver/Road.h"
#include "game/app/sound/SharedSoundSource.h"
#include "game/ui/media/UiSounds.h"

namespace Radez::QV::Roads {
namespace {

std::string MishapOf(const std::function<void()>& play) {
  try {
    play();
  } catch (const Mishap& mishap) { return mishap.what(); }
  return "none";
}

TEST(Ear, MissesTheMusicAndHearsWhatCrackles) {
  Driver driver(HOUSE_ROOT);
  Go(driver, "follow common/home\nseconds 3");
  SharedSoundSource::Instance()->Stop();
  driver.Pass(1.5s);
  EXPECT_THAT(MishapOf([&] { driver.Pass(1s); }), testing::HasSubstr("no music for 2 s (scene HomeScene"));
  EXPECT_THAT(MishapOf([&] {
                for (const char* cue : {"SE_0023", "SE_0022", "SE_0021", "SE_0035", "SE_0031", "SE_0037"}) Media::PlayBuiltin(cue);
                driver.Frames();
              }),
              testing::HasSubstr("full waves at once"));
}

}  // namespace
}  // namespace Radez::QV::Roads
