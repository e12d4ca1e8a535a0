// A draw that is paid for reaches the player, whatever goes wrong behind it.
#include "driver/Road.h"
#include "engine/core/Clock.h"
#include "game/data/account/Currencies.h"
#include "game/data/heroes/UserHeroes.h"
#include "protocol/tables/Gachas.h"

namespace Radez::QV::Roads {
namespace {

// Plays against the driver's local server from the home screen on, so each test covers the tap,
// the request and what the player sees.
class PaidDraw : public testing::Test {
protected:
  PaidDraw() { Go(driver, "follow common/home"); }
  // Changes the game's design on the server; the lobby fetches it.
  template <class Row>
  void Redesign(const std::function<void(Row&)>& change) {
    // Works on a copy of the rows and gives the whole table back; changing the copy alone would
    // not reach the server.
    std::vector<Row> rows = driver.LocalServer().Masters().Rows<Row>();
    std::ranges::for_each(rows, change);
    driver.LocalServer().Masters().Give(rows);
  }
  // Points every weight at one reward, so whichever row the draw picks, the outcome is known.
  void AlwaysDraw(std::uint32_t reward) {
    Redesign<Protocol::GachaRewardWeight>([=](auto& weight) { weight.GachaRewardId = reward; });
  }

  Driver driver{HOUSE_ROOT};
};

TEST_F(PaidDraw, WithoutItsAnimationTheResultComesAtOnce) {
  // No animation package belongs to this code, so the draw must go on to its result without one.
  Redesign<Protocol::Gacha>([](auto& gacha) { gacha.AnimCode = 77; });
  AlwaysDraw(140);
  driver.AllowInLog("animationpackage");
  driver.AllowInLog("no music");  // that of a draw begins with its animation
  Go(driver, R"(tap gachaIcon
                tap leftButton
                tap executeButton
                wait GachaResultScreen 3
                tap nextButton
                wait "Aurel"
                tap backButton
                tap gachaTypeTab2)");
  // The same way again with another reward, from the second tab of the lobby.
  AlwaysDraw(10040);
  Go(driver, R"(tap leftButton
                tap executeButton
                wait GachaResultScreen 3
                tap nextButton
                wait "Goldnight")");
}

// The answer is lost after the tap, the retry asks again, and the game is killed during the show.
// As the reward is fixed, a second draw could only bring the same hero again. So the last two
// lines look at the jewels left and at his awakening level, after a fresh start.
TEST_F(PaidDraw, ALostAnswerAndAKillLoseNothingAndCostOnce) {
  AlwaysDraw(140);
  Go(driver, R"(tap gachaIcon
                tap leftButton
                fail lost
                tap executeButton
                tap @Words/Retry
                wait tap
                kill
                tap startButton
                wait HomeTopScreen
                expect UserJewels.Amount == 40
                expect UserHeroes[HeroId=14].AwakeningLevel == 0)");
}

TEST_F(PaidDraw, TimeGoesOnWhenTheSceneIsLeftWhileItStandsStill) {
  // Half a second into the show the engine's time stands still, and the scene change comes from
  // outside, without the show reaching its end.
  Go(driver, "tap gachaIcon\ntap leftButton\ntap executeButton\nwait tap\nseconds 0.5");
  EXPECT_EQ(Engine::Clock::Scale(), 0);
  Go(driver, "scene HomeScene\nwait HomeTopScreen");
  // Whoever stopped the time must start it again on leaving, or the next scene would stand still
  // too.
  EXPECT_EQ(Engine::Clock::Scale(), 1);
}

}  // namespace
}  // namespace Radez::QV::Roads
