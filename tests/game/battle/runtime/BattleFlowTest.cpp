// Whole battles against the local server, looked at from behind the scenes. What the player sees of them is in tests/roads/battle*.road.
#include <gtest/gtest.h>

#include "driver/Fighter.h"
#include "driver/Road.h"
#include "engine/net/RoomHub.h"
#include "engine/render/Camera.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Screen.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/actors/HitMessages.h"
#include "game/battle/models/CharacterSkeleton.h"
#include "game/battle/runtime/BattleDrops.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/BattleSynchronizer.h"
#include "game/battle/runtime/CompletionRequests.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/runtime/Party.h"
#include "game/battle/screens/FinishPhaseB.h"
#include "game/battle/setup/BattleSetupController.h"
#include "game/battle/status/ActorStatus.h"
#include "game/battle/status/ActorStatusController.h"
#include "game/data/account/Users.h"
#include "game/data/battle/BattleRecords.h"
#include "game/data/quests/Quests.h"
#include "game/foundation/objects/Layers.h"
#include "game/ui/toast/Toaster.h"
#include "game/world/maps/MapMessages.h"
#include "game/world/maps/MapScenes.h"
#include "game/world/maps/MapStatus.h"

namespace Radez::QV::Battle {
namespace {

// Each test begins at the home screen with a driver of its own. Steps for the player are given as
// road lines; the rest is read from, or done to, the running battle's singletons.
class BattleFlow : public testing::Test {
protected:
  // The driver is declared last in the class but is ready here, since members are built before the
  // constructor's body runs.
  BattleFlow() { Go("follow common/home"); }

  void Go(std::string_view steps) { Roads::Go(driver, steps); }
  // What is given is added to the quest line: "helped" makes "quest 110110101 helped". It returns
  // only when the battle is in play, so tests may use Hero() right after it.
  void Begin(const std::string& how = "") { Go("quest 110110101 " + how + "\nwait Playing"); }
  // Ends the battle through the synchronizer, whatever enemies are left.
  static void Win() { BattleSynchronizer::Instance()->SyncFinishMap(Maps::MapResult::Win, false, ""); }
  // Waits for at least so many requests, so it does not notice one too many. A test that cares
  // must also expect the exact number.
  void WaitForRequest(std::string_view path, int count = 1) {
    driver.WaitUntil(std::string(path), [&] { return driver.CountRequests(path) >= count; });
  }
  // The record of a battle that the server has started, to be spoilt.
  Models::Battle::Quest RecordOfAQuest() {
    // The record is copied while its battle runs, and the way home comes after. The caller can
    // change the copy without touching what the battle manager holds.
    Begin();
    const Models::Battle::Quest record = *BattleManager::QuestData();
    Go("scene HomeScene\nwait HomeTopScreen");
    return record;
  }
  // Takes the record by value and hands it on as const, so a test can alter its own and enter
  // again. The answer tells whether the battle was entered at all, not whether it could be loaded.
  static bool Enter(Models::Battle::Quest record) {
    return EnterBattle(std::make_shared<BattleSetupController>(std::make_shared<const Models::Battle::Quest>(std::move(record))));
  }
  // Whoever is the player at the moment of the call, which changes with the active member. It is
  // empty until the heroes have been spawned.
  static const Ref<Actor>& Hero() { return Environment::Instance().Player().Value(); }
  static Party& MyParty() { return *Environment::Instance().MyParty(); }

  Roads::Driver driver{HOUSE_ROOT};
};

TEST_F(BattleFlow, TheCompletionRequestTellsWhatHappened) {
  Begin("helped");
  // Counted from the scene's messages alone, so that the report is held against a second source
  // and not against the statistics it may be made from.
  struct {
    std::uint32_t Knockouts = 0, HitsTaken = 0, Gold = 0;
    std::int32_t HardestBlow = 0;
  } seen;
  // Declared after the counters and so destroyed before them, since the handlers write to them by
  // reference.
  Subscriptions watch;
  Broker& scene = Postman::SceneBroker();
  // IsEnemy adds 1 or 0, so a fallen ally leaves the number as it is.
  scene.Receive<Events::Battle::Knockout>().Subscribe([&](const auto& fall) { seen.Knockouts += fall.Actor()->IsEnemy(); }).AddTo(watch);
  // Hits whose attacker is the current hero himself are left out; the report does not count them
  // either.
  scene.Receive<Events::Battle::AllyDamaged>()
      .Subscribe([&](const auto& hurt) { seen.HitsTaken += hurt.HitResult().Hit.Attacker() != Hero(); })
      .AddTo(watch);
  scene.Receive<Events::Battle::EnemyDamaged>()
      .Subscribe([&](const auto& hurt) { seen.HardestBlow = std::max(seen.HardestBlow, hurt.HitResult().TotalDamage()); })
      .AddTo(watch);
  scene.Receive<Events::Battle::AcquireItems>().Subscribe([&](const auto& pickup) { seen.Gold += pickup.Gold(); }).AddTo(watch);
  Go("fight");
  // Taken as soon as the fight is over. The clear time may differ by 1.2 seconds, but not by the
  // whole way to FinishPhaseB.
  const float wonAt = BattleManager::BattleTime();
  Go("wait FinishPhaseB");

  const Protocol::QuestsCompleteRequest report = GetSoloQuestCompleteParameter();
  EXPECT_NEAR(report.ClearTime, wonAt, 1.2);
  // Without this a battle in which nobody fell would satisfy the next line with 0 on both sides.
  EXPECT_GT(seen.Knockouts, 5u);
  EXPECT_EQ(report.KnockoutEnemyCount, seen.Knockouts);
  EXPECT_EQ(report.ReceivedDamageCount, seen.HitsTaken);
  EXPECT_EQ(report.MaxDamage, static_cast<std::uint32_t>(seen.HardestBlow));
  EXPECT_GT(seen.Gold, 0u);
  EXPECT_GE(report.Gold, seen.Gold) << "the last coins may still be on their way";
  EXPECT_FALSE(report.TreasureSourceIds.empty());
  EXPECT_TRUE(report.GetAllTreasures);
  ASSERT_EQ(report.PartyMaxHps.size(), 4u) << "the helper is not one of them";
  // The helper sits at index 4, behind the four of the party, and is reported in fields of his
  // own. The first member is compared by the health he has left, the helper below by his maximum.
  EXPECT_EQ(report.PartyCurrentHps[0], static_cast<std::uint32_t>(MyParty().Members()[0]->Status()->RemainHP()));
  EXPECT_EQ(report.AccountId, BattleManager::QuestData()->Helper->AccountId);
  EXPECT_EQ(report.HelperMaxHp, static_cast<std::uint32_t>(MyParty().Members()[4]->Status()->HP()));
  EXPECT_EQ(report.HelperLeftTime, BattleManager::QuestData()->Helper->AvailableTime);

  // Its answer is lost, so it is sent again; it pays once.
  Go("fail lost\ntap button1\nwait Battle/QuestResult\nexpect /quests/complete == 2");
  // The wallet held 5000 before, so with 300 gold reported it must hold at least 5300. The
  // experience is compared exactly: if both requests had paid, it would be twice HeroExp.
  Go(Engine::Format("expect UserWallets[WalletType=1].Amount >= {0}\nexpect UserHeroes[Id=1].Exp == {1}", 5000 + report.Gold,
                    BattleManager::QuestData()->TargetQuest()->HeroExp));
}

TEST_F(BattleFlow, FallenHeroesAndAHelperWhoseTimeIsUpGiveWayToTheNext) {
  Begin("helped");
  // Two more seconds pass after the change, which also run off the helper's time while he is the
  // active one.
  const auto waitForMember = [&](int index) {
    driver.WaitUntil("member " + std::to_string(index), [&] { return MyParty().ActiveMemberIndex() == index; });
    driver.Pass(2s);
  };
  // By the order of the buttons, not by that of the party.
  for (const auto& [member, button] : {std::pair{1, 3}, {2, 2}, {3, 1}, {4, 0}}) MyParty().Members()[member]->SetButtonIndex(button);
  // Member 4 has button 0 and member 3 has button 1, so they follow in this order, where the
  // party's order would bring member 1. Three seconds are enough for the helper to arrive and be
  // seen, and short enough for him to leave by himself.
  Environment::Instance().HelperAvailableTime().Set(3);
  Hero()->KnockoutInstantly();
  waitForMember(4);
  // Of his 3 seconds at least 2 have passed in waitForMember, which leaves about 1.
  EXPECT_LT(Environment::Instance().HelperAvailableTime().Value(), 1.5f);
  waitForMember(3);
  EXPECT_FALSE(MyParty().Members()[4]->Status()->IsAvailable());
  // From 0 to 4 when the hero falls, and from 4 to 3 when the helper's time is up.
  EXPECT_EQ(BattleSynchronizer::Instance()->Statistics().MemberChangeCount, 2u);
}

TEST_F(BattleFlow, WhileABossMakesHisEntranceNoTimeIsLost) {
  Begin("helped");
  Go("fight 1");
  // The helper's time and the fever gauge must both be running before the boss comes, or their
  // standstill during his entrance would prove nothing.
  Hero()->ChangeMember(4);
  Hero()->Publish<Events::Battle::StartUsingHelper>();
  Hero()->StatusController()->StartFever();
  driver.Pass(1s);
  // The gauge comes first and the helper's time second; the checks below go by these places.
  const auto left = [] {
    return std::array{Hero()->Status()->FeverGauge().Value(), Environment::Instance().HelperAvailableTime().Value()};
  };
  const auto before = left();
  const Ref<Actor> boss = Environment::Instance().Enemies()[0];
  Events::Battle::BossComes::Get(boss, vec3(4)).PublishScene();
  // The entrance lasts as long as the map is paused.
  driver.WaitUntil("the fight", [] { return !Maps::MapStatus::IsPaused(); });
  // The gauge loses about 10 a second, as the check after the next second shows, so 2 is a fifth
  // of a second, the same allowance as the 0.2 for the helper.
  EXPECT_NEAR(left()[0], before[0], 2);
  EXPECT_NEAR(left()[1], before[1], 0.2f);
  driver.Pass(1s);
  EXPECT_NEAR(left()[0], before[0] - 10, 2);
  driver.Pass(0.5s);
  // The bit of the allies' layer must be gone from the main camera's mask, or they would be drawn
  // twice.
  EXPECT_FALSE(Engine::Camera::Main()->CullingMask() & Layers::Mask(Layers::Ally)) << "in a fever another camera shows them";
}

TEST_F(BattleFlow, TheSameSeedAndTouchesGiveTheSameBattle) {
  // Plays a fixed road and returns damage dealt, damage taken, gold and the hero's place. The
  // tuples are compared with ==, floats included, so even the smallest drift between two runs
  // fails.
  const auto play = [](Roads::Driver& player) {
    Roads::Go(player, "quest 110110101\nfight 20");
    const BattleStatistics& seen = BattleSynchronizer::Instance()->Statistics();
    const vec3 place = Hero()->Transform()->Position();
    return std::tuple(seen.AccountTotalDamages.begin()->second, seen.DamageTakenCount, Environment::Instance().Drops().Result().Gold,
                      place.x, place.z);
  };
  const auto first = play(driver);
  // The battle is reached through singletons, so the first game has to end before a second driver
  // starts one. The fixture led only its own driver home, hence the road to it is walked again.
  driver.End();
  Roads::Driver second(HOUSE_ROOT);
  Roads::Go(second, "follow common/home");
  EXPECT_EQ(play(second), first);
}

TEST_F(BattleFlow, InARoomItWaitsForTheOtherAndEndsWithTheLine) {
  using Phase = BattleManager::Phase;
  Models::Battle::Quest record;
  // Assigns only the base part of the record; whatever Quest adds to it keeps its defaults.
  static_cast<Protocol::Battle::QuestWith<Models::Battle::User>&>(record) = RecordOfAQuest();
  record.QuestId = 501001;
  std::tie(record.GeographyNo, record.GraphicNo, record.TimezoneNo, record.Difficulty) = std::tuple(3, 3, 2, 3);  // its map
  // The second user is a copy of this player with another account. 77 is also the name under which
  // the peer joins the hub below, and the report must list it.
  record.Users.push_back(record.My());
  record.Users.back().AccountId = 77;

  // The hub passes messages on when Deliver is called. So each step, connecting, creating and
  // joining, is delivered before the next one that builds on it.
  Engine::RoomHub hub;
  Engine::RoomService& own = Engine::RoomService::Get();
  const auto other = hub.AddPeer("77");
  own.SetOffline(false);
  own.Connect(hub.Link("1"), "1", "1");
  hub.Deliver();
  own.CreateRoom("room");
  hub.Deliver();
  other->JoinRoom("room");
  // A player's phase travels as the property "p" of his room membership, stored as a number.
  const auto tell = [&](Phase phase) {
    other->SetLocal({{"p", static_cast<std::int32_t>(phase)}});
    hub.Deliver();
  };
  hub.Deliver();
  tell(Phase::Loading);

  Enter(record);
  Go("wait BattleScene\nseconds 5");
  EXPECT_TRUE(Environment::Instance().IsMultiPlay());
  // Deploying is not enough for heroes to appear here. Only when the other tells Spawned does the
  // battle go on to Playing.
  tell(Phase::Deploying);
  Go("seconds 3");
  EXPECT_FALSE(Hero()) << "the other is not ready for heroes yet";
  tell(Phase::Spawned);
  Go("wait Playing\nfight 8");

  const Protocol::PveCompleteRequest report = GetPvEQuestCompleteParameter();
  // Damages stand in the order of the accounts: this player has dealt some in his fight, while the
  // other, who only tells phases, has 0.
  EXPECT_EQ(report.AccountIds, (std::vector<std::uint64_t>{record.My().AccountId, 77}));
  EXPECT_GT(report.AccountTotalDamages.at(0), 0u);
  EXPECT_EQ(report.AccountTotalDamages.at(1), 0u);

  // The other goes, and the battle goes on.
  other->SetLocal({{"un", std::string("Bo")}});
  // His name is set just before he leaves and delivered together with his going, since the notice
  // waited for below calls him by it.
  other->LeaveRoom();
  hub.Deliver();
  Go("wait \"Bo has left the battle\"\nwait Playing");

  Go("hang-up\nwait @Messages/Battle_LostConnection");
  // With the line gone, the root time scale is 0 and the battle stands still behind the message.
  EXPECT_EQ(TimeManagements::TimeScales::Root()->Value(), 0);
}

// Or the others would stand before enemies that nobody moves.
TEST_F(BattleFlow, WhoIsOutOfABattleTogetherLeavesItsRoomAtOnce) {
  // The two ways out are tried one after the other in the same game, so the member's number is a
  // parameter and each round starts from the road to the room.
  const auto setOutWith = [this](int member) {
    Go(Engine::Format("follow common/room\nmember {0} comes\nmember {0} ready\nseconds 1\ntap startButton\nwait Playing\nseconds 1",
                      member));
  };
  setOutWith(2);
  Go("tap pauseButton\ntap retireButton\nfail 500\ntap yesButton\nseconds 2\nexpect /pve/retire == 1");
  EXPECT_FALSE(Engine::RoomService::Get().InRoom()) << "while the server has not taken his word";

  // This time nobody retires. The scene is simply changed in mid-battle, and that alone must take
  // him out of the room.
  Go("scene HomeScene\nwait HomeTopScreen");
  setOutWith(4);
  Go("scene TitleScene\nwait TitleScene");
  EXPECT_FALSE(Engine::RoomService::Get().InRoom());
}

TEST_F(BattleFlow, WhoGivesUpComesBackToWhereHeSetOut) {
  // A story quest, an event quest and a battle started without any quest each lead back to a
  // different screen.
  for (const auto& [start, back] : {std::pair{"quest 110110101", "QuestSelectScreen"},
                                    {"quest 303001", "EventQuestSelectScreen"},
                                    {"scene BattleScene", "TitleScene"}}) {
    SCOPED_TRACE(start);
    Go(Engine::Format("{0}\nwait Playing\ntap pauseButton\ntap retireButton\ntap yesButton\nwait Battle/Failed", start));
    Go(Engine::Format("tap button\nwait {0}", back));
    // The pause from which he retired must not outlast the battle, for the next round runs in the
    // same game and would start with its time stopped.
    EXPECT_EQ(TimeManagements::TimeScales::Quest()->Value(), 1);
  }
}

TEST_F(BattleFlow, WhoGivesUpAloneIsSeenUntilTheServerHasAnswered) {
  Begin();
  // The lag holds the answer back far longer than the one second that passes, so the hero is
  // looked for while the request is surely still open.
  Go("tap pauseButton\ntap retireButton\nlag 60\ntap yesButton\nseconds 1");
  EXPECT_TRUE(Hero());
  Go("lag 0\nwait Battle/Failed");
}

TEST_F(BattleFlow, TablesThatAreNotTheServersLeadToTheTitle) {
  Models::Battle::Quest record = RecordOfAQuest();
  // Flipping one bit changes the digest whatever its byte was. The battle is refused before it is
  // entered, so Enter returns false.
  record.Digest.at(40) ^= std::byte{1};
  EXPECT_FALSE(Enter(record));
  Go("wait TitleScene");
}

TEST_F(BattleFlow, AMissingBundleIsToldAndLeadsToTheTitle) {
  Models::Battle::Quest record = RecordOfAQuest();
  // No bundle has this number. That shows only while loading, so Enter still returns true and the
  // player is told by a dialog.
  record.GraphicNo = 999;
  EXPECT_TRUE(Enter(record));
  Go("tap button1\nwait TitleScene\ntap startButton\nwait HomeTopScreen");
  // A new battle must start after the failed one, so nothing of the broken loading may be left
  // behind.
  Begin();
}

TEST_F(BattleFlow, AKillInMidBattleCostsTheStaminaAndNothingElse) {
  Begin();
  // The game is killed without a result being sent, so the wallet still has its 5000, whatever was
  // picked up in the fight.
  Go("fight 15\nkill\ntap startButton\nwait HomeTopScreen\nexpect UserParams.Stamina == 27\nexpect UserWallets[WalletType=1].Amount == "
     "5000");
  // The battle that was cut off must not stand in the way of the next.
  Begin();
}

// Toto is the smallest.
TEST_F(BattleFlow, NeitherTheResultNorALateWordCoversAWinnersFace) {
  // Hero 3 takes the first place with his skin, and hero 1 goes to the third.
  Go("set UserPartyHeroes[Id=1].UserHeroId 3\nset UserPartyHeroes[Id=1].HeroSkinId 31\nset UserPartyHeroes[Id=3].UserHeroId 1\n"
     "set UserPartyHeroes[Id=3].HeroSkinId 11");
  Begin();
  // Registered right before the win, so that the word is still on the screen when the battle ends
  // and has to be cleared away.
  Toast::Toaster::RegisterInstantTalk({}, "Milia", "Poison will do it!");
  Go("wait \"Poison will do it!\"");
  Win();
  Go("wait FinishPhaseB\ngone \"Poison will do it!\" 0.3\nwait Battle/QuestResult\nwait recordGroup\nseconds 1");
  const auto winner = Engine::FindObject<BattleFinishPhaseBStageController>()->GetComponentInChildren<CharacterSkeleton>();
  // A point 0.2 below the mouth stands for the lower edge of the face.
  const vec3 collar = winner->GetBoneTransform(Bones::Mouth)->Position() - Engine::Axis::Up * 0.2f;
  const Engine::RectTransform& panel = *Engine::RectTransform::Of(Roads::Sight::Find("recordGroup/card").front()->Transform());
  // Screen heights grow upwards, so the collar has to lie above the top edge of the card.
  EXPECT_GT(Engine::Camera::Main()->WorldToScreenPoint(collar).y, Engine::Ui::LocalToScreenPoint(panel, panel.Rect().max).y);
}

TEST_F(BattleFlow, AVictoryWithoutAStageStillPostsItsResultOnce) {
  Begin();
  // Without this manager there is no stage for the winner, and the result has to be sent all the
  // same.
  Engine::Destroy(Maps::BattleFinishMapManager::Instance());
  Win();
  WaitForRequest("/quests/complete");
  // A skip asks for the result once more. The wait above would accept two requests; the exact
  // count after it does not.
  Events::Battle::SkipRequestBattleFinishPhaseB::Get().PublishScene();
  Go("seconds 1\nexpect /quests/complete == 1");
}

TEST_F(BattleFlow, TheTutorialBooksNothingAndEndsAfterTheLastBlow) {
  // The same record as in other tests, entered through the tutorial's controller instead of the
  // usual one.
  EnterBattle(std::make_shared<BattleSetupControllerOnTutorial>(std::make_shared<const Models::Battle::Quest>(RecordOfAQuest())));
  Go("wait BattleScene\nfight 10");
  // Enemies must really have fallen, or the 0 gold below would say nothing about the tutorial.
  EXPECT_GT(BattleSynchronizer::Instance()->Statistics().KnockoutEnemyCount, 0u);
  EXPECT_EQ(Environment::Instance().Drops().Result().Gold, 0u);
  bool isOver = false;
  Subscriptions watch;
  // Listens before the win is declared, so that the message cannot go by unheard.
  Postman::SceneBroker().Receive<Events::Battle::CompleteBattleFinishPhaseA>().Subscribe([&] { isOver = true; }).AddTo(watch);
  Win();
  driver.WaitUntil("the end of the last blow", [&] { return isOver; });
  Go("seconds 6\nexpect /quests/complete == 0");
}

TEST_F(BattleFlow, TheDevelopmentBattleNeedsNoQuestAndLeavesNoTrace) {
  Go("scene BattleScene\nwait Playing\nfight 15");
  EXPECT_TRUE(BattleManager::IsStandAlone());
  EXPECT_GT(BattleSynchronizer::Instance()->Statistics().KnockoutEnemyCount, 0u);
  Win();
  Go("wait TitleScene\nexpect /quests/complete == 0\ntap startButton\nwait HomeTopScreen");
  // The next ordinary quest must not take over the stand-alone state of the battle before it.
  Begin();
  EXPECT_FALSE(BattleManager::IsStandAlone());
}

// Not a BattleFlow test, since that fixture goes home first and would leave the device with data.
// Here the battle scene is the very first thing started.
TEST(DevelopmentBattle, RunsOnADeviceThatHasNothingYet) {
  Roads::Driver driver(HOUSE_ROOT);
  Roads::Go(driver, "start BattleScene\nfight until skill");
}

}  // namespace
}  // namespace Radez::QV::Battle
