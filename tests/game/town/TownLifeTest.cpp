// The real town, for what its road cannot tell: sums, lost reports, clocks and damaged records.
#include "driver/Road.h"
#include "engine/data/Localization.h"
#include "engine/data/Preferences.h"
#include "engine/device/App.h"
#include "engine/device/Device.h"
#include "engine/device/StandIn.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/status/ActorStatus.h"
#include "game/data/account/Currencies.h"
#include "game/data/account/UserParams.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/town/ResourceBuffer.h"
#include "game/town/TownController.h"
#include "game/town/zadezede/ZadezedeSpawner.h"
#include "server/player/Rewards.h"

namespace Radez::QV::Roads {
namespace {

using Home::TownController;
using Models::UserWallets;
using UserData::ResourceBuffer;
using ZadezedeSystems::Zadezede;

class TownLife : public testing::Test {
protected:
  // Every test begins in the town's home screen, reached by the shared road.
  TownLife() { Go(driver, "follow common/home"); }

  // Leaves out the creatures that do not carry resources; the difference to all of them is how a
  // test below counts its visitors.
  static std::vector<Ref<Zadezede>> Creatures() {
    std::vector<Ref<Zadezede>> all = Engine::FindObjects<Zadezede>();
    std::erase_if(all, [](const Ref<Zadezede>& each) { return !each->IsResourceZadezede(); });
    return all;
  }
  // Taps one spot again and again until the buffer counts another broken one. The count is read
  // before the first tap, so earlier ones still in the buffer do not end the wait at once.
  void BreakOne() {
    const auto count = ResourceBuffer::Instance().Local().ZadezedeCount;
    driver.WaitUntil("a broken Zadezede", [&] {
      driver.Tap(vec2(360, 400));
      return ResourceBuffer::Instance().Local().ZadezedeCount > count;
    });
  }
  // The sums are written into the road before its four seconds pass, so a booking during that time
  // would make it wait for an outdated number.
  void ExpectHeaderShowsWallets() {
    Go(driver, Engine::Format("seconds 4\nwait \"{0}\" 1\nwait \"{1}\" 1", UserWallets::GoldCount(), UserWallets::ManaCount()));
  }
  // Loads the town anew. That makes it leave first, which sends off what was gathered, and then
  // lets it take up records a test has changed.
  void ComeBack() { Go(driver, "scene HomeScene\nwait HomeTopScreen"); }

  Driver driver{HOUSE_ROOT};
};

TEST_F(TownLife, TheHeaderKeepsItsSumWithBuffsAndWithPickupsInTheAir) {
  Go(driver, "set UserPlacements.Status 3");
  ComeBack();
  BreakOne();
  // Pickups still in the air are not in this sum, so the wallet may end up higher and is compared
  // with at least.
  const std::uint32_t expected = UserWallets::ManaCount() + ResourceBuffer::Instance().Local().Mana;
  ComeBack();
  EXPECT_GE(UserWallets::ManaCount(), expected) << "leaving has told the server";
  EXPECT_EQ(ResourceBuffer::Instance().Local().Mana, 0u);
  ExpectHeaderShowsWallets();
  // A full town has 12 creatures, and the broken one is not replaced by coming back.
  EXPECT_EQ(Creatures().size(), 11u);
}

TEST_F(TownLife, AReportIsBookedOnceThoughItsAnswerIsLost) {
  const std::uint32_t before = UserWallets::ManaCount();
  // Without a network the mana stays in the local buffer. Once the line is back, a single report
  // reaches the server and books exactly that amount.
  Engine::Device::SetNetworkReachable(false);
  BreakOne();
  Go(driver, "seconds 6");
  const std::uint32_t first = ResourceBuffer::Instance().Local().Mana;
  Engine::Device::SetNetworkReachable(true);
  Go(driver, "seconds 6\nexpect /zadezede/gather == 1");
  EXPECT_EQ(UserWallets::ManaCount(), before + first);

  // The server books this report but its answer is lost, so it is sent again: one call from
  // before, the lost one and its repetition make 3. Further blows may add a little after the
  // second amount is read, hence a range instead of an exact sum; twice the amount would lie
  // outside it.
  Go(driver, "fail lost");
  BreakOne();
  Go(driver, "seconds 1");  // what is in the air still comes
  const std::uint32_t second = ResourceBuffer::Instance().Local().Mana;
  Go(driver, "seconds 11\nexpect /zadezede/gather == 3");
  EXPECT_EQ(ResourceBuffer::Instance().Requesting().Mana, 0u);
  ComeBack();
  EXPECT_GE(UserWallets::ManaCount(), before + first + second);
  EXPECT_LT(UserWallets::ManaCount(), before + first + 2 * second) << "booked twice";
  ExpectHeaderShowsWallets();
}

TEST_F(TownLife, AReportThatIsCutOffDoesNotStayOnTopOfTheHeader) {
  bool isOnItsWay = false;
  // The server answers, and so books, before the first report's answer is held back for good.
  // Later requests pass as usual, as the flag stays set.
  Engine::Http::SetTransport([&](const Engine::HttpRequest& request) {
    const Engine::HttpResponse answer = driver.LocalServer().Answer(request);
    if (isOnItsWay || !request.Url.ends_with("/zadezede/gather")) return Engine::Return(answer);
    isOnItsWay = true;
    return Engine::Never<Engine::HttpResponse>();
  });
  BreakOne();
  driver.WaitUntil("the report", [&] { return isOnItsWay; });
  // Leaves while the report is still waiting, then enters the town again through the title. An
  // amount still kept as being on its way would make the header show more than the wallet and the
  // new blows together.
  SceneManagements::SceneRootManager::Instance().LoadNextSceneAndWaitOtherLoading(SceneManagements::SceneNames::Title, {}, true);
  Go(driver, "wait TitleScreen\ntap startButton\nwait HomeTopScreen 60");
  BreakOne();
  Go(driver, "seconds 6");
  const std::uint32_t strayBlows = ResourceBuffer::Instance().Requestable().Mana;
  Go(driver, Engine::Format("wait \"{0}\" 4", UserWallets::ManaCount() + strayBlows));
}

TEST_F(TownLife, TheStampsOfTheDayShowTheirRewardsAlsoOnASlowLine) {
  // The icons are looked at as soon as the screen is there, with no more waiting, so all seven
  // must have been loaded before it shows. A missing day makes at(0) throw.
  Go(driver, "clock 1 day\nrestart\nlag 100\ntap startButton\nwait Reward/LoginBonus 120");
  for (int day = 1; day <= 7; ++day) {
    const auto icon = Sight::Find(Engine::Format("day{0}/icon", day)).at(0);
    EXPECT_TRUE(icon->GetComponent<Engine::RawImage>()->Enabled()) << day;
  }
}

TEST_F(TownLife, ABuildingFromThePresentBoxOnlyWaitsToBeCompleted) {
  driver.ChangePlayer([](Server::Call& call) {
    for (const std::uint32_t placement : {3, 1})  // the second one stands already
      Server::PutIntoBox(call, {Server::NumberOf(Protocol::PresentType::Building), placement, 1}, Server::PresentReason::StartCampaign);
  });
  // Receiving empties the box but does not finish the building: that takes the tap on Done.
  // Placements 3 and 1 are found as 301 and 101, and both must end with status 3.
  Go(driver, R"(tap presentButton
                tap allReceiveButton
                wait Menu/PresentBoxReceive
                expect UserParams.PresentCount == 0
                back
                wait Menu/PresentBox
                back
                tap @Words/Done
                wait @Words/DoneEstablish
                expect UserPlacements[PlacementLevelId=301].Status == 3
                expect UserPlacements[PlacementLevelId=101].Status == 3)");
}

TEST_F(TownLife, OneThatBreaksWhileTheTownIsLeftDoesNotComeBack) {
  BreakOne();  // the town is left when the server has heard of it
  const Ref<Zadezede> last = Creatures().front();
  // The order is what is tested: leaving has begun but waits for the report when the next creature
  // goes. Of 12, one was broken and one destroyed here, which leaves 10.
  SceneManagements::SceneRootManager::Instance().LoadNextScene(SceneManagements::SceneNames::Home);
  Engine::Destroy(Ref<SceneObject>(last->Host()));
  Go(driver, "gone HomeTopScreen\nwait HomeTopScreen");
  EXPECT_EQ(Creatures().size(), 10u);
}

TEST_F(TownLife, WhoLeavesFromItIsToldWhenAllAreBack) {
  // One creature must be missing, or there would be no return to announce. Pausing the app leaves
  // exactly one message with this text; the pause is then taken back.
  BreakOne();
  Engine::App::SetPaused(true);
  EXPECT_EQ(std::ranges::count(Engine::StandIn::Get().Notifications, Engine::Localize("Messages/ZadezedeSpawnCompleted"),
                               &Engine::LocalNotification::Text),
            1);
  Engine::App::SetPaused(false);
}

TEST_F(TownLife, ALeaderWhoShootsCanGatherToo) {
  using enum Protocol::JobType;
  std::set jobs{Mage, Gunner, Archer, HeavyGunner};
  // The first stage found for each of the four jobs is tried, and erasing the job passes over its
  // later ones. The hero changes only when the town is entered again, which the assertion on the
  // job makes sure of.
  for (const auto stage : Models::HeroEvolutions::All()) {
    const auto job = static_cast<Protocol::JobType>(stage->Hero()->JobType);
    if (jobs.erase(job) == 0) continue;
    SCOPED_TRACE(stage->Id);
    Go(driver, Engine::Format("set UserHeroes[Id=1].HeroEvolutionId {0}\nclock 1 hours", stage->Id));
    ComeBack();
    ASSERT_EQ(TownController::Instance()->Player().Value()->Status()->Job(), job);
    BreakOne();
  }
  // Without this, a job that the tables lack would go unnoticed, as the loop would just never try
  // it.
  EXPECT_TRUE(jobs.empty());
}

TEST_F(TownLife, OneWithAnItemPaysItOnce) {
  const auto visitors = [] { return Engine::FindObjects<Zadezede>().size() - Creatures().size(); };
  ASSERT_EQ(visitors(), 2u);
  // With the resource creatures gone, the next one to break can only be a visitor. The frames let
  // the destroyed ones disappear first.
  for (const Ref<Zadezede>& each : Creatures()) Engine::Destroy(Ref<SceneObject>(each->Host()));
  driver.Frames(2);
  BreakOne();
  ASSERT_EQ(ResourceBuffer::Instance().Local().ZadezedeIds.size(), 1u);
  Go(driver, "seconds 6\nexpect UserZadezedes.count == 1");
  ComeBack();
  EXPECT_EQ(visitors(), 1u);
}

TEST_F(TownLife, CreaturesSurviveAnyClockAndAnyPreferences) {
  // Times are kept as text in ticks. Of the five entries only the two that are tomorrow's give a
  // creature; an unreadable finishing time gives none, and one from long ago fills the town with
  // 12.
  const std::string tomorrow = (TimeManagements::Times::UtcNow() + 24h).TicksText();
  const struct {
    std::string finished, created;
    std::size_t count;
  } cases[] = {{tomorrow, tomorrow + ",junk,,-1e99," + tomorrow, 2}, {"junk", "", 0}, {"1", "", 12}};
  for (const auto& [finished, created, count] : cases) {
    SCOPED_TRACE(finished + " " + created);
    // The preferences are changed from the title, with no town running, so that the next visit
    // reads them.
    Go(driver, "scene TitleScene\nwait startButton");
    Engine::Preferences::Set(TownController::FinishedTimeKey, finished);
    Engine::Preferences::Set(ZadezedeSystems::ZadezedeSpawner::CreatedTimesKey, created);
    ComeBack();
    EXPECT_EQ(Creatures().size(), count);
    // A creation time that lies in the future must not push the mana below 0.
    for (const Ref<Zadezede>& each : Creatures()) EXPECT_TRUE(each->RemainAdditiveMana() >= 0 && each->RemainAdditiveMana() <= 145);
  }
}

// No skin has the number 9999, so this placement is dropped while the other 7 stay, and the
// screens for building and editing still open.
TEST_F(TownLife, APlacementWithoutAPlaceIsLeftOut) {
  Go(driver, "set UserPlacements[Id=1].PlacementSkinId 9999");
  ComeBack();
  EXPECT_EQ(TownController::Instance()->PlacementInfos().size(), 7u);
  Go(driver,
     "tap townButton\ntap infrastructureTabButton\ntap selectButton\nwait @Messages/MaxEstablishCaution_Title\ntap button2\n"
     "wait Home/TownEdit");
}

TEST_F(TownLife, TheHeroCanRunRoundTheSquareAndOverTheBridgeButNotOff) {
  const Ref<Engine::Transform> hero = TownController::Instance()->Player().Value()->Transform();
  driver.Press({360, 500});
  driver.Move({480, 500});
  driver.WaitUntil(
      "the far side", [&] { return hero->Position().z < -3; }, 10s);
  // The finger must be lifted before the hero is put down elsewhere, or the held direction would
  // go on moving it.
  driver.Release();
  hero->SetPosition({0, 0, -6});
  Go(driver, "seconds 2\nsteer 0 -120 7");
  EXPECT_LT(hero->Position().z, -17);
  // A hero that had left the bridge would have fallen, so its height must stay near 0.
  EXPECT_NEAR(hero->Position().y, 0, 0.3f);
}

}  // namespace
}  // namespace Radez::QV::Roads
