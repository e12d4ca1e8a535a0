// What a player feels outside the battles: how long he waits, and how smooth his frames are. All is drawn, and counts by the wall's clock.
#include <ctime>

#include "FrameTimes.h"
#include "driver/Road.h"
#include "engine/audio/Audio.h"
#include "engine/device/Memory.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Texture.h"
#include "game/battle/display/Mannequin.h"
#include "game/data/account/UserOptionParameter.h"
#include "game/data/heroes/UserHeroes.h"
#include "protocol/records/Heroes.h"
#include "protocol/tables/Heroes.h"

namespace Radez::QV::Roads {
namespace {

// Two pieces of a road: the way to a place, and what is done there.
struct Visit {
  // Wait and Frames go the Way before their clock starts, and do the Deed while it runs.
  std::string Way, Deed;
};

// Repeats by calling itself, so count must not be negative. The steps need a line break at their
// end, or the last of one round would run into the first of the next: Times(2, "a\n") is "a\na\n".
std::string Times(int count, const std::string& steps) { return count == 0 ? "" : steps + Times(count - 1, steps); }

// Globals of one file are set up from top to bottom. So home has to stand above the roads that
// begin with it, and all of them above the benchmarks that are registered with them.
const std::string home = "follow common/home\n";
const std::string map = home + "cleared 120210301\ntap questIcon\nwait AreaScreen\n";
// Has no way home in front of it: whoever uses it must already be where heroIcon can be tapped.
const std::string toHeroList = "tap heroIcon\ntap heroGrowupButton\nwait HeroSelectScreen\n";
const std::string growth =
    home + "give item 201 40\ngive wallet 1 20000\ntap heroIcon\ntap slot0\ntap growupButton\nwait HeroGrowupScreen\n";
// In the raw string the line breaks part the steps, and any indentation would become part of them.
const std::string evolution = home + R"(set UserHeroes[Id=1].Level 20
give item 301 5
give wallet 1 20000
tap heroIcon
tap slot0
tap growupButton
tap evolveTab/button
wait Growup/Evolve
)";
const std::string tenDraws = home + "give jewel 0 500\ntap gachaIcon\ntap rightButton\nwait Gacha/Execute\n";
const std::string storyQuest =
    home + "add UserQuests QuestId=110110102 Status=1\ntap questIcon\ntap \"Village Path\"\nwait QuestSelectScreen\n";

// --- Waits ---

// A wait begins as the finger lifts. Nothing that it needs is on the device yet.
void TapInRealTime(Driver& driver, std::string_view button) {
  // Frames pass between press and release, so that the two do not fall together. The release comes
  // last: a caller should go straight on to its timed loop, since whatever it does before that is
  // missing from the wait.
  driver.Watch(Driver::Watching::InRealTime);
  driver.Press(driver.Reach(button));
  driver.Frames();
  driver.Release();
}

void Wait(benchmark::State& state, const std::string& button, const Visit& visit) {
  Driver driver(HOUSE_ROOT);
  Go(driver, visit.Way);
  TapInRealTime(driver, button);
  for (auto _ : state) Go(driver, visit.Deed);
}
// One iteration, since the deed ends with the thing it waits for already there, and a second round
// would have nothing left to measure. The comma inside Visit{way, deed} does no harm, because
// BENCHMARK_CAPTURE takes its last arguments as a variable list and puts them together again.
#define WAIT(name, way, button, deed) BENCHMARK_CAPTURE(Wait, name, button, Visit{way, deed})->Iterations(1)->Unit(benchmark::kSecond)

WAIT(map, home, "questIcon", "wait AreaScreen");
WAIT(heroes, home, "heroIcon", "wait HeroTopScreen");
WAIT(growthShow, evolution, "decideButton", "wait GrowupAnimationScreen/screenUIRoot");
WAIT(drawShow, tenDraws, "executeButton", "wait GachaAnimationScreen");
WAIT(story, storyQuest, "storyQuest", "wait textBox");
// The skip button is tapped on the way, so only the time from the answer to the end of the text
// box counts.
WAIT(storySkipped, storyQuest + "tap storyQuest\nwait textBox\ntap storySkipButton", "@Words/Yes", "gone textBox");

// The flight over the town is no wait.
void ToTheTown(benchmark::State& state, const std::string& way, const std::string& button) {
  Driver driver(HOUSE_ROOT);
  Go(driver, way);
  TapInRealTime(driver, button);
  const auto isFlying = [] { return Sight::Shows("HomeIntroductionScreen"); };
  for (auto _ : state) {
    // Either the flight or the home screen ends this first wait. If there is no flight, the second
    // wait is over at once and hardly anything is left out.
    driver.WaitUntil("the town", [&] { return isFlying() || Sight::Shows("HomeTopScreen"); });
    state.PauseTiming();
    driver.WaitUntil("the landing", std::not_fn(isFlying));
    state.ResumeTiming();
    // Back on the clock: what the home screen still needs after the landing is part of the wait.
    driver.WaitFor("HomeTopScreen");
  }
}
BENCHMARK_CAPTURE(ToTheTown, title, home + "restart\nwait TitleScreen", "startButton")->Iterations(1)->Unit(benchmark::kSecond);
BENCHMARK_CAPTURE(ToTheTown, footer, home + "tap heroIcon\nwait HeroTopScreen", "homeIcon")->Iterations(1)->Unit(benchmark::kSecond);

// An evolution has the most pages. The player taps five times a second.
void GrowthShowTappedThrough(benchmark::State& state) {
  Driver driver(HOUSE_ROOT);
  Go(driver, evolution);
  TapInRealTime(driver, "decideButton");
  // The wait for the show to appear is measured by growthShow above, so it is kept out of this
  // one.
  driver.WaitFor("GrowupAnimationScreen/screenUIRoot");
  for (auto _ : state)
    driver.WaitUntil("its end", [&] {
      // The condition does more than look: whenever it is asked, it taps, lets two frames pass,
      // and then sees whether the show is gone.
      Go(driver, "tap 360,300\nframes 2");
      return !Sight::Shows("GrowupAnimationScreen/screenUIRoot");
    });
}
BENCHMARK(GrowthShowTappedThrough)->Iterations(1)->Unit(benchmark::kSecond);

void TappedHero(benchmark::State& state) {
  Driver driver(HOUSE_ROOT);
  // The list is filtered down to favourites, and the road waits until there is no second entry, so
  // that "hero" can only mean the one that is left.
  Go(driver, home + "give hero 140\nset UserHeroes[HeroId=14].Favorited true\n" + toHeroList +
                 "tap sortFilterButton\ntap favoriteButton\ntap okButton\ngone hero#2");
  const auto countFigures = [] { return Engine::FindObjects<Mannequin::Mannequin>().size(); };
  // Counted before the tap, so that figures which already stand somewhere are not taken for his.
  const std::size_t others = countFigures();
  TapInRealTime(driver, "hero");
  for (auto _ : state) driver.WaitUntil("his figure", [&] { return countFigures() > others; });
}
BENCHMARK(TappedHero)->Iterations(1)->Unit(benchmark::kSecond);

// Each button is tapped as soon as it can be.
void Haste(benchmark::State& state, const std::string& way, const std::vector<std::string>& buttons) {
  Driver driver(HOUSE_ROOT);
  Go(driver, way);
  driver.Watch(Driver::Watching::InRealTime);
  for (auto _ : state) {
    // The order of the buttons matters, as each tap opens the way to the next.
    for (const std::string& button : buttons) driver.Tap(button);
    driver.WaitFor("Playing");
  }
  state.counters["taps"] = static_cast<double>(buttons.size());
}
BENCHMARK_CAPTURE(Haste, firstBattle, "start", {"skipButton", "@Words/Yes"})->Iterations(1)->Unit(benchmark::kSecond);
BENCHMARK_CAPTURE(Haste, questAgain, home + "cleared 110110101\ntap questIcon\nwait AreaScreen",
                  {"\"Village Path\"", "battleQuest", "battleStartButton"})
    ->Iterations(1)
    ->Unit(benchmark::kSecond);

// --- Frames ---

void Frames(benchmark::State& state, const Visit& visit, GraphicQuality quality) {
  Driver driver(HOUSE_ROOT);
  Go(driver, visit.Way);
  UI::UserOptionParameter::Instance().GraphicQualityType.Set(quality);
  driver.Watch(Driver::Watching::FrameByFrame);
  // Recording starts as this is built, so it comes after the way, the quality and the watching,
  // whose frames would otherwise be among the times.
  FrameTimes frames;
  for (auto _ : state) Go(driver, visit.Deed);
  frames.Report(state);
}
#define FRAMES_ON(quality, name, way, deed) \
  BENCHMARK_CAPTURE(Frames, name, Visit{way, deed}, GraphicQuality::quality)->Iterations(1)->Unit(benchmark::kSecond)
#define FRAMES(name, way, deed) FRAMES_ON(Middle, name, way, deed)
// Registers the same visit twice, for Middle under its plain name and for Low with OnLow added:
// title and titleOnLow.
#define FRAMES_ALSO_ON_LOW(name, way, deed) \
  FRAMES(name, way, deed);                  \
  FRAMES_ON(Low, name##OnLow, way, deed)

FRAMES_ALSO_ON_LOW(title, home + "restart\nwait TitleScreen", "seconds 5");
FRAMES_ALSO_ON_LOW(opening, "start\nseconds 1", "seconds 10");
FRAMES_ALSO_ON_LOW(fullTown, home + "set UserPlacements.Status 3\nscene HomeScene\nwait HomeTopScreen", "steer 120 0 3\nsteer -120 60 3");
// The second swipe starts at 400, where the first one ended (700 - 300), and goes back by as much,
// so each round begins where the last one did.
FRAMES_ALSO_ON_LOW(island, map, Times(3, "swipe 360,700 0 -300\nseconds 0.5\nswipe 360,400 0 300\nseconds 0.5\n"));
FRAMES_ALSO_ON_LOW(region, map + "tap areaSelectButton\nwait RegionScreen",
                   Times(2, "swipe 360,900 0 -400\nseconds 1\nswipe 360,500 0 400\nseconds 1\n"));
FRAMES(heldButton, growth, "hold addButton#2 3");
FRAMES(draw, tenDraws + "tap executeButton\nwait tap", "tap tap\nseconds 8");
FRAMES(story, home + "story 1003\ntap autoModeButton", "seconds 6");
FRAMES(arena, home + "tap arenaIcon\nwait PvETopScreen", "seconds 3");

void LongListOfHeroes(benchmark::State& state) {
  Driver driver(HOUSE_ROOT);
  Go(driver, home);
  driver.ChangePlayer([](Server::Call& call) {
    auto heroes = call.Load<Protocol::UserHero>();
    // Copies from the front, and reaches its own copies when the first heroes are used up, so the
    // list must not be empty. The new Id is the new length: of three heroes, the first is copied
    // as number 4. Ids stay distinct as long as none of the loaded ones is higher than their
    // count.
    for (std::size_t i = 0; heroes.size() < 2000; ++i) {
      heroes.push_back(heroes[i]);
      heroes.back().Id = heroes.size();
    }
    call.Save(heroes);
  });
  // The list is opened only after the player has been changed, so that it is filled with the long
  // set of heroes.
  Go(driver, toHeroList);
  driver.Watch(Driver::Watching::FrameByFrame);
  const vec2 finger = driver.Reach("hero#8");
  FrameTimes frames;
  // The finger goes the same way each time and never drags back, and the eight frames after each
  // drag are recorded too.
  for (auto _ : state)
    for (int swipe = 0; swipe < 12; ++swipe) driver.Drag(finger, finger + vec2(0, 600)), driver.Frames(8);
  frames.Report(state);
}
BENCHMARK(LongListOfHeroes)->Iterations(1)->Unit(benchmark::kSecond);

// --- What it takes of the machine ---

// One after the other in one run, each drawn for a moment. `written_MB` leaves out what is a copy of a file, and so costs nothing when
// memory is short: half of it is the code of the driver that stands in for a graphics card.
void EveryPlace(benchmark::State& state) {
  // Their order matters: several begin on the screen where the one before has ended, such as the
  // step "back", which leaves the list of heroes.
  const std::string places[] = {
      "set UserPlacements.Status 3\nscene HomeScene\nwait HomeTopScreen",
      "tap questIcon\nwait AreaScreen",
      "tap areaSelectButton\nwait RegionScreen",
      "tap arenaIcon\nwait PvETopScreen",
      toHeroList,
      "back\ntap gachaIcon\nwait GachaTopScreen",
      "tap rightButton\ntap executeButton\ntap tap\nseconds 2",
      "story 1003\nseconds 2",
      "quest 110110101\nwait Playing\nfight 10",
      "quest 120210201\nwait Playing\nfight 20",
      "quest 120210301\nwait Playing\nfight 20",
      "scene HomeScene\nwait HomeTopScreen",
  };
  Driver driver(HOUSE_ROOT);
  Go(driver, "follow players/rich");
  Engine::Audio::OpenDevice();  // what is played is unpacked
  std::size_t written = 0;
  for (auto _ : state)
    for (const std::string& way : places) {
      Go(driver, way);
      driver.Watch(Driver::Watching::FrameByFrame);
      driver.Pass(0.5s);
      driver.Watch(Driver::Watching::Not);
      // RssAnon is the state of the moment, so the highest value has to be kept here, with one
      // look at each place. VmHWM is a peak that the system keeps itself, and one reading at the
      // end is enough.
      written = std::max(written, Engine::Device::SystemCount("RssAnon"));
    }
  // Linux gives both in units of 1024 bytes: 204,800 of them are 200 MB.
  state.counters["most_MB"] = static_cast<double>(Engine::Device::SystemCount("VmHWM")) / 1024;
  state.counters["written_MB"] = static_cast<double>(written) / 1024;
}
BENCHMARK(EveryPlace)->Iterations(1)->Unit(benchmark::kSecond);

// The last picture of a scene that is being left, and what is not given back of a hundred.
void KeptPicture(benchmark::State& state) {
  Driver driver(HOUSE_ROOT);
  Go(driver, home);
  UI::UserOptionParameter::Instance().GraphicQualityType.Set(GraphicQuality::Low);
  driver.Watch(Driver::Watching::FrameByFrame);
  const auto keep = [] {
    // The set is local to the call, so the texture is not held from here once the lambda returns.
    Engine::AssetSet keeper;
    Engine::Screen::Keep(*keeper.Add(std::make_unique<Engine::RenderTexture>()));
  };
  // Once beforehand, with a second to settle, so that what is set up only the first time is not
  // counted as left behind.
  keep();
  driver.Pass(1s);
  const std::size_t before = Engine::Device::SystemCount("RssAnon");
  for (auto _ : state) {
    keep();
    // The frames that follow a kept picture are needed between two rounds, but are no part of its
    // cost.
    state.PauseTiming();
    driver.Frames();
    state.ResumeTiming();
  }
  // Both are turned into doubles before the subtraction. Unsigned numbers would wrap round if less
  // memory were in use than before, where this gives a small negative result.
  state.counters["left_MB"] = (static_cast<double>(Engine::Device::SystemCount("RssAnon")) - static_cast<double>(before)) / 1024;
}
BENCHMARK(KeptPicture)->Iterations(100)->Unit(benchmark::kMillisecond);

void StillPopup(benchmark::State& state) {
  Driver driver(HOUSE_ROOT);
  Go(driver, home + "tap menuButton\nwait Menu/HeaderMenu");
  driver.Watch(Driver::Watching::InRealTime);
  // The popup gets a second to come to rest, so that its opening is not in the figure.
  driver.Pass(1s);
  const std::clock_t before = std::clock();
  const Engine::Stopwatch wall;
  for (auto _ : state) driver.Pass(3s);
  // std::clock adds up the processor time of the whole process, so several busy threads can bring
  // this above 100. With 0.3 s of work in 3 s by the wall it is 10.
  state.counters["percent_of_a_core"] = 100.0 * static_cast<double>(std::clock() - before) / CLOCKS_PER_SEC / wall.Elapsed().count();
}
BENCHMARK(StillPopup)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
}  // namespace Radez::QV::Roads
