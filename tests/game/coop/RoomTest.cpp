// What the roads `coop` and `rooms` cannot see or time: the player is the master of a room, and one member has come.
#include <gmock/gmock.h>

#include "driver/Road.h"
#include "engine/device/PhoneServices.h"
#include "engine/device/StandIn.h"
#include "engine/net/RoomHub.h"
#include "game/app/links/SchemaController.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/display/Mannequin.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/BattleSynchronizer.h"
#include "game/battle/runtime/Environment.h"
#include "game/coop/RoomLine.h"
#include "game/coop/rooms/ArenaController.h"
#include "game/data/account/UserParams.h"
#include "game/data/account/Users.h"
#include "game/data/battle/BattleRecords.h"
#include "game/data/quests/EventQuests.h"
#include "game/net/Hosts.h"
#include "game/world/maps/MapMessages.h"
#include "protocol/TableFile.h"
#include "protocol/tables/Enemies.h"

namespace Radez::QV::Coop {
namespace {

using namespace std::string_literals;
using testing::AllOf;
using testing::HasSubstr;

// Begins each test with the player as master and member 2 ready beside him. Steps written as text
// go through the driver; peers, hub and tables are also reached directly where a test needs an
// exact moment.
class Room : public testing::Test {
protected:
  // The driver is declared last, yet all members are built before this body runs, so the steps
  // find it ready.
  Room() { Go("follow common/home \n follow common/room \n member 2 comes \n member 2 ready \n seconds 1"); }

  void Go(std::string_view steps) { Roads::Go(driver, steps); }
  static Engine::RoomService& Line() { return Engine::RoomService::Get(); }
  static std::size_t Figures() { return Engine::FindObjects<Mannequin::Mannequin>().size(); }

  // One who says of himself what the first guest does, but for these.
  std::shared_ptr<Engine::RoomService> Stranger(const Engine::PropertyTable& differences = {}) {
    // The order matters: first the guest's properties, then an account id that fits the peer's own
    // 77, then the differences, which may overwrite either. Somebody else must be in the room
    // already, as front() of an empty list is undefined. The peer himself is outside until a test
    // calls JoinRoom.
    const auto stranger = RoomLine::AddPeer("77");
    stranger->SetLocal(Line().OtherMembers().front()->Properties());
    stranger->SetLocal({{MemberKeys::AccountId, "77"s}});
    stranger->SetLocal(differences);
    return stranger;
  }

  // Changes every row of a table on this device alone.
  template <class Row>
  void Rewrite(const std::function<void(Row&)>& change) {
    // The rows are copied, so the local server keeps its own and the device disagrees with it from
    // here on. The file has to be written before the reload.
    std::vector<Row> rows;
    std::ranges::copy(driver.LocalServer().Masters().Rows<Row>(), std::back_inserter(rows));
    std::ranges::for_each(rows, change);
    Engine::WriteFile(Models::SyncableFile(Row::ShortName), Protocol::PackTable(rows));
    Models::Reloader::Reload(Row::ShortName);
  }

  Roads::Driver driver{HOUSE_ROOT};
};

TEST_F(Room, WhatAMemberSaysOfHimselfIsChecked) {
  using namespace MemberKeys;
  const auto read = [&](const Engine::PropertyTable& differences) { return MemberInfo::Of(*Stranger(differences)->LocalMember()); };
  ASSERT_TRUE(read({}).IsComplete());
  ASSERT_TRUE(read({}).Leader->Weapon);

  // One property is wrong at a time, so a failure names its key. Some have the wrong type, as the
  // number 77 where the text is right; others are out of range, as the party id of many nines,
  // which 64 bits cannot hold. The account id 78 is well formed but is not the peer's.
  const std::pair<const char*, Engine::PropertyValue> lies[] = {
      {AccountId, "78"s},
      {AccountId, std::int64_t{77}},
      {PartyId, "-1"s},
      {PartyId, "99999999999999999999999"s},
      {LeaderEvolutionId, "50"s},
      {LeaderEvolutionId, std::int64_t{4242}},
      {LeaderRarity, 1'000'000},
      {LeaderLevel, -3},
      {LeaderElement, std::uint8_t{200}},
      {LeaderJob, std::uint8_t{0}},
  };
  for (const auto& [key, value] : lies) EXPECT_FALSE(read({{key, value}}).IsComplete()) << key;

  // An archer with a weapon that there is not, or with a sword, gets a plain bow.
  for (const std::int64_t weapon : {0, 4242, 10030}) {
    // A bad weapon is forgiven where a bad hero is not: the record stays complete and merely lacks
    // the weapon.
    const MemberInfo info = read({{WeaponEvolutionId, weapon}});
    EXPECT_TRUE(info.IsComplete() && !info.Leader->Weapon) << weapon;
  }
  EXPECT_FALSE(read({{Progress, std::uint8_t{9}}}).Progress);
}

TEST_F(Room, NoLeaderIsLeftStanding) {
  const std::size_t withGuest = Figures();
  // One guest goes and another comes, so the count must end where it began. A figure doubled by
  // the renaming or left by member 2 would raise it.
  Go("member 2 says un Renamed \n member 2 leaves \n member 4 comes \n seconds 1");
  EXPECT_EQ(Figures(), withGuest);

  // Both are heard of in one frame, before his model can have been loaded.
  const auto hasty = Stranger({{MemberKeys::LeaderEvolutionId, std::int64_t{120}},
                               {MemberKeys::LeaderElement, std::uint8_t{3}},
                               {MemberKeys::LeaderJob, std::uint8_t{6}}});
  ASSERT_TRUE(MemberInfo::Of(*hasty->LocalMember()).IsComplete());
  // From here to his leaving only the hub is stepped, by no time at all and without a driver step,
  // so the game hears of both together.
  hasty->JoinRoom(Line().RoomName());
  while (!hasty->InRoom()) RoomLine::Hub().Step(0s);
  hasty->LeaveRoom();
  Go("seconds 2");
  EXPECT_EQ(Line().Members().size(), 2u);
  EXPECT_EQ(Figures(), withGuest);

  Go("tap backButton \n wait PvETopScreen");
  EXPECT_EQ(Figures(), withGuest - 2);
}

TEST_F(Room, AMasterWhoLosesHisRoleWhileHeDrawsTheSeedGivesNoOrder) {
  const auto seed = RoomInfo::Current().Seed;
  ArenaController::Instance()->StartBattle();
  // The second call comes before the first has its seed and must not ask for another:
  // /pve/new_seed is counted once below.
  ArenaController::Instance()->StartBattle();
  ArenaController::Instance()->ChangeMasterClient(Line().OtherMembers().front());
  // Hands out the change of master before the driver goes on, so the seed that was asked for comes
  // to a player without the role. The room must then keep its old seed and no start may be sent.
  RoomLine::Hub().Deliver();
  Go("seconds 1 \n expect /pve/new_seed == 1 \n expect /pve/start == 0");
  EXPECT_EQ(RoomInfo::Current().Seed, seed);

  Go("member 2 sees open 0 \n member 2 leaves");
  EXPECT_TRUE(Line().Options().IsOpen);
}

TEST_F(Room, TheMasterNeedsTheStaminaAndOneWhoseStartFailsKeepsNobodyWaiting) {
  // The same 4 points of stamina fail him twice. As master he is held back before a seed is asked
  // for. As a member he is ordered to start by member 2, sends his one /pve/start, is refused and,
  // after two messages, is out of the room.
  Go(R"(set UserParams.Stamina 4
        tap startButton
        wait Stamina/RecoveryItem
        back
        expect /pve/new_seed == 0
        tap slot1/masterMigrationButton
        member 2 starts
        wait "enough stamina"
        tap button1
        wait @Messages/ArenaFatalError
        tap button1
        wait PvETopScreen
        expect /pve/start == 1)");
  EXPECT_FALSE(Line().InRoom());
}

TEST_F(Room, AMemberWhoCannotBeShownDoesNotCountAndStaysBehind) {
  const auto liar = Stranger({{MemberKeys::PartyId, "none"s}, {MemberKeys::IsReady, false}});
  liar->JoinRoom(Line().RoomName());
  // With member 2 gone, the liar alone does not unlock the button. With member 2 back and ready,
  // the liar, who is not ready, does not hold up the start.
  Go("seconds 1 \n member 2 leaves \n locked startButton \n member 2 comes \n member 2 ready \n tap startButton \n wait Playing");
  EXPECT_EQ(Line().Members().size(), 3u);
  EXPECT_EQ(Battle::BattleManager::QuestData()->Users.size(), 2u);
}

TEST_F(Room, WhoSitsAtAnErrorOnTheWayIntoTheBattleGivesUpHisPlace) {
  // After 5 seconds at the message he still has his place, after 17 he has lost it, so the limit
  // lies between the two.
  const auto sitsItOut = [this] {
    Go("wait @Words/Retry 60 \n seconds 5");
    EXPECT_TRUE(Line().InRoom()) << "he may still try again";
    Go("seconds 12");
    EXPECT_FALSE(Line().InRoom());
  };
  driver.SetLine({.DownloadsToLose = 1000});
  Go("tap startButton \n wait BattleScene");
  sitsItOut();
  driver.SetLine({});
  Go("tap @Words/Retry \n wait @Messages/Battle_LostConnection \n tap button1 \n wait PvETopScreen");

  Go("member 2 leaves \n scene HomeScene \n follow common/room \n member 4 comes \n tap slot1/masterMigrationButton \n seconds 1");
  // Subscribed before member 4 starts, so that the server begins to fail at the order and not
  // sooner. First lets this happen once.
  ArenaController::Instance()->IsOrderedBattleStart().First(std::identity()).Subscribe([this] {
    driver.LocalServer().Break({.Status = 500});
  });
  Go("member 4 starts");
  sitsItOut();
}

TEST_F(Room, TheOthersVictoryTakesAwayTheOfferToGetUp) {
  Go("tap startButton \n wait Playing");
  Events::Battle::PartyDestroyed::Get(Battle::Environment::Instance().MyParty()).PublishScene();
  Go("wait Battle/Continue");
  // The win comes while the offer to continue is open. It must close that offer and lead to the
  // result, with /pve/complete sent once.
  Battle::BattleSynchronizer::Instance()->SyncFinishMap(Maps::MapResult::Win, false, "");
  Go("gone respawnButton 0.5 \n wait Battle/QuestResult \n expect /pve/complete == 1");
}

TEST_F(Room, TablesThatAreNotTheServersLeadOutOfTheRoomToTheTitle) {
  Rewrite<Protocol::Enemy>([](Protocol::Enemy& enemy) { enemy.Name += '!'; });
  Go("tap startButton \n wait TitleScene \n expect /pve/start == 1");
  EXPECT_FALSE(Line().InRoom());
}

TEST_F(Room, NoRoomIsOpenedForAnEventThatHasEndedMeanwhile) {
  Go(R"(tap backButton
        tap searchQuestButton
        tap eventQuestScrollerController/cellViewPrefab
        tap "Wake the Warden"
        wait PvEPartySelectScreen)");
  // Moves the end to the year 2001, on the device alone and after the player has already come past
  // the list of events, so the creation of the room has to notice it.
  Rewrite<Protocol::EventQuest>([](Protocol::EventQuest& event) { event.EndedAt = Engine::DateTime::FromUnixSeconds(1'000'000'000); });
  Go(R"(tap createRoomButton
        wait @Messages/EventQuestStatus02
        tap button1
        wait PvETopScreen
        locked searchQuestButton
        expect /pve/open_room == 1)");
}

TEST_F(Room, AnInvitationIsPostedWithItsLinkNumberAndBoss) {
  Networking::Hosts::Get().HasPosts = true;
  Engine::StandIn::Get().Account = {1, "player"};
  Go("tap changeDisclosureRangeButton \n tap twitterButton \n frames 5");
  EXPECT_THAT(Engine::StandIn::Get().TakeCalls(),
              testing::Contains(AllOf(HasSubstr("SocialPosting.Compose"), HasSubstr("Stone Warden"), HasSubstr(Line().RoomName()),
                                      HasSubstr("deep_link_id="), HasSubstr("#Gravelhorn共闘"))));
}

TEST_F(Room, AGameThatIsStartedWithAnInvitationFollowsItBehindTheTitle) {
  Go("tap changeDisclosureRangeButton \n tap lineButton \n frames 5");
  const std::string link = Engine::Clipboard::LastCopied(), number = Line().RoomName();
  driver.Restart();
  EXPECT_FALSE(UriSchema::FollowSharedLink("scene?name=HomeScene&type=Top"));
  ASSERT_TRUE(UriSchema::FollowSharedLink(link));
  // On a new day the login bonus comes first.
  Go("clock 11 hours \n wait TitleScreen \n seconds 2 \n tap startButton \n wait Reward/LoginBonus");
  // Going back from the bonus has to end at the party screen that shows the old room's number,
  // which was copied before the restart.
  Go("back until PvEPartySelectScreen \n wait \"" + number + '"');
}

}  // namespace
}  // namespace Radez::QV::Coop
